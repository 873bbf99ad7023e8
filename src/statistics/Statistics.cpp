/*
 * Gives each kind of event its fields and sends it to all added services. The track... methods for
 * single events build the fields and call track, where complete() adds facts of the player and
 * holds the result against the event's own list of names. Mismatches are logged and don't stop the
 * event. trackPreloadStep goes another way, straight to the page, and getArea only answers where
 * the player is.
 */
#include "statistics/Statistics.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/AppConfig.h"
#include "core/utils/DateUtil.h"
#include "core/utils/ObjectUtil.h"
#include "core/utils/StringUtil.h"
#include "framework/dialogs/ScreenManager.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "statistics/DeviceInfo.h"

#include <nlohmann/json.hpp>

#include <ctime>
#include <sstream>

namespace {

PerRun<std::vector<std::shared_ptr<StatisticsService>>> services;

Json playerFacts() {
    const SystemManager* systemManager = SystemManager::getInstance();
    // Events may come before there is a system manager or a player. The facts are then empty, and
    // complete() logs the names that nobody supplied.
    auto* players = systemManager ? systemManager->getController<PlayerController>() : nullptr;
    if (!players)
        return Json::object();
    const MePlayerModel& me = players->mePlayerModel();
    return {{"userLevel", me.level()},
            {"userXP", 0},
            {"goldBalance", me.coins()},
            {"livesBalance", me.lifeCount()}};
}

// The event's fields in their order, from what was given and what is known of the player.
Json complete(const StatisticsEvent& event, Json given) {
    const Json player = playerFacts();
    Json fields = Json::object();
    // The names are separated by single spaces. With "a bc", end is 1 and two characters are cut
    // off, leaving "bc"; then no space is found, end is 2 and the rest is cut. Both calls of min
    // keep the last name from running past the end.
    for (std::string_view names = event.fields; !names.empty();) {
        const size_t end = std::min(names.find(' '), names.size());
        const std::string name(names.substr(0, end));
        names.remove_prefix(std::min(end + 1, names.size()));
        // What the caller gave goes before what is known of the player, so an event can state a
        // balance of its own.
        if (given.contains(name))
            fields[name] = std::move(given[name]);
        else if (player.contains(name))
            fields[name] = player[name];
        else
            Log::error(Statistics::LOG, TypeKey::of<Statistics>(), event.name, "lacks", name);
        // Taken out once handled, so that what remains after the loop is what the event doesn't
        // declare. Those fields are logged and not sent.
        given.erase(name);
    }
    for (auto& [name, value] : given.items())
        Log::error(Statistics::LOG, TypeKey::of<Statistics>(), event.name, "has no", name);
    return fields;
}

// Each ID becomes an object of its own: "1" and "2" give two entries, each with its "recipientID".
Json recipients(const std::vector<std::string>& ids) {
    Json list = Json::array();
    for (const std::string& id : ids)
        list.push_back({{"recipientID", id}});
    return list;
}

struct Posting {
    std::string object, action;
};

// "hero_levelup" is a LEVELUP of the kind HERO, where nothing else is said.
Posting postingOf(const std::string& key) {
    // These keys would come out wrong or incomplete by the splitting below: "level_complete" would
    // become the object COMPLETE with the action LEVEL.
    static const std::map<std::string, Posting> KNOWN = {
        {"secret_level_complete", {"SECRET_LEVEL", "COMPLETE"}},
        {"boss_defeat", {"BOSS", "DEFEAT"}},
        {"level_complete", {"LEVEL", "COMPLETE"}},
        {"beat_record", {"FRIEND", "BEAT"}},
        {"overtake_friend", {"FRIEND", "OVERTAKE"}},
        {"finish_location", {"LOCATION", "COMPLETE"}},
        {"ask_moves", {"MOVE", "ASK"}},
        {"discover_booster", {"BOOSTER", "UNLOCK"}},
        {"bought_vip", {"VIP_STATUS", "BUY"}},
        {"daily_bonus", {"DAILY_BONUS", "GET"}},
    };
    if (auto found = KNOWN.find(key); found != KNOWN.end())
        return found->second;
    // The first word is the action and the second the object, so "ask_spin" gives SPIN and ASK.
    // Further words are ignored, and a key without an underscore has an empty object.
    std::istringstream words(key);
    std::string action, object;
    std::getline(words, action, '_');
    std::getline(words, object, '_');
    return {StringUtil::upperCase(object), StringUtil::upperCase(action)};
}

}

