/*
 * Scrolls a map location towards its target, which is the chest or the point of the level that
 * levelToLookAt picks. The target is looked up by name in the location's view, its x is compared
 * with two limits, and the resulting offset goes to the DragAndMove. Nothing is scrolled when the
 * view, the entry or the target is missing.
 */
#include "attic/map/Positioning.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "framework/layouts/GUIUtil.h"
#include "framework/layouts/ResizeManager.h"
#include "game/GameController.h"
#include "map/DragAndMove.h"
#include "map/MapController.h"
#include "map/SubLocationMap.h"
#include "player/PlayerController.h"

// In the latest location this is the player's level, capped by the final one. Elsewhere it is the
// level played last if it lies there, else the first: with levels 11 to 20, 15 stays 15 but 25
// gives 11.
static int levelToLookAt(int index, const LocationVO& entry) {
    const SystemManager& systemManager = *SystemManager::getInstance();
    auto& map = *systemManager.getController<MapController>();
    if (index == map.getLatestLocationIndex())
        return std::min(systemManager.getController<PlayerController>()->mePlayerModel().level(),
                        map.modelLocations().finalLevel());
    const int last = systemManager.getController<GameController>()->lastLevelPlayed();
    return last >= entry.from && last <= entry.to ? last : entry.from;
}

void positioningScreen(const SubLocationMap& location, DragAndMove& drag, bool isAfterLogin,
                       bool isForChest) {
    const SystemManager& systemManager = *SystemManager::getInstance();
    const int index = location.idLocation;
    const auto& entries = systemManager.getController<MapController>()->modelLocations().locations();
    if (entries.empty())
        Log::error(SubLocationMap::LOG, &location, "locationData error", "_idLocation", index);
    const auto& land = location.viewObject();
    // An empty list ends here too, since no index fits it.
    if (!land || index < 0 || index >= std::ssize(entries))
        return;
    const LocationVO& entry = entries[index];
    const auto target =
        GUIUtil::getChildByPath(isForChest ? "ChestLocation" + std::to_string(index + 1)
                                           : "Points.Point_" + std::to_string(levelToLookAt(index, entry)),
                                land.get());
    if (!target)
        return;

    // Between `left` and `right` the target can stand in the middle of the window.
    const ResizeManager& window = *systemManager.resizeManager();
    const int half = static_cast<int>(window.stageWidth()) / 2;
    const float width = land->width();
    // With a window 1000 wide, entry.x 0 and a land as high as the stage, left is 500. A land 3000
    // wide then has right at 2500, and a target 40 wide at 1200 gives 1200 - 500 + 20 = 720.
    const float left = std::trunc(static_cast<float>(entry.x + half) * land->height() / window.stageHeight());
    const float right = std::trunc(width - left);
    float x = isForChest ? target->x() : target->toGlobal({}).x;
    if (isAfterLogin)
        x *= window.appScale();

    float offset = width - left;
    if (x < left)
        offset = static_cast<float>(entry.x);
    else if (x > left && x < right)
        offset = x - left + target->width() / 2;
    drag.setViewXPosition(static_cast<int>(offset), isAfterLogin);
}
