// The game's texts in every language. Everything that the player reads comes from here:
//
//     languageManager->get("level_text", {7})        // "Level 7"
//
// A text may have variants for the player's social network and gender ("vk_invite", "invite_f"), and plural
// forms, which getPluralForm() chooses.
#pragma once

#include "core/BaseManager.h"
#include "platform/basics/Json.h"

#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

class AssetSource;
class URLUpdaterMultiThread;

// What stands in a text for "{0}", "{1}" and so on.
struct TextValue {
    std::string text;

    TextValue(std::string value) : text(std::move(value)) {}
    TextValue(const char* value) : text(value) {}
    template <class Number>
        requires std::is_integral_v<Number>
    TextValue(Number value) : text(std::to_string(value)) {}
};

class LanguageManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.language.manager";
    static constexpr Event<> LANGUAGE_UPDATE{"languageUpdate"}; // show every text anew
    static constexpr Event<> LANGUAGE_CHANGE{"languageChange"};

    using Values = std::vector<TextValue>;

    LanguageManager();
    ~LanguageManager() override;

    // Takes the player's last choice, else the device's language, else English.
    void initialize(SystemManager& systemManager) override;
    void dispose() override;

    // Reads every configured language from the pack, and those that it lacks from the server. Calls back
    // once, also when nothing could be read, and waits only for the player's own language and for English.
    void loadLanguages(const AssetSource* pack, std::function<void()> callback);

    const std::string& currentLanguageCode() const { return _code; }
    void setCurrentLanguageCode(const std::string& code); // only one of those configured
    bool checkLanguageAllowed(std::string_view code) const;
    bool hasLanguage(std::string_view code) const { return _languages.contains(code); }
    bool hasLanguage() const { return hasLanguage(_code) || hasLanguage(defaultLanguageCode); }
    // Without variants; in the current language unless told.
    bool hasTranslation(std::string_view key, std::string_view code = {}) const;
    const std::string* findText(std::string_view code, std::string_view key) const; // none where it lacks
    bool isAsian() const;

    // A missing text shows as its key in braces.
    std::string get(std::string_view key, const Values& values = {}) const;
    // One of "post_1", "post_2" and so on by chance; "" where there are none.
    std::string getRange(std::string_view prefix, const Values& values = {}) const;
    // The one that suits the count, of the language's forms in their order: "life,lives" or
    // "жизнь,жизни,жизней".
    std::string getPluralForm(int count, std::string_view forms) const;
    std::string convertTimeSecToString(int seconds) const; // "2 days", "11 hours"

    // For languages whose letters the game's fonts lack.
    std::string getFontName(std::string_view fontName = {}) const;
    std::string defaultFontName;
    std::map<std::string, std::string> asianFontNameByLanguageCodeLookup = {
        {"ko", "_sans"}, {"ja", "_sans"}, {"zh", "_sans"}, {"tc", "_sans"}};

    std::string defaultLanguageCode = "en"; // gives the texts that the current language lacks
    bool isUserGenderMale = true;
    std::map<std::string, std::string> globalSubstituteDictionary; // "{name}" in every text

private:
    using Texts = std::map<std::string, std::string, std::less<>>;

    void changeTo(const std::string& code);
    void download(const std::vector<std::string>& missing);
    void take(const std::string& code, const Json& json);
    void finishLoading();
    int pluralIndex(int count) const;

    std::string _code;
    std::map<std::string, Texts, std::less<>> _languages;
    std::unique_ptr<URLUpdaterMultiThread> _downloader;
    std::vector<std::function<void()>> _callbacks;
};
