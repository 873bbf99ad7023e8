// A screen with a map beneath the panels that every map has. The map belongs to the showing: a turned phone
// builds the panels anew, and the avatar walks on as if nothing had happened.
#pragma once

#include "framework/dialogs/Screen.h"
#include "map/MapLocationBased.h"

class TopPanel;

class MapScreen : public Screen {
public:
    bool isSpinnerEnabled() const override { return false; }

protected:
    static float margin(); // between a button and the window's edge

    MapScreen();

    virtual std::shared_ptr<MapLocationBased> createMapComponent() = 0;
    virtual void checkForDialogsAtLevelEnd([[maybe_unused]] int level) {} // after a win that finished no land
    // The way to other lands is closed while this one is brought up to date.
    virtual void setTravelEnabled([[maybe_unused]] bool isEnabled) {}

    virtual void playerChanged(); // somebody has logged in or out

    void beginShowing() override;
    void endShowing() override;
    void assignView() override;
    void unassignView() override;
    void onShowComplete() override;
    void placeParts() override;

    Point window() const; // its size, as the view measures it

private:
    std::vector<std::string> additionalPackNames() override;
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; }
    void callShowStart() override;
    void buildMap();

    void placeButtons();
    void placeCornerImages();

    void followPlayer();
    void mapUpdated(const Json& answer);
    void updateAfterDialogs(bool isOpenNewLocation);

    void flyReward();
    void rewardLanded();
    Point homeOnStage() { return part("BtnHome").toGlobal({}); }

    TopPanel* _topPanel = nullptr;
    std::shared_ptr<Container> _mapPlace;
    std::shared_ptr<MapLocationBased> _map;

    std::optional<ChestReward> _reward; // until it has landed
    std::unique_ptr<FlyingResourceAnimator> _flight;
    Hold _dragHold, _rotationHold; // while it flies
};