void Statistics::addService(std::shared_ptr<StatisticsService> service) {
    services->push_back(std::move(service));
}

void Statistics::track(const StatisticsEvent& event, Json fields) {
    // Without services the fields aren't even put together, so no mismatches are logged either.
    if (services->empty())
        return;
    const Json all = complete(event, std::move(fields));
    // Goes through a copy, so a service may be added during the loop without making its iterators
    // invalid. The copied pointers also keep the services alive until the end.
    for (const auto& service : std::vector(*services)) {
        // Caught for each service on its own, so that one which throws doesn't keep the event from
        // the others or disturb the game.
        try {
            service->track(event.name, all);
        } catch (const std::exception& problem) {
            Log::error(LOG, TypeKey::of<Statistics>(), "a service failed at", event.name, problem.what());
        }
    }
}

void Statistics::trackLoadStarted(const std::string& step, int seconds) {
    const PhoneFacts& phone = Machine::current().phone.facts;
    // The download in the background is counted without saying who the player is.
    const bool isAnonymous = AppConfig::loadType() == "CONTENT";
    // An anonymous load drops the referrer here, and it then becomes "unknown" like one that is
    // really empty. The channel and the address are replaced in the same way below, while the A/B
    // group is still sent.
    const std::string referrer = isAnonymous ? "" : phone.installReferrer,
                      group = AppConfig::userABTestGroup();
    track(StatisticsEvents::LOAD_STARTED,
          {{"referrer", referrer.empty() ? "unknown" : referrer},
           {"acquisitionChannel", isAnonymous ? "unknown" : AppConfig::acquisitionChannel()},
           {"ipAddress", isAnonymous ? "unknown" : AppConfig::IPv4Address()},
           {"loadStep", step},
           {"loadTime", seconds},
           {"loadType", AppConfig::loadType()},
           {"cohort", group.empty() ? "-" : group},
           {"browserName", "UNKNOWN"},
           {"browserVersion", "0"},
           {"operatingSystem", DeviceInfo::operatingSystem()},
           {"operatingSystemVersion", DeviceInfo::operatingSystemVersion()}});
}

void Statistics::trackPreloadStep(const std::string& step) {
    const PageBridge& page = Machine::current().page;
    // Only a page around the game can take these steps; elsewhere the call does nothing.
    if (!page.isAvailable())
        return;
    const std::time_t now = DateUtil::unixTime();
    char date[32];
    // Local time as year-month-day and hours:minutes:seconds. With a year of four digits that is
    // 19 characters and the closing zero, which fits the 32 bytes.
    std::strftime(date, sizeof date, "%F %T", std::localtime(&now));
    page.call("trackPreloadStep", Json::array({step, date}));
}

std::string Statistics::getArea() {
    const SystemManager* systemManager = SystemManager::getInstance();
    const ScreenManager* screens = systemManager ? systemManager->screenManager() : nullptr;
    // Can be asked before the first screen is shown. The caller then gets a usable word, and the
    // log tells of it.
    if (!screens || !screens->currentScreen()) {
        Log::error(LOG, TypeKey::of<Statistics>(), "(getArea) there is no screen");
        return "UNKNOWN";
    }
    const TypeKey type = screens->currentScreen()->request().type();
    // Only these four screens count as the map; any other screen is taken for a mission, so a new
    // screen between levels has to be added here.
    const bool isBetweenLevels = type == TypeKey::of<Start>() || type == TypeKey::of<Lobby>() ||
                                 type == TypeKey::of<Home>() || type == TypeKey::of<EventLocation>();
    return isBetweenLevels ? "GLOBAL_MAP" : "MISSION";
}

