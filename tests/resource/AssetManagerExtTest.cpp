/*
 * Writes small packs of assets into a test folder, loads them through an AssetManagerExt and
 * checks what can be found by name, who is called back and what becomes of broken files. A manager
 * is made, its folder is queued, and its own load only begins the work; the load inherited by the
 * fixture then lets it go on, for a given time where the test cares about it. Callbacks leave
 * their names in one shared list, so that their number and order can be compared.
 */
#include "resource/AssetManagerExt.h"

#include "TestResource.h"
#include "platform/basics/Codec.h"
#include "platform/display/Image.h"
#include "platform/display/Texture.h"
#include "tools/SilentWav.h"
#include "tools/StageForTests.h"
#include "tools/TestArchive.h"
#include "tools/TestServer.h"

struct AssetPack : testing::Test, TestResource {
    // Queues the folder without loading it, so that a test can add listeners, children or further
    // files first.
    std::shared_ptr<AssetManagerExt> pack(const std::string& name) {
        auto pack = std::make_shared<AssetManagerExt>(name);
        pack->enqueue(PACKS + name + "/");
        return pack;
    }
    // Returns the manager whether or not everything went well, so a test that depends on it has to
    // ask isLoaded itself.
    std::shared_ptr<AssetManagerExt> loaded(const std::string& name) {
        auto made = pack(name);
        made->load();
        load();
        return made;
    }
    std::function<void()> call(const std::string& who) {
        // Keeps its own copy of the name but points to the fixture, so it may be called at any
        // time until the test ends.
        return [this, who] { calls.push_back(who); };
    }
    std::vector<std::string> calls;
};

TEST_F(AssetPack, HoldsItsFilesByTheirNames) {
    store("Popups/Popups.png", picture(20, 10));
    // The numbers are x, y, width and height: Bow is 16 by 8 at (4, 2), which just fits into the
    // picture of 20 by 10.
    store("Popups/Popups.xml", atlas("Bow", 4, 2, 16, 8));
    store("Popups/Popups.json", R"({"c": [{"name": "PopupExit", "x": 7}]})");
    store("Popups/parts/note.txt", "hello");
    auto popups = loaded("Popups");

    ASSERT_TRUE(popups->isLoaded());
    EXPECT_EQ(popups->getTexture("Popups")->width(), 20);
    EXPECT_EQ(popups->getTexture("Bow")->width(), 16);
    EXPECT_EQ(popups->getTextureAtlas("Popups")->texture("Bow")->height(), 8);
    EXPECT_EQ(popups->getTextureNames(), (std::vector<std::string>{"Bow", "Popups"}));
    EXPECT_EQ(popups->getImage("Bow")->width(), 16);
    // The part before the dot is the file, the part after it the name of an entry in that file's
    // "c" list.
    EXPECT_EQ((*popups->getObject("Popups.PopupExit"))["x"], 7);
    EXPECT_EQ(ByteView(*popups->getByteArray("note")).text(), "hello");

    // A name with a dot gives an empty object where the file is unknown, so callers can read on; a
    // name without one gives null.
    EXPECT_TRUE(popups->getObject("Nobody.PopupExit")->empty());
    EXPECT_EQ(popups->getObject("Nobody"), nullptr);
    EXPECT_EQ(popups->getImage("Nobody"), nullptr);
    EXPECT_EQ(popups->getFrameAnimation("Nobody"), nullptr);
}

TEST_F(AssetPack, ListsItsDocumentsAndForgetsWhatIsTakenOut) {
    store("Popups/Popups.png", picture(20, 10));
    store("Popups/Popups.xml", atlas("Bow", 4, 2, 16, 8));
    store("Popups/Popups.json", "{}");
    store("Popups/font.xml", "<font/>");
    const auto popups = loaded("Popups");
    // The argument is the beginning of a name.
    EXPECT_THAT(popups->getXmlNames("fo"), testing::ElementsAre("font"));
    EXPECT_THAT(popups->getXml("font"), testing::Pointee(std::string("<font/>")));
    EXPECT_EQ(popups->getXml("Nobody"), nullptr);

    // Both are looked up before they are removed, so that an answer remembered from the first
    // lookup would show up below.
    ASSERT_TRUE(popups->getTexture("Bow") && popups->getObject("Popups"));
    popups->removeTextureAtlas("Popups");
    popups->removeObject("Popups");
    EXPECT_EQ(popups->getTexture("Bow"), nullptr) << "also where it was asked for before";
    EXPECT_EQ(popups->getObject("Popups"), nullptr);
}

