/*
 * Keeps settings as JSON values in one named group of the machine's store. initialize() must come
 * first: until then reads give the caller's default, changes are dropped, and each such call logs
 * an error. The typed getters share read(), and every change ends in write(), so nothing waits in
 * memory for a later save.
 */
#include "core/config/Preferences.h"

#include "core/Log.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

#include <nlohmann/json.hpp>

namespace {

struct Settings {
    ValueGroup* store = nullptr;
};
PerRun<Settings> settings;

bool isOpen(const char* operation) {
    if (!settings->store)
        Log::error(Preferences::LOG, TypeKey::of<Preferences>(),
                   std::string("(") + operation +
                       ") Preferences not initialized yet! Wait for AppConfig.initialize().");
    return settings->store != nullptr;
}

// isRight is the JSON type test that fits Value, and only a value that passes it is converted. A
// missing key reads as null, fails the test and gives the default silently; a wrong type gives the
// default too, but with a warning.
template <class Value>
Value read(std::string_view key, Value otherwise, bool (Json::*isRight)() const noexcept) {
    if (!isOpen("getSetting"))
        return otherwise;
    const Json& value = settings->store->get(key);
    if (!value.is_null() && !(value.*isRight)())
        Log::warn(Preferences::LOG, TypeKey::of<Preferences>(),
                  "(getSetting) a setting of the wrong type is ignored:", key, value);
    return (value.*isRight)() ? value.get<Value>() : otherwise;
}

void write() {
    // A failed flush is only logged, and the caller is not told.
    if (!settings->store->flush())
        Log::error(Preferences::LOG, TypeKey::of<Preferences>(), "the settings could not be written");
}

}

void Preferences::initialize(std::string_view name) {
    // Only a pointer is kept: the group belongs to the machine's store.
    if (!settings->store)
        settings->store = &Machine::current().store.group(name);
}

bool Preferences::getSetting(std::string_view key, bool otherwise) {
    return read(key, otherwise, &Json::is_boolean);
}

// Accepts any JSON number, so a stored 2.7 reads as 2.
int Preferences::getSetting(std::string_view key, int otherwise) {
    return read(key, otherwise, &Json::is_number);
}

double Preferences::getSetting(std::string_view key, double otherwise) {
    return read(key, otherwise, &Json::is_number);
}

// The default becomes a std::string here, so it must not be null.
std::string Preferences::getSetting(std::string_view key, const char* otherwise) {
    return read(key, std::string(otherwise), &Json::is_string);
}

void Preferences::setSetting(std::string_view key, const Json& value) {
    if (!isOpen("setSetting"))
        return;
    settings->store->set(key, value);
    write();
}

void Preferences::deleteSetting(std::string_view key) {
    // The order matters, as has() needs the open store. An absent key returns early and spares a
    // needless write.
    if (!isOpen("deleteSetting") || !settings->store->has(key))
        return;
    settings->store->remove(key);
    write();
}

void Preferences::clear() {
    if (!isOpen("clear"))
        return;
    settings->store->clear();
    write();
}
