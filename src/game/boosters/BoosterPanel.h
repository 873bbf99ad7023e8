// The buttons of the three boosters. They can be pressed while the board waits for a move.
#pragma once

#include "hud/GameButtons.h"

#include <optional>

class GameFieldModel;

class BoosterView : public TQButton {
public:
    explicit BoosterView(std::string id);

    const std::string& id() const { return _id; }

private:
    void assignView() override;
    void update();
    void use();
    void showIcon();

    std::string _id;
};

class BoosterPanel : public Component {
public:
    // From now on they go with this board's turns.
    void inject(GameFieldModel& board);

    void lock() { viewObject()->setTouchable(false); }
    void unlock() { viewObject()->setTouchable(true); }
    // The tutorial greys them out; those that the player has not come far enough for are grey anyway.
    void enabledOpenBooster(bool enabled);

    std::optional<Point>
    getBoosterButtonPositionByID(const std::string& id) const; // its middle, on the stage

private:
    void assignView() override;
    void unassignView() override;

    std::vector<std::shared_ptr<BoosterView>> _buttons;
    std::vector<Listener> _boardListeners;
};
