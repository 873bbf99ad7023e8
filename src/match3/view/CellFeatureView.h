// Reeds, thorns, a part of a tracery, or a door on one side of its cell. It follows its feature by itself.
#pragma once

#include "match3/board/cells/CellFeatureModel.h"
#include "match3/view/FieldEntityView.h"

class CellFeatureView : public FieldEntityView {
public:
    CellFeatureView(FeaturePtr feature, std::shared_ptr<const BoardArt> art, std::shared_ptr<Clock> clock);

    const FeaturePtr& feature() const { return _feature; }

    // The layer it shows now, as a picture of its own that lies exactly over this one.
    std::shared_ptr<DisplayObject> takePiece();
    // Whether it falls off the board when it is destroyed, rather than vanish.
    bool isAnimateDrop() const;

private:
    std::string picture() const;
    void show();
    void swingDoor(float width);

    FeaturePtr _feature;
    std::string _shown;
};
