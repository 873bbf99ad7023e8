// A game with a player in it, as support asks for them, and a web server.
#pragma once

#include "game/TestGame.h"
#include "services/MobileController.h"
#include "support/Support.h"
#include "tools/TestServer.h"

struct TestSupport : TestGame {
    TestSupport() {
        systemManager.registerController(std::make_shared<MobileController>(systemManager));
        systemManager.registerController(std::make_shared<Support>(systemManager, "header"));
    }

    TestServer web;
};
