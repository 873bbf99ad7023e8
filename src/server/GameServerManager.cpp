#include "server/GameServerManager.h"

#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/URLConfig.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "server/SaveSections.h"
#include "server/Timestamp.h"

#include <nlohmann/json.hpp>

#include <random>

using namespace saveSections;

struct GameServerManager::Pending {
    std::string method;
    Json parameters;
    Done done;
};

namespace {

constexpr const char* GUEST = "no";

// In the save of a network's player: "1" while it holds what the server does not know yet, "2" while that is
// on its way.
constexpr const char* LOST_CONNECTION = "lost_connection";

// What the save takes over from the server's answers.
constexpr const char* KEPT_SECTIONS[] = {
    PROFILE,           USER_LEVELS,     "user_boosters", "heroes",      "color_skills",
    "resources",       "chests",        "branches",      "open_chests", "time_life_recover",
    "prefail_request", "prefail_video", "starter_pack"};

Json errorOf(const char* text) {
    return {{"error", text}};
}

std::string scrambled(std::string text, std::string_view key) {
    for (size_t place = 0; place < text.size(); ++place)
        text[place] = static_cast<char>(text[place] ^ key[place % key.size()]);
    return text;
}

std::string connectionOf(const Json& save) {
    return ObjectUtil::text(save, LOST_CONNECTION);
}

bool isWin(const std::string& method, const Json& parameters) {
    return method == "level/end" && ObjectUtil::integer(parameters, "complete") == 1;
}

// As a list, like the server's own.
Json levelOf(const Json& levelEnd) {
    return Json::array({{{"level", ObjectUtil::integer(levelEnd, "id")},
                         {"score", ObjectUtil::integer(levelEnd, "score")},
                         {"stars", ObjectUtil::integer(levelEnd, "stars")}}});
}

}

GameServerManager::GameServerManager(MobileConfigVO config)
    : _config(std::move(config)),
      _saves(Machine::current().storage, Machine::current().clock, _config.saveSalt),
      _queue(_config.requestTimeout),
      _socialID(Machine::current().phone.facts.deviceId),
      _instance(std::to_string(std::random_device()())) {
    _internetListener = InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE,
                                                     [this] { internetChanged(); });
}

GameServerManager::~GameServerManager() = default;

// ---- Who plays

void GameServerManager::authorize(const std::string& network, const std::string& socialID, Done done) {
    Log::log(LOG, "authorize:", network);
    ++_player;
    _network = network;
    _socialID = isGuest() ? Machine::current().phone.facts.deviceId : socialID;
    _sessionKey.clear();
    _pending.clear();
    AppConfig::setSocialNetwork(network);
    AppConfig::setSocialUserID(_socialID);
    openSave();
    sendRequestToSocialServer("auth", Json::object(), [this, done, player = _player](const Json& response) {
        if (player != _player)
            return;
        _authorizedNetwork = _network;
        done(response);
    });
}

void GameServerManager::openSave() {
    if (isGuest())
        return;
    Json save = getOfflineSave();
    std::string owner = ObjectUtil::toText(save["social_id"]);
    if (owner != _socialID) {
        // Another user of the same network. Each finds their own save again.
        auto nameOf = [&](const std::string& user) { return _network + "-" + md5(user); };
        if (!owner.empty()) {
            _saves.store(nameOf(owner), save);
            save = _saves.loadSave(nameOf(_socialID));
        }
        save["social_id"] = _socialID;
    }
    // The game may have ended before the server knew all of it.
    if (connectionOf(save) == "2" || !list(save, UNSENT_LEVELS).empty())
        save[LOST_CONNECTION] = "1";
    _saves.store(_network, std::move(save));
}

// ---- Requests

void GameServerManager::sendRequestToSocialServer(const std::string& method, const Json& parameters,
                                                  Done done) {
    if (isGuest())
        return done(answerOffline(method, parameters));

    syncOnline(); // what was played offline goes first
    if (isWin(method, parameters))
        keepWin(levelOf(parameters));
    send(method, URLConfig::getMobileSocialMainURLByNetwork(_network), parameters,
         [this, method, parameters, done, player = _player](const Json* answer) {
             if (player != _player)
                 return done(errorOf("another player has come"));
             if (!answer)
                 return done(answerOffline(method, parameters));
             Json response = *answer;
             takeAnswer(response);
             if (isWin(method, parameters) && response.contains("data"))
                 forgetSent(levelOf(parameters));
             sendPending();
             done(response);
         });
}

void GameServerManager::sendRequestToMobileServer(const std::string& method, const Json& parameters,
                                                  Done done) {
    send(method, URLConfig::mobileAPIURL(), parameters, [done](const Json* answer) {
        if (done)
            done(answer ? *answer : errorOf("Server Response Empty"));
    });
}

void GameServerManager::setCryptKey(std::string key) {
    if (_config.isGameServerSymmetricEncodingEnabled)
        _cryptKey = std::move(key);
}

