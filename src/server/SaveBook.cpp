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

constexpr const char* KNOWN = "known";             // the server's word, in a save with entries
constexpr const char* UNTOLD = "untold";           // on an entry that was never in a letter
constexpr const char* TIMED_IN = "timed_in";       // the run in which the server had told an entry's time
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

// The first account of a network that has played here has the file of its name.
std::string fileOf(const PlayerID& player, OfflineGameModel& files) {
    const std::string& first = player.network;
    if (first == SaveBook::GUEST)
        return first;
    const std::string own = first + "-" + md5(player.socialID);
    const std::string owner = ObjectUtil::text(files.loadSave(first), "social_id");
    const bool isFirst = owner == player.socialID || (owner.empty() && !files.isThere(own));
    return isFirst ? first : own;
}

void copyChanging(const Json& from, Json& to) {
    for (const char* section : CHANGING)
        if (from.contains(section))
            to[section] = from[section];
        else
            to.erase(section);
}

void copyLives(const Json& from, Json& to) {
    for (const char* key : {"life", "life_time", "last_life_time", "refill_time"})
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

int livesOf(const Json& save) {
    return ObjectUtil::integer(valueOf(save, PROFILE), "life");
}

bool isLifeAwaited(const Json& save) {
    return ObjectUtil::isTrue(valueOf(valueOf(save, PROFILE), "life_time"));
}

// An answer goes on to its listeners with each section that it names or has changed, as the save has it now.
void tellChanges(const Json& before, const Json& save, Json& answer) {
    for (const char* section : CHANGING)
        if (section != std::string_view(LIFE_RECOVER) &&
            (answer.contains(section) || valueOf(before, section) != valueOf(save, section)))
            answer[section] = valueOf(save, section);
    const auto nextLife = [](const Json& save) { return valueOf(valueOf(save, PROFILE), "life_time"); };
    if (livesOf(save) == 0 && !ObjectUtil::isTrue(nextLife(save)))
        answer[LIFE_RECOVER] = 0; // the server hasn't said when there is one, so it is asked again
    else if (answer.contains(LIFE_RECOVER) || nextLife(before) != nextLife(save))
        answer[LIFE_RECOVER] = valueOf(save, LIFE_RECOVER);
}

std::string numberOf(const Json& entry) {
    return ObjectUtil::text(entry, "number");
}

bool hasOrder(const Json& save, const std::string& once) {
    const Json& orders = valueOf(save, STORE_ORDERS);
    return std::ranges::find(orders, Json(once)) != orders.end();
}

}

SaveBook::SaveBook(OfflineGameModel& files, PlayerID player, const Json& shopItems)
    : _files(files),
      _player(std::move(player)),
      _file(fileOf(_player, files)),
      _shopItems(shopItems),
      _run("save-" + std::to_string(std::random_device()()) + "/") {
    Json opened = _files.loadSave(_file);
    refuseWrong(opened, "the save of this device");
    if (!isGuest()) {
        opened["social_id"] = _player.socialID;
        Timestamp::beginAfter(_player.network, JsonReader(opened, _file).longInteger("time", int64_t{0}));
    }
    if (!opened.empty())
        _files.store(_file, std::move(opened));
}

