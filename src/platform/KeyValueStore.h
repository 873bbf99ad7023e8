// Values that outlive the game's run, in named groups. Each group is a file that survives a kill at any
// moment.
#pragma once

#include "platform/Files.h"

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

// One group. A change reaches the disk within a second, or at once with flush().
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

private:
    void load();
    void changed();

    Folder& _folder;
    Clock& _clock;
    std::string _name, _file, _previousFile;
    std::unique_ptr<nlohmann::json> _values;
    CallId _waiting = 0;
    bool _changed = false;
};

class KeyValueStore {
public:
    // The groups lie in `folder` as "store/NAME.json".
    KeyValueStore(Folder& folder, Clock& clock) : _folder(folder), _clock(clock) {}

    ValueGroup& group(std::string_view name); // read at the first call; stays where it is
    std::vector<std::string> names() const;   // of all groups that hold something, sorted
    bool flush();

private:
    Folder& _folder;
    Clock& _clock;
    std::map<std::string, std::unique_ptr<ValueGroup>, std::less<>> _groups;
};
