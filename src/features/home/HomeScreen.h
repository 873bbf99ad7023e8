// Where the heroes live. The way here and back is over the map.
#pragma once

#include "framework/dialogs/Screen.h"
#include "hud/SettingsPanel.h"
#include "player/DialogRequests.h"

class HomeHero;
class Image;

class HomeScreen : public ScreenFor<Home> {
public:
    HomeScreen();

private:
    bool isSpinnerEnabled() const override { return false; } // the curtain hides its loading
    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void assignView() override;
    void unassignView() override;
    void centerDialog() override;
    void onShowComplete() override;
    void goToMap();
    std::string roomPackName() const;

    std::vector<std::shared_ptr<HomeHero>> _heroes;
    Pack _roomPack;
    std::shared_ptr<Image> _room; // behind the heroes
    SettingsPanel _settings;
};
