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

    // "fb", "vk", or "no" for the guest.
    void playAs(const std::string& network) {
        const auto isPlaying = [&] { return server().socialNetworkCodeAuthorized() == network; };
        if (network == "no" && !isPlaying())
            mobile().socialLogOut();
        else // which another login may hold up
            waitFor([&] { return isPlaying() || mobile().socialLogIn(network); });
        until("the other one plays", isPlaying);
        rest(1);
    }

    // What the accounts of this phone have, as the phone and as the server see it.
    Sums onPhone(const std::string& network = "fb") {
        if (server().player().network == network)
            return belongingsIn(server().getGameSaveData());
        const Json& save = server().offlineGameModel().loadSave(network);
        return save.contains("profile") ? belongingsIn(save) : atServer(network); // which tells a new phone
    }
    Sums atServer(const std::string& network = "fb") {
        const std::string id = network == "no" ? machine.phone.facts.deviceId : backstage().user();
        Json save = backstage().players().record(id, network)["save"];
        if (save.contains("profile")) // its answers count the lives that have come back
            SaveEditor(save, {backstage::serverTime(), AppConfig::lifeRecover(), Json::array()}).countLives();
        return belongingsIn(save);
    }
    bool isAllTold() { return !server().getOfflineSave().contains("entries"); }

    // Of whoever plays, on the phone and on the server.
    void changeAll(const std::function<void(Json& save)>& change) {
        if (isLoggedIn()) {
            changeOnServer([&](Json& record) { change(record["save"]); });
            return reload();
        }
        Json save = server().getOfflineSave();
        change(save);
        changeSave(save);
        system().getController<ServerConnection>()->dispatchSections(server().getGameSaveData());
    }
    void reload() {
        bool isDone = false;
        server().authorizeAgain(mobile().socialManager().login().friendIDs, [&] { isDone = true; });
        until("the server has told all", [&] { return isDone; });
    }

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
