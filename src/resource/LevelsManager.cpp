/*
 * Gives out the levels, downloaded ones before those of the pack. loadLevels() starts a request
 * and a time-out, and both lead to finish(), which ends the other and calls back. An answer that
 * decode() can't read or that AssetTrial finds fault with leaves levels() with those of the pack.
 */
#include "resource/LevelsManager.h"

#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/FileUtil.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "resource/AssetTrial.h"

#include <nlohmann/json.hpp>

void LevelsManager::loadLevels(std::function<void()> onComplete, std::function<void(double)> onProgress) {
    _onComplete = std::move(onComplete);
    if ((_onComplete && levels()) || AppConfig::levelsUrl().empty())
        return finish();

    auto progressed = [onProgress = std::move(onProgress)](const HttpProgress& progress) {
        // Without a total from the server the configured size is used: 500 bytes of 2000 give
        // 0.25, and 3000 are capped at 1. With neither known, the first bytes already give 1.
        uint64_t total = progress.total > 0 ? progress.total : std::max(AppConfig::levelsSize(), 0);
        if (onProgress && progress.loaded > 0)
            onProgress(total > 0 ? std::min(1.0, double(progress.loaded) / double(total)) : 1);
    };
    _transfer = Machine::current().http.send(
        {.url = AppConfig::levelsUrl()}, [this](const HttpAnswer& answer) { received(answer); }, progressed);
    if (!InternetChecker::isInternetAvailable() && levels())
        return onLoadMobileTimeout();
    Machine::current().clock.call(MOBILE_LOAD_TIMEOUT, _download.guard([this] { onLoadMobileTimeout(); }));
}

// A slow download is given up only where the pack has levels to play instead.
void LevelsManager::onLoadMobileTimeout() {
    if (!levels())
        return;
    Log::warn(LOG, this, "LevelsManager :: onLoadMobileTimeout :: cancel loading remote levels - too long");
    InternetChecker::goOfflineUntilGameLoaded();
    finish();
}

void LevelsManager::finish() {
    // The time-out and the transfer end before the callback, so neither can come in after it. As
    // the callback is taken out of its member, a second finish() calls nobody.
    _download.reset();
    _transfer.cancel();
    if (auto complete = std::exchange(_onComplete, nullptr))
        complete();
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
    finish();
}

std::shared_ptr<const Json> LevelsManager::decode(const HttpAnswer& answer) {
    constexpr std::string_view BASE64_MARK = "{begin}";
    std::string_view text = answer.text();
    std::string problem;
    // "{begin}W10=" loses its mark and decodes to "[]". A failed parse is not the end, as the body
    // may still be LZMA, and `problem` is overwritten below by what the trial says.
    auto json = text.starts_with(BASE64_MARK)
                    ? parseJson(Base64Fast::decode(text.substr(BASE64_MARK.size())), "the levels", &problem)
                    : parseJson(text, "the levels", &problem);
    if (!json)
        json = FileUtil::uncompressJson(answer.body, "the levels");
    if (!json)
        return nullptr;
    problem = AssetTrial::findLevelsProblem(*json);
    if (!problem.empty())
        Log::error(LOG, TypeKey::of<LevelsManager>(), "the downloaded levels are refused:", problem);
    return problem.empty() ? std::make_shared<Json>(std::move(*json)) : nullptr;
}

// The document still belongs to this manager or its pack. A later download may replace it, so the
// pointer should not be kept.
const Json* LevelsManager::levels() {
    if (_levels)
        return _levels.get();
    if (!_pack)
        _pack = systemManager()->resourceManager()->getAssetManagerByPackName("Levels");
    return _pack->getObject("levels");
}

void LevelsManager::dispose() {
    // Cleared first, so that finish() stops the transfer and the time-out but tells nobody.
    _onComplete = nullptr;
    finish();
    _pack.reset();
    BaseManager::dispose();
}
