#include "platform/machine/KeyValueStore.h"

#include "platform/basics/Json.h"
#include "platform/basics/Report.h"
#include "platform/machine/Http.h"

#include <nlohmann/json.hpp>

#include <algorithm>

ValueGroup::ValueGroup(Folder& folder, Clock& clock, std::string name)
    : _folder(folder),
      _clock(clock),
      _name(std::move(name)),
      _file("store/" + encodeUrl(_name) + ".json"),
      _previousFile("store/" + encodeUrl(_name) + ".previous"),
      _values(load()) {}

ValueGroup::~ValueGroup() {
    _clock.cancel(_timer);
    flush();
}

// The current file, or the one before it when that is damaged or a kill came just as it was replaced.
std::unique_ptr<Json> ValueGroup::load() {
    for (const std::string& file : {_file, _previousFile}) {
        bool isUnreadable = false;
        auto content = _folder.read(file, &isUnreadable);
        _isUnreadable |= isUnreadable;
        if (!content)
            continue;
        std::string problem;
        auto values = parseJson(*content, file, &problem);
        if (values && values->is_object())
            return std::make_unique<Json>(std::move(*values));
        if (_isUnreadable)
            continue;
        report("a damaged file of values was set aside: " + (values ? file : problem));
        _folder.move(file, file + ".damaged");
    }
    return std::make_unique<Json>(Json::object());
}

bool ValueGroup::has(std::string_view key) const {
    return !get(key).is_null();
}

const Json& ValueGroup::get(std::string_view key) const {
    static const Json NOTHING;
    auto found = _values->find(key);
    return found == _values->end() ? NOTHING : *found;
}

void ValueGroup::set(std::string_view key, Json value) {
    if (value.is_null())
        return remove(key);
    Json& place = (*_values)[std::string(key)];
    if (place == value)
        return;
    place = std::move(value);
    changed();
}

void ValueGroup::remove(std::string_view key) {
    if (_values->erase(std::string(key)) > 0)
        changed();
}

void ValueGroup::clear() {
    if (_values->empty())
        return;
    _values->clear();
    changed();
}

void ValueGroup::changed() {
    constexpr double GATHER_SECONDS = 1;
    ++_change;
    if (_timer == 0)
        _timer = _clock.call(GATHER_SECONDS, [this] { saveInBackground(); });
}

void ValueGroup::saveInBackground() {
    _timer = 0;
    if (_saved == _change || _isUnreadable)
        return;
    auto saved = [this, change = _change](bool success) {
        if (success)
            _saved = std::max(_saved, change);
    };
    _folder.writeLater(_file, ByteView(toText(*_values)).copy(), _alive.guard(saved), _previousFile);
}

bool ValueGroup::flush() {
    if (_saved == _change)
        return true;
    if (_isUnreadable || !_folder.write(_file, toText(*_values), _previousFile))
        return false;
    _saved = _change;
    return true;
}

ValueGroup& KeyValueStore::group(std::string_view name) {
    auto found = _groups.find(name);
    if (found == _groups.end())
        found =
            _groups
                .emplace(std::string(name), std::make_unique<ValueGroup>(_folder, _clock, std::string(name)))
                .first;
    return *found->second;
}

bool KeyValueStore::hasUnreadable() const {
    return std::ranges::any_of(_groups, [](const auto& entry) { return entry.second->isUnreadable(); });
}

bool KeyValueStore::flush() {
    bool success = true;
    for (auto& [name, group] : _groups)
        success = group->flush() && success;
    return success;
}
