/*
 * Holds the account that the player goes by and swaps it for another when a login succeeds.
 * `changeNetwork` and `restore` prepare the new one in `_next`, `identify` fills in its user and
 * friends, and `switchToNext` makes it `_account` and tells the events. `giveUp` drops `_next` and
 * leaves the current account as it is. The callbacks of a login are guarded by `_attempt`, so
 * resetting it silences whatever an ended attempt still has under way. `remember` and `forget`
 * keep or remove the login for the next run.
 */
#include "services/social/SocialManager.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "core/net/InternetChecker.h"
#include "core/utils/ObjectUtil.h"
#include "platform/machine/Machine.h"
#include "platform/machine/SealedSecret.h"

#include <nlohmann/json.hpp>

namespace {

// The token is as good as a password. It lies sealed and apart from all settings, where only the
// device's user can look.
constexpr const char *LOGIN_FOLDER = "login", *LOGIN_FILE = "login/account.json";

// A null has no elements to go through, so a kept login without friends gives an empty list.
std::vector<std::string> textsOf(const Json& ids) {
    std::vector<std::string> texts;
    for (const Json& id : ids)
        texts.push_back(ObjectUtil::toText(id));
    return texts;
}

void setLastNetwork(const std::string& network) {
    ValueGroup& settings = Machine::current().store.group("uinfo");
    // An unchanged name costs no flush, as `remember` also runs after each reload of the friends.
    if (settings.get("last_soc_net") == network)
        return;
    settings.set("last_soc_net", network);
    settings.flush();
}

}

// It starts with a guest's account, so the getters can read `_account` from the beginning.
SocialManager::SocialManager(SystemManager& systemManager, const MobileConfigVO& config)
    : _systemManager(systemManager),
      _config(config),
      _account(accountOf(SocialNetwork::NO)) {}

SocialManager::~SocialManager() = default;

std::shared_ptr<SocialManager::Account> SocialManager::accountOf(const std::string& network) const {
    return std::make_shared<Account>(ServerLogin{network}, std::make_shared<Json>(Json::object()),
                                     SocialService::make(network, _systemManager, _config));
}

bool SocialManager::isSocOffline() const {
    return !isNoSocialNetwork() && !InternetChecker::isInternetAvailable();
}

bool SocialManager::isPageShown() const {
    // During a login the page belongs to the network that is being joined, not to the one the
    // player is still on.
    const SocialService* asked = _next ? _next->service.get() : service();
    return asked && asked->isPageShown();
}

// ---- Logging in

bool SocialManager::changeNetwork(const std::string& network) {
    if (_next || network == socialNetwork())
        return false;
    // Set at once and not in the clock's callback, so that a second call in between is refused.
    _next = accountOf(network);
    // Nothing is told before this has returned.
    Machine::current().clock.call(0, _attempt.guard([this] {
        // Logging out is a change to "no". It needs no page and no user, only the switch.
        if (_next->login.network == SocialNetwork::NO)
            return switchToNext();
        if (!_next->service)
            return giveUp();
        _next->service->logIn(_attempt.guard([this](const std::string& accessToken) {
            _next->login.accessToken = accessToken;
            if (accessToken.empty())
                return giveUp();
            // Here a refusal and a missing answer are the same: the player stays on the account
            // they had. `restore` tells them apart.
            identify([this](bool) { giveUp(); });
        }));
    }));
    return true;
}

void SocialManager::restore() {
    constexpr double LONGEST_SECONDS = 5;
    const std::optional<Bytes> content = Machine::current().storage.read(LOGIN_FILE, &_isLoginUnreadable);
    std::string problem;
    const Json kept = content ? parseJson(*content, LOGIN_FILE, &problem).value_or(Json()) : Json();
    const std::string network = ObjectUtil::text(kept, "network"); // the settings may be lost, or older ones
    // The guest's account replaces the failed one in `_next`, so the way back to a guest is an
    // ordinary switch with the usual events. RESTORE_REFUSED follows only if there was a kept
    // login to lose.
    auto playAsGuest = [this, wasLoggedIn = content.has_value()] {
        forget();
        _attempt.reset();
        endLater(std::exchange(_next, accountOf(SocialNetwork::NO)));
        switchToNext();
        if (wasLoggedIn)
            dispatch(RESTORE_REFUSED);
    };

    _attempt.reset();
    _next = accountOf(network);
    const std::string userID = ObjectUtil::toText(ObjectUtil::getValueByKeys(kept, {"me", "id"}));
    const std::optional<std::string> token = unsealSecret(ObjectUtil::text(kept, "sealed_token"));
    // Nothing kept, a network without a service, a missing user ID and a token that can't be
    // unsealed all end here, before the network is asked.
    if (!_next->service || userID.empty() || !token)
        return playAsGuest();
    // The kept record and friends go in before the network is asked, so the account is complete
    // even if the switch comes without an answer.
    _next->login = {network, userID, *token, textsOf(ObjectUtil::valueOf(kept, "app_friend_ids"))};
    *_next->me = kept["me"];
    _next->service->resumeLogin(_next->login.accessToken);
    if (!InternetChecker::isInternetAvailable())
        return switchToNext();

    // A network that is slow or out of reach has not refused the login, so it holds.
    Machine::current().clock.call(LONGEST_SECONDS, _attempt.guard([this] { switchToNext(); }));
    // This and the timer race. The first to reach `switchToNext` resets `_attempt`, which silences
    // the other, so INITIALIZED is told once.
    identify([this, playAsGuest](bool isRefused) { isRefused ? playAsGuest() : switchToNext(); });
}