void GameServerManager::send(const std::string& method, std::string url, Json parameters,
                             GameServerQueue::Done done) {
    constexpr std::string_view PLACE = "{method}";
    if (size_t place = url.find(PLACE); place != std::string::npos)
        url.replace(place, PLACE.size(), method);

    if (!parameters.is_object())
        parameters = Json::object();
    parameters.update({{"act", method},
                       {"ln", AppConfig::languageCode()},
                       {"time", Timestamp::time()},
                       {"instance", _instance},
                       {"request", ++_requestNumber},
                       {"mob_platform", _config.platform},
                       {"tovu_id", Machine::current().phone.facts.deviceId},
                       {"social_id", _socialID}});
    if (!_sessionKey.empty())
        parameters["session_key"] = _sessionKey;
    _queue.send(method, std::move(url), formOf(parameters), std::move(done));
}

HttpValues GameServerManager::formOf(const Json& parameters) const {
    HttpValues form;
    if (!_cryptKey.empty() || _config.isGameServerEncodeBase64) {
        std::string text = toText(parameters);
        form.emplace_back("data", toBase64(_cryptKey.empty() ? text : scrambled(text, _cryptKey)));
        return form;
    }
    for (auto& [key, value] : parameters.items())
        form.emplace_back(key, ObjectUtil::toText(value));
    return form;
}

// ---- Answers

Json GameServerManager::answerOffline(const std::string& method, const Json& parameters) {
    Json save = getOfflineSave();
    countLives(save);
    const Json before = save;
    Json response = emulate(method, parameters, save);
    if (response.contains("data"))
        response["data"]["_emulated_"] = true;
    if (save != before) {
        if (isGuest())
            synchronizeSoon();
        else
            save[LOST_CONNECTION] = "1";
    }
    _saves.store(_network, std::move(save));
    return response;
}

// Everything that the server says passes here once, before the save or anybody else sees it.
void GameServerManager::takeAnswer(Json& response) {
    auto found = response.find("data");
    if (found == response.end() || !found->is_object())
        return;
    Json& data = *found;
    refuseWrong(data, "the server's answer");
    if (int64_t time = JsonReader(data, "").longInteger("time", int64_t{0}); time > 0)
        Timestamp::setServerTime(time);

    Json save = getOfflineSave();
    if (data.contains(PROFILE)) {
        Json& profile = data[PROFILE];
        if (Json key = profile.value("session_key", Json()); !key.is_null())
            _sessionKey = ObjectUtil::toText(key);
        profile.erase("session_key");
    }
    keepUnsentWins(data, list(save, UNSENT_LEVELS));
    if (const int bought = ObjectUtil::integer(save, UNSENT_COINS); bought > 0 && data.contains(PROFILE))
        if (Json& profile = data[PROFILE]; profile.contains("coins"))
            profile["coins"] = ObjectUtil::integer(profile, "coins") + bought;
    for (const char* section : KEPT_SECTIONS)
        if (auto news = data.find(section); news != data.end()) {
            if (section == std::string_view(PROFILE))
                object(save, PROFILE).update(*news);
            else
                save[section] = *news;
        }
    if (data.contains("time_life_recover"))
        setNextLife(save, ObjectUtil::integer(data, "time_life_recover"));
    _saves.store(_network, std::move(save));
}

// The server's list lacks what it hasn't heard of yet, and so does the level it knows.
void GameServerManager::keepUnsentWins(Json& data, Json& unsent) {
    if (data.contains(USER_LEVELS)) {
        removeKnown(unsent, data[USER_LEVELS]);
        addLevels(data[USER_LEVELS], unsent);
    }
    if (!data.contains(PROFILE) || !data[PROFILE].contains("level"))
        return;
    int level = ObjectUtil::integer(data[PROFILE], "level");
    for (const Json& win : unsent)
        level = std::max(level, levelAfter(ObjectUtil::integer(win, "level")));
    data[PROFILE]["level"] = level;
}

void GameServerManager::keepWin(const Json& levels) {
    Json save = getOfflineSave();
    Json& level = object(save, PROFILE)["level"];
    level = std::max(ObjectUtil::toInteger(level), levelAfter(ObjectUtil::integer(levels[0], "level")));
    addLevels(list(save, USER_LEVELS), levels);
    if (!isGuest())
        addLevels(list(save, UNSENT_LEVELS), levels);
    _saves.store(_network, std::move(save));
}

void GameServerManager::forgetSent(const Json& levels) {
    Json save = getOfflineSave();
    removeKnown(list(save, UNSENT_LEVELS), levels);
    _saves.store(_network, std::move(save));
}

// ---- Requests that wait for the network

void GameServerManager::addPendingRequest(std::string method, const Json& parameters, Done done) {
    if (!isGuest())
        _pending.push_back(
            std::make_shared<Pending>(Pending{std::move(method), parameters, std::move(done)}));
}

