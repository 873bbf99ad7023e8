// What the offers server tells: which other games the player may try, what there is to do in them, and what
// it brings here.
#pragma once

#include "features/promo/AdvertCounter.h"

#include <optional>
#include <string>
#include <vector>

namespace pugi {
class xml_node;
}

namespace OfferType {

inline constexpr const char *SOC = "soc", *MOB = "mob"; // a game in a social network, or one for phones
inline constexpr const char *PRIZE_TYPE_LIVES = "lives", *PRIZE_TYPE_COINS = "coins";
inline constexpr std::string_view PRIZE_TYPE_BOOSTER = "booster_"; // followed by its number

}

struct PrizeVO {
    std::string type; // "coins", "lives", "booster_2"
    int count = 0;
};

struct StepsVO {
    static constexpr int OPEN = 0, DONE = 1, REWARDED = 2;
    static constexpr const char *INSTALL = "install", *LEVEL = "level";

    // The fields are named as in the server's answer.
    int step_id = 0, offer_id = -1;
    int user_status = OPEN;
    std::string quest;   // INSTALL or LEVEL
    int quest_count = 0; // the level to reach
    std::string image_icon;
    std::string text_json, complete_text_json; // in every language: "<EN>Play!</EN><DE>Spiel!</DE>"
    std::string url;                           // of the offer
    std::vector<PrizeVO> prize;

    // The text in this language, or else in English.
    static std::string getText(const std::string& text, std::string_view language);
    // The text of an element without others in it, or else a record of its attributes and those elements.
    static Json objectFromXML(const pugi::xml_node& element, int depth = 0);
};

struct OfferVO {
    int id = -1;
    int priority = 0;
    std::string platformTo, platformFrom; // of the other game, and of those that show the offer
    std::string url;                      // the other game's page in the store
    AdvertLimits limits;
    std::vector<StepsVO> steps;

    std::vector<StepsVO> openSteps() const;
};

// An offer that the player accepted in another game; its steps are done in this one.
struct AcceptedVO {
    int id = -1;
    std::string url;
    std::vector<StepsVO> steps; // the lowest level first
    std::string text;           // of its entry in the answer, for the log

    std::vector<StepsVO> getSteps(int level); // those that are due at this level, which leave the list
};

// A list is none until an answer has brought it.
struct OffersModel {
    std::optional<std::vector<OfferVO>> offers;
    std::optional<std::vector<AcceptedVO>> accepted;
    std::string text; // of the answer, for the log

    // None, with a line in the log, where anything in it is wrong.
    static std::optional<OffersModel> read(const Json& answer);
    // The same player is known by another id as well: adds what was accepted and done there.
    void merge(const OffersModel& other);

    const OfferVO* offerVO() const;        // the first with something left to do, or none
    std::vector<StepsVO> getRewardSteps(); // those that are done; from now on they count as rewarded
};
