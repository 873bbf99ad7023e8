/*
 * Runs one transfer at a time, and a non-empty _url is the mark that it is busy. An answer, or an
 * empty address, leads to complete(), which resets the loader, logs the result and then calls the
 * progress and the receiver in that order. Calling dispose() from outside drops both callbacks
 * without that last call.
 */
#include "attic/foundations/ResourceLoader.h"

#include "core/Log.h"
#include "core/Secrets.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "platform/machine/Machine.h"

void ResourceLoader::load(const std::string& url, Done done, std::function<void(double)> progress) {
    if (isLoading())
        return Log::warn(LOG, this, "Previous request is loading! This request will be skipped! current-url:",
                         secrets::maskedUrl(_url));
    Log::info(LOG, this, "(load) url:", secrets::maskedUrl(url));
    _url = URLConfig::treatURL(url);
    _done = std::move(done);
    _progress = std::move(progress);
    // The treated address is tested, not the given one. An empty one still ends through
    // complete(), so the receiver gets its answer.
    if (_url.empty()) {
        Log::warn(LOG, this, "No URL given! current-url:", _url);
        return complete({.failure = HttpFailure::SECURITY, .problem = "no address was given"});
    }
    const auto progressed = [this](const HttpProgress& bytes) {
        _bytes = bytes;
        if (_progress)
            _progress(loadingRatio());
    };
    _transfer = Machine::current().http.send(
        {.url = _url}, [this](const HttpAnswer& answer) { complete(answer); }, progressed);
}

void ResourceLoader::complete(const HttpAnswer& answer) {
    const std::string url = secrets::maskedUrl(_url);
    // Copies are taken because dispose() clears the members. The reset comes before the callbacks,
    // so that a receiver can start the next load at once.
    const Done done = _done;
    const auto progress = _progress;
    dispose();
    Log::info(LOG, this,
              answer.ok() ? "(contentLoaderInfo_completeHandler) Request Success url:" : "Request FAIL url:",
              url, answer.problem);
    if (answer.failure == HttpFailure::SECURITY) {
        if (!url.empty())
            Log::errorReport(std::string(LOG) + " contentLoaderInfo_securityErrorHandler - ", url);
    } else if (!answer.ok() && !done) {
        // With no receiver nobody else would learn of the failure. A refusal for security is
        // reported above even when there is one.
        Log::errorReport(std::string(LOG) + " contentLoaderInfo_ioErrorHandler - ", url);
        InternetChecker::goOfflineOnNetworkError();
    }
    if (progress)
        progress(1);
    std::string noPicture;
    // A successful answer that is no picture, such as a module, still reaches the receiver, and
    // the reason for the missing picture is dropped.
    if (done)
        done({answer,
              answer.ok() ? Bitmap::decode(answer.body, &noPicture, Bitmap::MAX_WEB_SIDE) : std::nullopt});
}

void ResourceLoader::dispose() {
    _transfer.cancel();
    _url.clear();
    _done = nullptr;
    _progress = nullptr;
    _bytes = {};
}

double ResourceLoader::loadingRatio() const {
    // 50 of 200 bytes give 0.25; an unknown total of 0 gives 0 and avoids a division by zero.
    return _bytes.total > 0 ? static_cast<double>(_bytes.loaded) / static_cast<double>(_bytes.total) : 0;
}
