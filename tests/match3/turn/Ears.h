// Hears everything that is said on a board: by the board, its goals, its boss, its cells and what stands in
// them, now or later.
#pragma once

#include "match3/board/GameFieldModel.h"
#include "match3/board/gems/BaseGunGemModel.h"
#include "match3/board/gems/GemModelGenerator.h"
#include "match3/board/level/BossLevelModel.h"

#include <functional>
#include <string_view>
#include <vector>

// Subscribes to the events of a whole board on construction and passes the name of each one heard
// to a single callback. Goals, cells and features are those present at that moment, while gems
// added later are picked up through the generator's event. The handlers keep a pointer to this
// object, so it must stay where it was built.
class Ears {
public:
    Ears(GameFieldModel& board, std::function<void(std::string_view event)> heard)
        : _heard(std::move(heard)) {
        using namespace BaseGameFieldEvent;
        hear(board, GAME_IS_LOST, GAME_IS_WON, GAME_NO_COMBINATIONS, MATCHED_COMBINATION,
             GAME_COUNT_UI_UPDATE, GAME_TOTALOBJECTIVE_CHANGE, GAME_ALL_OBJECTIVES_CHANGE_BY_LONG_FIELD,
             CASCADE_BEGIN, CASCADE_COMPLETE, START_COOLZUNT, PLATFORM_FLY_BEGIN, PLATFORM_FLY_COMPLETE);
        for (const ObjectivePtr& goal : board.objectives())
            hear(*goal, GAME_OBJECTIVE_CHANGE, GAME_COUNT_UI_UPDATE);
        if (BossLevelModel* boss = board.bossLevelModel())
            hear(*boss, BossEvent::COOLDOWN_CHANGED, BossEvent::DAMAGE_CHANGE, BossEvent::HEALTH_ADDED);
        for (CellModel* cell : board.cells()) {
            hear(*cell, CellEvent::CELL_COMES_INTO_CLOSED_AREA, CellEvent::CELL_LEAVES_CLOSED_AREA);
            for (const FeaturePtr& feature : cell->getFeatures())
                hear(*feature, CellFeatureEvent::COUNT_CHANGED, CellFeatureEvent::DESTROY_COMPLETE,
                     CellFeatureEvent::DOOR_WAS_OPENED, CellFeatureEvent::DOOR_WAS_CLOSED);
            if (cell->gem())
                hearGem(*cell->gem());
        }
        // A board without refills has no generator, and then no gem can arrive later.
        if (board.hasGemModelGenerator())
            _listeners.push_back(board.gemModelGenerator().on(
                GameFieldEvent::GAME_FIELD_GEM_ADDED, [this](const GameFieldEvent::Added& added) {
                    // The new gem is listened to before the callback runs, because the callback
                    // may leave the level there and then.
                    hearGem(*added.gem);
                    _heard(GameFieldEvent::GAME_FIELD_GEM_ADDED.name);
                }));
    }

private:
    template <class... Payloads> void hear(EventDispatcher& speaker, Event<Payloads>... events) {
        (_listeners.push_back(speaker.on(events, [this, events] { _heard(events.name); })), ...);
    }
    void hearGem(BaseGemModel& gem) {
        hear(gem, GemEvent::COUNT_CHANGE, GemEvent::TIMER_CHANGE, GemEvent::COLOR_CHANGE,
             GemEvent::CELL_FEATURE_AFFECT_CAHNGE, GemEvent::PIZZA_ROTATE, GemEvent::DOOR_COLOR_CHANGE,
             BaseGameFieldEvent::OPEN_DOORS, BaseGunGemModel::SHOOT, BaseGunGemModel::ROTATION_CHANGE,
             BaseGunGemModel::CHARGED);
    }

    std::function<void(std::string_view)> _heard;
    // Declared after the callback, so the listeners are destroyed before the function their
    // handlers use.
    std::vector<Listener> _listeners;
};
