/*
 * Keeps the texts of each loaded language in a map by code and turns a key into the words to show.
 * loadLanguages() fills the map through take(), first from the pack and then from the server, and
 * finishLoading() tells listeners and waiting callers. The current code changes only through
 * changeTo(), apart from dispose(), and may name a language that is not loaded yet. Lookups go
 * through findText(), and get() falls back to the default language for each key that the current
 * one lacks.
 */
#include "framework/texts/LanguageManager.h"

#include "core/Log.h"
#include "core/config/AppConfig.h"
#include "core/config/Device.h"
#include "core/config/Preferences.h"
#include "core/config/URLConfig.h"
#include "core/utils/FileUtil.h"
#include "core/utils/MathUtil.h"
#include "core/utils/StringUtil.h"
#include "resource/AssetSource.h"
#include "resource/URLUpdaterMultiThread.h"

#include <nlohmann/json.hpp>

namespace {

constexpr std::string_view ASIAN_LANGUAGES[] = {"ja", "ko", "kk", "th", "zh", "tc"};

std::vector<std::string> textsOf(const LanguageManager::Values& values) {
    std::vector<std::string> texts;
    for (const TextValue& value : values)
        texts.push_back(value.text);
    return texts;
}

// Whether the key is the prefix, "_" and a number. Something may stand before the prefix.
bool isInRange(std::string_view key, const std::string& prefix) {
    // With digits alone, find_last_not_of gives npos and the sum wraps to 0, so nothing is left to
    // match. "vk_post_12" is cut to "vk_post_" and matches "post"; "post_" has no digits and does
    // not.
    size_t digits = key.find_last_not_of("0123456789") + 1;
    return digits < key.size() && key.substr(0, digits).ends_with(prefix + "_");
}

}

LanguageManager::LanguageManager() = default;
LanguageManager::~LanguageManager() = default;

void LanguageManager::initialize(SystemManager& systemManager) {
    BaseManager::initialize(systemManager);
    const std::string choice = Preferences::getSetting(AppConfig::LANGUAGE_CHOICE, "");
    // changeTo() leaves _code empty when it refuses a code, which is how the next step knows to
    // take the default. A saved choice that is no longer configured therefore leads to the
    // default, not to the device's language.
    changeTo(choice.empty() ? Device::language() : choice);
    if (_code.empty())
        changeTo(defaultLanguageCode);
}

void LanguageManager::dispose() {
    _downloader.reset();
    // Callers that still wait are dropped without being called.
    _callbacks.clear();
    _languages.clear();
    _code.clear();
    BaseManager::dispose();
}

void LanguageManager::loadLanguages(const AssetSource* pack, std::function<void()> callback) {
    // The list also serves as the sign that a load is under way, so even an empty callback is
    // added. A caller that joins gets no reading of its own pack.
    _callbacks.push_back(std::move(callback));
    if (_callbacks.size() > 1) // a download is under way
        return;
    std::vector<std::string> missing;
    for (const std::string& code : AppConfig::languageCodeArray()) {
        const Json* texts = pack ? pack->getObject(code) : nullptr;
        if (texts)
            take(code, *texts);
        // Texts that are no object were refused by take(), so they are fetched from the server
        // like absent ones.
        if (!texts || !texts->is_object())
            missing.push_back(code);
    }
    // A server that lists only languages that nobody has must not leave the player without words.
    const Json* standard = pack ? pack->getObject(defaultLanguageCode) : nullptr;
    if (standard && !hasLanguage(defaultLanguageCode))
        take(defaultLanguageCode, *standard);
    if (!missing.empty())
        download(missing);
    // The game doesn't wait for languages that this player doesn't read.
    if (missing.empty() || (hasLanguage(defaultLanguageCode) && (_code.empty() || hasLanguage(_code))))
        finishLoading();
}

void LanguageManager::download(const std::vector<std::string>& missing) {
    std::vector<std::string> codes;
    std::vector<URLUpdaterMultiThread::File> files;
    for (const auto& [code, url] : URLConfig::languageURLLookup()) {
        if (!std::ranges::count(missing, code))
            continue;
        if (url.find("://") == std::string::npos) { // the configuration names no server
            Log::error(LOG, this, "lang_list names a language without texts:", code);
            continue;
        }
        // Both lists grow together, and a skipped language enters neither, because the results are
        // matched to their codes by index. A language with a server address needs a path in the
        // other lookup too, since at() throws without one.
        codes.push_back(code);
        files.push_back({url, URLConfig::mobileLanguagePathLookup().at(code)});
    }
    if (!_downloader)
        _downloader = std::make_unique<URLUpdaterMultiThread>();
    _downloader->isParseJSON = true;
    // Started even when no file is left, as waiting callers may depend on its completion to be
    // released.
    _downloader->loadAndUpdateArray(std::move(files), [this, codes](const auto& results) {
        for (size_t index = 0; index < results.size(); ++index)
            if (results[index].json)
                take(codes[index], *results[index].json);
            else
                Log::error(LOG, this, "lang_list names a language without texts:", codes[index]);
        finishLoading();
    });
}

