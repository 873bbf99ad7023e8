/*
 * Holds the player's letters, sorts and groups them, and accepts them at the game server. A list
 * comes through the server's "mail" section, whoever caused it, and replaces the one held. Ids on
 * their way to be accepted are marked until the answer, which keeps them from being sent twice.
 * Accepting everything first answers the friends who want something back, and takes their letters
 * once the network has sent the answer. Listeners learn of changes through UPDATE_MAIL_DATA.
 */
#include "social/MailModel.h"

#include "core/Log.h"
#include "core/Once.h"
#include "core/SystemManager.h"
#include "core/utils/DateUtil.h"
#include "core/utils/ObjectUtil.h"
#include "core/utils/StringUtil.h"
#include "framework/texts/LanguageManager.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> USER_MAIL_CHANGE{"user_mail_change"};

MailModel::MailModel(SystemManager& systemManager)
    : _systemManager(systemManager),
      _players(*systemManager.getController<PlayerController>()),
      _server(*systemManager.getController<ServerConnection>()),
      _service(systemManager) {
    _server.registerServiceEvent("mail", USER_MAIL_CHANGE);
    _sectionListener = _server.on(USER_MAIL_CHANGE, [this](const Json& section) { updateList(section); });
    // Cleared before the event, so that listeners find an empty box and not the letters of the
    // player before.
    _playerListener = _players.on(PlayerController::PLAYER_CHANGED, [this] {
        _mails.clear();
        _mailCount = 0;
        _accepted.clear();
        _list.forget(); // that was the other player's
        dispatch(UPDATE_MAIL_DATA, {});
    });
    // Letters may come before the friends who have sent them.
    _friendsListener = _players.on(PlayerController::ALL_FRIENDS_FIRST_LOAD_COMPLETE, [this] {
        // A list that is being asked for brings this event by itself.
        if (!_list.isAsked())
            dispatch(UPDATE_MAIL_DATA, {_mailCount});
    });
}

void MailModel::getMailList() {
    if (_list.isAsked())
        return;
    // Set when a request really goes out, so refresh() measures from there.
    _askedAt = DateUtil::uptime();
    Log::log(SERVICE_LOG, this, "(getMailList)");
    // Where the answer tells of letters, they have come before this.
    _list.ask([this] { dispatch(UPDATE_MAIL_DATA, {_mailCount}); });
}

void MailModel::refresh(int64_t seconds) {
    constexpr int64_t MILLISECONDS = 1000;
    // The uptime counts milliseconds: refresh(60) asks again once 60000 have passed.
    if (DateUtil::uptime() - _askedAt >= seconds * MILLISECONDS)
        getMailList();
}

bool MailModel::hasEndedLetter() const {
    return std::ranges::any_of(_mails, [](const MailItemVO& mail) { return mail.lifetime() == 0; });
}

// {"list": [...], "count": 3}; either may be missing.
void MailModel::updateList(const Json& section) {
    // Without a list the letters held stay, and the section may change the count alone.
    if (const Json& list = ObjectUtil::valueOf(section, "list"); list.is_array()) {
        _mails = MailItemVO::readAll(list);
        sortMailList();
        Log::log(LOG, this, "(setMailList) length", _mails.size());
    }
    const int count = ObjectUtil::integer(section, "count");
    // The server's count wins when it is positive, so it may be higher than the number of letters
    // held. Otherwise the letters are counted.
    _mailCount = count > 0 ? count : static_cast<int>(_mails.size());
    _list.forget();
    dispatch(UPDATE_MAIL_DATA, {_mailCount});
}

// With full lives, letters that bring a life go to the end, and the order within both parts stays:
// life A, gift B, life C become B, A, C. While lives are missing nothing is moved.
void MailModel::sortMailList() {
    const MePlayerModel& me = _players.mePlayerModel();
    const bool needsLives = me.lifeCount() < me.maxLifeCount();
    std::ranges::stable_partition(
        _mails, [&](const MailItemVO& mail) { return needsLives || mail.mailType != MailType::LIFE; });
}

std::vector<UpdatedMailItemVO> MailModel::groups() const {
    std::vector<UpdatedMailItemVO> groups;
    // Holds places in the vector and not references, which would break when it grows. If a group
    // could hold 2, three letters of one kind would make groups of 2 and 1, and the map would
    // point to the second.
    std::map<MailType, size_t> latest; // all others of a kind are full
    for (const MailItemVO& mail : _mails) {
        auto place = latest.find(mail.mailType);
        if (place == latest.end() || groups[place->second].list.size() >= MAX_MAILS_IN_GROUP) {
            // The size before push_back is the place that the new group is about to take.
            place = latest.insert_or_assign(mail.mailType, groups.size()).first;
            groups.push_back({mail.mailType, {}});
        }
        groups[place->second].list.push_back(mail);
    }
    return groups;
}