const Json& SaveBook::save() {
    if (const Json& known = _files.loadSave(_file); !known.contains(PROFILE)) {
        Json made = known;
        made.update(offline::newSave(time()));
        made["saveName"] = _file;
        if (!isGuest())
            made["social_id"] = _player.socialID;
        _files.store(_file, std::move(made));
        if (isGuest())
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

SaveEditor SaveBook::editorOf(Json& save) const {
    return {save, {time(), AppConfig::lifeRecover(), _shopItems}};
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

    // Does it all again, from the server's word on.
    void putEntriesOnTop() {
        Json save = known;
        for (const Json& entry : entries)
            saveChange::apply(entry, save, AppConfig::lifeRecover());
        copyChanging(save, seen);
    }

    // Without a new word of the server on lives they stay as they are seen, since the clock may have been
    // turned after the last one.
    void putAllButLivesOnTop() {
        Json lives = Json::object();
        copyLives(seen, lives);
        putEntriesOnTop();
        copyLives(lives, seen);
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
        putAllButLivesOnTop();
    }
};

bool SaveBook::store(Page page, bool flush) {
    return _files.store(_file, std::move(page).whole(), flush);
}

void SaveBook::enter(const Edit& edit, const std::string& number, bool flush, bool mayBeHeard) {
    Page page(save());
    if (!number.empty())
        page.takeBack(number);
    editorOf(page.seen).countLives();
    const Json before = page.seen;
    SaveEditor editor = editorOf(page.seen);
    edit(editor);
    Json entry = Json::object();
    if (!number.empty() && (mayBeHeard || number == _heldBack))
        entry["number"] = number;
    addEntry(page, before, std::move(entry), mayBeHeard);
    store(std::move(page), flush);
}

// What the player sees differs from `before` by one deed.
void SaveBook::addEntry(Page& page, const Json& before, Json entry, bool isTold) {
    Json change = saveChange::between(before, page.seen);
    const bool isRefillNew = !isLifeAwaited(before) && isLifeAwaited(page.seen); // a level was lost
    if (change.empty() && !isTold && !isRefillNew)
        return;
    if (page.entries.empty())
        copyChanging(before, page.known = Json::object());
    if (joinsLast(page, entry, change)) {
        const Json last = page.entries.back();
        page.entries.erase(page.entries.size() - 1);
        entry["number"] = numberOf(last);
        entry[UNTOLD] = true;
        if (!isRefillNew && livesOf(change) == 0) // else the lives count from this deed on
            entry["time"] = last["time"];
        change = saveChange::together(last["change"], change);
    }
    if (!entry.contains("number")) {
        entry["number"] = newNumber();
        entry[UNTOLD] = true;
    }
    if (Timestamp::isTold(_player.network))
        entry[TIMED_IN] = _run;
    entry.emplace("time", time());
    entry["change"] = std::move(change);
    page.entries.push_back(std::move(entry));
}

// Else whoever plays without a network would gather an entry with each deed. But each lost life has an
// entry of its own, since that tells when it went, and no entry has the times of two clocks.
bool SaveBook::joinsLast(const Page& page, const Json& entry, const Json& change) const {
    if (!entry.empty() || page.entries.empty() || saveChange::mayBeSkipped(change))
        return false;
    const Json& last = page.entries.back();
    if (!isByThisClock(last) || (livesOf(change) < 0 && livesOf(last["change"]) != 0))
        return false;
    return last.contains(UNTOLD) && !last.contains("once") && !saveChange::mayBeSkipped(last["change"]);
}

bool SaveBook::isByThisClock(const Json& entry) const {
    return ObjectUtil::text(entry, TIMED_IN) == (Timestamp::isTold(_player.network) ? _run : "");
}

std::string SaveBook::newNumber() {
    return _run + std::to_string(++_count);
}

bool SaveBook::hasGot(const std::string& once) {
    return hasOrder(save(), once);
}

bool SaveBook::isConfirmed(const std::string& once) {
    const Json& entries = valueOf(save(), ENTRIES);
    return hasGot(once) && std::ranges::none_of(entries, [&](const Json& entry) {
               return ObjectUtil::text(entry, "once") == once || hasOrder(valueOf(entry, "change"), once);
           });
}

bool SaveBook::give(const std::string& once, const Edit& edit) {
    const Json before = save();
    if (hasOrder(before, once))
        return _files.store(_file, before, true); // an earlier write may be on its way still
    Page page(before);
    SaveEditor editor = editorOf(page.seen);
    editor.countLives();
    const Json start = page.seen;
    edit(editor);
    addEntry(page, start, {{"once", once}}, true);
    list(page.seen, STORE_ORDERS).push_back(once);
    if (store(std::move(page), true))
        return true;
    _files.store(_file, before);
    return false;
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
    store(std::move(page), flush);
}

// ---- The server's word

// What the server has done and does not mention holds as we know it. So the entries that it has confirmed, or
// counts in the save of this answer, go into `known`. The others stay.
SaveBook::Settled SaveBook::settle(Page& page, Json& known, Json& data,
                                   const std::vector<std::string>& confirmed) {
    const bool isListed = data.contains(ENTRIES); // which of them the save in this answer counts
    if (isListed) {
        _counted.clear();
        for (const Json& entry : data[ENTRIES])
            if (const std::string number = numberOf(entry); !number.empty())
                _counted.insert(number);
        data.erase(ENTRIES);
    }
    Settled settled;
    settled.isDeedCounted =
        std::ranges::any_of(confirmed, [&](auto& number) { return _counted.contains(number); });
    for (const Json& entry : std::exchange(page.entries, Json::array())) {
        const std::string number = numberOf(entry);
        const bool isConfirmed = std::ranges::find(confirmed, number) != confirmed.end();
        settled.isDeedCounted = settled.isDeedCounted || isConfirmed;
        if (isConfirmed || _counted.contains(number)) {
            saveChange::apply(entry, known, AppConfig::lifeRecover());
        } else {
            settled.isInDoubt =
                settled.isInDoubt || (!isListed && !entry.contains(UNTOLD) && number != _heldBack);
            page.entries.push_back(entry);
        }
    }
    return settled;
}

void SaveBook::take(Json& data, const std::vector<std::string>& confirmed, const Edit& deed) {
    Page page(save());
    Json known = page.seen; // the whole save, as the server knows it
    if (!page.entries.empty())
        copyChanging(page.known, known);
    const Json levels = valueOf(known, USER_LEVELS);
    const Settled settled = settle(page, known, data, confirmed);
    if (settled.isInDoubt)
        eraseKept(data);
    SaveEditor editor = editorOf(known);
    if (deed && !settled.isDeedCounted)
        deed(editor);
    editor.countLives();
    Json wins = valueOf(known, USER_LEVELS);
    removeKnown(wins, levels);

    overwrite(known, data);
    keepLatestWins(known, std::move(wins), time());
    if (data.contains(LIFE_RECOVER))
        editor.setNextLife(ObjectUtil::integer(data, LIFE_RECOVER));

    copyChanging(known, page.known = Json::object());
    const Json before = std::exchange(page.seen, std::move(known));
    page.putEntriesOnTop();
    if (!deed && !data.contains(PROFILE) && !data.contains(LIFE_RECOVER))
        copyLives(before, page.seen); // nothing new is told of them
    editorOf(page.seen).countLives();
    tellChanges(before, page.seen, data);
    store(std::move(page), false);
}

void SaveBook::postponeEntries(int64_t seconds) {
    Page page(save());
    const Json before = page.entries;
    for (Json& entry : page.entries) {
        const std::string run = ObjectUtil::text(entry, TIMED_IN);
        if (!run.empty() && run != _run)
            continue;
        entry["time"] = JsonReader(entry, ENTRIES).longInteger("time") + seconds;
        saveChange::postpone(entry["change"], seconds);
        entry[TIMED_IN] = _run;
    }
    if (page.entries == before)
        return;
    page.putAllButLivesOnTop();
    store(std::move(page), false);
}

bool SaveBook::isBehind() {
    return std::ranges::any_of(valueOf(save(), ENTRIES),
                               [this](const Json& entry) { return numberOf(entry) != _heldBack; });
}

SaveBook::Letter SaveBook::letter() {
    constexpr size_t MOST = 500;
    Page page(save());
    // From now on a server may know them, also when the game is killed before it has answered.
    bool isFirstTime = false;
    for (Json& entry : page.entries)
        isFirstTime = entry.erase(UNTOLD) > 0 || isFirstTime;
    if (isFirstTime)
        store(page, true);

    page.takeBack(_heldBack);
    if (page.entries.size() > MOST) {
        page.entries.erase(page.entries.begin() + MOST, page.entries.end());
        page.putEntriesOnTop();
    }
    Letter letter{std::move(page.seen), {}};
    SaveEditor editor = editorOf(letter.save);
    editor.countLives();
    editor.startRefill();                              // the level that has taken a life may never end
    for (const char* passing : {"time", LIFE_RECOVER}) // a server may keep the save for years
        letter.save.erase(passing);
    for (Json& entry : page.entries) {
        letter.numbers.push_back(numberOf(entry));
        entry.erase(TIMED_IN);
    }
    letter.save[ENTRIES] = std::move(page.entries);
    return letter;
}
