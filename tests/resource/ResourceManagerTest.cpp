/*
 * Checks how ResourceManager shares packs between holders and how it preloads the ones needed at
 * the start. Packs are counted by their holders: asking again for a held name gives the same
 * loader, and the last release unloads it unless the pack was declared undisposable. The Preload
 * fixture adds installed files and listeners that record steps, progress and completion.
 */
#include "TestResource.h"
#include "platform/display/Texture.h"

struct Packs : testing::Test, TestResource {
    // Each pack holds one file with its own name, so getObject("Common") tells whether that pack
    // was loaded along.
    Packs() {
        for (std::string name : {"Popups", "Common", "Map", "Heroes"})
            store(name + "/" + name + ".json", "{}");
    }
    ~Packs() override { resources.dispose(); }

    Pack get(const std::string& name, const std::vector<std::string>& additional = {}) {
        return resources.getAssetManagerByPackName(name, additional);
    }
    ResourceManager resources;
};

TEST_F(Packs, StayForAsLongAsSomebodyHoldsThem) {
    EXPECT_EQ(get(""), nullptr);
    Pack first = get("Map"), second = get("Map", {"Common"});
    // The second request gets the same loader, and its additional "Common" is ignored because the
    // first holder had named none.
    EXPECT_EQ(first.get(), second.get());
    EXPECT_EQ(resources.holderCount("Map"), 2);
    first->load();
    load();
    EXPECT_EQ(first->getObject("Common"), nullptr) << "only the first holder says what belongs to it";

    first.reset();
    EXPECT_TRUE(second->isLoaded());
    second.reset();
    EXPECT_EQ(resources.holderCount("Map"), 0);
    // The pack asked for here is held only until the end of the statement, so the next request is
    // again a first holder and may name "Common".
    EXPECT_FALSE(get("Map")->isLoaded());

    Pack map = get("Map", {"Common"});
    map->load();
    load();
    EXPECT_NE(map->getObject("Common"), nullptr);
}

TEST_F(Packs, OfEveryDayNeverLeave) {
    resources.setUndisposablePacks({"Popups", "Common"});
    Pack popups = get("Popups", {"Common", "Heroes"});
    // The bare pointer does not hold the pack; it only serves to recognize the same loader after
    // the release.
    AssetManagerExt* loader = popups.get();
    // Nobody has called load() on the pack itself, yet it must be loaded once the reading is over.
    load();
    EXPECT_TRUE(popups->isLoaded());
    EXPECT_NE(popups->getObject("Heroes"), nullptr);

    popups.reset();
    popups = get("Popups");
    EXPECT_EQ(popups.get(), loader);
    EXPECT_TRUE(popups->isLoaded());
    EXPECT_NE(popups->getObject("Common"), nullptr);
    EXPECT_EQ(popups->getObject("Heroes"), nullptr) << "it is no pack of every day";

    resources.removeUndisposablePacks({"Popups"});
    // Once it is off the list, the last release unloads the pack like any other.
    popups.reset();
    EXPECT_FALSE(get("Popups")->isLoaded());
}

TEST_F(Packs, CountEachLoadingModelOnce) {
    // Three starts name two different models, so after one completion a single one is left.
    for (const TypeKey model : {TypeKey::of<int>(), TypeKey::of<int>(), TypeKey::of<char>()})
        resources.onModelLoadStart(model);
    resources.onModelLoadComplete(TypeKey::of<int>());
    EXPECT_EQ(resources.loadingModelCount(), 1);
}

struct Preload : Packs {
    Preload() {
        resources.loadRootPathURL = "app-storage:/assets/";
        // The empty name and the second "Map" must neither stop the preload nor upset its
        // progress.
        resources.preloadAssetPackNameArray = {{"Translate"}, {"Map", {"Common"}}, {""}, {"Map"}};
        // The entry "broken" is a number instead of a list of files, and the preload has to get
        // past it.
        install("resource.json", R"({"Translate": ["de.json", "en.json"], "broken": 3})");
        install("de.json", R"({"play": "Spielen"})");
        install("en.json", R"({"play": "Play"})");
        stepListener = resources.on(ResourceManager::START_STEP, [&](const std::string& label) {
            // Only the part before a slash is kept; a label without one is taken whole.
            steps += label.substr(0, label.find('/')) + " ";
        });
        completeListener = resources.on(ResourceManager::PRELOAD_COMPLETE, [&] { completed++; });
        progressListener = resources.on(ResourceManager::PRELOAD_PROGRESS, [&](double ratio) {
            // No ratio may be reported twice in a row. The start value of -1 lets a first ratio of
            // 0 pass.
            EXPECT_NE(ratio, progress);
            progress = ratio;
        });
    }
    std::string steps;
    int completed = 0;
    double progress = -1;
    Listener stepListener, completeListener, progressListener;
};

TEST_F(Preload, LoadsWhatEveryScreenNeeds) {
    resources.preload();
    // A second call during the preload must not lead to a second completion.
    resources.preload();
    load(0.2);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(progress, 1);
    EXPECT_EQ(steps, "START-STEP-8 START-STEP-9 START-STEP-10 START-STEP-11 START-STEP-12 START-STEP-13 ");
    EXPECT_EQ((*get("Translate")->getObject("de"))["play"], "Spielen");
    EXPECT_TRUE(get("Map")->isLoaded());
    EXPECT_TRUE(resources.isAssetPackNameAvailable("Translate"));
    // Only Translate is listed in resource.json; Map can be loaded but does not count as available
    // by name.
    EXPECT_FALSE(resources.isAssetPackNameAvailable("Map"));
    EXPECT_EQ(resources.generateFullAssetURL("de.json"), "app-storage:/assets/AND_HD/de.json");
}

TEST_F(Preload, EndsAlsoWhereThereIsNothing) {
    // Both places are emptied, the installed files and the stored ones, so the preload finds
    // nothing to read.
    std::filesystem::remove_all(machine.install.root());
    machine.storage.remove("assets");
    resources.preload();
    load(0.2);
    EXPECT_EQ(completed, 1);
}
