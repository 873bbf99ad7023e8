// All levels of the game as one document: from the pack "Levels", or from the server where no pack has them.
#pragma once

#include "core/BaseManager.h"
#include "platform/basics/Json.h"
#include "platform/machine/Http.h"
#include "resource/ResourceManager.h"

class LevelsManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.levels.manager";
    static constexpr double MOBILE_LOAD_TIMEOUT = 10; // seconds
    static constexpr Event<> DOWNLOAD_PARSED{"levelsParsed"};

    // Calls back once, whatever comes of it; at once where the pack has levels. Without a callback nobody
    // waits, so the server is asked in any case. Progress is from 0 to 1.
    void loadLevels(std::function<void()> onComplete, std::function<void(double ratio)> onProgress = nullptr);
    // A list of levels, or an object with the list "levels". None where there are no levels.
    const Json* levels();
    // The file comes as JSON, as "{begin}" with the JSON in Base64, or packed with LZMA. None for any other.
    static std::shared_ptr<const Json> decode(const HttpAnswer& answer);

    void dispose() override;

private:
    void received(const HttpAnswer& answer);
    void onLoadMobileTimeout();
    void finish();

    std::shared_ptr<const Json> _levels; // downloaded
    Pack _pack;
    HttpTransfer _transfer;
    std::function<void()> _onComplete;
    Alive _download; // its time-out ends with it
};
