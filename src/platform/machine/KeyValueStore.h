// Values that outlive the game's run, in named groups. Each group is a file that survives a kill at any
// moment.
#pragma once

#include "platform/basics/Event.h"
#include "platform/machine/Files.h"

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

// One group. A change reaches the disk within a second, or at once with flush(). A group whose file is there
// and can't be read now begins empty and never writes over it, so that the next start finds it again.
class ValueGroup {
public:
    ValueGroup(Folder& folder, Clock& clock, std::string name);
    ValueGroup(const ValueGroup&) = delete;
    ~ValueGroup(); // writes what is still waiting

    const std::string& name() const { return _name; }
    bool has(std::string_view key) const;
    const nlohmann::json& get(std::string_view key) const; // null without the key
    const nlohmann::json& all() const { return *_values; } // an object
    void set(std::string_view key, nlohmann::json value);
    void remove(std::string_view key);
    void clear();
    // False when the disk refused; the values then stay in memory and are tried again with the next change.
    bool flush();
    bool isUnreadable() const { return _isUnreadable; }

private:
    std::unique_ptr<nlohmann::json> load();
    void changed();
    void saveInBackground();

    Folder& _folder;
    Clock& _clock;
    std::string _name;
    std::string _file;
    std::string _previousFile;
    bool _isUnreadable = false;
    std::unique_ptr<nlohmann::json> _values;
    int64_t _change = 0; // counts the changes
    int64_t _saved = 0;  // the last one that reached the disk
    CallId _timer = 0;
    Alive _alive;
};

class KeyValueStore {
public:
    // The groups lie in `folder` as "store/NAME.json".
    KeyValueStore(Folder& folder, Clock& clock) : _folder(folder), _clock(clock) {}

    ValueGroup& group(std::string_view name); // read at the first call; stays where it is
    bool flush();
    bool hasUnreadable() const; // among the groups that were asked for

private:
    Folder& _folder;
    Clock& _clock;
    std::map<std::string, std::unique_ptr<ValueGroup>, std::less<>> _groups;
};