// Asks the network whose login it is, and who of their friends plays.
void SocialManager::identify(std::function<void(bool isRefused)> failed) {
    _next->service->loadMe(_attempt.guard([this, failed = std::move(failed)](const Json& me) {
        // An answer {"error": "login_refused"} gives true, a refusal; null gives false, as the
        // network merely hasn't answered.
        if (ObjectUtil::text(me, "id").empty())
            return failed(me.contains("error"));
        *_next->me = me;
        _next->login.socialID = ObjectUtil::text(me, "id");
        _next->service->loadAppFriendIDs(_attempt.guard([this](const Json& ids) {
            // Friends that couldn't be loaded don't stop the login: null leaves the kept ones, and
            // the switch follows anyway.
            _next->takeAppFriends(ids);
            switchToNext();
        }));
    }));
}

void SocialManager::switchToNext() {
    _attempt.reset();
    // The inner exchange empties `_next`, the outer one puts it in place and hands back the old
    // account. So listeners already see the new network and no login under way, and the old
    // service is still there to be logged out.
    const std::shared_ptr<Account> last = std::exchange(_account, std::exchange(_next, nullptr));
    if (last->service)
        last->service->logOut();
    Log::log(LOG, this, "the player's network is", socialNetwork());
    dispatch(API_STARTED);
    dispatch(INITIALIZED);
}

void SocialManager::giveUp() {
    // It can be called from outside at any moment, so without a login under way it does nothing
    // and tells nothing.
    if (!_next)
        return;
    Log::warn(LOG, this, "the login has failed:", _next->login.network);
    _attempt.reset();
    endLater(std::exchange(_next, nullptr));
    dispatch(NOT_INITIALIZED);
}

// The service of an account that was given up may be the caller.
void SocialManager::endLater(std::shared_ptr<Account> account) {
    // The callback only owns the account. When the clock lets go of it, the service ends outside
    // of its own call.
    Machine::current().clock.call(0, [account = std::move(account)] {});
}

void SocialManager::reloadAppFriendIDs(std::function<void()> done) {
    if (isNoSocialNetwork())
        return done();
    service()->loadAppFriendIDs([this, done = std::move(done)](const Json& ids) {
        _account->takeAppFriends(ids);
        remember();
        done();
    });
}

void SocialManager::Account::takeAppFriends(const Json& ids) {
    // Null means that the network has told nothing, so the known friends stay. An empty list is an
    // answer: it replaces them and sets `knowsAppFriends`.
    if (ids.is_null())
        return;
    login.friendIDs = textsOf(ids);
    knowsAppFriends = true;
}

// ---- For the next run

void SocialManager::forget() const {
    if (_isLoginUnreadable) // the next start may find it again
        return;
    Machine::current().storage.remove(LOGIN_FILE);
    setLastNetwork(SocialNetwork::NO);
}

void SocialManager::remember() {
    if (isNoSocialNetwork())
        return forget();
    // A login that counts now takes the place of the one that couldn't be read, so a later
    // `forget` may remove the file again.
    _isLoginUnreadable = false;
    setLastNetwork(socialNetwork());
    Machine& machine = Machine::current();
    std::error_code failure;
    machine.storage.makeFolder(LOGIN_FOLDER);
    std::filesystem::permissions(machine.storage.root() / LOGIN_FOLDER, std::filesystem::perms::owner_all,
                                 failure);
    // The file is written only when the token could be sealed and the folder closed to other
    // users. Otherwise this login isn't kept.
    if (const std::optional<std::string> token = sealSecret(login().accessToken); token && !failure)
        machine.storage.write(LOGIN_FILE, toText({{"network", socialNetwork()},
                                                  {"sealed_token", *token},
                                                  {"me", me()},
                                                  {"app_friend_ids", login().friendIDs}}));
}