TEST_F(AssetPack, ListsItsOwnSoundsBeforeThoseBeneath) {
    for (const char* name : {"Popups/gem_win.mp3", "Popups/click.mp3", "Common/gem_fall.mp3"})
        store(name, silentWav());
    const auto popups = loaded("Popups");
    popups->addChildManager(loaded("Common"));
    // Sorted together, gem_fall would come first; the pack's own gem_win must lead. The click is
    // left out, as it doesn't begin with gem.
    EXPECT_THAT(popups->getSoundNames("gem"), testing::ElementsAre("gem_win", "gem_fall"));
}

TEST_F(AssetPack, ComesFromWhereTheGameWasInstalledUntilSomethingNewerIsKept) {
    install("Popups/Popups.json", R"({"age": "old"})");
    EXPECT_EQ((*loaded("Popups")->getObject("Popups"))["age"], "old");
    store("Popups/Popups.json", R"({"age": "new"})");
    EXPECT_EQ((*loaded("Popups")->getObject("Popups"))["age"], "new");
    // A folder that exists nowhere is an empty pack, and loading it still comes to an end.
    EXPECT_TRUE(loaded("Nowhere")->isLoaded());
}

TEST_F(AssetPack, CallsEveryoneWhoWaitsForItOnce) {
    store("Popups/a.json", "{}");
    auto popups = pack("Popups");
    popups->load(call("first"));
    // A second load during the first joins it instead of starting again.
    popups->load(call("second"));
    EXPECT_TRUE(popups->isLoading());
    EXPECT_TRUE(calls.empty());
    load();
    EXPECT_EQ(calls, (std::vector<std::string>{"first", "second"}));
    // The pack is loaded by now, so this is called at once, without another round of loading.
    popups->load(call("third"));
    EXPECT_EQ(calls.size(), 3u);
}

TEST_F(AssetPack, MayBeLetGoOfByWhoeverWaitedForIt) {
    store("Popups/a.json", "{}");
    auto popups = pack("Popups");
    // The first callback drops the test's own reference while the manager is still going through
    // its callbacks. The second must be called all the same, so the manager has to stay alive
    // until the round is over.
    popups->load([&] { popups.reset(); });
    popups->load(call("second"));
    load();
    EXPECT_EQ(popups, nullptr);
    EXPECT_EQ(calls.size(), 1u);

    popups = pack("Popups");
    popups->load(call("nobody"));
    // Purging during a load drops those who wait: nobody is never called, and the count stays at
    // 1.
    popups->purge();
    load();
    EXPECT_EQ(calls.size(), 1u);
}

TEST_F(AssetPack, WaitsForThePacksBeneathAndFindsWhatTheyHold) {
    store("Common/Bow.png", picture(3, 3));
    store("Common/Common.json", R"({"c": [{"name": "Box", "x": 1}]})");
    store("Popups/a.json", "{}");
    auto common = pack("Common"), popups = pack("Popups");
    popups->addChildManager(common);
    // Each manager is now beneath the other, so neither waiting nor searching may go round in this
    // circle for ever.
    common->addChildManager(popups); // dialogs of two packs may use each other's pictures
    common->load(call("common"));
    popups->load(call("popups"));
    load();
    EXPECT_EQ(calls.size(), 2u);
    EXPECT_EQ((*popups->getObject("Common.Box"))["x"], 1);
    // Nobody has this picture, so the search has to visit both packs and then stop.
    EXPECT_EQ(popups->getTexture("Nobody"), nullptr);

    auto bow = popups->getTexture("Bow");
    EXPECT_NE(bow, nullptr);
    popups->removeChildManager(common.get());
    EXPECT_EQ(popups->getTexture("Bow"), bow) << "what was shown once stays";
    common->dispose();
}