void LanguageManager::take(const std::string& code, const Json& json) {
    if (!json.is_object()) {
        Log::error(LOG, this, "the texts of a language are not what they should be:", code);
        return;
    }
    // Clearing drops keys that the new texts no longer have. It also ends the pointers that
    // findText() gave out for this language.
    Texts& texts = _languages[code];
    texts.clear();
    for (auto& [key, text] : json.items())
        texts[key] = ObjectUtil::toText(text);
    // A server may not have published every text that the game asks for.
    const Json installed = FileUtil::readInstalledAsset(code);
    // Indexing creates an empty entry for a key that was not published, so absent and empty texts
    // are both filled in, while a published one stays.
    for (auto& [key, text] : installed.items())
        if (std::string& published = texts[key]; published.empty())
            published = ObjectUtil::toText(text);
}

void LanguageManager::finishLoading() {
    // The list is emptied before anyone is called, so a callback may start a new load instead of
    // joining this one. When the download ends after an early finish, this runs again with no
    // callers from that load, and the event shows the texts that came late.
    auto callbacks = std::exchange(_callbacks, {});
    dispatch(LANGUAGE_UPDATE);
    for (auto& callback : callbacks)
        if (callback)
            callback();
}

// Only what the player has chosen is kept. Else the game follows the device, whose language may change.
void LanguageManager::setCurrentLanguageCode(const std::string& code) {
    // Choosing the language that is already current stores nothing; a code that is not configured
    // is left for changeTo() to refuse.
    if (code != _code && checkLanguageAllowed(code))
        Preferences::setSetting(AppConfig::LANGUAGE_CHOICE, code);
    changeTo(code);
}

void LanguageManager::changeTo(const std::string& code) {
    if (code == _code)
        return;
    if (!checkLanguageAllowed(code)) {
        Log::error(
            LOG, this, "Trying to set not available language! Default language will be used! code:", code,
            "prev-code:", _code, "allowed:", AppConfig::languageCodeArray(), "default:", defaultLanguageCode);
        return;
    }
    // The switch goes on all the same, and get() uses the default language meanwhile. Before the
    // first load the map is empty, which is no error.
    if (!_languages.empty() && !hasLanguage(code))
        Log::error(LOG, this, "Trying to set language which wasn't loaded! code:", code);
    Log::log(LOG, this, "(set-currentLanguageCode) prev:", _code, "new:", code);
    // Set before the events, because listeners read the new code while they redraw.
    _code = code;
    dispatch(LANGUAGE_UPDATE);
    dispatch(LANGUAGE_CHANGE);
}

bool LanguageManager::checkLanguageAllowed(std::string_view code) const {
    auto codes = AppConfig::languageCodeArray();
    return !code.empty() && std::find(codes.begin(), codes.end(), code) != codes.end();
}

bool LanguageManager::hasTranslation(std::string_view key, std::string_view code) const {
    if (code.empty())
        code = hasLanguage(_code) ? _code : defaultLanguageCode;
    // An entry with an empty text counts as present here, though findText() passes over it.
    auto language = _languages.find(code);
    return language != _languages.end() && language->second.contains(key);
}

bool LanguageManager::isAsian() const {
    return std::find(std::begin(ASIAN_LANGUAGES), std::end(ASIAN_LANGUAGES), _code) !=
           std::end(ASIAN_LANGUAGES);
}

std::string LanguageManager::get(std::string_view key, const Values& values) const {
    const std::string* found = findText(_code, key);
    // The fallback works key by key, so one screen may mix both languages.
    if (!found && _code != defaultLanguageCode)
        found = findText(defaultLanguageCode, key);

    std::string text;
    if (found) {
        text = *found;
        // The texts may hold a backslash and an "n" as two characters, which become one line
        // break.
        for (size_t at; (at = text.find("\\n")) != std::string::npos;)
            text.replace(at, 2, "\n");
        // Global names go in before the numbered values, so what a caller passes is not itself
        // searched for names.
        text = StringUtil::substitute(
            StringUtil::substituteCustom(std::move(text), globalSubstituteDictionary), textsOf(values));
    }
    // A text that substitution leaves empty is treated like a missing one.
    if (!text.empty())
        return text;
    Log::warn(LOG, this, "(get) There is no token with such a key in current language JSON! key:", key,
              "code:", _code);
    return "{" + std::string(key) + "}";
}

