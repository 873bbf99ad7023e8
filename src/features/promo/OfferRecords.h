// What the offers server tells: which other games the player may try, what there is to do in them, and what
// it brings here.
#pragma once

#include "features/promo/AdvertCounter.h"
#include "platform/basics/Bytes.h"

#include <optional>
#include <string>
#include <vector>

struct PrizeVO {
    std::string type; // "coins", "lives", "booster_2"
    int count = 0;
};

struct StepsVO {
    static constexpr int OPEN = 0, DONE = 1, REWARDED = 2;
    static constexpr const char* INSTALL = "install";

    int id = 0;
    int status = OPEN;
    std::string quest;  // INSTALL, or "level"
    int questCount = 0; // the level to reach
    std::string imageIcon;
    std::string text, completeText; // in every language: "<EN>Play!</EN><DE>Spiel!</DE>"
    std::string url;                // of the offer
    std::vector<PrizeVO> prizes;

    // The text in this language, or else in English.
    static std::string getText(const std::string& text, std::string_view language);
};

struct OfferVO {
    int id = -1;
    std::string url;          // the other game's page in the store
    bool isForMobile = false; // not for a game in a social network
    AdvertLimits limits;
    std::vector<StepsVO> steps;

    std::vector<StepsVO> openSteps() const;
};

// An offer that the player accepted in another game; its steps are done in this one.
struct AcceptedVO {
    int id = -1;
    std::vector<StepsVO> steps; // the lowest level first

    std::vector<StepsVO> takeDueSteps(int level);
};

struct OffersAnswer {
    std::optional<std::vector<OfferVO>> offers;
    std::optional<std::vector<AcceptedVO>> accepted;

    // None, with a line in the log, where anything in it is wrong.
    static std::optional<OffersAnswer> read(ByteView text);
    // The same player is known by another id as well: adds what was accepted and done there.
    void merge(const OffersAnswer& other);
};
