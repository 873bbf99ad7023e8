// One named share of the start-up, in percent of the whole. Whoever loads something tells how far it is:
//
//     PreloadPart::setPreloadPartProgress(PreloadPart::LEVELS, 0.5);
#pragma once

#include <string>
#include <string_view>

class PreloadPart {
public:
    static constexpr const char *PRELOADER = "preloader", *APPLICATION = "application",
                                *RESOURCES = "resources", *LANGUAGES = "languages", *LEVELS = "levels",
                                *ASSETS = "assets", *DIALOGS = "dialogs", *SOUNDS = "sounds",
                                *GAMEFIELD = "gameField", *SOCIAL_NETWORK = "socialNetwork",
                                *LOGIN_TO_SERVER = "loginToServer";
    // A new part name belongs in this list as well as among the constants above, or
    // createOrUpdatePreloadPart reports it as wrong.
    static constexpr const char* ALLOWED_NAME_ARRAY[] = {PRELOADER, APPLICATION,    RESOURCES,      LANGUAGES,
                                                         LEVELS,    ASSETS,         DIALOGS,        SOUNDS,
                                                         GAMEFIELD, SOCIAL_NETWORK, LOGIN_TO_SERVER};

    // A part that is there already keeps its progress.
    static void createOrUpdatePreloadPart(const std::string& name, int maxPercent, std::string text = {});
    // The text is replaced even when it is left out, so a call with a ratio alone empties it. The
    // ratio is stored as given, without clamping.
    static void setPreloadPartProgress(std::string_view name, double loadingRatio,
                                       std::string text = {}); // from 0 to 1
    // The weights are not normalised: parts of 30 and 50 that are both done give 80.
    static double totalPercent();
    // Gives null for a name that was not entered. The pointer leads into the shared table, so it
    // also shows later progress.
    static const PreloadPart* find(std::string_view name);

    int partMaxPercent() const { return _maxPercent; }
    double currentLoadingRatio() const { return _ratio; }
    // A weight of 20 at a ratio of 0.25 gives 5.
    double currentLoadingPercentPart() const { return _maxPercent * _ratio; }
    const std::string& text() const { return _text; }

private:
    int _maxPercent = 0;
    double _ratio = 0;
    std::string _text;
};
