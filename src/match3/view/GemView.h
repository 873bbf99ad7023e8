// A gem on the board: its picture, its special mark, its number. It follows the gem by itself.
#pragma once

#include "match3/board/BaseGemModel.h"
#include "match3/view/FieldEntityView.h"

struct GemLook;

class GemView : public FieldEntityView {
public:
    GemView(GemPtr gem, std::shared_ptr<const BoardArt> art);

    const GemPtr& gem() const { return _gem; }
    // The soap bubble round a gem with a label; it has an action of its own.
    const std::shared_ptr<GemView>& labelView() const { return _label; }

    // Shows the gem as it is now.
    void update();
    // Shows it as if it were of this subtype, until the next update.
    void updateSubType(int subType);

    // The frame behind the gem that the player has chosen.
    void setSelected(bool isSelected);
    // The uppermost sheet of a patch, as a picture of its own that lies exactly over this one, in the same
    // layer. None for other gems.
    std::shared_ptr<DisplayObject> takePiece();
    // Only what is to be seen of it, to fly or fade without the gem.
    std::shared_ptr<Container> copy() const;

    bool disabled = false;   // the tutorial keeps the player from choosing it
    bool isBouncing = false; // it has landed and swings out

private:
    void build(Container& into, const GemLook& look) const;

    GemPtr _gem;
    std::shared_ptr<GemView> _label;
    std::shared_ptr<DisplayObject> _frame;
    int _sheets = 0; // of a patch, as it is shown
    std::vector<Listener> _listeners;
};
