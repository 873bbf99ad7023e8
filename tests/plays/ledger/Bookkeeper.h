// The robot on the start screen, with what the ledger's deeds and disturbances need.
#pragma once

#include "app/Robot.h"
#include "plays/ledger/Belongings.h"
#include "services/MobileController.h"
#include "shop/ShopController.h"

struct Bookkeeper : Robot {
    using Robot::Robot;

    ShopController& shop() { return *system().getController<ShopController>(); }
    GameController& game() { return *system().getController<GameController>(); }
    Mobile& mobile() { return system().getController<MobileController>()->mobile(); }

    // Time without anybody to watch: in longer steps.
    void rest(double seconds) {
        for (; seconds > 0; seconds -= 0.1)
            step(0.1);
    }
    // False when it doesn't come to that.
    bool waitFor(const std::function<bool()>& condition, double most = 60) {
        for (; !condition() && most > 0; most -= 0.1)
            step(0.1);
        return condition();
    }

    Sums onPhone() { return belongingsIn(server().getGameSaveData()); }
    Sums atServer() { return belongingsIn(onServer()["save"]); }
    bool isAllTold() { return !server().getOfflineSave().contains("entries"); }
    bool isOrderOpen() {
        bool isOpen = false;
        machine.phone.services.purchases->loadOpenPurchases(
            [&](const auto& purchases) { isOpen = !purchases.empty(); });
        return isOpen;
    }

    // In a level, from its first moment on.
    void enter(int id) {
        game().startGame(id);
        until("the level is there", [&] { return level() && level()->board() && isResting(); });
    }
    // Buys whatever the store's sheet shows, if it comes to that.
    void payInStore() {
        if (waitFor([this] { return find(*stage, "BtnRehearsalBuy") != nullptr; }, 5))
            press("BtnRehearsalBuy");
    }
};