// The most special variant wins: for the player's network and gender, for the network, for the gender, for
// all.
const std::string* LanguageManager::findText(std::string_view code, std::string_view key) const {
    auto language = _languages.find(code);
    if (language == _languages.end())
        return nullptr;
    const std::string plain(key), &network = AppConfig::socialNetwork(),
                                  gender = isUserGenderMale ? "_m" : "_f";
    // For "invite" on "vk" and a male player the order is "vk_invite_m", "invite_vk_m",
    // "vk_invite", "invite_vk", "invite_m", "invite". An empty text does not stop the search.
    std::vector<std::string> variants;
    if (network == SocialNetwork::NO) // only after the key: "no_power" is a text of its own
        variants = {plain + "_no" + gender, plain + "_no"};
    else if (!network.empty())
        variants = {network + "_" + plain + gender, plain + "_" + network + gender, network + "_" + plain,
                    plain + "_" + network};
    variants.push_back(plain + gender);
    variants.push_back(plain);
    for (const std::string& variant : variants) {
        auto text = language->second.find(variant);
        if (text != language->second.end() && !text->second.empty())
            return &text->second;
    }
    return nullptr;
}

std::string LanguageManager::getRange(std::string_view prefix, const Values& values) const {
    auto language = _languages.find(hasLanguage(_code) ? _code : defaultLanguageCode);
    if (language == _languages.end())
        return "";
    std::vector<std::string_view> keys;
    // "vk_post_1" is drawn from beside "post_1", as both match; get() may then still pick a
    // variant of the key drawn.
    for (auto& [key, text] : language->second)
        if (isInRange(key, std::string(prefix)))
            keys.push_back(key);
    return keys.empty() ? "" : get(keys[MathUtil::random.below(static_cast<int>(keys.size()))], values);
}

int LanguageManager::pluralIndex(int count) const {
    if (_code == LanguageCode::RU) {
        int ten = count % 10, hundred = count % 100;
        if (ten == 1 && hundred != 11)
            return 0;
        // 1 and 21 take the first form, 2 and 22 the second, 5, 11, 12 and 112 the third: the
        // teens are told apart by the last two digits.
        return ten >= 2 && ten <= 4 && (hundred < 10 || hundred >= 20) ? 1 : 2;
    }
    // Here 0 takes the singular too, unlike in the last rule below.
    if (_code == LanguageCode::FR)
        return count > 1 ? 1 : 0;
    if (isAsian() && _code != "tc")
        return 0;
    return count == 1 ? 0 : 1;
}

std::string LanguageManager::getPluralForm(int count, std::string_view forms) const {
    // Each turn drops one form, so 5 with "life,lives" in English leaves "lives". Too few forms
    // leave nothing, which gives the placeholder.
    for (int index = pluralIndex(count); index > 0; --index) {
        size_t comma = forms.find(',');
        forms = comma == std::string_view::npos ? "" : forms.substr(comma + 1);
    }
    forms = forms.substr(0, forms.find(','));
    return forms.empty() ? "Unknown Plural Form!" : std::string(forms);
}

std::string LanguageManager::convertTimeSecToString(int seconds) const {
    constexpr int HOUR = 3600, HALF_DAY = 12 * HOUR;
    // The forms are keys of texts here, not words, so the chosen one is looked up by get().
    auto text = [this](int count, const char* forms) { return get(getPluralForm(count, forms), {count}); };
    // Days are rounded and smaller units cut off: 43199 seconds are 11 hours, 43200 are 1 day, and
    // 129600 are 2 days.
    if (seconds >= HALF_DAY)
        return text((seconds - HALF_DAY) / (2 * HALF_DAY) + 1, "duration_day,duration_day_rod,duration_days");
    if (seconds >= HOUR)
        return text(seconds / HOUR, "duration_hour,duration_hour_rod,duration_hours");
    if (seconds >= 60)
        return text(seconds / 60, "duration_minute_one,duration_minute_rod,duration_minutes");
    return get("seconds", {seconds});
}

std::string LanguageManager::getFontName(std::string_view fontName) const {
    if (isAsian() && Device::isIOS())
        return "_sans";
    // "kk" and "th" count as Asian but have no entry in the default table, so they go on to the
    // font that was asked for.
    const auto asian = asianFontNameByLanguageCodeLookup.find(_code);
    if (isAsian() && asian != asianFontNameByLanguageCodeLookup.end())
        return asian->second;
    return fontName.empty() ? defaultFontName : std::string(fontName);
}
