/*
 * Edits to a save go through change(), which works on a copy, counts the lives that have come back
 * and stores the result. Reading goes through save(), which makes a save where the stored one has
 * no profile. Wins and coins that the server lacks are kept in the save itself, so take() can add
 * them to an answer before that answer replaces the sections. Both work on the save that _network
 * names, so open() has to come before them once a network's player is known.
 */
#include "server/SaveKeeper.h"

#include "core/config/AppConfig.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "server/SaveSections.h"
#include "server/Timestamp.h"
#include "server/offline/Answers.h"

#include <nlohmann/json.hpp>

namespace {

// The very first save of an installation: the next start copies the files that came with the game.
void noteFirstSave() {
    ValueGroup& loading = Machine::current().store.group("loadingInfo");
    if (loading.has("dontUseFirstLoadAgain"))
        return;
    loading.set("isFirstLoad", true);
    loading.set("dontUseFirstLoadAgain", true);
}

// The server's list lacks what it hasn't heard of yet, and so do the level and the coins that it knows.
void addUnsent(Json& data, Json& save) {
    using namespace saveSections;
    Json& wins = list(save, UNSENT_LEVELS);
    if (data.contains(USER_LEVELS)) {
        // Only wins that the server lacks, or has with a lower score, stay in the save's list;
        // these then go into the answer.
        removeKnown(wins, data[USER_LEVELS]);
        addLevels(data[USER_LEVELS], wins);
    }
    const auto profile = data.find(PROFILE);
    if (profile == data.end())
        return;
    // With level 12 from the server and an unsent win of level 14, the answer says 15. A higher
    // level from the server stays.
    if (profile->contains("level"))
        (*profile)["level"] = std::max(ObjectUtil::integer(*profile, "level"), levelAfterAll(wins));
    // Widened before adding, so that two large counts can't overflow an int.
    if (const int coins = ObjectUtil::integer(save, UNSENT_COINS); coins > 0 && profile->contains("coins"))
        (*profile)["coins"] = int64_t{ObjectUtil::integer(*profile, "coins")} + coins;
}

}

SaveKeeper::SaveKeeper(std::string salt)
    : _files(Machine::current().storage, Machine::current().clock, std::move(salt)),
      _shopItems(std::make_unique<Json>(Json::array())) {}

// Defined where Json is a complete type, which the unique_ptr needs to delete it.
SaveKeeper::~SaveKeeper() = default;

void SaveKeeper::setShopItems(const Json& records) {
    auto keyOf = [](const Json& item) {
        return std::pair(ObjectUtil::text(item, "type"), ObjectUtil::integer(item, "id"));
    };
    // New records come first, then the known items they don't replace. With 1 and 2 known and a
    // new 2 of the same type, the list becomes new 2, old 1. An empty list of records changes
    // nothing.
    Json items = records;
    for (const Json& known : *_shopItems)
        if (std::ranges::find(records, keyOf(known), keyOf) == records.end())
            items.push_back(known);
    *_shopItems = std::move(items);
}

void SaveKeeper::open(const std::string& network, const std::string& socialID) {
    _network = network;
    if (network == GUEST)
        return;
    // The network's one current save is put aside under its owner's name before the new player's
    // takes its place; the other order would lose it. A save without an owner goes to whoever
    // opens it.
    if (const std::string owner = ObjectUtil::text(save(), "social_id");
        !owner.empty() && owner != socialID) {
        auto nameOf = [&](const std::string& user) { return network + "-" + md5(user); };
        _files.store(nameOf(owner), save());
        _files.store(network, _files.loadSave(nameOf(socialID)));
    }
    // The game may have ended before the server knew all of it.
    const bool isBehind =
        sync() != Sync::KNOWN || !ObjectUtil::valueOf(save(), saveSections::UNSENT_LEVELS).empty();
    change([&](SaveEditor& save) {
        save.sections()["social_id"] = socialID;
        if (isBehind)
            setSync(save.sections(), Sync::BEHIND);
    });
}

const Json& SaveKeeper::save() {
    if (!_files.loadSave(_network).contains(saveSections::PROFILE)) {
        Json stored = _files.loadSave(_network);
        // Whatever else the stored save held stays, unless the new one has the same key.
        stored.update(offline::newSave(Timestamp::time()));
        stored["saveName"] = _network;
        _files.store(_network, std::move(stored));
        if (_network == GUEST)
            noteFirstSave();
    }
    return _files.loadSave(_network);
}

bool SaveKeeper::change(const std::function<void(SaveEditor&)>& edit, bool flush) {
    Json changed = save();
    SaveEditor editor(changed, {Timestamp::time(), AppConfig::lifeRecover(), *_shopItems});
    editor.countLives();
    // Taken after the lives are counted, so that returned lives alone don't pass for a change by
    // `edit`. They are stored all the same.
    const size_t before = std::hash<Json>()(changed);
    edit(editor);
    const bool isChanged = std::hash<Json>()(changed) != before;
    _files.store(_network, std::move(changed), flush);
    return isChanged;
}

Json SaveKeeper::now() {
    Json copy = save();
    SaveEditor(copy, {Timestamp::time(), AppConfig::lifeRecover(), *_shopItems}).countLives();
    if (copy.contains("time"))
        copy["time"] = Timestamp::time();
    return copy;
}

SaveKeeper::Sync SaveKeeper::sync() {
    const int state = ObjectUtil::integer(save(), saveSections::LOST_CONNECTION);
    // These numbers are the places in the enum, which setSync writes into saves, so its order must
    // stay.
    return state == 1 ? Sync::BEHIND : state == 2 ? Sync::SENDING : Sync::KNOWN;
}

void SaveKeeper::setSync(Json& save, Sync sync) {
    save[saveSections::LOST_CONNECTION] = std::to_string(static_cast<int>(sync));
}

void SaveKeeper::take(Json& data) {
    using namespace saveSections;
    change([&](SaveEditor& save) {
        // Has to come before copyKept, which replaces the save's list of levels with that of the
        // answer and would drop the unsent wins.
        addUnsent(data, save.sections());
        copyKept(data, save.sections());
        if (data.contains(LIFE_RECOVER))
            save.setNextLife(ObjectUtil::integer(data, LIFE_RECOVER));
        // The prize can then be taken also when the connection breaks while the wheel turns.
        if (const Json& prize = ObjectUtil::getValueByKeys(data, {"wheel_fortune_roll", "prize"});
            prize.is_object())
            save.sections()[WHEEL_PRIZE] = prize;
    });
}

void SaveKeeper::keepWin(const Json& levels) {
    constexpr bool AT_ONCE = true; // a kill in the next instant must not take the win back
    using namespace saveSections;
    change(
        [&](SaveEditor& save) {
            addWins(save.sections(), levels);
            // A guest has no server to tell, so nothing is noted as unsent.
            if (_network != GUEST)
                addLevels(list(save.sections(), UNSENT_LEVELS), levels);
        },
        AT_ONCE);
}

void SaveKeeper::forgetUnsent(const Json& levels) {
    change([&](SaveEditor& save) { saveSections::forgetUnsent(save.sections(), levels, 0); });
}
