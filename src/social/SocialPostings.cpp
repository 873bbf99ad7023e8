#include "social/SocialPostings.h"

#include "core/InternetChecker.h"
#include "core/Log.h"
#include "core/ObjectUtil.h"
#include "core/SystemManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

// The player waits until the network's own window has closed.
void SocialPostings::ask(const std::string& window, const Json& values, Callback done) {
    if (!InternetChecker::isInternetAvailable())
        return done(Json{{"error", "no_internet"}});
    FacebookBridge::Values parameters;
    for (auto& [name, value] : values.items())
        parameters.emplace_back(name, ObjectUtil::toText(value));
    auto answered = [spinner = _systemManager.spinnerManager()->showInternetLoading(window), window,
                     done = std::move(done)](const FacebookAnswer& said) mutable {
        spinner.reset();
        std::optional<Json> answer =
            said.outcome == FacebookAnswer::DONE ? parseJson(said.text, window) : std::nullopt;
        done(answer && answer->is_object() ? std::move(*answer) : Json{{"error", "not_sent"}});
    };
    Machine::current().phone.services.facebook->showDialog(window, parameters,
                                                           _alive.guard(std::move(answered)));
}

void SocialPostings::doCustomPosting(const std::string& key, const Json& values, Callback done) {
    Json story = values;
    story["story"] = key;
    ask("feed", story, [key, done = std::move(done)](Json result) {
        Log::log(LOG, key, result.contains("error") ? "was not posted" : "was posted");
        result["postingKey"] = key;
        if (const Json& id = ObjectUtil::getValueByKeys(result, {"response"}); !id.is_null())
            result["postingID"] = id;
        if (done)
            done(result);
    });
}

void SocialPostings::friendsRequest(const std::vector<std::string>& recipients, const std::string& message,
                                    Callback done) {
    std::string ids;
    for (const std::string& id : recipients)
        ids += (ids.empty() ? "" : ",") + id;
    ask("apprequests", {{"to", ids}, {"message", message}}, [done = std::move(done)](const Json& result) {
        if (done)
            done(result);
    });
}
