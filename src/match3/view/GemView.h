// A gem on the board: its picture, its special mark, its number. It follows the gem by itself.
#pragma once

#include "match3/board/gems/BaseGemModel.h"
#include "match3/view/FieldEntityView.h"
#include "match3/view/GemAnimator.h"

class Image;
struct GemLook;

class GemView : public FieldEntityView {
public:
    GemView(GemPtr gem, std::shared_ptr<const BoardArt> art, std::shared_ptr<Clock> clock);
    ~GemView() override { stopAnimation(); }

    const GemPtr& gem() const { return _gem; }
    // The soap bubble round a gem with a label; it has an action of its own.
    const std::shared_ptr<GemView>& labelView() const { return _label; }

    // Shows the gem as it is now.
    void update();
    // Shows its last count, and follows it no longer. A gem that has become another kind leaves as it was.
    void showLast();
    // Shows it as if it were of this subtype, until the next update.
    void updateSubType(int subType);

    // Ends what it did before. Butterflies have moves of their own and do not play these.
    GemAnimator* animate(std::shared_ptr<GemAnimator> animator);
    template <class Animation> GemAnimator* animate(Animation animation) {
        return animate(makeGemAnimator(std::move(animation)));
    }
    void stopAnimation();
    GemAnimator* animator() const {
        return _animator && !_animator->isDestroyed() ? _animator.get() : nullptr;
    }

    // Moves of their own, which other gems ignore: a jug puffs out fluff, a frog jumps and sits again, and a
    // label's bubble bursts.
    void activate();
    void playSwapAnimation() { playMove("move"); }
    void playIdleAnimation() { playMove("idle"); }
    void animateDestruction();

    // The frame behind the gem that the player has chosen.
    void setSelected(bool isSelected);
    bool isSelected() const { return _frame != nullptr; }
    // The uppermost sheet of a patch, as a picture of its own that lies exactly over this one, in the same
    // layer. None for other gems.
    std::shared_ptr<DisplayObject> takePiece();
    // Only what is to be seen of it, to fly or fade without the gem.
    std::shared_ptr<Container> copy() const;
    std::shared_ptr<Image> splash() const; // of its colour, where that is to be seen

    // How far it stands to the right of its cell's middle, and as far below. No gem of the game does.
    int space() const { return _space; }
    void setSpace(int space) { _space = space; }
    Point placeIn(Point cellCenter) const { return cellCenter + Point{1, 1} * static_cast<float>(_space); }

    void dispose() override;

    bool disabled = false;   // the tutorial keeps the player from choosing it
    bool highlight = false;  // it is part of the chain that is being drawn
    bool isBouncing = false; // it has landed and swings out

private:
    bool showPuppet(const GemLook& look); // false where the gem is a still picture
    bool playMove(const char* move);
    void build(Container& into, const GemLook& look) const;

    GemPtr _gem;
    std::shared_ptr<GemView> _label;
    std::shared_ptr<DisplayObject> _frame;
    std::shared_ptr<GemAnimator> _animator;
    std::shared_ptr<Armature> _puppet;
    Listener _moveEnd;
    std::pair<int, int> _kind; // the type and subtype that are shown
    int _space = 0;
    int _sheets = 0; // of a patch, as it is shown
};