void MailModel::addTestMail(const Json& record) {
    if (auto mail = MailItemVO::read(record))
        _mails.push_back(std::move(*mail));
    dispatch(UPDATE_MAIL_DATA, {_mailCount});
}

// ---- Accepting

void MailModel::acceptMail(int64_t id) {
    Log::log(SERVICE_LOG, this, "(acceptMail)", id);
    // A second tap while the server has not answered sends nothing.
    if (!_accepted.contains(id))
        accept({id}, {{"id", id}});
}

void MailModel::acceptMultiplyMails(std::vector<int64_t> ids, bool returnGifts) {
    // Letters already on their way are left out, and the rest go together, as "7;12".
    std::erase_if(ids, [this](int64_t id) { return _accepted.contains(id); });
    if (ids.empty())
        return;
    std::vector<std::string> numbers;
    for (int64_t id : ids)
        numbers.push_back(std::to_string(id));
    const std::string joined = StringUtil::join(numbers, ";");
    Log::log(SERVICE_LOG, this, "(acceptMails)", joined);
    Json parameters = {{"id", joined}};
    if (returnGifts)
        parameters["life_backward_send"] = true;
    accept(ids, std::move(parameters));
}

void MailModel::accept(const std::vector<int64_t>& ids, Json parameters) {
    // Marked before the request goes out, so that calls during the wait find them.
    _accepted.insert(ids.begin(), ids.end());
    _server.apiRequest("mail/accept", parameters, _alive.guard([this, ids](const ServerAnswer& answer) {
        // Unmarked after a refusal too, so that the player can try again.
        for (int64_t id : ids)
            _accepted.erase(id);
        if (answer.ok()) {
            // Letters are found by id, since a new list may have come during the wait. After a
            // refusal they stay, and so does the count.
            std::erase_if(
                _mails, [&](const MailItemVO& mail) { return std::ranges::find(ids, mail.id) != ids.end(); });
            _mailCount = static_cast<int>(_mails.size());
            sortMailList(); // there may be more lives now
        }
        Log::log(LOG, this, "(service_onAcceptMail) mailCount", _mailCount);
        dispatch(UPDATE_MAIL_DATA, {.count = _mailCount, .accept = true});
    }));
}

// The two kinds of answers go one after the other, and the letters that want nothing back don't
// wait for them. Then done is called when the network has dealt with both kinds, not when the
// server has accepted the letters. Without requests it is even called before the last line here.
void MailModel::acceptAll(std::function<void()> done) {
    std::vector<int64_t> requestFree;
    for (const MailItemVO& mail : _mails)
        if (!mail.isRequest())
            requestFree.push_back(mail.id);
    answerAndAccept(MailType::ASK_LIFE, MailType::LIFE, "post_send_life", [this, done = std::move(done)] {
        answerAndAccept(MailType::ASK_RESOURCE, MailType::RESOURCE, "post_send_coin", done);
    });
    acceptMultiplyMails(requestFree, true);
}

void MailModel::answerAndAccept(MailType asked, MailType sent, const char* textKey,
                                std::function<void()> next) {
    std::vector<int64_t> ids;
    IDs senders;
    // Takes wishes and presents alike, as long as the sender gets something back and the letter
    // isn't being accepted already.
    for (const MailItemVO& mail : _mails)
        if (mail.isRequest() && (mail.mailType == asked || mail.mailType == sent) &&
            !_accepted.contains(mail.id)) {
            ids.push_back(mail.id);
            senders.push_back(mail.userFromID);
        }
    // With nobody to answer, the chain must still go on.
    if (senders.empty())
        return next();
    // If the network fails, the letters stay for another try and the next step still runs. Because
    // of once(), a late success accepts the letters without starting that step again.
    sendMultipleRequests(senders, _systemManager.languageManager()->get(textKey),
                         [this, ids, next = once(std::move(next))](bool isSent) {
                             if (isSent)
                                 acceptMultiplyMails(ids, true);
                             next();
                         });
}

// ---- Sending

void MailModel::sendMultipleRequests(const IDs& recipients, const std::string& message, Done done) {
    // A network that is to tell somebody who is no friend any more tells nobody.
    IDs friends;
    // Senders 7, 7 and 12 become 7 and 12, so a friend with two letters is told once. Strangers
    // are dropped if the friends are loaded; before that nobody can be checked, and they are kept.
    for (const std::string& id : recipients)
        if (std::ranges::count(friends, id) == 0 &&
            (!_players.wasCreatedFriendsPlayerModelVec() || _players.getUserByID(id)))
            friends.push_back(id);
    // Nobody left to tell counts as success, so that the letters of former friends can still be
    // accepted.
    if (friends.empty())
        return done(true);
    // This tells the network alone. For answered letters the game server hears of it through
    // "life_backward_send" when they are accepted.
    _service.sendMultipleRequestOnly(
        friends, message, [done = std::move(done)](const auto& request) { done(request.has_value()); });
}
