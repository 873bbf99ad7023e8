// What a developer can do to the game while playing it. Everything goes through the player's own save, as if
// it had been played.
#pragma once

#include "developer/cheats/CoreMobileCheatPanel.h"
#include "platform/basics/Json.h"

class GameFieldModel;
class GameServerManager;
class LevelsModel;

class MobileCheatPanel : public CoreMobileCheatPanel {
public:
    explicit MobileCheatPanel(Stage& stage) : CoreMobileCheatPanel(stage, {}) {}

private:
    std::vector<Button> buttonsConfig() override;

    void askNumber(const char* title, const char* storeKey, std::function<void(int)> done);
    void askCoins();
    void askResources();
    void askLevel();
    void askLocation();
    void askRegistration();

    void setInProfile(const char* key, const Json& value);
    void resetLives();
    void changeLevel(int by);
    Json saveAtLevel(int level, int wonUpTo) const; // the levels from the player's to `wonUpTo` count as won

    void win(int stars);
    void leaveOneMove();
    void shakeScreen();
    void passBranch(); // the first levels of the secret path that leaves from the location chosen last

    void resetLocal();
    void resetSocial();
    void resetGuest();
    void forgetStartPopups();

    // Both change the save on this device. The first then sends it to the server, the second calls `method`.
    void applyCheatSave(Json sections);
    void applyCheatSave(const Json& sections, const char* method, const Json& parameters);
    void saveHere(const Json& sections);
    bool isServerThere() const; // that of a network; a guest has none

    GameServerManager& server() const;
    LevelsModel& levels() const;
    GameFieldModel* board() const; // none while no level is played
};
