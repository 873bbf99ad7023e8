/*
 * Leads each land from loading to being centred in view. Making a land's component sets LOADING;
 * when its second half is created, the map either centres at once or waits BEHIND_CURTAIN until
 * the Curtain has hidden. Only in CENTRED does a resize centre the land again, or the end of a
 * drag move the air ship.
 */
#include "features/lobby/LobbyMap.h"

#include "core/config/Device.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/ResizeManager.h"
#include "hud/dialogs/Curtain.h"
#include "map/LocationMap.h"
#include "services/CurrentMobile.h"

void LobbyMap::assignView() {
    keep(dialogManager()->on(DialogConstants::HIDE_COMPLETE, [this](const Dialog* dialog) {
        if (_state == State::BEHIND_CURTAIN && dialog->request().type() == TypeKey::of<Curtain>())
            centre(true);
    }));
    Mobile& mobile = ::mobile();
    if (mobile.socialManager().isNoSocialNetwork())
        keep(mobile.on(SocialManager::INITIALIZED, [this] {
            if (land())
                land()->bringIntoView(drag());
        }));
    MapLocationBased::assignView();
}

LocationMap* LobbyMap::land() const {
    // The cast holds because createLocationMapComponent makes nothing but LocationMap. The result
    // is null while there is no land, so callers check it.
    return static_cast<LocationMap*>(currentLocation());
}

std::shared_ptr<SubLocationMap> LobbyMap::createLocationMapComponent(const MapController::Shown& shown) {
    const auto location = makeComponent<LocationMap>(shown.location);
    _state = State::LOADING;
    _isForChest = shown.forChest;
    // Each member holds the listener of one land, so making the next land replaces the listeners
    // of the one before.
    _secondHalfListener = location->on(LocationMap::CREATE_SECOND_PART_MAP, [this] {
        if (dialogManager()->checkShowing<Curtain>())
            _state = State::BEHIND_CURTAIN;
        else
            centre(true);
    });
    _rewardListener = location->on(LocationMap::SHOW_FLYING_RESOURCES, [this](const ChestReward& reward) {
        dispatch(SHOW_FLYING_RESOURCES, reward);
    });
    return location;
}

void LobbyMap::centre(bool isAnimated) {
    _state = State::CENTRED;
    // The base version is named on purpose: the state is already CENTRED, so this class's own
    // onAppResize would call centre again without end.
    MapLocationBased::onAppResize();
    if (land())
        showAirShip(land()->centre(drag(), _isForChest, isAnimated));
}

void LobbyMap::onAppResize() {
    if (_state == State::CENTRED)
        centre(false);
    else
        MapLocationBased::onAppResize();
    if (const auto mouth = land() ? land()->chestMouth() : std::nullopt)
        dispatch(RESIZE_FLYING_RESOURCES, *mouth);
}

void LobbyMap::dragged() {
    // A finger that moves the map no further still chooses a level.
    if (drag().dragDistance() > DragAndMove::TAP_REACH * Device::qualityCoeff())
        ignoreTap();
}

void LobbyMap::dragStopped(Point offset) {
    MapLocationBased::dragStopped(offset);
    // The map's offset is turned into the left edge of what is seen: a map moved to -300 shows the
    // land from 300 on.
    if (land() && _state == State::CENTRED)
        showAirShip(-offset.x);
}

void LobbyMap::showAirShip(float offset) {
    // Dividing by the scale turns stage width into the land's own units: a stage 1000 wide at
    // scale 0.5 shows 2000 of them.
    const float width = static_cast<float>(resizeManager()->stageWidth()) / viewObject()->scaleX();
    land()->showAirShip({offset, 0, width, land()->size().height});
}
