/*
 * Decides which land the map shows and announces it with SHOW_LOCATION; the drawing is left to
 * those who listen. The state is the index of the land shown and the index picked by hand, where
 * -1 means no pick. Requests pass through showLocationSafely, which clamps the index, and then
 * showLocation, which drops a request for the land already shown. A change of the player forgets
 * the pick, and news from the assets helper refills the list or shows the latest land.
 */
#include "map/MapController.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "game/LevelsModel.h"
#include "hud/dialogs/SystemDialogs.h"
#include "map/MapBranchesModel.h"
#include "map/MobileBackloadAssetsHelper.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "services/MobileController.h"

#include <algorithm>

MapController::MapController(SystemManager& systemManager) : _systemManager(systemManager) {
    if (auto* players = systemManager.getController<PlayerController>())
        _listeners.push_back(players->on(PlayerController::PLAYER_CHANGED, [this] { forgetChoice(); }));
    // Without the helper nothing here fills the list of locations.
    auto* helper = systemManager.getController<MobileBackloadAssetsHelper>();
    if (!helper)
        return;
    _listeners.push_back(helper->on(MobileBackloadAssetsHelper::UPDATE_LOCATIONS_INFO,
                                    [this](const Json& locations) { _locations.initList(locations); }));
    _listeners.push_back(helper->on(MobileBackloadAssetsHelper::UPDATE_LOCATIONS, [this] {
        // Set before the call, so that a land which is the right one already is not built again.
        noUpdateMapWhenLoadContentComplete = true;
        showLatestLocation();
    }));
}

LevelsModel& MapController::levels() const {
    return *_systemManager.getModel<LevelsModel>();
}

MePlayerModel& MapController::player() const {
    return _systemManager.getController<PlayerController>()->mePlayerModel();
}

bool MapController::isBeyondBaseContent() const {
    return MobileBackloadAssetsHelper::isBeyond(player().level());
}

// Locations

void MapController::showLocation(int location, bool isForChest) {
    if (location == _currentLocationId)
        return;
    // Stored before the event goes out, so a listener that asks for currentLocationId gets the new
    // one.
    _currentLocationId = location;
    submitStars();
    dispatch(SHOW_LOCATION, {location, isForChest});
}

void MapController::showLocationSafely(int location, bool isForChest) {
    // The inner max keeps the upper bound at 0 for an empty list, since clamp needs bounds in
    // order. With five lands, 7 becomes 4 and -1 becomes 0.
    location = std::clamp(location, 0, std::max(0, _locations.maxLocation() - 1));
    Log::log(LOG, this, "showLocationSafely. nextLocationId", location);
    showLocation(location, isForChest);
}

void MapController::setLastSelectedLocation(int location, const char* why) {
    _lastSelectedLocation = location;
    Log::log(LOG, this, why + std::string("_lastSelectedLocation"), location);
}

void MapController::showNextLocation() {
    // With only the base content in use, a step past its last land offers the download dialog
    // instead and leaves the pick as it was.
    if (MobileBackloadAssetsUpdater::isBaseContentUsed() &&
        _currentLocationId + 1 >= MobileBackloadAssetsHelper::landCount())
        return void(_systemManager.dialogManager()->show(LoadOriginContent{}));
    // Steps count from the land shown, not from the earlier pick.
    setLastSelectedLocation(_currentLocationId + 1, "showNextLocation. ");
    showLocationSafely(_lastSelectedLocation, false);
}

void MapController::showPreviousLocation() {
    setLastSelectedLocation(_currentLocationId - 1, "showPreviousLocation. ");
    showLocationSafely(_lastSelectedLocation, false);
}

void MapController::finishedLocation() {
    // Without a pick there is nothing to move on: the map follows the player's level by itself.
    if (_lastSelectedLocation != -1)
        setLastSelectedLocation(_lastSelectedLocation + 1);
}

bool MapController::hasOpenedLocation() const {
    const int level = player().level();
    // Both must hold: the last win unlocked the level the player has now, and that level is the
    // first of its location.
    return levels().unlockLevel == level && _locations.beginsLocation(level);
}

int MapController::getLatestLocationIndex() const {
    return getLocationIndexByLevel(player().level());
}

int MapController::calculateLocationID() const {
    return _lastSelectedLocation != -1 ? _lastSelectedLocation : getLatestLocationIndex();
}

void MapController::showLatestLocation() {
    // The target must be chosen before _currentLocationId is reset, because chooseLocation may
    // answer with the land shown now.
    const int target = chooseLocation();
    // The flag counts for one call. Without it the index becomes -1, which no clamped target
    // equals, so showLocation can't drop the request and the land is built anew.
    if (!std::exchange(noUpdateMapWhenLoadContentComplete, false))
        _currentLocationId = -1;
    showLocationSafely(target, false);
}

// The order of the cases is their rank: a win on a secret path comes before the limit of the
// installed lands, and that before the pick by hand.
int MapController::chooseLocation() {
    const int unlocked = levels().unlockLevel;
    if (unlocked > LevelsModel::MIN_LEVEL && unlocked < LevelsModel::MIN_BONUS_LOCATION_LEVEL)
        return MapBranchesModel::branchOf(unlocked) - 1;
    // Where the player's own land is not installed yet, the map stays with one that is.
    if (isBeyondBaseContent())
        return _currentLocationId > 0 ? _currentLocationId : MobileBackloadAssetsHelper::landCount() - 1;
    // Once the full content is in use, a pick of the first land no longer holds and the map goes
    // to the player's own.
    if (!MobileBackloadAssetsUpdater::isBaseContentUsed() && _lastSelectedLocation == 0)
        forgetChoice();
    return calculateLocationID();
}

// The leaderboard of the phone's games service gets the sum of all stars whenever it has grown.
void MapController::submitStars() {
    int stars = 0;
    for (const LevelInfoVO& level : levels().passedLevelVOVec())
        stars += level.stars;
    // Sums that are equal or lower are not sent: after 41 stars, 41 again does nothing and 44 is
    // submitted. As the count starts at 0, a player without stars submits nothing.
    if (stars <= _lastStarsCount)
        return;
    _lastStarsCount = stars;
    if (auto* mobile = _systemManager.getController<MobileController>())
        mobile->mobile().gameService().submitScore(stars);
}

// Levels

void MapController::mapPointSelected(int level) {
    // A type of -1 marks a level that doesn't exist, for which no dialog can be made.
    if (levels().getLevelTypeById(level) == -1)
        return Log::error(LOG, this, "there is no level", level);
    _systemManager.dialogManager()->show(levels().entryDialogOf(level));
}

void MapController::goToHomeLocation() {
    _systemManager.screenManager()->show(Home{});
}
