/*
 * Keeps a list of the live holds and reports when it stops or starts being empty. Each hold owns
 * its name and refers to the state weakly, so it can still free the name after the lock is gone.
 */
#include "core/Lock.h"

#include <vector>

struct Lock::State {
    std::vector<const std::string*> holds;
    std::function<void(bool)> changed;

    void tell() const {
        if (changed)
            changed(!holds.empty());
    }
};

Lock::Lock(std::function<void(bool)> changed) : _state(std::make_shared<State>()) {
    _state->changed = std::move(changed);
}

Hold Lock::hold(std::string who) {
    Hold hold(new std::string(std::move(who)), [weak = std::weak_ptr(_state)](const std::string* name) {
        const std::unique_ptr<const std::string> ended(name);
        // Pointers are compared, not texts, so equal names count apart; after releaseAll nothing
        // is found here and nothing is told.
        if (const auto state = weak.lock(); state && std::erase(state->holds, name) && state->holds.empty())
            state->tell();
    });
    _state->holds.push_back(hold.get());
    if (_state->holds.size() == 1)
        _state->tell();
    return hold;
}

void Lock::releaseAll() {
    if (!std::exchange(_state->holds, {}).empty())
        _state->tell();
}

bool Lock::isHeld() const {
    return !_state->holds.empty();
}

std::string Lock::holders() const {
    std::string names;
    for (const std::string* who : _state->holds)
        names += (names.empty() ? "" : ", ") + *who;
    return names;
}