TEST_F(AssetPack, TriesABrokenFileOnceMoreAndDoesWithoutIt) {
    store("Popups/Bow.png", "no picture");
    store("Popups/half.json", "{\"c\": [");
    store("Popups/a.json", "{}");
    auto popups = pack("Popups");
    // Queued beside the folder, and found nowhere: the third way to fail after a broken picture
    // and broken JSON.
    popups->enqueue(std::string(PACKS) + "missing.json");
    std::vector<std::string> failed;
    auto remember = [&](const std::string& file) { failed.push_back(file); };
    Listener file = popups->on(AssetManagerExt::IO_ERROR, remember),
             json = popups->on(AssetManagerExt::PARSE_ERROR, remember);
    popups->load(call("loaded"));
    // After 0.9 seconds the second try is still to come, so the pack isn't complete; after 1.2
    // seconds in all it has given up and goes on without the files.
    load(0.9);
    EXPECT_TRUE(calls.empty());
    load(0.3);
    EXPECT_EQ(calls.size(), 1u);
    // Each file is reported once, although it was tried twice. A parse error gives the name of the
    // object, an IO error the path.
    EXPECT_THAT(failed, testing::UnorderedElementsAre("half", "assets/AND_HD/Popups/Bow.png",
                                                      "assets/AND_HD/missing.json"));
    EXPECT_NE(popups->getObject("a"), nullptr);
}

TEST_F(AssetPack, ExchangesWhatIsLoadedLaterAllAtOnce) {
    store("Map/Map.png", picture(8, 8));
    store("Map/Map.xml", atlas("Hill", 0, 0, 4, 4));
    store("Map/Map.json", R"({"age": "old"})");
    auto map = loaded("Map");
    // Nothing is queued, so this callback is never called; otherwise it would stand in the list
    // compared below.
    map->postLoad(call("nothing to load"));

    store("Map/Map.png", picture(16, 16));
    store("Map/Map.xml", atlas("Hill", 0, 0, 12, 12));
    store("Map/Map.json", R"({"age": "new"})");
    // The same folder is queued again after its files were replaced: Hill grows from 4 to 12 and
    // the age from old to new.
    map->postEnqueue(std::string(PACKS) + "Map/");
    map->postLoad(call("later"));
    auto told = map->on(AssetSource::POST_LOAD_COMPLETE, call("told"));
    // Goes on in the smallest steps and looks after each. Until the callback comes, both the
    // picture and the object must be the old ones, for a new picture with old data would be a
    // mixture.
    while (calls.empty()) {
        EXPECT_EQ(map->getTexture("Hill")->width(), 4);
        EXPECT_EQ((*map->getObject("Map"))["age"], "old");
        clock.advance(0);
    }
    // Listeners of the event hear of it before the callback of postLoad.
    EXPECT_EQ(calls, (std::vector<std::string>{"told", "later"}));
    EXPECT_EQ(map->getTexture("Hill")->width(), 12);
    EXPECT_EQ((*map->getObject("Map"))["age"], "new");
}

TEST_F(AssetPack, ReadsHiddenFilesHiddenOrPlain) {
    FileUtil::addFileNamesToEncode({"levels.json"});
    // The name is registered as hidden, yet its content may be encoded or plain; both must give
    // the same object.
    for (std::string text : {Base64Fast::encode(R"([{"id": 1}])"), std::string(R"([{"id": 1}])")}) {
        store("Levels/levels.json", text);
        auto levels = loaded("Levels");
        ASSERT_NE(levels->getObject("levels"), nullptr);
        EXPECT_EQ((*levels->getObject("levels"))[0]["id"], 1);
    }
}

