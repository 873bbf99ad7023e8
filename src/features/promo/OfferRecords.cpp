/*
 * Turns the offers server's JSON into records and works on them. OffersAnswer::read parses the
 * text and goes down through offers, steps and prizes with the small readers below; problems
 * gather in the JsonReader and are judged once at the end, so an answer is taken whole or not at
 * all. merge joins the answers for two ids of one player. openSteps and takeDueSteps then pick out
 * steps, the first by copying, the second by taking them away.
 */
#include "features/promo/OfferRecords.h"

#include "core/Log.h"
#include "core/StringUtil.h"

#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include <algorithm>

namespace {

constexpr const char *LOG = "CrossPromo_Offers", *SOURCE = "the offers";

PrizeVO readPrize(const JsonReader& prize) {
    constexpr int MOST = 1'000'000;
    const int count = prize.integer("count", 0);
    // The count becomes a present for the player, so a number out of this range is refused, not
    // cut down to fit.
    if (count < 0 || count > MOST)
        prize.refuse("count", "0 to 1000000");
    return {prize.text("type", ""), count};
}

std::vector<StepsVO> readSteps(const JsonReader& offer) {
    std::vector<StepsVO> steps;
    for (const JsonReader& step : offer.list("steps")) {
        steps.push_back({.id = step.integer("step_id", 0),
                         .status = step.integer("user_status", StepsVO::OPEN),
                         .quest = step.text("quest", ""),
                         .questCount = step.integer("quest_count", 0),
                         .imageIcon = step.text("image_icon", ""),
                         .text = step.text("text_json", ""),
                         .completeText = step.text("complete_text_json", ""),
                         .url = offer.text("url", "")});
        for (const JsonReader& prize : step.list("prize"))
            steps.back().prizes.push_back(readPrize(prize));
    }
    return steps;
}

OfferVO readOffer(const JsonReader& offer) {
    return {.id = offer.integer("offer_id", -1),
            .url = offer.text("url", ""),
            .isForMobile = offer.text("platform_to", "") == "mob",
            .limits = AdvertLimits::read(offer, {}),
            .steps = readSteps(offer)};
}

AcceptedVO readAccepted(const JsonReader& offer) {
    AcceptedVO accepted{offer.integer("offer_id", -1), readSteps(offer)};
    // Steps for the same level keep the server's order. takeDueSteps keeps this order too, and
    // Offers::checkDoneOffer relies on it when it takes the last due step as the furthest one.
    std::ranges::stable_sort(accepted.steps, {}, &StepsVO::questCount);
    return accepted;
}

template <class Record>
std::optional<std::vector<Record>> readList(const JsonReader& answer, const char* key,
                                            Record (*read)(const JsonReader&)) {
    // A missing key and an empty list are different: none means the server said nothing about it,
    // while an empty list is an answer and will be kept as one.
    if (!answer.has(key))
        return std::nullopt;
    std::vector<Record> records;
    for (const JsonReader& record : answer.list(key))
        records.push_back(read(record));
    return records;
}

}

std::string StepsVO::getText(const std::string& text, std::string_view language) {
    pugi::xml_document document;
    // The text has several elements side by side, and XML needs a single root, hence the list
    // around them.
    document.load_string(("<list>" + text + "</list>").c_str());
    std::string english, chosen;
    for (const pugi::xml_node one : document.child("list").children()) {
        const std::string name = StringUtil::upperCase(one.name());
        // Both names are put in upper case, so "de" finds <DE>. From
        // "<EN>Play!</EN><DE>Spiel!</DE>" it gives "Spiel!" for "de" and "Play!" for "fr"; with
        // neither language there the result is empty.
        if (name == StringUtil::upperCase(std::string(language)))
            chosen = one.text().get();
        if (name == "EN")
            english = one.text().get();
    }
    return chosen.empty() ? english : chosen;
}

std::vector<StepsVO> OfferVO::openSteps() const {
    std::vector<StepsVO> open;
    std::ranges::copy_if(steps, std::back_inserter(open),
                         [](const StepsVO& step) { return step.status == StepsVO::OPEN; });
    return open;
}

// Each step is handed out once. With steps for levels 5, 10 and 20, a call with 12 returns the
// first two and keeps the third, and a second call with 12 returns nothing. An INSTALL step is due
// at whatever level.
std::vector<StepsVO> AcceptedVO::takeDueSteps(int level) {
    std::vector<StepsVO> due, later;
    for (StepsVO& step : steps)
        (step.questCount <= level || step.quest == StepsVO::INSTALL ? due : later).push_back(std::move(step));
    steps = std::move(later);
    return due;
}

std::optional<OffersAnswer> OffersAnswer::read(ByteView text) {
    std::string problem;
    const auto json = parseJson(text, SOURCE, &problem);
    if (!json) {
        Log::error(LOG, "refused:", problem);
        return std::nullopt;
    }
    const JsonReader reader(*json, SOURCE);
    OffersAnswer answer{readList(reader, "offers", readOffer), readList(reader, "accepted", readAccepted)};
    // Only now has everything been read, so only now does ok speak for the whole answer.
    if (reader.ok())
        return answer;
    Log::error(LOG, "refused:", reader.problem());
    return std::nullopt;
}

void OffersAnswer::merge(const OffersAnswer& other) {
    // Offers accepted here stay as they are, and only those with an unknown id are added. If
    // either side has no list, nothing is joined.
    if (accepted && other.accepted)
        for (const AcceptedVO& theirs : *other.accepted)
            if (std::ranges::find(*accepted, theirs.id, &AcceptedVO::id) == accepted->end())
                accepted->push_back(theirs);
    if (!offers || !other.offers)
        return;
    // Only DONE is carried over, to steps that both answers have. An offer or a step known just to
    // the other answer is not added.
    for (const OfferVO& theirs : *other.offers) {
        const auto ours = std::ranges::find(*offers, theirs.id, &OfferVO::id);
        if (ours == offers->end())
            continue;
        for (const StepsVO& done : theirs.steps)
            for (StepsVO& step : ours->steps)
                if (done.status == StepsVO::DONE && step.id == done.id)
                    step.status = StepsVO::DONE;
    }
}
