#include "app/DefaultConfigs.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/ObjectUtil.h"
#include "resource/ResourceManager.h"
#include "server/SaveSections.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

namespace {

// A section of the save and the file with its default. The player's own progress is only filled in where it
// is missing. The other sections describe the game, so a guest gets the newest default at every start.
struct SavedConfig {
    const char *file, *section;
    bool isProgress;
};
constexpr SavedConfig SAVED[] = {
    {"hero_config", "heroes", true},
    {"resources_config", "resources", true},
    {"chests_config", "chests", false},
    {"branches_config", "branches", false},
};
constexpr const char *SHOP = "mobile_shop", *GOODS = "shop_items";

const Json& find(const AssetSource& pack, const char* file, const char* section) {
    static const Json NOTHING;
    const Json* config = pack.getObject(file);
    const Json& found = config ? ObjectUtil::getValueByKeys(*config, {section}) : NOTHING;
    if (found.is_null())
        Log::error("main", "DefaultConfigs", "default_configs lacks", file, section);
    return found;
}

void completeSave(GameServerManager& server, const AssetSource& pack) {
    const Json& save = server.getOfflineSave();
    Json missing = Json::object(), progress = Json::object();
    for (const SavedConfig& config : SAVED) {
        const Json& ours = find(pack, config.file, config.section);
        const Json& theirs = ObjectUtil::getValueByKeys(save, {config.section});
        const bool isKept = !theirs.is_null() && (config.isProgress || !server.isGuest());
        if (!ours.is_null() && !isKept && theirs != ours)
            (config.isProgress ? progress : missing)[config.section] = ours;
    }
    if (!missing.empty())
        server.saveOfflineSave(missing);
    if (!progress.empty()) // what the player begins with, which the server lacks as well
        server.saveOfflineSaveAndSync(progress);
}

}

std::string findDefaultConfigProblem(const std::string& file, const Json& content) {
    const auto config = std::ranges::find(SAVED, file, &SavedConfig::file);
    const std::string section = config != std::end(SAVED) ? config->section : file == SHOP ? GOODS : "";
    const Json& found = ObjectUtil::valueOf(content, section);
    if (section.empty())
        return "";
    Json data = {{section, found}};
    saveSections::refuseWrong(data, file); // what the save would not take
    return found.is_structured() && !found.empty() && data.contains(section) ? "" : "it lacks " + section;
}

void loadDefaultConfigs(SystemManager& systemManager, Listener& loginListener, std::function<void()> done) {
    constexpr int BEFORE_THE_SCREENS = 1;
    const Pack pack = systemManager.resourceManager()->getAssetManagerByPackName("default_configs");
    pack->load([&systemManager, &loginListener, pack, done = std::move(done)] {
        auto& server = *systemManager.getController<ServerConnection>();
        if (const Json& goods = find(*pack, SHOP, GOODS); !goods.is_null())
            server.dispatchSections({{GOODS, goods}});
        // Which save is to be completed is known only after a login.
        auto& phone = *systemManager.getController<MobileController>();
        auto complete = [&server, pack] { completeSave(server.gameServerManager(), *pack); };
        loginListener = phone.on(Mobile::MOBILE_AUTHORIZED, complete, BEFORE_THE_SCREENS);
        if (phone.isReady())
            complete();
        done();
    });
}
