#include "server/SaveBook.h"

#include "core/config/AppConfig.h"
#include "platform/basics/Codec.h"
#include "platform/machine/Machine.h"
#include "server/SaveChange.h"
#include "server/SaveSections.h"
#include "server/offline/Answers.h"

#include <nlohmann/json.hpp>

#include <random>

using namespace saveSections;
using ObjectUtil::valueOf;

namespace {

// In a save with entries, the server's word without them lies under KNOWN.
constexpr const char *ENTRIES = "entries", *KNOWN = "known";
constexpr const char* PARCEL = "parcel";           // in the guest's save: what is on its way to an account
constexpr const char* LATEST_WINS = "latest_wins"; // which the server has confirmed
// The sections that deeds change.
constexpr const char* CHANGING[] = {PROFILE,      USER_LEVELS,  USER_BOOSTERS, HEROES,      COLOR_SKILLS,
                                    RESOURCES,    OPEN_CHESTS,  LIFE_RECOVER,  WHEEL_PRIZE, OWED_SPINS,
                                    STORE_ORDERS, STARTER_PACK, BOSS_POWER};

// The very first save of an installation: the next start copies the files that came with the game.
void noteFirstSave() {
    ValueGroup& loading = Machine::current().store.group("loadingInfo");
    if (loading.has("dontUseFirstLoadAgain"))
        return;
    loading.set("isFirstLoad", true);
    loading.set("dontUseFirstLoadAgain", true);
}

// Stands among the guest's orders when this account has taken all along.
std::string takenBy(const PlayerID& player) {
    return "taken-by-" + player.network + "-" + md5(player.socialID);
}

void copyChanging(const Json& from, Json& to) {
    for (const char* section : CHANGING)
        if (from.contains(section))
            to[section] = from[section];
        else
            to.erase(section);
}

void copyLives(const Json& from, Json& to) {
    for (const char* key : {"life", "life_time"})
        if (const Json& value = valueOf(valueOf(from, PROFILE), key); !value.is_null())
            object(to, PROFILE)[key] = value;
    if (from.contains(LIFE_RECOVER))
        to[LIFE_RECOVER] = from[LIFE_RECOVER];
}

// An answer tells what it names, and nothing about the rest.
void overwrite(Json& save, const Json& answer) {
    constexpr const char* ENDLESS_LIVES = "infinite_life_expires"; // which may stand beside the profile
    copyKept(answer, save);
    if (answer.contains(ENDLESS_LIVES))
        object(save, PROFILE)[ENDLESS_LIVES] = answer[ENDLESS_LIVES];
}

// A server may read from a copy that is some seconds old, and lacks a win that it has just confirmed. So a
// win stays for a minute, whatever is told.
void keepLatestWins(Json& save, Json wins, int64_t now) {
    constexpr int64_t OLDEST_COPY = 60;
    Json& latest = object(save, LATEST_WINS);
    if (!wins.empty())
        latest["until"] = now + OLDEST_COPY;
    addLevels(wins, valueOf(latest, USER_LEVELS));
    if (wins.empty() || latest["until"] <= now) {
        save.erase(LATEST_WINS);
        return;
    }
    latest[USER_LEVELS] = wins;
    addWins(save, wins);
}

// An answer goes on to its listeners with each section that it names or has changed, as the save has it now.
void tellChanges(const Json& before, const Json& save, Json& answer) {
    for (const char* section : CHANGING)
        if (section != std::string_view(LIFE_RECOVER) &&
            (answer.contains(section) || valueOf(before, section) != valueOf(save, section)))
            answer[section] = valueOf(save, section);
    const auto nextLife = [](const Json& save) { return valueOf(valueOf(save, PROFILE), "life_time"); };
    if (answer.contains(LIFE_RECOVER) || nextLife(before) != nextLife(save))
        answer[LIFE_RECOVER] = valueOf(save, LIFE_RECOVER);
}

// A server may keep the save for years and send it back as it is.
void eraseWhatPasses(Json& save) {
    save.erase("time");
    save.erase(LIFE_RECOVER);
}

std::string numberOf(const Json& entry) {
    return ObjectUtil::text(entry, "number");
}

bool hasOrder(const Json& save, const std::string& once) {
    const Json& orders = valueOf(save, STORE_ORDERS);
    return std::ranges::find(orders, Json(once)) != orders.end();
}

}

SaveBook::SaveBook(std::string salt)
    : _files(Machine::current().storage, Machine::current().clock, std::move(salt)),
      _shopItems(std::make_unique<Json>(Json::array())),
      _run("save-" + std::to_string(std::random_device()()) + "/") {}

SaveBook::~SaveBook() = default;

