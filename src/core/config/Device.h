// What the game makes of the machine it runs on: phone or tablet, and which of its art is shown.
#pragma once

#include "core/config/DeviceQualityIdentifier.h"
#include "platform/machine/PerRun.h"

#include <optional>
#include <string>

// The first half of an art folder's name, "AND_HD".
namespace ArtPlatformType {
inline constexpr const char *IOS = "IOS", *ANDROID = "AND", *EMULATOR = "EMU", *WEB = "WEB";
inline constexpr const char* LIST[] = {IOS, ANDROID, EMULATOR, WEB};
}

// The second half.
namespace QualityType {
inline constexpr const char *HD = "HD", *SD = "SD", *SD2 = "SD2";
inline constexpr const char* LIST[] = {HD, SD, SD2};
}

namespace LanguageCode {
inline constexpr const char *RU = "ru", *EN = "en", *JP = "jp", *DE = "de", *FR = "fr", *PT = "pt",
                            *IT = "it";
}

// NO is a guest.
namespace SocialNetwork {
inline constexpr const char *WQ = "wq", *FB = "fb", *VK = "vk", *OK = "ok", *MM = "mm", *NO = "no";
}

class Device {
public:
    static constexpr const char* LOG = "framework.config.device";
    static constexpr int INITIAL_HD_WIDTH = 2048,
                         INITIAL_HD_HEIGHT = 1536; // the size that all art is drawn for
    static constexpr float HD_QUALITY_COEFF = 1, SD_QUALITY_COEFF = 0.5f, SD2_QUALITY_COEFF = 0.25f;
    static inline double SCALE_COEFF = 0.83;

    // The first call decides on tablet and art for the whole run.
    static void initialize(bool isMobile = true);

    static bool isMobile() { return _state->isMobile; }
    static bool isBrowser() { return _state->identifier && !_state->isMobile; }
    static bool isTablet() { return _state->isTablet; }
    static bool isHD() { return _state->isHD; }
    static bool isSD() { return !_state->isHD; }
    static const char* qualityType() { return _state->isHD ? QualityType::HD : QualityType::SD; }
    // Pixels of the art for one of the design.
    static float qualityCoeff() { return _state->isHD ? HD_QUALITY_COEFF : SD_QUALITY_COEFF; }
    static const char* artPlatformType();

    static bool isAndroid();
    static bool isIOS();
    static bool isAmazon() { return false; }    // no build is made for that store
    static bool isLowDevice() { return false; } // no device counts as too slow
    static bool isWindows();
    static std::string model() { return _state->identifier ? _state->identifier->model() : ""; }
    static std::string deviceOS();   // in lower case
    static std::string language();   // two letters
    static std::string deviceName(); // "ipad3", "android" or "unknown"
    static int DPI();                // 160, 240, 320, 480 or 640
    // Of a browser build, by its user agent.
    static std::string browserName();
    static std::string browserVersion();

private:
    struct State {
        std::optional<DeviceQualityIdentifier> identifier;
        bool isMobile = false, isTablet = false, isHD = false;
    };
    static inline PerRun<State> _state;
};
