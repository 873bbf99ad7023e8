/*
 * Turns a template and the caller's values into a posting and hands it to the phone's social
 * service. The templates are downloaded at the start, and again on a later occasion while there
 * are none. doCustomPosting checks the connection, the template and the needed values in this
 * order, and every outcome goes through one finishing function, which completes the result and
 * calls back.
 */
#include "social/SocialPostings.h"

#include "core/Log.h"
#include "core/SystemManager.h"
#include "core/config/URLConfig.h"
#include "core/net/InternetChecker.h"
#include "core/utils/StringUtil.h"
#include "framework/texts/LanguageManager.h"
#include "services/MobileController.h"

#include <nlohmann/json.hpp>

namespace {

Social& socialOf(const SystemManager& systemManager) {
    return systemManager.getController<MobileController>()->mobile().social();
}

std::map<std::string, std::string> textsByLanguage(const JsonReader& texts) {
    // English is entered first, so the map has an "en" entry whatever other languages follow; the
    // choice of language in doCustomPosting falls back on it.
    std::map<std::string, std::string> found = {{"en", texts.text("en")}};
    for (const auto& [language, text] : texts.members())
        found[language] = text.text();
    return found;
}

}

SocialPostings::SocialPostings(SystemManager& systemManager)
    : _systemManager(systemManager),
      _internetListener(
          InternetChecker::events().on(InternetChecker::INTERNET_AVAILABLE_CHANGE, [this] { download(); })) {
    _requester.doNotGoOfflineOnNetwrorkError = true;
    // Tried at once, since the listener only hears of later changes of the connection.
    download();
}

// ---- The templates

void SocialPostings::download() {
    const std::string url = AppConfig::text({"postings_config_url"});
    // Makes the call harmless to repeat: it does nothing once templates are there, while a request
    // is running or while there is no connection.
    if (url.empty() || !_templates.empty() || _requester.busy() || !InternetChecker::isInternetAvailable())
        return;
    _requester.load({.http = {.url = url}, .done = [this](const HttpAnswer& answer) {
                         if (answer.ok())
                             readTemplates(answer.body);
                     }});
}

void SocialPostings::readTemplates(ByteView file) {
    constexpr const char* NAME = "the postings' configuration";
    const Json json = parseJson(file, NAME).value_or(Json::object());
    const JsonReader configuration(json, NAME);
    // Filled apart from _templates and moved there only after the whole file was read without a
    // problem, so a refused file changes nothing and a later download may try again.
    std::map<std::string, Template> templates;
    for (const auto& [key, posting] : configuration.object("postings").members())
        templates[key] = {.needs = posting.texts("needs"),
                          .title = textsByLanguage(posting.object("title")),
                          .text = textsByLanguage(posting.object("text")),
                          .image = posting.text("image", ""),
                          .storyAction = posting.object("story").text("action", ""),
                          .storyObject = posting.object("story").text("object", "")};
    if (!configuration.ok())
        return Log::error(LOG, this, "refused:", configuration.problem());
    _templates = std::move(templates);
}

// ---- Posting

void SocialPostings::doCustomPosting(const std::string& key, const Json& values, Callback done) {
    // Adds the key to every result, failed ones included, and repeats the network's "response" as
    // "postingID", under which Statistics::trackPostSent looks for it. With an early error it runs
    // before doCustomPosting returns.
    auto finish = [key, done = std::move(done)](Json result) {
        Log::log(LOG, TypeKey::of<SocialPostings>(), key,
                 result.contains("error") ? "was not posted" : "was posted");
        result["postingKey"] = key;
        if (result.contains("response"))
            result["postingID"] = result["response"];
        if (done)
            done(result);
    };
    if (!InternetChecker::isInternetAvailable())
        return finish({{"error", "no_internet"}});
    const auto found = _templates.find(key);
    if (found == _templates.end()) {
        Log::error(LOG, this, "there is no template for the posting", key);
        // This posting fails all the same, but a later one may find its template.
        download();
        return finish({{"error", "no_template"}});
    }
    const Template& form = found->second;
    // Checked before anything is sent, so that no posting goes out with a gap in its words. A
    // value given as null counts as lacking.
    for (const std::string& name : form.needs)
        if (ObjectUtil::valueOf(values, name).is_null()) {
            Log::error(LOG, this, "the posting", key, "lacks", name);
            return finish({{"error", "no_data"}});
        }

    std::map<std::string, std::string> words;
    for (const auto& [name, value] : values.items())
        words[name] = ObjectUtil::toText(value);
    const std::string& language = _systemManager.languageManager()->currentLanguageCode();
    auto say = [&](const Texts& texts) {
        // A text without the player's language is said in English. Title and text are chosen
        // separately, so one may be translated and the other not.
        return StringUtil::substituteCustom(texts.at(texts.contains(language) ? language : "en"), words);
    };
    socialOf(_systemManager)
        .post(
            {.title = say(form.title),
             .text = say(form.text),
             .imageURL = URLConfig::mobilePostingPathURL() + StringUtil::substituteCustom(form.image, words),
             .recipient = ObjectUtil::text(values, "recipient"),
             .storyAction = form.storyAction,
             .storyObject = form.storyObject},
            std::move(finish));
}

void SocialPostings::postAskSpin(const std::string& firstName, const std::string& friendID, Callback done) {
    // The friend's name fills the template's words, while "recipient" directs the posting to that
    // friend.
    doCustomPosting("ask_spin", {{"name", firstName}, {"recipient", friendID}}, std::move(done));
}
