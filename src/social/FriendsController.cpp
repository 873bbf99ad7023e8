#include "social/FriendsController.h"

#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "framework/texts/LanguageManager.h"
#include "platform/machine/Machine.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"
#include "social/MailModel.h"
#include "social/SocialPostings.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace {

constexpr int VIRAL_RESOURCE = 6; // what a hero's next level takes and only friends can give

// What friends read. A text that ends with "_" has variants.
struct Letter {
    RequestType type;
    const char *toOne, *toMany;
    int attachID = 0;
};
constexpr Letter LETTERS[] = {
    {RequestType::LIFE, "post_send_life", "post_send_life_many"},
    {RequestType::LIFE_ASK, "post_ask_life_", "post_ask_life_many_"},
    {RequestType::JAMMED_HELP, "post_send_help", "post_send_help"},
    {RequestType::RESOURCE_ASK, "post_ask_resource", "post_ask_resource", VIRAL_RESOURCE},
    {RequestType::RESOURCE, "post_send_coin", "post_send_coin_many", VIRAL_RESOURCE},
    {RequestType::INVITE, "post_invite_", "post_invite_"},
};

std::string join(const std::vector<std::string>& ids) {
    std::string text;
    for (const std::string& id : ids)
        text += (text.empty() ? "" : ";") + id;
    return text;
}

// The first of these lists that a network's answer holds. One that tells nothing has reached everybody.
std::vector<std::string> idsOf(const Json& answer, std::initializer_list<const char*> keys,
                               const std::vector<std::string>& everybody) {
    for (const char* key : keys)
        if (const Json& list = ObjectUtil::getValueByKeys(answer, {key}); list.is_array()) {
            std::vector<std::string> ids;
            for (const Json& id : list)
                ids.push_back(ObjectUtil::toText(id));
            return ids;
        }
    return everybody;
}

std::vector<std::string> reached(const Json& answer, const std::vector<std::string>& everybody) {
    return idsOf(answer, {"invited", "sent"}, everybody);
}

bool isSent(const Json& answer) {
    auto tells = [&](const char* key) {
        const Json& value = ObjectUtil::getValueByKeys(answer, {key});
        return !value.empty() && value != "";
    };
    return !answer.contains("error") && !tells("failed") && tells("sent");
}

}

struct FriendsController::Sending {
    Letter letter;
    std::vector<std::string> friendIDs, networkIDs;
    std::string message, from;
    Done done;
    bool isOnlyTold = false;
};

FriendsController::FriendsController(SystemManager& systemManager)
    : _systemManager(systemManager),
      _players(*systemManager.getController<PlayerController>()),
      _queue(*systemManager.getController<SmartViralQueueController>()),
      _server(*systemManager.getController<ServerConnection>()),
      _postings(*systemManager.getController<SocialPostings>()) {}

void FriendsController::send(RequestType type, std::vector<std::string> friendIDs, Done done,
                             const std::string& from) {
    begin(type, std::move(friendIDs), {.from = from, .done = std::move(done)});
}

void FriendsController::tell(RequestType type, std::vector<std::string> friendIDs, Done done) {
    for (std::string& id : friendIDs)
        if (const PlayerModel* user = _players.getUserByID(id))
            id = user->socialID();
    begin(type, std::move(friendIDs), {.done = std::move(done), .isOnlyTold = true});
}

void FriendsController::begin(RequestType type, std::vector<std::string> friendIDs, Sending sending) {
    const auto letter = std::ranges::find(LETTERS, type, &Letter::type);
    std::erase_if(friendIDs,
                  [this](const std::string& id) { return !_players.getFriendModelBySocialID(id); });
    if (friendIDs.size() > SEND_REQUEST_MAX_COUNT)
        friendIDs.resize(SEND_REQUEST_MAX_COUNT);
    if (friendIDs.empty() || letter == std::end(LETTERS)) {
        Log::warn(LOG, "nobody to send this to:", static_cast<int>(type));
        if (sending.done)
            sending.done(sending.isOnlyTold); // no friend waits for it
        return;
    }
    sending.letter = *letter;
    sending.networkIDs = toNetworkIDs(friendIDs);
    sending.friendIDs = std::move(friendIDs);
    sending.message = messageFor(sending);
    _postings.friendsRequest(sending.networkIDs, sending.message,
                             _alive.guard([this, sending](const Json& answer) {
                                 if (!isSent(answer))
                                     fail(sending);
                                 else if (sending.isOnlyTold)
                                     sending.done(true);
                                 else
                                     tellServer(sending, answer);
                             }));
}

