// A dark card that pops up over a point and shows the shape of the level's board. No screen opens one yet.
#pragma once

#include "framework/components/Component.h"

class GameFieldModel;

namespace MicroField {
// A small square for each cell that is no hole, green where a ball's path runs.
std::shared_ptr<Container> getThePictureLevel(const GameFieldModel& board);
// In whole pixels.
Point sizeOf(const GameFieldModel& board);
}

class LevelPreview : public Component {
public:
    static constexpr Event<> HIDE_COMPLETE{"hide_complete"};
    static constexpr double TIME_SHOW = 0.3, TIME_HIDE = 0.3;
    static constexpr float START_SCALE = 0.3f, SIDE = 100;

    void show(const GameFieldModel* board); // without a board the card is bare
    void hide();
    bool isShowing() const { return _isShowing; }
    bool isHiding() const { return _isHiding; }

private:
    void assignView() override;
    void unassignView() override;

    std::shared_ptr<DisplayObject> _background, _picture;
    bool _isShowing = false, _isHiding = false;
};
