// What the game makes of the machine it runs on: phone or tablet, and which of its art is shown.
#pragma once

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

    // Looks at the phone and decides; may be called again.
    static void initialize(bool isMobile = true);

    static bool isMobile() { return _isMobile; }
    static bool isTablet() { return _isTablet; }
    static bool isHD() { return _isHD; }
    static bool isSD() { return !_isHD; }
    static const char* qualityType() { return _isHD ? QualityType::HD : QualityType::SD; }
    static float qualityCoeff() { return _isHD ? 1 : 0.5f; } // pixels of the art for one of the design
    static const char* artPlatformType();

    static bool isAndroid();
    static bool isIOS();
    static bool isWindows();
    static std::string deviceOS();   // in lower case
    static std::string language();   // two letters
    static std::string deviceName(); // "ipad3", "android" or "unknown"
    static int DPI();                // 160, 240, 320, 480 or 640

private:
    static inline bool _isMobile = false, _isTablet = false, _isHD = false;
};
