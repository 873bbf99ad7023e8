// A level session around a guest's server that writes down what it is told, with levels made in the test.
#pragma once

#include "framework/TestFramework.h"
#include "game/GameController.h"
#include "game/LevelsModel.h"
#include "match3/turn/TQSwapGamePlayController.h"
#include "player/PlayerController.h"
#include "server/offline/MobileServerManager.h"

// Answers as the offline server does, so the tests see real replies as well as what was asked.
struct ListeningServer : MobileServerManager {
    ListeningServer() : MobileServerManager(MobileConfigVO{}) {}

    Json emulate(const std::string& method, const Json& parameters, SaveEditor& save) override {
        // Written down before the answer is made, so requests stand in the order they were asked.
        requests.emplace_back(method, parameters);
        return MobileServerManager::emulate(method, parameters, save);
    }

    std::vector<std::pair<std::string, Json>> requests;
};

struct TestGame : TestFramework {
    TestGame() {
        server = std::make_shared<ListeningServer>();
        systemManager.registerController<MobileServerManager>(server);
        systemManager.registerController(std::make_shared<ServerConnection>(server));
        systemManager.registerController(std::make_shared<PlayerController>(systemManager));
        // One object is registered under two types, so whoever asks for ILevelModel sees the same
        // levels and progress as whoever asks for LevelsModel. A constructor that looks something
        // up can find only what was registered before it.
        const auto catalogue = std::make_shared<LevelsModel>(systemManager);
        systemManager.registerModel(catalogue);
        systemManager.registerModel<ILevelModel>(catalogue);
        systemManager.registerController(std::make_shared<GameScoreController>());
        systemManager.registerController(std::make_shared<TQSwapGamePlayController>(systemManager.clock()));
        systemManager.registerController(std::make_shared<GameController>(systemManager));
    }

    // A plain level of four rows and four columns without a lesson. Tests change or add keys on
    // the returned record before they hand it to readLevels.
    static Json level(int id, std::vector<int> scoreTargets = {100, 200, 300}) {
        const Json row = Json::array({1, 1, 1, 1}), gems = Json::array({{}, {}, {}, {}});
        return {{"id", id},
                {"levelType", 0},
                {"count", 20},
                {"scoreTargets", scoreTargets},
                {"chances", {1, 1, 1, 1, 0, 0}},
                {"entityTypes", {0, 1, 2, 3}},
                {"cells", {row, row, row, row}},
                {"entities", {gems, gems, gems, gems}},
                {"objectives", {{{"type", 0}, {"requirementCount", 5}}}}};
    }

    // Takes either a bare list of levels or an object with "levels" and "additionalLevels". The
    // file has to be in the pack under "levels" before the model reads it.
    void readLevels(Json file) {
        resources().setUndisposablePacks({"Levels"});
        levelsPack = resources().getAssetManagerByPackName("Levels");
        levelsPack->addObject("levels", std::move(file));
        levels().readLevels();
    }

    LevelsModel& levels() { return *systemManager.getModel<LevelsModel>(); }
    GameController& game() { return *systemManager.getController<GameController>(); }
    ServerConnection& connection() { return *systemManager.getController<ServerConnection>(); }

    std::shared_ptr<ListeningServer> server;
    Pack levelsPack;
};
