// The base of what is filled from a record key by key and written back by name. A class lists its keys once:
//     Cell() {
//         property("row", _row);
//         onDeserialize("gem", [this](const JsonReader& gem) { ... });
//     }
#pragma once

#include "attic/entities/Destroyable.h"
#include "platform/basics/Json.h"

#include <map>
#include <set>

class SerializationObject : public Destroyable {
public:
    SerializationObject() = default;
    SerializationObject(const SerializationObject&) = delete; // the table points into the object

    // Gives the keys that were applied. What has the wrong type is remembered by `data`.
    std::vector<std::string> modify(const JsonReader& data);
    // Values that are 0, false, empty or null are left out.
    Json serialize(const std::vector<std::string>& names) const;

protected:
    using Reader = std::function<void(const JsonReader& value)>;
    using Writer = std::function<Json()>;

    // For int, double, bool and std::string.
    template <class Value> void property(const std::string& key, Value& member);
    // A hook takes the place of a property of the same key.
    void onDeserialize(const std::string& key, Reader hook) { _keys[key].deserialize = std::move(hook); }
    void onSerialize(const std::string& key, Writer hook) { _keys[key].serialize = std::move(hook); }

    virtual void modifyInternalBefore(const JsonReader&) {}
    virtual void modifyInternal(const JsonReader&) {} // instead of everything else, with `_isManualParse`
    virtual void modifyInternalAfter(const JsonReader&) {}

    const Json* baseData() const { return _baseData.get(); } // the last record, if there was one

    std::set<std::string> _skipList; // properties that `modify` does not assign; hooks still run
    bool _isManualParse = false;

private:
    struct Key {
        std::function<void(const JsonReader& record)> assign;
        Writer get;
        Reader deserialize;
        Writer serialize;
    };
    bool apply(const JsonReader& data, const std::string& name, const JsonReader& value);

    std::map<std::string, Key> _keys;
    std::shared_ptr<const Json> _baseData;
};
