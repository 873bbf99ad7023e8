// Offers the next level and shows the stars so far, until there is a map.
#pragma once

#include "framework/Screen.h"
#include "hud/SettingsPanel.h"
#include "player/DialogRequests.h"

class Armature;
class Image;

class PlainLobby : public ScreenFor<Lobby> {
public:
    PlainLobby() { setViewClassNames("ScreenMap.ScreenMapV", "ScreenMap.ScreenMapH"); }

private:
    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void centerDialog() override;
    void onShowComplete() override;
    int nextLevel() const;
    void showCat();

    std::shared_ptr<Image> _background;
    std::shared_ptr<Armature> _cat;
    SettingsPanel _settings;
};
