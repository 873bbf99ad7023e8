/*
 * Turns the offers server's answer into records and follows each step from open to done to
 * rewarded. OffersModel::read() goes down from the lists to offers, steps and prizes, and takes
 * the answer whole or not at all. Afterwards merge() brings in what another answer knows, while
 * getRewardSteps() and getSteps() change the model as they hand out steps, so that a second call
 * doesn't bring the same ones again.
 */
#include "features/promo/offers/OfferRecords.h"

#include "core/Secrets.h"
#include "core/utils/StringUtil.h"

#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include <algorithm>

namespace {

constexpr const char* SOURCE = "the offers";

// refuse() doesn't end the reading: the record is still returned, and OffersModel::read() drops
// the whole answer at the end. 0 must pass, because 0 lives stand for endless ones.
PrizeVO readPrize(const JsonReader& prize) {
    constexpr int MOST = 1'000'000;
    const int count = prize.integer("count", 0);
    if (count < 0 || count > MOST)
        prize.refuse("count", "0 to 1000000");
    return {prize.text("type", ""), count};
}

// Each step carries its offer's id and url, as it is later handed out without the offer; the id is
// part of the key under which a present is remembered.
std::vector<StepsVO> readSteps(const JsonReader& offer) {
    std::vector<StepsVO> steps;
    for (const JsonReader& step : offer.list("steps")) {
        steps.push_back({.step_id = step.integer("step_id", 0),
                         .offer_id = offer.integer("offer_id", -1),
                         .user_status = step.integer("user_status", StepsVO::OPEN),
                         .quest = step.text("quest", ""),
                         .quest_count = step.integer("quest_count", 0),
                         .image_icon = step.text("image_icon", ""),
                         .text_json = step.text("text_json", ""),
                         .complete_text_json = step.text("complete_text_json", ""),
                         .url = offer.text("url", "")});
        for (const JsonReader& prize : step.list("prize"))
            steps.back().prize.push_back(readPrize(prize));
    }
    return steps;
}

OfferVO readOffer(const JsonReader& offer) {
    return {.id = offer.integer("offer_id", -1),
            .priority = offer.integer("priority", 0),
            .platformTo = offer.text("platform_to", ""),
            .platformFrom = offer.text("platform_from", ""),
            .url = offer.text("url", ""),
            .limits = AdvertLimits::read(offer, {}),
            .steps = readSteps(offer)};
}

AcceptedVO readAccepted(const JsonReader& offer) {
    AcceptedVO accepted{offer.integer("offer_id", -1), offer.text("url", ""), readSteps(offer),
                        toText(secrets::masked(offer.json()))};
    // Offers::checkDoneOffer() takes the last due step as the furthest one, so levels must rise:
    // 20, 5, 10 becomes 5, 10, 20. Steps of the same level keep the server's order.
    std::ranges::stable_sort(accepted.steps, {}, &StepsVO::quest_count);
    return accepted;
}

template <class Record>
std::optional<std::vector<Record>> readList(const JsonReader& answer, const char* key,
                                            Record (*read)(const JsonReader&)) {
    // A missing key and an empty list differ: the first can still be filled by a later answer, the
    // second counts as known.
    if (!answer.has(key))
        return std::nullopt;
    std::vector<Record> records;
    for (const JsonReader& record : answer.list(key))
        records.push_back(read(record));
    return records;
}

void markDone(OfferVO& offer, int stepId) {
    for (StepsVO& step : offer.steps)
        if (step.step_id == stepId) {
            step.user_status = StepsVO::DONE;
            OFFERS_LOG.info(" ~~~~~ mergeServerObjects :: offer item #" + std::to_string(offer.id) +
                            ", step #" + std::to_string(stepId) + ", user_status -> 1");
        }
}

}