std::string FriendsController::messageFor(const Sending& sending) const {
    const LanguageManager& texts = *_systemManager.languageManager();
    const bool isOne = sending.friendIDs.size() == 1;
    std::string_view key = isOne ? sending.letter.toOne : sending.letter.toMany;
    LanguageManager::Values name;
    if (isOne)
        name = {_players.getFriendModelBySocialID(sending.friendIDs.front())->firstName()};
    if (!key.ends_with('_'))
        return texts.get(key, name);
    key.remove_suffix(1);
    return texts.getRange(key, name);
}

// The networks have their own ids for the same people.
std::vector<std::string> FriendsController::toNetworkIDs(const std::vector<std::string>& friendIDs) const {
    std::vector<std::string> ids = friendIDs;
    for (std::string& id : ids)
        if (const std::string& token = _players.getFriendModelBySocialID(id)->socialTokenOrigin();
            !token.empty())
            id = token;
    return ids;
}

void FriendsController::tellServer(const Sending& sending, const Json& answer) {
    const std::string ids = join(reached(answer, sending.networkIDs));
    Json request = {{"user_to", ids},
                    {"type", static_cast<int>(sending.letter.type)},
                    {"attach_id", sending.letter.attachID},
                    {"soc_request_id", 1}};
    if (!sending.from.empty())
        request["from"] = sending.from;
    const bool isInvitation = sending.letter.type == RequestType::INVITE;
    if (isInvitation) {
        std::vector<std::string> invited = idsOf(answer, {"sent"}, sending.networkIDs);
        for (std::string& id : invited)
            if (const PlayerModel* user = _players.getUserByID(id))
                id = user->socialID();
        request = {{"user_to", join(invited)}, {"user_to_social_id", ids}};
        if (answer.contains("soc_request_id"))
            request["soc_request_id"] = answer["soc_request_id"];
    }
    _server.apiRequest(isInvitation ? "main/sendinvite" : "mail/send", request,
                       _alive.guard([this, sending, answer](const ServerAnswer& result) {
                           result.ok() ? complete(sending, answer) : fail(sending);
                       }));
}

void FriendsController::complete(const Sending& sending, const Json& answer) {
    const RequestType type = sending.letter.type;
    report(sending, answer);
    // Whoever had asked for it in a letter needs no other answer.
    auto* mail = _systemManager.getModel<MailModel>();
    if (mail && (type == RequestType::LIFE || type == RequestType::RESOURCE))
        mail->acceptMailExternally(sending.friendIDs,
                                   type == RequestType::LIFE ? MailType::ASK_LIFE : MailType::ASK_RESOURCE);
    if (type == RequestType::JAMMED_HELP)
        for (PlayerModel* user : _players.getUsersByIDs(sending.friendIDs))
            user->isJammed = false;
    _queue.setUsersActivityDone(sending.friendIDs, type);
    dispatch(SEND_COMPLETE, {type, sending.friendIDs});
    if (sending.done)
        sending.done(true);
}

void FriendsController::report(const Sending& sending, const Json& answer) {
    const auto ids = reached(answer, sending.networkIDs);
    const std::string requestID = ObjectUtil::text(answer, "soc_request_id");
    const RequestType type = sending.letter.type;
    if (type == RequestType::LIFE)
        Statistics::trackSendGift(ids, "LIFE", "life", 1);
    else if (type == RequestType::RESOURCE)
        Statistics::trackSendGift(ids, "VIRAL_RESOURCE", "present", 1);
    else if (type == RequestType::LIFE_ASK || type == RequestType::RESOURCE_ASK)
        Statistics::trackAskFor(ids, type == RequestType::LIFE_ASK ? "LIFE" : "RESOURCE", requestID);
    else if (type == RequestType::INVITE && !ids.empty())
        Statistics::trackInviteSent(ids, requestID, sending.message);
}

// Somebody else is asked before these are asked again.
void FriendsController::fail(const Sending& sending) {
    for (const std::string& id : sending.friendIDs)
        _queue.skipUserFromQueues(id);
    if (sending.done)
        sending.done(false);
}

void FriendsController::askLifeFriendsAndShare(std::vector<std::string> friendIDs) {
    _postings.doCustomPosting(
        "ask_life", Json::object(),
        _alive.guard([this, ids = std::move(friendIDs)](const Json&) { send(RequestType::LIFE_ASK, ids); }));
}

std::vector<PlayerModel*> FriendsController::jammedFriends() const {
    constexpr int LONGEST_DAYS = 2;
    std::vector<PlayerModel*> users = _queue.getAllUsers(RequestType::JAMMED_HELP);
    std::erase_if(users, [](const PlayerModel* user) {
        return user->daysAfterLastVisit() <= LONGEST_DAYS || user->jammedHelp > 0;
    });
    return users;
}

void FriendsController::askForPermissionForFriends(std::function<void(bool isGranted)> done) {
    Machine::current().phone.services.facebook->logIn(
        {"user_friends"}, _alive.guard([done = std::move(done)](const FacebookAnswer& answer) {
            done(answer.outcome == FacebookAnswer::DONE);
        }));
}