TEST_F(AssetPack, TellsOfFilesThatAreDamaged) {
    store("Popups/Sheet.png", picture(8, 8));
    // Well-formed, but no atlas: such a page can arrive in place of a file.
    store("Popups/Sheet.xml", "<html>Please log in</html>");
    store("Popups/click.mp3", "no sound");
    const auto popups = pack("Popups");
    std::vector<std::string> damaged;
    const Listener listener =
        popups->on(AssetManagerExt::DAMAGED, [&](const std::string& path) { damaged.push_back(path); });
    popups->load();
    // Long enough for the second try, after which a file counts as damaged.
    load(1.2);
    EXPECT_THAT(damaged,
                testing::ElementsAre("assets/AND_HD/Popups/click.mp3", "assets/AND_HD/Popups/Sheet.xml"));
    EXPECT_FALSE(logged.has("IO error")) << "it is not verbose";
}

TEST_F(AssetPack, IsMendedWhereAnAtlasIsDamagedWithin) {
    for (const char* name : {"Popups/Popups.png", "Popups/Popups.xml"}) {
        const auto content = std::string_view(name).ends_with("png")
                                 ? picture(8, 8)
                                 : ByteView(atlas("Bow", 0, 0, 4, 4)).copy();
        store(name, content);
        // Whole copies lie in both places, so that the installed one can stand in for the stored
        // one.
        install(name, content);
    }
    const std::string list = R"({"version": 1, "content": {"AND_HD": [{"file": "Popups.zip", "ver": "1"}]}})";
    install("../version.json", list);
    store("../version.json", list);
    // Only the stored atlas is spoiled, with an x that is no number and a root that isn't closed.
    // Bow can therefore come only from the installed copy.
    store("Popups/Popups.xml", "<TextureAtlas><SubTexture name='Bow' x='one'/>");
    EXPECT_NE(loaded("Popups")->getTexture("Bow"), nullptr);
}

TEST_F(AssetPack, TakesItsTimeWhereADeveloperWantsIt) {
    store("Popups/a.json", "{}");
    // The flag is static and holds for all managers, so it has to be reset at the end or later
    // tests would be slowed down too.
    AssetManagerExt::isDebugLoad = true;
    const auto popups = pack("Popups");
    popups->load(call("loaded"));
    load(1.5);
    // After 1.5 seconds the object is there but the callback is held back; it comes by 2.5
    // seconds.
    EXPECT_TRUE(popups->getObject("a") && calls.empty());
    load(1);
    EXPECT_EQ(calls.size(), 1u);
    AssetManagerExt::isDebugLoad = false;
}

TEST_F(AssetPack, TakesNothingInWhileAPhoneHasTheGameInTheBackground) {
    machine.phone.facts.isWindow = false;
    StageForTests stage(64, 48);
    store("Popups/Bow.png", picture(4, 4));
    stage->setActive(false);
    const auto popups = loaded("Popups");
    EXPECT_FALSE(popups->isLoaded() || popups->getTexture("Bow"));
    // No further load follows, so becoming active must itself take in what was waiting.
    stage->setActive(true);
    EXPECT_TRUE(popups->isLoaded() && popups->getTexture("Bow"));
}

TEST_F(AssetPack, KnowsAPictureOfTheWebByItsTypeAndGivesUpAForbiddenAddressAtOnce) {
    TestServer server;
    // The address has no file extension, so only the type in the answer tells that this is a
    // picture.
    server.answer("/face", {.body = std::string(ByteView(picture(6, 4)).text()), .type = "image/png"});
    AssetManagerExt faces("Faces");
    const Listener listener = faces.on(AssetManagerExt::SECURITY_ERROR, call("forbidden"));
    for (const std::string& address :
         {server.address("/face"), server.address("/face"), std::string("file:///etc/passwd")})
        faces.enqueue(address);
    faces.load(call("loaded"));
    // Too short for a second try, which shows that the forbidden address isn't tried again.
    load(0.2);
    EXPECT_THAT(calls, testing::ElementsAre("forbidden", "loaded"));
    // The address was queued twice but is fetched once.
    EXPECT_EQ(server.requests().size(), 1u);
    // The frames are found by the beginning of their name: fa finds face.
    EXPECT_EQ(faces.getFrameAnimation("fa")->width(), 6);

    faces.dispose();
    EXPECT_EQ(faces.getTexture("face"), nullptr);
    EXPECT_TRUE(logged.has("invalid asset manager, name: Faces"));
}