Json StepsVO::objectFromXML(const pugi::xml_node& element, int depth) {
    constexpr int DEEPEST = 32; // the markup comes from a server, and must not use up the stack
    const auto isElement = [](pugi::xml_node node) { return node.type() == pugi::node_element; };
    // An element without child elements gives just its text, without its attributes. At the depth
    // limit the same happens, and what lies deeper is ignored.
    if (depth == DEEPEST || !element.find_child(isElement))
        return element.text().get();
    Json record = Json::object();
    for (const pugi::xml_attribute attribute : element.attributes())
        record[attribute.name()] = attribute.value();
    // A prefix is cut off, so "a:EN" becomes "EN". Without a colon find() gives npos, and npos + 1
    // wraps to 0, which keeps the whole name. Of elements with the same name the last one stays.
    for (const pugi::xml_node child : element.children())
        if (const std::string name = child.name(); isElement(child))
            record[name.substr(name.find(':') + 1)] = objectFromXML(child, depth + 1);
    return record;
}

std::string StepsVO::getText(const std::string& text, std::string_view language) {
    pugi::xml_document document;
    // The text has several elements side by side, and the added root makes them one document. With
    // "Play!" under EN and "Spiel!" under DE, the language "de" gives "Spiel!" and "fr" gives
    // "Play!". Text without elements is no object and gives "".
    document.load_string(("<list>" + text + "</list>").c_str());
    std::string english, chosen;
    const Json texts = objectFromXML(document.child("list"));
    if (!texts.is_object())
        return "";
    for (const auto& [code, words] : texts.items()) {
        if (!words.is_string())
            continue;
        const std::string name = StringUtil::upperCase(code);
        if (name == StringUtil::upperCase(std::string(language)))
            chosen = words.get<std::string>();
        if (name == "EN")
            english = words.get<std::string>();
    }
    return chosen.empty() ? english : chosen;
}

std::vector<StepsVO> OfferVO::openSteps() const {
    std::vector<StepsVO> open;
    std::ranges::copy_if(steps, std::back_inserter(open),
                         [](const StepsVO& step) { return step.user_status == StepsVO::OPEN; });
    return open;
}

// Moves the due steps out in their order and keeps the rest. With steps for levels 5, 10 and 20,
// level 10 takes the first two. An install step is due at any level.
std::vector<StepsVO> AcceptedVO::getSteps(int level) {
    std::vector<StepsVO> due, later;
    for (StepsVO& step : steps)
        (step.quest_count <= level || step.quest == StepsVO::INSTALL ? due : later)
            .push_back(std::move(step));
    steps = std::move(later);
    return due;
}

std::optional<OffersModel> OffersModel::read(const Json& answer) {
    const JsonReader reader(answer, SOURCE);
    OffersModel model{readList(reader, "offers", readOffer), readList(reader, "accepted", readAccepted),
                      toText(secrets::masked(answer))};
    if (reader.ok())
        return model;
    OFFERS_LOG.error("refused:", reader.problem());
    return std::nullopt;
}

// Accepted offers are added if their id is new; for an id on both sides ours stays. Of the other
// offers only the done steps are carried over, to offers that we have too. Where either side has
// no list, that half is skipped.
void OffersModel::merge(const OffersModel& other) {
    if (accepted && other.accepted)
        for (const AcceptedVO& theirs : *other.accepted)
            if (std::ranges::find(*accepted, theirs.id, &AcceptedVO::id) == accepted->end()) {
                accepted->push_back(theirs);
                OFFERS_LOG.info(" ~~~~~ mergeServerObjects :: accepted item", theirs.text);
            }
    if (!offers || !other.offers)
        return;
    for (const OfferVO& theirs : *other.offers) {
        const auto ours = std::ranges::find(*offers, theirs.id, &OfferVO::id);
        for (const StepsVO& step : theirs.steps)
            if (ours != offers->end() && step.user_status == StepsVO::DONE)
                markDone(*ours, step.step_id);
    }
}

// The result points into the list, so it holds only until that list is changed or cleared. The
// order of the list decides, not the priority.
const OfferVO* OffersModel::offerVO() const {
    if (offers)
        for (const OfferVO& offer : *offers)
            if (!offer.openSteps().empty())
                return &offer;
    return nullptr;
}

std::vector<StepsVO> OffersModel::getRewardSteps() {
    std::vector<StepsVO> steps;
    if (offers)
        for (OfferVO& offer : *offers)
            for (StepsVO& step : offer.steps)
                if (step.user_status == StepsVO::DONE) {
                    // Marked before it is copied, so the copy says rewarded too, and the next call
                    // passes this step over.
                    step.user_status = StepsVO::REWARDED;
                    steps.push_back(step);
                }
    return steps;
}
