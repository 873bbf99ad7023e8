// A server that offers assets of one age, and a game that lives through several starts.
#pragma once

#include "TestResource.h"
#include "core/config/URLConfig.h"
#include "platform/basics/Codec.h"
#include "tools/TestArchive.h"
#include "tools/TestServer.h"

#include <set>

// Holds what a server offers at the moment. Publishing again replaces the answers under the same
// names, and a test can spoil a single answer afterwards.
struct AssetServer {
    using Files = std::map<std::string, std::string>;

    // Two packs that belong together, a language and a sound, all of one age.
    static Files files(const std::string& age) {
        // GameStart::age reads this value back from what was loaded.
        const std::string text = "{\"age\": \"" + age + "\"}";
        Files files;
        // Beside its main file, each archive has one named after the age, such as Common/new.json.
        // If an update left old.json behind, the pack would have three objects instead of two.
        for (std::string pack : {"Popups", "Common"})
            files[pack + ".zip"] =
                ByteView(zipOf({{pack + "/" + pack + ".json", text}, {pack + "/" + age + ".json", "{}"}}))
                    .text();
        files["en.json"] = text;
        files["sound/click.json"] = text;
        files["resource.json"] = R"({"Translate": ["en.json"]})";
        return files;
    }

    // The version of a file is the hash of its content, so equal files under another label keep
    // their versions and needn't be fetched again.
    static std::string version(const std::string& label, const Files& files) {
        Json list = Json::array();
        for (auto& [name, content] : files)
            list.push_back({{"file", name}, {"ver", sha1(content)}, {"size", content.size()}});
        return toText({{"version", label}, {"content", {{"AND_HD", list}}}});
    }

    void publish(const std::string& age) { publish(age, files(age)); }
    void publish(const std::string& label, const Files& files) {
        server.answer("/version.json", {.body = version(label, files)});
        for (auto& [name, content] : files)
            server.answer("/AND_HD/" + name, {.body = content});
    }

    // What came with the game.
    static void install(const std::filesystem::path& root, const std::string& age, bool isSmall = false) {
        auto write = [&](const std::string& name, std::string_view content) {
            const auto path = root / "install/assets" / name;
            std::filesystem::create_directories(path.parent_path());
            std::ofstream(path, std::ios::binary) << content;
        };
        Files all = files(age);
        Json list = Json::parse(version(age, all));
        // Only marks the list; the same files are written either way.
        list["base"] = isSmall;
        write("version.json", toText(list));
        for (auto& [name, content] : all) {
            // Archives are listed as zip files, with the hash of the whole archive, but lie
            // unpacked in the installed game. The names of their entries already begin with the
            // folder of the pack.
            if (!name.ends_with(".zip")) {
                write("AND_HD/" + name, content);
                continue;
            }
            auto archive = ZipArchive::open(ByteView(content).copy(), name);
            for (int i = 0; i < archive->count(); i++)
                write("AND_HD/" + archive->entry(i).name, ByteView(archive->read(i).value()).text());
        }
    }

    TestServer server;
};

// One run of the game, from its start until its packs are loaded.
struct GameStart : TestResource {
    // `all` lists more than the game must start with.
    explicit GameStart(const std::filesystem::path& root, const AssetServer* server = nullptr,
                       const char* all = "/version.json")
        : TestResource(root) {
        // Without a server the addresses are empty.
        auto address = [&](const char* list) { return server ? server->server.address(list) : ""; };
        AppConfig::initialize(
            {{"version_url", address(all)}, {"version_url_base_content", address("/version.json")}},
            Json::object());
        // Has to come before the check of the connection, which would otherwise see a network.
        if (!server)
            machine.network.pretend(NetworkType::NONE);
        InternetChecker::checkInternetConnection();
        // Listens before run starts the preload, so that the event can't be missed.
        listener = resources.on(ResourceManager::PRELOAD_COMPLETE, [this] { isComplete = true; });
        resources.versionURL = MobileBackloadAssetsUpdater::isBaseContentUsed()
                                   ? URLConfig::versionURLForBaseContent()
                                   : URLConfig::versionURL();
        resources.loadRootPathURL = URLConfig::loadRootPathURL();
        // Translate is no folder: resource.json gives this name to a list of files, here en.json.
        resources.preloadAssetPackNameArray = {{"Popups"}, {"Common"}, {"Translate"}};
    }
    // Runs while the listener and the test's machine still exist, since members and bases are
    // destroyed only after this body.
    ~GameStart() { resources.dispose(); }

    // Goes on in steps of half a second until the packs are loaded or the time is up, at most 20
    // steps for 10 seconds. It returns the game itself so that age can be asked in the same
    // expression.
    GameStart& run(double seconds = 10) {
        resources.preload();
        load();
        for (; !isComplete && seconds > 0; seconds -= 0.5)
            load(0.5);
        EXPECT_TRUE(isComplete) << "the game can always be played";
        return *this;
    }

    // The ages of all that is loaded: more than one is a mixture that doesn't fit together.
    std::string age() {
        // A set keeps each age once and in order: three times new gives "new", a mixture gives
        // "new and old", and a missing object adds "none". A comparison with a single age
        // therefore fails for any mixture.
        std::set<std::string> ages;
        for (auto [pack, object] :
             {std::pair{"Popups", "Popups"}, {"Common", "Common"}, {"Translate", "en"}}) {
            Pack loaded = resources.getAssetManagerByPackName(pack);
            const Json* found = loaded->getObject(object);
            ages.insert(found ? (*found)["age"].get<std::string>() : "none");
            // Translate has no file named after the age, so there is nothing to count.
            if (std::string(pack) == "Translate")
                continue;
            EXPECT_EQ(loaded->getObjectNames().size(), 2u) << "something of another age stayed in " << pack;
        }
        std::string all;
        for (const std::string& age : ages)
            all += (all.empty() ? "" : " and ") + age;
        return all;
    }

    ResourceManager resources;
    Listener listener;
    bool isComplete = false;
};
