/*
 * Sends two events about a start, one with the load time and the identifiers, the other with the
 * device and its speed. Both collect their values from the device facts, the settings and the
 * controllers, and pass them on in a single call. A value that does not apply to the platform is
 * sent as an empty string, so the set of keys stays the same. MobileController and
 * PlayerController must be registered before.
 */
#include "app/StartStatistics.h"

#include "app/Version.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/utils/StringUtil.h"
#include "framework/texts/LanguageManager.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "statistics/DeviceInfo.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

void StartStatistics::trackGameStarted(SystemManager& systemManager, int seconds) {
    const PhoneFacts& phone = Machine::current().phone.facts;
    // Being empty on iOS, this also empties "odin" below.
    const std::string android = Device::isIOS() ? "" : phone.deviceId, group = AppConfig::userABTestGroup();
    // The device id goes out under several keys: on iOS as "socID" and "idfv", elsewhere as
    // "socID" and "androidID", with its SHA-1 as "odin".
    Statistics::track(
        StatisticsEvents::GAME_STARTED,
        {{"loadTime", seconds},
         {"loadType", AppConfig::loadType()},
         {"loginReferrer", phone.installReferrer.empty() ? "unknown" : phone.installReferrer},
         {"cohort", group.empty() ? "-" : group},
         {"socID", phone.deviceId},
         {"androidID", android},
         {"gcID", systemManager.getController<MobileController>()->mobile().gameService().uid()},
         {"idfa", Device::isIOS() ? phone.advertisingId : ""},
         {"idfv", Device::isIOS() ? phone.deviceId : ""},
         {"odin", android.empty() ? "" : sha1(android)}});
}

void StartStatistics::trackDevice(SystemManager& systemManager, int framesPerSecond) {
    const bool isMobile = Device::isMobile();
    // The search minds the case, so it counts on a system name in small letters.
    const bool isApple = Device::deviceOS().find("ip") != std::string::npos; // "iphone os", "ipados"
    const std::string player =
        systemManager.getController<PlayerController>()->mePlayerModel().languageCode();
    // The device fields are filled on mobile and the browser fields elsewhere. A tablet is asked
    // for first, so it counts as "TABLET" even where isMobile holds. Without a language of the
    // player's own the current one is sent, in capitals: "en" as "EN".
    Statistics::track(
        StatisticsEvents::DEVICE,
        {{"manufacturer", isMobile ? DeviceInfo::manufacturer() : ""},
         {"deviceName", isMobile ? DeviceInfo::deviceName() : ""},
         {"deviceType", Device::isTablet() ? "TABLET"
                        : isMobile         ? "MOBILE_PHONE"
                                           : "UNKNOWN"},
         {"operatingSystem", isApple ? "IOS" : DeviceInfo::operatingSystem()},
         {"operatingSystemVersion", DeviceInfo::operatingSystemVersion()},
         {"browserName", isMobile ? "" : Device::browserName()},
         {"browserVersion", isMobile ? "" : Device::browserVersion()},
         {"userLanguage",
          StringUtil::upperCase(player.empty() ? systemManager.languageManager()->currentLanguageCode()
                                               : player)},
         {"mobileCarrier", isMobile ? DeviceInfo::systemMobile() : ""},
         {"fpVersion", isMobile ? "" : Version::RUNTIME},
         {"fps", framesPerSecond}});
}
