/*
 * Answers the calls for banners and offers, and keeps the last "accept" or "mob/complete" call of
 * each player in offers.json. That memory decides the next "get": any kept call makes the other
 * game's offer earned, and an "accept" also lists the offer of this game, until "mob/complete"
 * takes its place. Missing values are gathered by one JsonReader and reported at the end.
 */
#include "backstage/server/OtherGames.h"

#include "backstage/JsonFile.h"
#include "backstage/server/OtherNetworks.h"
#include "core/utils/ObjectUtil.h"
#include "core/utils/StringUtil.h"

#include <nlohmann/json.hpp>
#include <sstream>

namespace backstage {

// In every language, as offers tell it: "<EN>Bravo!</EN><DE>Bravo!</DE>".
static std::string inAllLanguages(const Folder& content, std::string_view key) {
    const std::string folder = "install/assets/" + artFolder(content) + "/";
    std::string all;
    std::stringstream languages(
        ObjectUtil::text(readJsonFile(content, "install/embedded/config.json"), "lang_list"));
    for (std::string code; std::getline(languages, code, ',');) {
        // The bracket is part of the tag, so the same text closes both "<EN>" and "</EN>".
        const std::string tag = StringUtil::upperCase(code) + ">";
        const Json texts = readJsonFile(content, folder + code + ".json");
        all += "<" + tag + ObjectUtil::text(texts, key) + "</" + tag;
    }
    return all;
}

// The same picture serves as icon and as url. An earned offer differs in user_status alone, 1
// instead of 0.
static Json offerOfAnotherGame(const Folder& content, const std::string& picture, bool isEarned) {
    const Json step = {{"step_id", 1},
                       {"user_status", isEarned ? 1 : 0},
                       {"quest", "level"},
                       {"quest_count", 5},
                       {"image_icon", picture},
                       {"text_json", inAllLanguages(content, "rehearsal_other_game")},
                       {"complete_text_json", inAllLanguages(content, "rehearsal_other_game_won")},
                       {"prize", Json::array({{{"type", "coins"}, {"count", 30}}})}};
    return {{"offer_id", 1},  {"platform_to", "mob"}, {"platform_from", "mob"},
            {"url", picture}, {"show_exit", 1},       {"steps", Json::array({step})}};
}

// Built from the other offer, with an id of its own and without text_json; the text for the
// completed step stays.
static Json offerOfThisGame(const Folder& content, const std::string& picture) {
    Json offer = offerOfAnotherGame(content, picture, false);
    offer["offer_id"] = 2;
    offer["steps"][0].erase("text_json");
    return offer;
}

Json otherGames(const std::string& call, const Json& values, const std::string& address,
                const Folder& content, Folder& folder) {
    constexpr const char* FILE = "offers.json";
    const std::string app = OtherNetworks::APP_ID, picture = address + "/content/backstage/poster.jpg";
    const JsonReader request(values, call);
    Json lastCalls = readJsonFile(folder, FILE); // by the player's id
    Json answer = {{"result", "success"}};
    if (call == "banner") {
        // The number itself isn't used. Reading it lets request.ok() tell below whether it was
        // there.
        request.integer("level");
        answer = {{"banner_id", 1},
                  {"url", picture},
                  {"image", picture},
                  {"show_prefail", 1},
                  {"show_buylifes", 1}};
    } else if (call == "get/" + app) {
        // Empty for a player without a kept call, who then sees the offer as not yet earned.
        const std::string last = ObjectUtil::text(lastCalls, request.text("user_id"));
        answer = {{"offers", Json::array({offerOfAnotherGame(content, picture, !last.empty())})},
                  {"accepted", last == "accept/" + app ? Json::array({offerOfThisGame(content, picture)})
                                                       : Json::array()}};
    } else if (call == "accept/" + app || call == "mob/complete/" + app) {
        request.integer("offer_id");
        // Changes just the copy in memory; the file is written only when both values were in
        // order, so a faulty call leaves no trace.
        lastCalls[request.text("user_id")] = call;
        if (request.ok())
            folder.write(FILE, toText(lastCalls));
    } else {
        return {{"error", "unknown call: " + call}};
    }
    return request.ok() ? answer : Json{{"error", request.problem()}};
}

}
