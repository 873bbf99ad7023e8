/*
 * Decides by the player's level which boosters are open and hands out those that the present level
 * has opened. checkForOpenedBooster picks them from the shop's items, gives them through the
 * server, reports the first to the statistics and then asks for the dialog that announces them.
 */
#include "game/boosters/NewBoosters.h"

#include "core/SystemManager.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/texts/LanguageManager.h"
#include "game/boosters/BoosterModel.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "server/GameServerManager.h"
#include "server/ServerConnection.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace NewBoosters {

static int playersLevel(const SystemManager& systemManager) {
    return systemManager.getController<PlayerController>()->mePlayerModel().level();
}

static GameServerManager& serverOf(const SystemManager& systemManager) {
    return systemManager.getController<ServerConnection>()->gameServerManager();
}

bool isOpen(const SystemManager& systemManager, const StuffItemVO& booster) {
    // The limit itself is still closed: with a minPlayerLevel of 5 the booster opens at level 6.
    return playersLevel(systemManager) > booster.minPlayerLevel;
}

void checkForOpenedBooster(SystemManager& systemManager, const StuffShopModel::Items& boosters) {
    const int level = playersLevel(systemManager);
    std::vector<StuffItem> opened;
    // Matches only the first level at which isOpen holds: for a minPlayerLevel of 5 that is 6, and
    // no longer 7.
    for (const StuffItem& booster : boosters)
        if (level == booster->minPlayerLevel + 1)
            opened.push_back(booster);
    if (opened.empty())
        return;
    updateCountForOpenedBoosters(systemManager, opened);
    const StuffItem first = opened.front();
    const BoosterTypes::Booster* known = BoosterTypes::findByKey(first->name);
    Statistics::track(
        StatisticsEvents::FEATURE_UNLOCKED,
        {{"userLevel", level},
         {"userXP", 0},
         {"featureType", "BOOSTER"},
         {"featureID", "BOOSTER_" + std::to_string(first->id)},
         {"featureName", known ? systemManager.languageManager()->get(known->name) : "UNDEFINED"},
         {"unlockReason", "LEVEL_REACHED"}});
    // `first` is a copy and outlives the erasing. The dialog gets it apart from the others, which
    // may be none.
    opened.erase(opened.begin());
    systemManager.dialogManager()->show(BoosterDiscovered{first, std::move(opened), level});
}

void updateCountForOpenedBoosters(const SystemManager& systemManager,
                                  const std::vector<StuffItem>& boosters) {
    // The key depends on the id alone, as in "opened-booster-12", so a repeated call names the
    // same present.
    for (const StuffItem& booster : boosters)
        serverOf(systemManager).give("opened-booster-" + std::to_string(booster->id), [&](SaveEditor& save) {
            save.addBoosters(booster->id, booster->buingCount);
        });
}

}
