/*
 * Tries the check of downloaded content, whose answer is an empty text when the content can be
 * used and a description of the problem when not. The fixture links the built content into a
 * temporary folder, reads files through the game's own asset code and hands them to the check
 * under their usual names. First the content as built must pass, then spoilt copies of it must be
 * refused, and last, copies with harmless changes must be taken. Each file is judged alone, not
 * together with the others of its test.
 */
#include "app/ContentCheck.h"

#include "resource/AssetFile.h"
#include "resource/TestResource.h"

namespace fs = std::filesystem;

// The order of the bases matters: the folder must exist before TestResource is built, since that
// is given the path with the link already in it.
struct Content : testing::Test, private TemporaryFolder, TestResource {
    Content() : TestResource(withContent(TemporaryFolder::path)) {
        FileUtil::addFileNamesToEncode({"_config.json", "mobile_shop.json", "levels.json", "locations.json"});
        AppConfig::initialize({{"lang_list", "en,ru"}}, Json::object());
    }
    // A relative target would be looked up from the link's own folder, so it is made absolute
    // first. It is worked out from the working directory, so the tests have to run where
    // build/content lies.
    static fs::path withContent(const fs::path& root) {
        fs::create_directory_symlink(fs::absolute("build/content/install"), root / "install");
        return root;
    }
    // "MainMenuH/MainMenuH.json", or "en.json"
    static std::string problemOf(const std::string& file, const Json& content) {
        const AssetFile asset(file);
        const auto hasPack = [](const std::string& pack) {
            return fs::exists("build/content/install/assets/AND_HD/" + pack);
        };
        // The part before the slash is the pack: "MainMenuH/MainMenuH.json" gives "MainMenuH". For
        // "en.json" find returns npos, and substr then gives the whole name.
        return findContentProblem(file.substr(0, file.find('/')), asset.name, content, hasPack);
    }
    // Gives null when reading left no object.
    Json read(const std::string& file) const {
        AssetFile asset(PACKS + file);
        asset.read();
        return asset.object ? *asset.object : Json();
    }
};

TEST_F(Content, OfTheGameItselfCanBeUsed) {
    int count = 0;
    // The increment stands in the condition, so it is reached only for JSON files, and it is never
    // 0 there. The count then shows that the loop had something to check, as an empty listing
    // would pass otherwise.
    for (const std::string& file : machine.install.listAll("assets/AND_HD"))
        if (file.ends_with(".json") && ++count)
            EXPECT_EQ(problemOf(file, read(file)), "") << file;
    EXPECT_GT(count, 80);
}

TEST_F(Content, OfAWrongShapeIsRefused) {
    const auto without = [this](const std::string& file, const char* key) {
        Json content = read(file);
        content.erase(key);
        return content;
    };
    Json levels = read("levels.json"), fewLevels = levels, shortMap = read("locations.json"),
         lists = read("resource.json"), closed = read("MainMenuH/MainMenuH.json"),
         lacksDialogs = read("PopupsPack_1/PopupsPack_1.json");
    // Each spoilt copy has one thing wrong, such as a level without cells or a list that lacks its
    // entry at index 10, so a refusal can be put down to that one.
    levels[6].erase("cells");
    fewLevels.erase(10);
    shortMap["data"]["max_level"] = 10;
    lists["Levels"] = {"level.json"};
    lacksDialogs["c"].erase(0);
    // Only the button is taken out of the menu's last part. The children are reached as the vector
    // beneath the Json, which is what std::erase_if can work on.
    std::erase_if(closed["c"].back()["c"].get_ref<Json::array_t&>(),
                  [](const Json& part) { return part["name"] == "BtnPlay"; });
    const std::pair<const char*, Json> TABLE[] = {
        {"levels.json", {{"levels", 5}}},
        {"levels.json", levels},
        {"levels.json", fewLevels},
        {"locations.json", shortMap},
        {"locations.json", without("locations.json", "locations")},
        {"locations.json", without("locations.json", "data")},
        {"resource.json", without("resource.json", "Levels")},
        {"resource.json", {{"Translate", "en.json"}}},
        {"resource.json", lists},
        {"en.json", {"Play"}},
        {"MainMenuH/MainMenuH.json", {{"name", "MainMenuH"}}},
        {"MainMenuH/MainMenuH.json", closed},
        {"PopupsPack_1/PopupsPack_1.json", lacksDialogs},
        {"PopupPlay/PopupPlay.json", {{"c", 1}}},
        {"AnimBoss_0/AnimBoss_0_skeleton.json", {{"puppets", 1}}},
        {"default_configs/hero_config.json", {{"hero", {1}}}},
        {"default_configs/hero_config.json", {{"heroes", {{{"id", 1}}}}}},
        {"default_configs/mobile_shop.json", {{"shop_items", Json::array()}}},
    };
    for (const auto& [file, content] : TABLE) {
        EXPECT_NE(problemOf(file, content), "") << file << " " << content.dump().substr(0, 100);
        // Besides its own mistake, each file is tried with null, a text like the start of a web
        // page, an empty list and an empty object.
        for (const Json& nothing : {Json(), Json("<html>"), Json::array(), Json::object()})
            EXPECT_NE(problemOf(file, nothing), "") << file << " " << nothing;
    }
}

TEST_F(Content, ThatMayBeIntendedIsTaken) {
    Json levels = read("levels.json"), locations = read("locations.json"), lists = read("resource.json"),
         menu = read("MainMenuH/MainMenuH.json");
    // A level more is no fault, as long as it has a number of its own: the copy of the first
    // becomes 46. The test above refuses a map whose max_level is 10, here 46 is fine.
    levels.push_back(levels[0]);
    levels.back()["id"] = 46;
    locations["data"]["max_level"] = 46;
    lists["sound"].erase(0);
    // Copied before the logo is changed below, so this menu differs from the real one only by the
    // missing children.
    Json painted = menu; // as one picture
    painted["c"][3].erase("c");
    // A reference into the menu, so the two changes that follow are made in the menu itself.
    Json& logo = menu["c"][3]["c"];
    logo.erase(1);
    logo[0]["name"] = "Moon";
    const std::pair<const char*, Json> TABLE[] = {
        {"levels.json", levels},
        {"locations.json", locations},
        {"resource.json", lists},
        {"MainMenuH/MainMenuH.json", menu},
        {"MainMenuH/MainMenuH.json", painted},
        {"en.json", {{"continue_btn", "GO ON"}}},
    };
    for (const auto& [file, content] : TABLE)
        EXPECT_EQ(problemOf(file, content), "") << file;
}