void GameServerManager::cancelPendingRequest(std::string_view method) {
    std::erase_if(_pending, [&](const auto& pending) { return pending->method == method; });
}

void GameServerManager::sendPending() {
    for (const auto& pending : std::exchange(_pending, {}))
        sendRequestToSocialServer(pending->method, pending->parameters, [pending](const Json& response) {
            if (pending->done)
                pending->done(response);
        });
}

void GameServerManager::internetChanged() {
    if (!InternetChecker::isInternetAvailable())
        return;
    if (isGuest())
        synchronizeSoon();
    syncOnline();
    sendPending();
}

// ---- The save

const Json& GameServerManager::getOfflineSave() {
    const Json& save = _saves.loadSave(_network);
    if (save.contains(PROFILE))
        return save;
    Json created = save;
    created.update({{"saveName", _network},
                    {"only_adv", "1"},
                    {PROFILE, {{"level", 1}, {"life_time", 0}, {"register", Timestamp::time()}}}});
    onNewOfflineSaveCreated(created);
    _saves.store(_network, std::move(created));
    return _saves.loadSave(_network);
}

void GameServerManager::saveOfflineSave(const Json& sections, bool flush, bool update) {
    Json save = getOfflineSave();
    save.update(sections);
    _saves.store(_network, std::move(save), flush);
    if (update)
        tellSave();
}

void GameServerManager::saveOfflineSaveAndSync(Json sections) {
    if (!isGuest())
        sections[LOST_CONNECTION] = "1";
    saveOfflineSave(sections, true);
    if (isGuest())
        synchronizeSoon();
    else
        syncOnline();
}

void GameServerManager::tellSave() {
    dispatch(SAVE_UPDATED, Json(getOfflineSave())); // a copy: listeners may change the save
}

bool GameServerManager::syncOnline() {
    Json save = getOfflineSave();
    if (isGuest() || connectionOf(save) != "1" || !InternetChecker::isInternetAvailable())
        return false;
    countLives(save);
    save[LOST_CONNECTION] = "2";
    _saves.store(_network, save);
    auto answered = [this, player = _player, sent = list(save, USER_LEVELS),
                     sentCoins = ObjectUtil::integer(save, UNSENT_COINS)](const Json* answer) {
        if (player != _player)
            return;
        Json save = getOfflineSave();
        if (connectionOf(save) == "2") // nothing was played offline meanwhile
            save[LOST_CONNECTION] = answer ? "0" : "1";
        if (answer && answer->contains("data")) {
            removeKnown(list(save, UNSENT_LEVELS), sent);
            save[UNSENT_COINS] = ObjectUtil::integer(save, UNSENT_COINS) - sentCoins;
        }
        _saves.store(_network, std::move(save));
        if (!answer)
            return;
        Json response = *answer;
        takeAnswer(response);
        tellSave();
    };
    send("mobile-sync/online", URLConfig::getMobileSocialMainURLByNetwork(_network), {{"save", toText(save)}},
         std::move(answered));
    return true;
}

void GameServerManager::synchronizeSoon() {
    constexpr double GATHER_SECONDS = 3;
    if (_syncTimer != 0 || URLConfig::mobileAPIURL().empty())
        return;
    _syncTimer = Machine::current().clock.call(GATHER_SECONDS, _alive.guard([this] {
        _syncTimer = 0;
        synchronize();
    }));
}

void GameServerManager::synchronize(std::function<void(bool)> done, bool rewrite, bool reset) {
    if (!done)
        done = [](bool) {};
    if (URLConfig::mobileAPIURL().empty() || !InternetChecker::isInternetAvailable())
        return done(false);
    if (!_isMobileAuthorized)
        sendRequestToMobileServer("core/auth/run", Json::object(), [this](const Json& response) {
            _isMobileAuthorized = response.contains("data");
            if (const Json& bonuses = ObjectUtil::getValueByKeys(response, {"data", "real_pack_bonus"});
                bonuses.is_object())
                dispatch(REAL_PACK_BONUS, bonuses);
        });

    Json parameters = {{"save", toText(_saves.loadSave(GUEST))}};
    if (rewrite)
        parameters["rewrite"] = 1;
    if (reset)
        parameters["reset"] = 1;
    sendRequestToMobileServer("sync", parameters, [this, done, rewrite, reset](const Json& response) {
        const Json& theirs = ObjectUtil::getValueByKeys(response, {"data", "save"});
        if (theirs.is_object() && !rewrite && !reset)
            mergeGuestSave(theirs);
        done(response.contains("data"));
    });
}

// The server knew another save of this guest. Both become one, which the server then takes.
void GameServerManager::mergeGuestSave(Json theirs) {
    refuseWrong(theirs, "the server's save");
    _saves.store(GUEST, merged(_saves.loadSave(GUEST), theirs));
    synchronize(nullptr, true);
    if (isGuest())
        tellSave();
}