void SaveBook::setShopItems(const Json& records) {
    auto keyOf = [](const Json& item) {
        return std::pair(ObjectUtil::text(item, "type"), ObjectUtil::integer(item, "id"));
    };
    Json items = records;
    for (const Json& known : *_shopItems)
        if (std::ranges::find(records, keyOf(known), keyOf) == records.end())
            items.push_back(known);
    *_shopItems = std::move(items);
}

// ---- Whose save

// The account that played last with a network has the file of its name.
std::string SaveBook::fileOf(const PlayerID& player) {
    const std::string owner = ObjectUtil::text(_files.loadSave(player.network), "social_id");
    if (player.network == GUEST || owner.empty() || owner == player.socialID)
        return player.network;
    return player.network + "-" + md5(player.socialID);
}

bool SaveBook::open(PlayerID player) {
    _player = std::move(player);
    _file = _player.network;
    _open = _heldBack = "";
    if (const std::string file = fileOf(_player); file != _file) {
        const Json last = _files.loadSave(_file);
        _files.store(_file + "-" + md5(ObjectUtil::text(last, "social_id")), last);
        Json next = _files.loadSave(file);
        next["social_id"] = _player.socialID; // whose it is, also when the game is killed in the next moment
        _files.store(_file, std::move(next));
    }
    const bool isKnown = _files.loadSave(_file).contains("time"); // a server has told it
    Json opened = save();
    refuseWrong(opened, "the save of this device");
    if (_file != GUEST)
        opened["social_id"] = _player.socialID;
    _files.store(_file, std::move(opened));
    deliverParcel();
    if (const Json& entries = valueOf(save(), ENTRIES);
        isGuest() && entries.is_array() && !entries.empty() && !entries.back().contains("once"))
        _open = numberOf(entries.back());
    return isKnown;
}

Json SaveBook::load(const std::string& file) {
    Json save = _files.loadSave(file);
    if (save.contains(PROFILE))
        return save;
    save.update(offline::newSave(time()));
    save["saveName"] = file;
    return save;
}

const Json& SaveBook::save() {
    if (!_files.loadSave(_file).contains(PROFILE)) {
        _files.store(_file, load(_file));
        if (_file == GUEST)
            noteFirstSave();
    }
    return _files.loadSave(_file);
}

Json SaveBook::now() {
    Json copy = save();
    copy.erase(KNOWN);
    copy.erase(ENTRIES);
    editorOf(copy).countLives();
    if (copy.contains("time"))
        copy["time"] = time();
    return copy;
}

SaveEditor SaveBook::editorOf(Json& save, const std::string& network) const {
    return {save, {Timestamp::timeOf(network), AppConfig::lifeRecover(), *_shopItems}};
}

// ---- A save and its entries

// A save as it lies on the disk: what the player sees, and beside it, while there are entries, the entries
// and the server's word without them.
struct SaveBook::Page {
    Json seen, known, entries;

    explicit Page(Json save) : seen(std::move(save)), known(takeOut(KNOWN)), entries(takeOut(ENTRIES)) {
        if (!entries.is_array() || !known.is_object())
            entries = Json::array();
    }

    Json whole() && {
        takeOut(KNOWN);
        takeOut(ENTRIES);
        seen[LOST_CONNECTION] = entries.empty() ? "0" : "1";
        if (!entries.empty()) {
            seen[KNOWN] = std::move(known);
            seen[ENTRIES] = std::move(entries);
        }
        return std::move(seen);
    }

    Json takeOut(const char* section) {
        Json taken = std::move(seen[section]);
        seen.erase(section);
        return taken;
    }

    // Does it all again, from the server's word on. Lives also come back by themselves, between deeds that
    // have become one entry, so they stay as they are until the server tells them.
    void putEntriesOnTop(bool areLivesTold) {
        Json save = known;
        for (const Json& entry : entries)
            saveChange::apply(entry, save, AppConfig::lifeRecover());
        if (!areLivesTold)
            copyLives(seen, save);
        copyChanging(save, seen);
    }

    void takeBack(const std::string& number) {
        const auto entry = std::ranges::find(entries, number, numberOf);
        if (entry == entries.end())
            return;
        Json& profile = object(seen, PROFILE);
        const int grown =
            ObjectUtil::integer(ObjectUtil::getValueByKeys(*entry, {"change", PROFILE}), "life");
        profile["life"] = std::max(0, ObjectUtil::integer(profile, "life") - grown);
        entries.erase(entry);
        putEntriesOnTop(false);
    }
};

bool SaveBook::store(const std::string& file, Page page, bool flush) {
    return _files.store(file, std::move(page).whole(), flush);
}

