#include "app/StartStatistics.h"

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
    const std::string android = Device::isIOS() ? "" : phone.deviceId, group = AppConfig::userABTestGroup();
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
    const std::string player =
        systemManager.getController<PlayerController>()->mePlayerModel().languageCode();
    Statistics::track(
        StatisticsEvents::DEVICE,
        {{"manufacturer", DeviceInfo::manufacturer()},
         {"deviceName", DeviceInfo::deviceName()},
         {"deviceType", Device::isTablet() ? "TABLET" : "MOBILE_PHONE"},
         {"operatingSystem", DeviceInfo::operatingSystem()},
         {"operatingSystemVersion", DeviceInfo::operatingSystemVersion()},
         {"browserName", ""},
         {"browserVersion", ""},
         {"userLanguage",
          StringUtil::upperCase(player.empty() ? systemManager.languageManager()->currentLanguageCode()
                                               : player)},
         {"mobileCarrier", DeviceInfo::systemMobile()},
         {"fpVersion", ""},
         {"fps", framesPerSecond}});
}
