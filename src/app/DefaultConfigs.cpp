#include "app/DefaultConfigs.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/utils/FileUtil.h"
#include "core/utils/ObjectUtil.h"
#include "published/DefaultSections.h"
#include "published/PublishedFile.h"
#include "resource/ResourceManager.h"
#include "server/ServerConnection.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

namespace {

// The files whose sections belong into the save. The player's own progress is only filled in where it is
// missing. The other sections describe the game, so a guest gets the newest default at every start.
struct SavedConfig {
    const char* file;
    bool isProgress;
};
constexpr SavedConfig SAVED[] = {
    {"hero_config", true},
    {"resources_config", true},
    {"chests_config", false},
    {"branches_config", false},
};

const Json& find(const AssetSource& pack, const char* file) {
    static const Json NOTHING;
    const char* section = defaultSectionOf(file);
    const Json* config = pack.getObject(file);
    const Json& found = config ? ObjectUtil::getValueByKeys(*config, {section}) : NOTHING;
    if (found.is_null())
        Log::error("main", "DefaultConfigs", "default_configs lacks", file, section);
    return found;
}

// An earlier version of the game may have taken a list that the shop refuses. Then nothing at all could be
// bought.
Json findGoods(const AssetSource& pack) {
    const Json& goods = find(pack, "mobile_shop");
    const std::string problem = findPriceProblem(goods);
    if (problem.empty())
        return goods;
    Log::error("main", "DefaultConfigs", "the goods that came with the game are sold instead:", problem);
    return ObjectUtil::valueOf(FileUtil::readInstalledAsset("default_configs/mobile_shop"), SHOP_ITEMS);
}

void completeSave(GameServerManager& server, const AssetSource& pack) {
    const Json& save = server.getOfflineSave();
    Json missing = Json::object(), progress = Json::object();
    for (const SavedConfig& config : SAVED) {
        const char* section = defaultSectionOf(config.file);
        const Json& ours = find(pack, config.file);
        const Json& theirs = ObjectUtil::getValueByKeys(save, {section});
        const bool isKept = !theirs.is_null() && (config.isProgress || !server.isGuest());
        if (!ours.is_null() && !isKept && theirs != ours)
            (config.isProgress ? progress : missing)[section] = ours;
    }
    if (!missing.empty())
        server.saveOfflineSave(missing);
    if (!progress.empty()) // what the player begins with, which the server lacks as well
        server.saveOfflineSaveAndSync(progress);
}

}

void loadDefaultConfigs(SystemManager& systemManager, Listener& loginListener, std::function<void()> done) {
    constexpr int BEFORE_THE_SCREENS = 1;
    const Pack pack = systemManager.resourceManager()->getAssetManagerByPackName("default_configs");
    pack->load([&systemManager, &loginListener, pack, done = std::move(done)] {
        auto& server = *systemManager.getController<ServerConnection>();
        if (const Json goods = findGoods(*pack); !goods.is_null())
            server.dispatchSections({{SHOP_ITEMS, goods}});
        // Which save is to be completed is known only after a login.
        auto& phone = *systemManager.getController<MobileController>();
        auto complete = [&server, pack] { completeSave(server.gameServerManager(), *pack); };
        loginListener = phone.on(Mobile::MOBILE_AUTHORIZED, complete, BEFORE_THE_SCREENS);
        if (phone.isReady())
            complete();
        done();
    });
}
