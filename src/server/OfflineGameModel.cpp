/*
 * Keeps each save in memory once it was asked for, and writes it to disk signed, with the file
 * before it kept as a second copy. loadSave reads through read, which checks the signature; store
 * signs, replaces the copy in memory and hands it to write. A write that fails goes to retry,
 * which calls write again later. A name in _unreadable blocks writing until clearSave or the next
 * run.
 */
#include "server/OfflineGameModel.h"

#include "core/Log.h"
#include "platform/basics/Codec.h"

#include <nlohmann/json.hpp>

namespace {

constexpr const char* SIGNATURE = "__sig";

std::string fileOf(const std::string& saveName) {
    return "offline/" + saveName + ".json";
}

std::string previousFileOf(const std::string& saveName) {
    return "offline/" + saveName + ".previous";
}

}

OfflineGameModel::OfflineGameModel(Folder& storage, Clock& clock, std::string salt)
    : _storage(storage),
      _clock(clock),
      _salt(std::move(salt)) {}

OfflineGameModel::~OfflineGameModel() = default;

// The reference holds until store or clearSave replaces this save, so copy it before changing the
// save.
const Json& OfflineGameModel::loadSave(const std::string& saveName) {
    std::unique_ptr<Json>& save = _saves[saveName];
    if (!save)
        save = read(saveName);
    return *save;
}

bool OfflineGameModel::isThere(const std::string& saveName) const {
    return _storage.facts(fileOf(saveName)) || _storage.facts(previousFileOf(saveName));
}

// The newest save that is whole and signed. Those that are not are set aside, so that the good one before
// them stays until the next has been written. Nothing is touched where one of both files can't be read now.
std::unique_ptr<Json> OfflineGameModel::read(const std::string& saveName) {
    auto found = std::make_unique<Json>(Json::object());
    std::vector<std::string> refused;
    for (const std::string& file : {fileOf(saveName), previousFileOf(saveName)}) {
        bool isUnreadable = false;
        std::optional<Bytes> content = _storage.read(file, &isUnreadable);
        // A file that can't be read now is not the same as one that isn't there: it may hold the
        // player's progress, so the name is barred from writing. The previous file is still tried,
        // to have something to play with.
        if (isUnreadable)
            _unreadable.insert(saveName);
        if (!content)
            continue;
        std::string problem = file + ": the signature is wrong";
        std::optional<Json> save = parseJson(*content, file, &problem);
        if (save && save->is_object() && save->value(SIGNATURE, Json()) == signatureOf(*save)) {
            *found = *std::move(save);
            break;
        }
        Log::error(LOG, this, "a save was refused:", problem);
        refused.push_back(file);
    }
    if (_unreadable.contains(saveName)) {
        Log::error(LOG, this, "a save can't be read now, and nothing is written over it:", saveName);
        tellUnreadable();
        return found;
    }
    for (const std::string& file : refused)
        _storage.move(file, file + ".refused");
    // An accepted save is never empty, since it holds its signature. So empty means that neither
    // file was good, and otherwise the previous one has stood in for the newest.
    if (!refused.empty())
        refuse({found->empty() ? SAVE_LOST_TEXT : SAVE_OLDER_TEXT});
    return found;
}

void OfflineGameModel::tellUnreadable() {
    if (!std::exchange(_wasUnreadableTold, true))
        refuse({SAVE_UNREADABLE_TEXT});
}

// A save that was refused is told of first. The next file that finds no room tells of the disk then.
void OfflineGameModel::tellFull() {
    if (!_refused && !std::exchange(_wasFullTold, true))
        refuse({NO_ROOM_TEXT});
}

void OfflineGameModel::refuse(SaveRefused refused) {
    _refused = refused;
    dispatch(SAVE_REFUSED, refused);
}

// A save with the values a = 1 and b = 2 gives the digest of "a=1;b=2;" and the salt. The
// signature itself is left out, so a save can be signed again while it carries the old one.
// Another text format or salt would make the saves on the players' disks count as forged.
std::string OfflineGameModel::signatureOf(const Json& save) const {
    std::string text;
    for (auto& [key, value] : save.items())
        if (key != SIGNATURE)
            text += key + "=" + toText(value) + ";";
    return md5(text + _salt);
}

bool OfflineGameModel::store(const std::string& saveName, Json save, bool flush) {
    save[SIGNATURE] = signatureOf(save);
    std::unique_ptr<Json>& kept = _saves[saveName];
    // An unchanged save needs no new write, but `flush` has to write even then, because the
    // earlier write may still be waiting in the background.
    if (kept && *kept == save && !flush)
        return true;
    kept = std::make_unique<Json>(std::move(save));
    return write(saveName, flush);
}

bool OfflineGameModel::write(const std::string& saveName, bool flush) {
    if (_unreadable.contains(saveName))
        return false;
    auto written = _alive.guard([this, saveName](bool success) {
        if (success)
            _retrySeconds = FIRST_RETRY_SECONDS;
        else
            retry(saveName);
    });
    // The text is made from what is in memory now, so a retry writes the newest save and not the
    // one that failed.
    std::string text = toText(*_saves[saveName]);
    if (!flush) {
        _storage.writeLater(fileOf(saveName), ByteView(text).copy(), written, previousFileOf(saveName));
        // True says here that the write was accepted; a failure comes later, through `written`.
        return true;
    }
    const bool isWritten = _storage.write(fileOf(saveName), text, previousFileOf(saveName));
    written(isWritten);
    return isWritten;
}

// Soon, and then more and more seldom: a disk that is full stays so for a while.
void OfflineGameModel::retry(const std::string& saveName) {
    constexpr double LONGEST_RETRY_SECONDS = 10, PATIENT_SECONDS = 3;
    Log::warn(LOG, this, "the save could not be written; it is tried again:", saveName);
    // One attempt per save is enough, and further failures meanwhile must not lengthen the delay.
    if (!_unwritten.insert(saveName).second)
        return;
    _clock.call(_retrySeconds, _alive.guard([this, saveName] {
        _unwritten.erase(saveName);
        write(saveName, false);
    }));
    // The waits are 0.1, 0.2, 0.4, 0.8 and 1.6 seconds and so on up to 10, shared by the saves
    // until a write succeeds. The fifth failure in a row raises the delay to 3.2, and the player
    // is told.
    _retrySeconds = std::min(_retrySeconds * 2, LONGEST_RETRY_SECONDS);
    if (_retrySeconds > PATIENT_SECONDS)
        tellFull();
}

void OfflineGameModel::clearSave(const std::string& saveName) {
    // An empty object and not a null pointer, so that loadSave does not go to the disk again.
    _saves[saveName] = std::make_unique<Json>(Json::object());
    _unreadable.erase(saveName);
    _storage.remove(fileOf(saveName));
    _storage.remove(previousFileOf(saveName));
}