void SaveBook::enter(const Edit& edit, const std::string& number, bool flush, bool mayBeHeard) {
    Page page(save());
    if (!number.empty())
        page.takeBack(number);
    editorOf(page.seen).countLives();
    const Json before = page.seen;
    SaveEditor editor = editorOf(page.seen);
    edit(editor);
    const bool isOfRequest = _file != GUEST || number == _heldBack; // nobody asks a server for a guest
    if (mayBeHeard)
        _told.insert(number);
    addEntry(page, before, {{"number", isOfRequest ? number : ""}}, mayBeHeard && isOfRequest);
    store(_file, std::move(page), flush);
}

// What the player sees differs from `before` by one deed.
void SaveBook::addEntry(Page& page, const Json& before, Json entry, bool mayBeHeard) {
    Json change = saveChange::between(before, page.seen);
    if (change.empty() && !mayBeHeard)
        return;
    if (page.entries.empty())
        copyChanging(before, page.known = Json::object());
    if (!_open.empty() && numberOf(entry).empty() && !page.entries.empty() &&
        numberOf(page.entries.back()) == _open) {
        Json& open = page.entries.back()["change"];
        open = saveChange::together(std::move(open), change);
        return;
    }
    if (numberOf(entry).empty()) {
        entry["number"] = _run + std::to_string(++_count);
        _open = _file == GUEST && !entry.contains("once") ? numberOf(entry) : "";
    }
    entry.emplace("time", time());
    entry["change"] = std::move(change);
    page.entries.push_back(std::move(entry));
}

bool SaveBook::hasGot(const std::string& once) {
    return hasOrder(save(), once);
}

bool SaveBook::give(const std::string& once, const Edit& edit, const PlayerID& player) {
    const Json& guest = _files.loadSave(GUEST);
    const bool hasMoved =
        player.network == GUEST && !isGuest() && !guest.contains(PARCEL) && hasOrder(guest, takenBy(_player));
    if (!hasMoved)
        return enterOnce(once, edit, player);
    const auto pack = [&](SaveEditor& save) {
        const Json before = save.sections();
        edit(save);
        const Json change = saveChange::between(before, save.sections());
        save.sections() = before;
        addParcel(save, once, change);
    };
    if (!enterOnce(once, pack, player))
        return false;
    deliverParcel();
    return true;
}

bool SaveBook::enterOnce(const std::string& once, const Edit& edit, const PlayerID& player) {
    const std::string file = player == _player ? _file : fileOf(player);
    const Json before = load(file);
    if (hasOrder(before, once))
        return _files.store(file, before, true); // an earlier write may be on its way still
    Page page(before);
    SaveEditor editor = editorOf(page.seen, player.network);
    editor.countLives();
    const Json start = page.seen;
    edit(editor);
    _open.clear();
    addEntry(page, start, {{"once", once}, {"time", editor.now()}}, true);
    list(page.seen, STORE_ORDERS).push_back(once);
    if (store(file, std::move(page), true))
        return true;
    _files.store(file, before);
    return false;
}

void SaveBook::bringGuestsBelongings() {
    const std::string once = "guest-" + Machine::current().phone.facts.deviceId;
    const bool hasWon =
        ObjectUtil::integer(valueOf(save(), PROFILE), "level") > 1 || !valueOf(save(), USER_LEVELS).empty();
    Json guest = _files.loadSave(GUEST);
    if (isGuest() || hasWon || hasGot(once) || saveChange::takeBelongings(guest).empty())
        return;
    const auto pack = [&](SaveEditor& save) {
        const Json belongings = saveChange::takeBelongings(save.sections());
        addParcel(save, once, belongings);
    };
    if (!guest.contains(PARCEL)) // else an earlier one has still to arrive
        enterOnce(takenBy(_player), pack, PlayerID{});
    deliverParcel();
}

void SaveBook::addParcel(SaveEditor& guest, const std::string& once, Json belongings) const {
    saveChange::postpone(belongings, time() - guest.now());
    guest.sections()[PARCEL] = {{"network", _player.network},
                                {"social_id", _player.socialID},
                                {"once", once},
                                {"change", std::move(belongings)},
                                {"had", valueOf(guest.sections(), STORE_ORDERS)}};
}

// The game may be killed when the guest has given all away, and the account has not got it yet. Presents that
// the guest has had are no news to the account.
void SaveBook::deliverParcel() {
    const Json parcel = valueOf(_files.loadSave(GUEST), PARCEL);
    if (!parcel.is_object())
        return;
    const auto unpack = [&](SaveEditor& save) {
        saveChange::apply({{"time", save.now()}, {"change", parcel["change"]}}, save.sections(),
                          AppConfig::lifeRecover());
    };
    const PlayerID owner{ObjectUtil::text(parcel, "network"), ObjectUtil::text(parcel, "social_id")};
    if (!enterOnce(ObjectUtil::text(parcel, "once"), unpack, owner))
        return;
    for (const Json& present : valueOf(parcel, "had"))
        enterOnce(ObjectUtil::toText(present), [](SaveEditor&) {}, owner);
    Json guest = _files.loadSave(GUEST);
    guest.erase(PARCEL);
    _files.store(GUEST, std::move(guest), true);
}

