#include "social/MailModel.h"

#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "player/PlayerController.h"
#include "server/ServerConnection.h"

#include <nlohmann/json.hpp>

static constexpr Event<Json> USER_MAIL_CHANGE{"user_mail_change"};

MailModel::MailModel(SystemManager& systemManager)
    : _players(*systemManager.getController<PlayerController>()),
      _server(*systemManager.getController<ServerConnection>()) {
    _server.registerServiceEvent("mail", USER_MAIL_CHANGE);
    _listener = _server.on(USER_MAIL_CHANGE, [this](const Json& section) { updateList(section); });
}

void MailModel::getMailList() {
    if (std::exchange(_isAsked, true))
        return;
    _server.apiRequest("mail/get", Json::object(), _alive.guard([this](const ServerAnswer&) {
        if (std::exchange(_isAsked, false)) // it said nothing of letters
            dispatch(UPDATE_MAIL_DATA);
    }));
}

// {"list": [...], "count": 3}; either may be missing.
void MailModel::updateList(const Json& section) {
    if (const Json& list = ObjectUtil::getValueByKeys(section, {"list"}); list.is_array()) {
        _mails.clear();
        for (const Json& record : list)
            if (auto mail = MailItemVO::read(record))
                _mails.push_back(std::move(*mail));
        sortMailList();
        Log::log(LOG, "letters:", _mails.size());
    }
    const int count = ObjectUtil::integer(section, "count");
    _mailCount = count > 0 ? count : static_cast<int>(_mails.size());
    _isAsked = false;
    dispatch(UPDATE_MAIL_DATA);
}

void MailModel::sortMailList() {
    const MePlayerModel& me = _players.mePlayerModel();
    const bool needsLives = me.lifeCount() < me.maxLifeCount();
    std::ranges::stable_partition(
        _mails, [&](const MailItemVO& mail) { return needsLives || mail.mailType != MailType::LIFE; });
}

std::vector<MailGroup> MailModel::groups(size_t mostMails) const {
    std::vector<MailGroup> groups;
    std::map<MailType, size_t> latest; // all others of a kind are full
    for (const MailItemVO& mail : _mails) {
        auto place = latest.find(mail.mailType);
        if (place == latest.end() || groups[place->second].list.size() >= mostMails) {
            place = latest.insert_or_assign(mail.mailType, groups.size()).first;
            groups.push_back({mail.mailType, {}});
        }
        groups[place->second].list.push_back(mail);
    }
    return groups;
}

// ---- Accepting

void MailModel::acceptMail(int64_t id) {
    accept({id}, {{"id", id}});
}

void MailModel::acceptMultiplyMails(const std::vector<int64_t>& ids, bool returnGifts) {
    if (ids.empty())
        return;
    std::string joined;
    for (int64_t id : ids)
        joined += (joined.empty() ? "" : ";") + std::to_string(id);
    Json parameters = {{"id", joined}};
    if (returnGifts)
        parameters["life_backward_send"] = true;
    accept(ids, std::move(parameters));
}

void MailModel::accept(const std::vector<int64_t>& ids, Json parameters) {
    _server.apiRequest("mail/accept", parameters, _alive.guard([this, ids](const ServerAnswer& answer) {
        if (answer.ok()) {
            std::erase_if(
                _mails, [&](const MailItemVO& mail) { return std::ranges::find(ids, mail.id) != ids.end(); });
            _mailCount = static_cast<int>(_mails.size());
            sortMailList(); // there may be more lives now
        }
        dispatch(UPDATE_MAIL_DATA);
    }));
}

void MailModel::acceptMailExternally(const std::vector<std::string>& friendIDs, MailType asked) {
    for (const MailItemVO& mail : std::vector(_mails)) // a guest is answered at once
        if (mail.mailType == asked && std::ranges::find(friendIDs, mail.userFromID) != friendIDs.end())
            acceptMail(mail.id);
}
