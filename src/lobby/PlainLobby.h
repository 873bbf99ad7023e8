// Offers the next level and shows the stars so far, until there is a map.
#pragma once

#include "framework/Screen.h"
#include "game/GameDialogs.h"

class Image;

class PlainLobby : public ScreenFor<Lobby> {
public:
    PlainLobby();

private:
    std::vector<std::string> additionalPackNames() override { return {"CommonElements", "ScreenGameBg"}; }
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void assignView() override;
    void unassignView() override;
    void updateTexts() override;
    void centerDialog() override;
    void onShowComplete() override;
    int nextLevel() const;

    std::shared_ptr<Image> _background;
};
