// What a developer can do to the game while playing it. Everything goes through the player's own save, as if
// it had been played.
#pragma once

#include "developer/CoreMobileCheatPanel.h"
#include "platform/basics/Json.h"

class GameFieldModel;
class GameServerManager;
class LevelsModel;
class LogWindow;

class MobileCheatPanel : public CoreMobileCheatPanel {
public:
    explicit MobileCheatPanel(Stage& stage);
    ~MobileCheatPanel() override;

private:
    std::vector<Button> buttonsConfig() override;
    std::vector<Button> dialogButtons();
    void showDialogs(bool areShown); // in the place of the other buttons

    void askNumber(const char* title, const char* storeKey, std::function<void(int)> done);
    void addCoins(int count);
    void addResources(int type, int count);
    void setInProfile(const char* key, const Json& value);
    void setLevel(int level);
    void resetLives();
    void setRegistration(const std::string& time);

    void win(int stars);
    void leaveOneMove();
    void shakeBoard();
    void passBranch(); // the first levels of the secret path that leaves from the location on the map

    void resetLocal();
    void resetSocial();
    void resetGuest();
    void forgetStartPopups();

    // On this device at once, and then the player's server takes the save or hears of the change.
    void applyCheatSave(Json sections);
    void applyCheatSave(const Json& sections, const char* method, const Json& parameters);
    void saveHere(const Json& sections);
    bool isServerThere() const; // that of a network; a guest has none

    GameServerManager& server() const;
    LevelsModel& levels() const;
    GameFieldModel* board() const; // none while no level is played

    bool _areDialogsShown = false;
    std::shared_ptr<LogWindow> _log;
};
