// The player's saves on this device, one for each social network and "no" for a guest. A save is signed and
// written whole at every change. One that is damaged or forged is refused, and the last good one is used. One
// that is there and can't be read now stays as it is: the next start reads it again, and until then the
// player plays without writing.
#pragma once

#include "platform/basics/Event.h"
#include "platform/basics/Json.h"
#include "platform/machine/Files.h"

#include <map>
#include <set>

// What the player is to be told.
struct SaveRefused {
    const char* textKey; // of a text in plain words
};

class OfflineGameModel : public EventDispatcher {
public:
    static constexpr const char* LOG = "OfflineGameModel";
    static constexpr Event<SaveRefused> SAVE_REFUSED{"saveRefused"};
    static constexpr const char *SAVE_OLDER_TEXT = "save_older_text", *SAVE_LOST_TEXT = "save_lost_text",
                                *SAVE_UNREADABLE_TEXT = "save_unreadable_text",
                                *NO_ROOM_TEXT = "no_room_text";

    OfflineGameModel(Folder& storage, Clock& clock, std::string salt);
    ~OfflineGameModel() override;

    // An empty object where there is none.
    const Json& loadSave(const std::string& saveName);
    bool isThere(const std::string& saveName) const; // also when it can't be read now
    // It reaches the disk in the background at once, or before this returns with `flush`. False when the disk
    // takes nothing; then it is tried again. False as well for a save that can't be read now.
    bool store(const std::string& saveName, Json save, bool flush = false);
    void clearSave(const std::string& saveName);

    // Whoever tells the player asks here as well: a save may have been refused before anybody listened.
    const std::optional<SaveRefused>& refused() const { return _refused; }
    void playerWasTold() { _refused.reset(); }
    // Something of the player's is there and can't be read now: a save, or the settings. It is told once.
    void tellUnreadable();
    // The device takes a save no more, or an update. It is told once as well, whichever comes first.
    void tellFull();

private:
    std::unique_ptr<Json> read(const std::string& saveName);
    std::string signatureOf(const Json& save) const;
    bool write(const std::string& saveName, bool flush);
    void retry(const std::string& saveName);
    void refuse(SaveRefused refused);

    Folder& _storage;
    Clock& _clock;
    std::string _salt;
    std::map<std::string, std::unique_ptr<Json>> _saves; // those that were asked for
    std::set<std::string> _unreadable;                   // nothing is written over these
    std::optional<SaveRefused> _refused;
    std::set<std::string> _unwritten; // their next attempt is to come
    static constexpr double FIRST_RETRY_SECONDS = 0.1;
    double _retrySeconds = FIRST_RETRY_SECONDS;
    bool _wasFullTold = false, _wasUnreadableTold = false; // once in a run is enough
    Alive _alive;
};
