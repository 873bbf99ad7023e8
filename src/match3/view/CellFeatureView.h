// Reeds, thorns, a part of a tracery, or a door on one side of its cell. It follows its feature by itself. At
// rest it is a still picture; a puppet takes the picture's place while it moves.
#pragma once

#include "match3/board/cells/CellFeatureModel.h"
#include "match3/view/FieldEntityView.h"

class CellFeatureView : public FieldEntityView {
public:
    enum class Animation { CREATE, ACTION, DESTROY };

    CellFeatureView(FeaturePtr feature, std::shared_ptr<const BoardArt> art, std::shared_ptr<Clock> clock);

    const FeaturePtr& feature() const { return _feature; }

    // A new reed grows out of fluff that comes from `start`, a point of the board.
    void animate(Animation animation, Point start = {});
    // The layer it shows now, as a picture of its own that lies exactly over this one.
    std::shared_ptr<DisplayObject> takePiece();
    // Whether it falls off the board when it is destroyed, rather than vanish.
    bool isAnimateDrop() const { return _feature->type() != CellFeatureTypes::TRACERY; }

private:
    std::string picture() const;
    void show();
    void countChanged();
    void growFrom(Point start);
    void playMove(const char* puppet, const std::string& move, const std::string& skin = {});
    void placeOnSide(DisplayObject& door) const;

    FeaturePtr _feature;
    std::string _shown;
    Listener _moveEnd;
};