std::optional<Json> SaveBook::guestsNews() {
    Json guest = _files.loadSave(GUEST);
    if (!guest.contains(ENTRIES))
        return std::nullopt;
    guest.erase(KNOWN);
    eraseWhatPasses(guest);
    return guest;
}

void SaveBook::set(const Edit& edit, bool flush) {
    Page page(save());
    if (!page.entries.empty()) {
        SaveEditor known = editorOf(page.known);
        edit(known);
    }
    SaveEditor editor = editorOf(page.seen);
    editor.countLives();
    edit(editor);
    store(_file, std::move(page), flush);
}

// ---- The server's word

void SaveBook::take(Json& data, const std::vector<std::string>& confirmed, const Edit& deed) {
    Page page(save());
    const bool hadEntries = !page.entries.empty();
    Json known = page.seen; // the whole save, as the server knows it
    if (hadEntries)
        copyChanging(page.known, known);
    const Json levels = valueOf(known, USER_LEVELS);
    if (data.contains(ENTRIES)) { // which the save in this answer counts
        _told.clear();
        _counted.clear();
        for (const Json& entry : data[ENTRIES])
            _counted.insert(numberOf(entry));
        data.erase(ENTRIES);
    }

    // What the server has done and does not mention holds as we know it.
    bool isKnown = std::ranges::any_of(confirmed, [&](auto& number) { return _counted.contains(number); });
    bool isInDoubt = false;
    for (const Json& entry : std::exchange(page.entries, Json::array())) {
        const std::string number = numberOf(entry);
        const bool isConfirmed = std::ranges::find(confirmed, number) != confirmed.end();
        isKnown = isKnown || isConfirmed;
        if (isConfirmed || _counted.contains(number)) {
            saveChange::apply(entry, known, AppConfig::lifeRecover());
        } else {
            isInDoubt = isInDoubt || _told.contains(number);
            page.entries.push_back(entry);
        }
    }
    // Its numbers may count a deed that it was told of and has not confirmed. Here it would count again.
    if (isInDoubt && !isGuest())
        eraseKept(data);
    SaveEditor editor = editorOf(known);
    if (deed && !isKnown)
        deed(editor);
    editor.countLives();
    Json wins = valueOf(known, USER_LEVELS);
    removeKnown(wins, levels);

    overwrite(known, data);
    keepLatestWins(known, std::move(wins), time());
    if (data.contains(LIFE_RECOVER))
        editor.setNextLife(ObjectUtil::integer(data, LIFE_RECOVER));

    const bool areLivesTold =
        data.contains(PROFILE) || data.contains(LIFE_RECOVER) || (deed && !isKnown) || !hadEntries;
    copyChanging(known, page.known = Json::object());
    if (!areLivesTold)
        copyLives(page.seen, known);
    const Json before = std::exchange(page.seen, std::move(known));
    page.putEntriesOnTop(areLivesTold);
    editorOf(page.seen).countLives();
    tellChanges(before, page.seen, data);
    store(_file, std::move(page), false);
}

void SaveBook::postponeEntries(int64_t seconds) {
    Page page(save());
    if (seconds == 0 || page.entries.empty())
        return;
    for (Json& entry : page.entries) {
        entry["time"] = JsonReader(entry, ENTRIES).longInteger("time") + seconds;
        saveChange::postpone(entry["change"], seconds);
    }
    store(_file, std::move(page), false);
}

Json SaveBook::entriesToSend() {
    Json entries = Json::array();
    for (const Json& entry : valueOf(save(), ENTRIES))
        if (_heldBack.empty() || numberOf(entry) != _heldBack)
            entries.push_back(entry);
    return entries;
}

bool SaveBook::isBehind() {
    return !entriesToSend().empty();
}

SaveBook::Letter SaveBook::letter() {
    Page page(save());
    page.takeBack(_heldBack);
    Letter letter{std::move(page.seen), {}};
    SaveEditor editor = editorOf(letter.save);
    editor.countLives();
    editor.startRefill(); // the level that has taken a life may never end
    letter.save[ENTRIES] = entriesToSend();
    eraseWhatPasses(letter.save);
    for (const Json& entry : letter.save[ENTRIES])
        letter.numbers.push_back(numberOf(entry));
    _told.insert(letter.numbers.begin(), letter.numbers.end());
    _open.clear(); // what comes now is not in it
    return letter;
}
