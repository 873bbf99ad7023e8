/*
 * Reads and writes typed settings through one named group of the current machine's store. The
 * pointer to that group is null until `initialize`, and until then a read returns the caller's
 * default and a change is dropped, both with an error in the log. A change that reaches the group
 * is flushed at once, so no separate save is needed.
 */
#include "core/Preferences.h"

#include "core/Log.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

namespace {

ValueGroup* store = nullptr;

bool isOpen(const char* operation) {
    if (!store)
        Log::error(Preferences::LOG, TypeKey::of<Preferences>(),
                   std::string("(") + operation +
                       ") Preferences not initialized yet! Wait for AppConfig.initialize().");
    return store != nullptr;
}

// `isRight` is the Json type test that the value must pass before it is converted. Both number
// overloads test with `is_number`, so a stored 2.7 read as an int gives 2.
template <class Value>
Value read(std::string_view key, Value otherwise, bool (Json::*isRight)() const noexcept) {
    if (!isOpen("getSetting"))
        return otherwise;
    const Json& value = store->get(key);
    // Null falls back to the default without a warning; only a value of another wrong type is
    // reported.
    if (!value.is_null() && !(value.*isRight)())
        Log::warn(Preferences::LOG, TypeKey::of<Preferences>(),
                  "(getSetting) a setting of the wrong type is ignored:", key, value);
    return (value.*isRight)() ? value.get<Value>() : otherwise;
}

void write() {
    if (!store->flush())
        Log::error(Preferences::LOG, TypeKey::of<Preferences>(), "the settings could not be written");
}

}

// The first name wins: later calls change nothing until `reset`.
void Preferences::initialize(std::string_view name) {
    if (!store)
        store = &Machine::current().store.group(name);
}

bool Preferences::getSetting(std::string_view key, bool otherwise) {
    return read(key, otherwise, &Json::is_boolean);
}

int Preferences::getSetting(std::string_view key, int otherwise) {
    return read(key, otherwise, &Json::is_number);
}

double Preferences::getSetting(std::string_view key, double otherwise) {
    return read(key, otherwise, &Json::is_number);
}

// `otherwise` must not be null, because a string is built from it even when the setting exists.
std::string Preferences::getSetting(std::string_view key, const char* otherwise) {
    return read(key, std::string(otherwise), &Json::is_string);
}

void Preferences::setSetting(std::string_view key, const Json& value) {
    if (!isOpen("setSetting"))
        return;
    store->set(key, value);
    write();
}

void Preferences::deleteSetting(std::string_view key) {
    // For an absent key nothing is removed, and nothing is flushed either.
    if (!isOpen("deleteSetting") || !store->has(key))
        return;
    store->remove(key);
    write();
}

void Preferences::clear() {
    if (!isOpen("clear"))
        return;
    store->clear();
    write();
}

// Only lets go of the group and leaves its values alone; the next `initialize` may choose another.
void Preferences::reset() {
    store = nullptr;
}
