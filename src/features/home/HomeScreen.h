// Where the heroes live. The way here and back is over the map.
#pragma once

#include "framework/dialogs/Screen.h"
#include "player/DialogRequests.h"

class BaseHero;
class Image;

class HomeScreen : public ScreenFor<Home> {
public:
    HomeScreen();

    bool isSpinnerEnabled() const override { return false; }

private:
    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void beginShowing() override;
    void assignView() override;
    void unassignView() override;
    void placeParts() override;
    void onShowComplete() override;
    void goToMap();
    std::string roomPackName() const;

    std::vector<std::shared_ptr<BaseHero>> _figures;
    Pack _roomPack;
    std::shared_ptr<Image> _room; // behind the heroes
};
