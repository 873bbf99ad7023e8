/*
 * Checks that damaged or lost assets are restored without mixing versions. The game is installed
 * as "old" while the server offers "new"; each start() is a complete session on the same folder
 * and tells the age it ends up with. Files are harmed between sessions or in the middle of one,
 * and the age in the files shows where the replacement came from.
 */
#include "AssetServer.h"

struct Repair : testing::Test {
    Repair() {
        AssetServer::install(root.path, "old");
        assets.publish("new");
    }
    std::string start() { return GameStart(root.path, &assets).run().age(); }

    TemporaryFolder root;
    AssetServer assets;
};

TEST_F(Repair, WhatIsLostIsFetchedAgainThoughTheVersionIsTheSame) {
    // An assertion, because the files removed next exist in their new form only if this update
    // worked.
    ASSERT_EQ(start(), "new");
    for (const char* name : {"Popups/Popups.json", "en.json"})
        std::filesystem::remove(root.path / "storage/assets/AND_HD" / name);
    EXPECT_EQ(start(), "new");
}

TEST_F(Repair, ALoginPageNeverBecomesALanguage) {
    // One unusable file holds back the whole update, so the age stays "old" until the server is
    // put right.
    assets.server.answer("/AND_HD/en.json", {.body = "<html>Please log in first</html>"});
    EXPECT_EQ(start(), "old");
    assets.publish("new");
    EXPECT_EQ(start(), "new");
}

TEST_F(Repair, ADamagedPackIsMadeAnewAsAWhole) {
    const auto damage = [&](const char* name) {
        std::ofstream(root.path / "storage/assets/AND_HD" / name) << "{\"age";
    };
    // What the pack says at the first and at the second visit to its screen.
    const auto visit = [&](const AssetServer* server) {
        // The damage is done after run(), so the checks at the start cannot mend it and loading
        // the pack has to deal with it.
        GameStart game(root.path, server);
        game.run();
        for (const char* name : {"Popups/Popups.json", "en.json"})
            damage(name);
        std::string ages;
        for (int visits = 0; visits < 2; visits++) {
            AssetManagerExt popups("Popups");
            popups.enqueue("assets/AND_HD/Popups/");
            popups.enqueue("assets/AND_HD/en.json");
            popups.load();
            game.load(1.5);
            // Each visit adds two entries, one for the pack's file and one for the language, so
            // two visits make "oldoldoldold" or, with nothing readable, "----".
            for (const char* name : {"Popups", "en"})
                ages += popups.getObject(name) ? (*popups.getObject(name))["age"].get<std::string>() : "-";
        }
        return ages;
    };
    EXPECT_EQ(visit(nullptr), "oldoldoldold") << "copied from what came with the game";
    // This start brings the storage to "new", so the installed "old" files no longer match it in
    // the next visit.
    EXPECT_EQ(start(), "new");
    EXPECT_EQ(visit(&assets), "----") << "the older file would not fit to the others of its pack";
    EXPECT_EQ(start(), "new");
}

TEST_F(Repair, ALostFileIsBackWhenItsPackIsLoaded) {
    GameStart game(root.path);
    game.run();
    // The file vanishes while the game runs and there is no server, so only the installed copy can
    // replace it.
    std::filesystem::remove(root.path / "storage/assets/AND_HD/Popups/Popups.json");
    AssetManagerExt popups("Popups");
    popups.enqueue("assets/AND_HD/Popups/");
    popups.load();
    game.load();
    EXPECT_TRUE(popups.getObject("Popups"));
}

TEST_F(Repair, AnEmptiedPackIsFetchedAgain) {
    ASSERT_EQ(start(), "new");
    std::filesystem::remove_all(root.path / "storage/assets/AND_HD/Popups");
    // The folder exists again but is empty, so a look at the folder alone would miss the loss.
    std::filesystem::create_directory(root.path / "storage/assets/AND_HD/Popups");
    EXPECT_EQ(start(), "new");
}
