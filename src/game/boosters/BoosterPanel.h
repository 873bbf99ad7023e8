// The buttons of the three boosters. They can be pressed while the board waits for a move.
#pragma once

#include "hud/widgets/GameButtons.h"

#include <optional>
#include <span>

class GameFieldModel;

class BoosterView : public TQButton {
public:
    explicit BoosterView(std::string id);

    const std::string& id() const { return _id; }
    void setGreyedOut(bool isGreyedOut);
    void use();
    void appeared(); // the icon, which is hidden during a use, fades in again

private:
    void assignView() override;
    void showCount();
    void updateEnabled();

    std::string _id;
    bool _isGreyedOut = false, _isLocked = false; // by a lesson or a skill; while one is paid for
};

class BoosterPanel : public Component {
public:
    void inject(GameFieldModel& board);
    std::span<const std::shared_ptr<BoosterView>> buttons() const { return _buttons; }

    void lock() { viewObject()->setTouchable(false); }
    void unlock() { viewObject()->setTouchable(true); }
    // Those that the player has not come far enough for stay grey.
    void enabledOpenBooster(bool enabled);
    // The middle of the button, on the stage.
    std::optional<Point> getBoosterButtonPositionByID(const std::string& id) const;

private:
    void assignView() override;
    void unassignView() override;

    std::vector<std::shared_ptr<BoosterView>> _buttons;
    Listener _useListener;
};
