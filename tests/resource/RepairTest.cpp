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
    ASSERT_EQ(start(), "new");
    for (const char* name : {"Popups/Popups.json", "en.json"})
        std::filesystem::remove(root.path / "storage/assets/AND_HD" / name);
    EXPECT_EQ(start(), "new");
}

TEST_F(Repair, ALoginPageNeverBecomesALanguage) {
    assets.server.answer("/AND_HD/en.json", {.body = "<html>Please log in first</html>"});
    EXPECT_EQ(start(), "old");
    assets.publish("new");
    EXPECT_EQ(start(), "new");
}
