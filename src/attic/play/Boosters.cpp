/*
 * Works on the boosters from outside, through the gem model, the panel's buttons and the
 * controller. The panel functions go over the buttons in the panel's own order and change their
 * views in place, so the panel keeps its buttons throughout.
 */
#include "attic/play/Boosters.h"

#include "core/SystemManager.h"
#include "game/boosters/BoosterPanel.h"
#include "game/boosters/BoostersController.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/board/gems/MatchDataVO.h"

void laterBoosters::shotGun(const CellModel& cell) {
    // A cell without a gem, or with one of another kind, is left alone, as the cast then gives
    // null.
    if (auto* gun = dynamic_cast<BaseGunGemModel*>(cell.gem())) {
        MatchDataVO data;
        data.booster = MatchDataVO::Booster{.count = gun->getMaxChargeCount()};
        gun->matchMeBy(data);
    }
}

void laterBoosters::switchAt(BoosterPanel& panel, Point global) {
    constexpr double RESTART_SECONDS = 0.1;
    const SystemManager& system = *SystemManager::getInstance();
    for (const auto& button : panel.buttons())
        if (const auto& view = button->viewObject(); view->ownBounds().contains(view->toLocal(global))) {
            system.getController<BoostersController>()->cancelUsingBooster();
            // The new booster is used 0.1 seconds after the old one is cancelled. The button is
            // held weakly, so if it is gone by then nothing happens.
            system.clock().call(RESTART_SECONDS, [button = std::weak_ptr(button)] {
                if (const auto there = button.lock())
                    there->use();
            });
        }
}

void laterBoosters::rebuildInto(BoosterPanel& panel, const Container& places) {
    int number = 0;
    for (const auto& button : panel.buttons())
        if (const auto place = std::dynamic_pointer_cast<Container>(
                places.find("ContainerBooster_" + std::to_string(++number)))) {
            button->viewObject()->setPosition({});
            place->add(button->viewObject());
        }
}

void laterBoosters::resetHeight(BoosterPanel& panel) {
    if (!panel.buttons().empty())
        panel.buttons().front()->viewObject()->setY(0);
}
