/*
 * Puts together the texts that go to support: the player's data, the block on their progress and
 * the body of the mail. It sends nothing itself. supportCalled changes the stored bottom text,
 * while userData and mailBody read the controllers afresh at each call, so they need no particular
 * order among themselves.
 */
#include "support/SupportData.h"

#include "core/AppConfig.h"
#include "core/Device.h"
#include "core/StringUtil.h"
#include "core/SystemManager.h"
#include "framework/texts/LanguageManager.h"
#include "game/GameController.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "services/MobileController.h"
#include "services/MobileDeviceModel.h"

#include <nlohmann/json.hpp>

// Adds a block at the end and keeps the earlier ones, so each call lengthens what bottomLogData
// returns. Both controllers must exist already.
void SupportData::supportCalled() {
    const MePlayerModel& me = _systemManager.getController<PlayerController>()->mePlayerModel();
    const int lastLevel = _systemManager.getController<GameController>()->lastLevelPlayed();
    _bottomLogData += "\n gameUserID: " + AppConfig::gameUserID() +
                      "\n Has real cash payment: " + (me.hasRealCashPayment() ? "true" : "false") +
                      "\n Player level: " + std::to_string(me.level()) +
                      "\n Last played level: " + std::to_string(lastLevel);
}

// All values are strings, which lets a caller write them into a form without looking at their
// types. The player's own language steps in when the text manager has none.
Json SupportData::userData() const {
    const MePlayerModel& me = _systemManager.getController<PlayerController>()->mePlayerModel();
    const std::string language = _systemManager.languageManager()->currentLanguageCode();
    return {{"platform", Device::isIOS() ? "ios" : "android"},
            {"user_id", me.socialID()},
            {"game", "null"},
            {"email", ""},
            {"name", me.firstName() + " " + me.lastName()},
            {"lang", language.empty() ? me.languageCode() : language}};
}

static std::string deviceLines() {
    // Drops a fact that is empty or says "unknown" in whatever case, and ends the others with a
    // newline. If the model is "Unknown" and both names are known, two lines remain; with nothing
    // known the result is empty.
    const auto line = [](const char* label, const std::string& value) {
        return value.empty() || StringUtil::upperCase(value) == "UNKNOWN" ? "" : label + value + "\n";
    };
    return line("Device.deviceName = ", Device::deviceName()) +
           line("DeviceInfo.deviceName = ", Machine::current().phone.facts.model) +
           line("Device.model = ", Device::model());
}

// The log's section is written in any case, so the address should be there before this is called.
std::string SupportData::mailBody(const std::string& logAddress) const {
    Mobile& mobile = _systemManager.getController<MobileController>()->mobile();
    const PhoneFacts& phone = Machine::current().phone.facts;
    const std::string player = "Soc UID: " + mobile.socialManager().userID() +
                               "\nGS ID: " + mobile.gameService().uid(),
                      device = "TOVU ID: " + phone.deviceId +
                               "\nTOVU DEVICE ID: " + MobileDeviceModel::tovuUniqueID(),
                      adverts = "ADV ID: " + phone.advertisingId, model = deviceLines(),
                      version = "v." + MobileDeviceModel::getVersion() + "\n";
    // The address of the live log is read from the installation's configuration in a developer's
    // build; elsewhere it stays empty and its section is left out.
    const std::string liveLog =
        AppConfig::isDevVersion() ? MobileConfigVO::read(Machine::current().install).liveLogURL : "";
    // The five texts fill the places of the translated one in this order.
    return _systemManager.languageManager()->get("support_email_text",
                                                 {player, device, adverts, model, version}) +
           "Raw Log:\n" + logAddress + "\n\n" +
           (liveLog.empty() ? "" : "'Autologger' Log:\n" + liveLog + "\n\n") +
           "PUSH TOKEN: " + mobile.notifications().pushToken();
}