void Statistics::trackUIInteraction(const char* action, const char* type, const char* name,
                                    const char* location) {
    track(StatisticsEvents::UI_INTERACTION,
          {{"UIAction", action}, {"UIType", type}, {"UIName", name}, {"UILocation", location}});
}

void Statistics::trackPostSent(const Json& result) {
    // Takes the result as SocialPostings hands it to its callback. One with an "error", or one
    // that is no object, is logged and not counted.
    if (!result.is_object() || result.contains("error"))
        return Log::log(LOG, TypeKey::of<Statistics>(),
                        "(trackPostSent) not posted:", ObjectUtil::text(result, "error"));
    const std::string id = ObjectUtil::text(result, "postingID");
    const Posting posting = postingOf(ObjectUtil::text(result, "postingKey"));
    // The network may give no ID for a posting; the field is then filled with zeros instead of
    // staying empty.
    track(StatisticsEvents::POST_SENT, {{"eventObject", posting.object},
                                        {"eventAction", posting.action},
                                        {"refParam", "DEFAULT"},
                                        {"uniqueTracking", id.empty() ? "0000000" : id}});
}

void Statistics::trackInviteSent(const std::vector<std::string>& ids, const std::string& requestId,
                                 const std::string& message) {
    // One event covers all recipients. Exactly one makes it NORMAL, any other number GROUP.
    track(StatisticsEvents::INVITE_SENT, {{"recipients", recipients(ids)},
                                          {"uniqueTracking", requestId},
                                          {"inviteType", ids.size() == 1 ? "NORMAL" : "GROUP"},
                                          {"refParam", message}});
}

void Statistics::trackAskFor(const std::vector<std::string>& ids, const std::string& object,
                             const std::string& requestId) {
    // Also a single event for all who were asked, unlike trackSendGift, which sends one for each.
    track(StatisticsEvents::MESSAGE_SENT, {{"recipients", recipients(ids)},
                                           {"eventObject", object},
                                           {"eventAction", "ASK_FOR"},
                                           {"uniqueTracking", requestId}});
}

// Wraps the one item in the nested form that both gift events share. For "LIFE", "life" and 1, the
// list "items" holds one entry whose "item" has these three values, and the gift is called "Gift
// life".
static Json giftOf(const std::string& itemType, const std::string& itemName, int amount) {
    const Json item = {{"itemAmount", amount}, {"itemType", itemType}, {"itemName", itemName}};
    return {{"giftProducts", {{"items", Json::array({{{"item", item}}})}}}, {"giftName", "Gift " + itemName}};
}

void Statistics::trackSendGift(const std::vector<std::string>& ids, const std::string& itemType,
                               const std::string& itemName, int amount) {
    // Built once, since every recipient gets the same gift; only the ID differs between the
    // events. An empty ID is sent as "0".
    const Json gift = giftOf(itemType, itemName, amount);
    for (const std::string& id : ids)
        track(StatisticsEvents::GIFT_SENT, {{"recipientID", id.empty() ? "0" : id}, {"gift", gift}});
}

void Statistics::trackGiftReceived(const std::string& senderID, const std::string& itemType,
                                   const std::string& itemName, int amount) {
    // Reported as accepted in every case, so it is to be called only for gifts that the player has
    // taken.
    track(StatisticsEvents::GIFT_RECEIVED,
          {{"senderID", senderID}, {"gift", giftOf(itemType, itemName, amount)}, {"giftAccepted", true}});
}

void Statistics::trackMessageReceived(const std::string& senderID, const std::string& object,
                                      const std::string& id) {
    // The counterpart of trackAskFor on the receiving side: the same action, with one sender
    // instead of a list. The object is repeated as "refParam".
    track(StatisticsEvents::MESSAGE_RECEIVED, {{"senderID", senderID},
                                               {"eventObject", object},
                                               {"eventAction", "ASK_FOR"},
                                               {"refParam", object},
                                               {"uniqueTracking", id}});
}
