#include "resource/LevelsManager.h"

#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/FileUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

void LevelsManager::loadLevels(std::function<void()> onComplete, std::function<void(double)> onProgress) {
    constexpr double SILENCE = 10; // seconds
    _onComplete = std::move(onComplete);
    if (levels() || AppConfig::levelsUrl().empty()) {
        if (auto complete = std::exchange(_onComplete, nullptr))
            complete();
        return;
    }
    auto progressed = [onProgress = std::move(onProgress)](const HttpProgress& progress) {
        uint64_t total = progress.total > 0 ? progress.total : std::max(AppConfig::levelsSize(), 0);
        if (onProgress && progress.loaded > 0)
            onProgress(total > 0 ? std::min(1.0, double(progress.loaded) / double(total)) : 1);
    };
    _transfer = Machine::current().http.send(
        {.url = AppConfig::levelsUrl(), .idleTimeout = SILENCE},
        [this](const HttpAnswer& answer) { received(answer); }, progressed);
}

void LevelsManager::received(const HttpAnswer& answer) {
    if (answer.ok())
        _levels = decode(answer);
    else
        Log::error(LOG, this, "(loadLevels)", answer.problem);
    if (_levels)
        dispatch(DOWNLOAD_PARSED);
    if (answer.failure == HttpFailure::NETWORK || answer.failure == HttpFailure::TIMEOUT)
        InternetChecker::checkInternetConnection();
    if (auto complete = std::exchange(_onComplete, nullptr))
        complete();
}

std::shared_ptr<const Json> LevelsManager::decode(const HttpAnswer& answer) {
    constexpr std::string_view BASE64_MARK = "{begin}";
    std::string_view text = answer.text();
    std::string problem;
    auto json = text.starts_with(BASE64_MARK)
                    ? parseJson(Base64Fast::decode(text.substr(BASE64_MARK.size())), "the levels", &problem)
                    : parseJson(text, "the levels", &problem);
    if (!json)
        json = FileUtil::uncompressJson(answer.body, "the levels");
    return json ? std::make_shared<Json>(std::move(*json)) : nullptr;
}

const Json* LevelsManager::levels() {
    if (_levels)
        return _levels.get();
    if (!_pack)
        _pack = systemManager()->resourceManager()->getAssetManagerByPackName("Levels");
    return _pack->getObject("levels");
}

void LevelsManager::dispose() {
    _transfer.cancel();
    _onComplete = nullptr;
    _pack.reset();
    BaseManager::dispose();
}
