#include "server/GuestSynchronizer.h"

#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "platform/machine/Machine.h"
#include "server/SaveKeeper.h"
#include "server/SaveSections.h"

#include <nlohmann/json.hpp>

void GuestSynchronizer::synchronizeSoon() {
    constexpr double GATHER_SECONDS = 3;
    if (_timer != 0 || URLConfig::mobileAPIURL().empty())
        return;
    _timer = Machine::current().clock.call(GATHER_SECONDS, _alive.guard([this] {
        _timer = 0;
        synchronize(nullptr, false, false);
    }));
}

void GuestSynchronizer::synchronize(std::function<void(bool)> done, bool rewrite, bool reset) {
    if (!done)
        done = [](bool) {};
    if (URLConfig::mobileAPIURL().empty() || !InternetChecker::isInternetAvailable())
        return done(false);
    if (!_isIntroduced)
        introduceDevice();

    const Json& ours = _files.loadSave(SaveKeeper::GUEST);
    Json parameters = {{"save", toText(ours)}};
    if (rewrite)
        parameters["rewrite"] = 1;
    if (reset)
        parameters["reset"] = 1;
    auto answered = [this, done, isFinal = rewrite || reset,
                     coins = ObjectUtil::integer(ours, saveSections::UNSENT_COINS)](const Json* answer) {
        if (!answer || !answer->contains("data"))
            return done(false);
        if (const Json& theirs = ObjectUtil::getValueByKeys(*answer, {"data", "save"});
            theirs.is_object() && !isFinal) {
            merge(theirs);
        } else if (coins > 0) {
            Json save = _files.loadSave(SaveKeeper::GUEST);
            saveSections::forgetUnsent(save, Json::array(), coins);
            _files.store(SaveKeeper::GUEST, std::move(save));
        }
        done(true);
    };
    _transport.send("sync", URLConfig::mobileAPIURL(), std::move(parameters), std::move(answered));
}

void GuestSynchronizer::introduceDevice() {
    _transport.send("core/auth/run", URLConfig::mobileAPIURL(), Json::object(), [this](const Json* answer) {
        _isIntroduced = answer && answer->contains("data");
        if (!_isIntroduced)
            return;
        if (const Json& bonuses = ObjectUtil::getValueByKeys(*answer, {"data", "real_pack_bonus"});
            bonuses.is_object())
            dispatch(REAL_PACK_BONUS, bonuses);
    });
}

// The server knew another save of this guest. Both become one, which the server then takes.
void GuestSynchronizer::merge(Json theirs) {
    saveSections::refuseWrong(theirs, "the server's save");
    _files.store(SaveKeeper::GUEST, saveSections::merged(_files.loadSave(SaveKeeper::GUEST), theirs));
    synchronize(nullptr, true, false);
    dispatch(MERGED);
}
