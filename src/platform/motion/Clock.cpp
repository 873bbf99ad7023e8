/*
 * Moves animated things and makes delayed calls in the order of their times, while any of them may
 * add, remove or destroy things, this clock included. A step first puts the calls without a delay
 * on the heap, then moves what was added, then makes the calls due up to its end. Removed entries
 * leave holes, which are closed once no loop walks the list. Calls live in slots that are used
 * again, and a generation number tells whether a heap entry still belongs to its slot's present
 * call.
 */
#include "platform/motion/Clock.h"

#include <algorithm>

bool Clock::advance(double seconds) {
    const double end = _now + std::max(seconds, 0.0);
    // Calls without a delay reach the heap only here, so one that asks for itself again waits for
    // the next step and cannot keep this one going for ever.
    for (Due& due : _nextStep) {
        _due.push_back(due);
        std::push_heap(_due.begin(), _due.end());
    }
    _nextStep.clear();
    return moveAnimated(seconds) && makeDueCalls(end);
}

bool Clock::moveAnimated(double seconds) {
    const std::weak_ptr<char> life = _life;
    ++_depth;
    // The count is taken first, so what is appended meanwhile waits for the next step. The second
    // test covers a purge that shortens the list.
    for (size_t index = 0, count = _animated.size(); index < count && index < _animated.size(); ++index) {
        auto animated = _animated[index];
        if (!animated)
            continue;
        bool goesOn = true;
        try {
            goesOn = animated->advance(seconds);
        } catch (...) {
            if (!life.expired())
                --_depth;
            throw;
        }
        if (life.expired())
            return false;
        // It may have been removed during its own advance(); then left() was already told and must
        // not be told again.
        if (!goesOn && index < _animated.size() && _animated[index] == animated) {
            _animated[index].reset();
            _holes = true;
            animated->left(*this, true);
            if (life.expired())
                return false;
        }
    }
    --_depth;
    closeHoles();
    return true;
}

bool Clock::makeDueCalls(double end) {
    const std::weak_ptr<char> life = _life;
    while (!_due.empty() && _due.front().time <= end) {
        Due due = _due.front();
        std::pop_heap(_due.begin(), _due.end());
        _due.pop_back();
        if (stale(due))
            continue;
        // now() is the call's own due time while it runs, so delays it asks for count from there
        // and not from the end of the step.
        _now = std::max(_now, due.time);
        double interval = _calls[due.slot].interval;
        // Moved out, because the function may cancel itself or make `_calls` grow while it runs.
        auto function = std::move(_calls[due.slot].function);
        // The next round counts from the due time: set at 0, a repeat of 0.5 s in a step of 1.2 s
        // runs at 0.5 and 1.0 and is next due at 1.5.
        if (interval > 0)
            push(due.time + interval, due.slot);
        else
            release(due.slot);
        // After a cancel the slot may already hold another call, whose function must not be
        // overwritten.
        auto keepRepeating = [&] {
            if (interval > 0 && !stale(due))
                _calls[due.slot].function = std::move(function);
        };
        try {
            function();
        } catch (...) {
            if (!life.expired())
                keepRepeating();
            throw;
        }
        if (life.expired())
            return false;
        keepRepeating();
    }
    _now = std::max(_now, end);
    return true;
}

// Erasing shifts the indexes that moveAnimated() counts with, so the holes wait for the outermost
// advance to end.
void Clock::closeHoles() {
    if (_depth == 0 && _holes) {
        std::erase(_animated, nullptr);
        _holes = false;
    }
}

void Clock::add(std::shared_ptr<Animated> animated) {
    if (animated && !contains(animated.get()))
        _animated.push_back(std::move(animated));
}

void Clock::remove(const Animated* animated) {
    for (auto& entry : _animated)
        if (entry && entry.get() == animated) {
            // Kept for a moment: its destructor may change this clock.
            auto last = std::move(entry);
            entry.reset();
            _holes = true;
            last->left(*this, false);
            break;
        }
    closeHoles();
}

bool Clock::contains(const Animated* animated) const {
    return animated && std::any_of(_animated.begin(), _animated.end(),
                                   [&](const auto& entry) { return entry.get() == animated; });
}

bool Clock::containsTarget(const void* target) const {
    return std::any_of(_animated.begin(), _animated.end(),
                       [&](const auto& entry) { return entry && entry->target() == target; });
}

void Clock::removeWithTarget(const void* target) {
    // Collected first, because left() may change the list while it is walked.
    std::vector<std::shared_ptr<Animated>> found;
    for (auto& entry : _animated)
        if (entry && entry->target() == target)
            found.push_back(entry);
    for (auto& entry : found)
        remove(entry.get());
}

CallId Clock::call(double seconds, std::function<void()> function) {
    return schedule(seconds, 0, std::move(function));
}

CallId Clock::repeat(double seconds, std::function<void()> function) {
    // An interval of 0 would mean a single call. With this floor a step of one second makes about
    // a thousand rounds at most.
    constexpr double SHORTEST = 0.001;
    return schedule(std::max(seconds, SHORTEST), std::max(seconds, SHORTEST), std::move(function));
}

CallId Clock::schedule(double seconds, double interval, std::function<void()> function) {
    uint32_t slot;
    if (_free.empty()) {
        slot = static_cast<uint32_t>(_calls.size());
        _calls.emplace_back();
    } else {
        slot = _free.back();
        _free.pop_back();
    }
    Call& call = _calls[slot];
    call.function = std::move(function);
    call.interval = interval;
    call.waiting = true;
    if (seconds > 0)
        push(_now + seconds, slot);
    else
        _nextStep.push_back({_now, ++_order, slot, call.generation});
    // Generation in the upper half, slot in the lower, plus one so that 0 can mean no call: slot 3
    // in generation 2 gives 2 * 2^32 + 4.
    return (static_cast<CallId>(call.generation) << 32 | slot) + 1;
}

void Clock::push(double time, uint32_t slot) {
    _due.push_back({time, ++_order, slot, _calls[slot].generation});
    std::push_heap(_due.begin(), _due.end());
}

void Clock::cancel(CallId call) {
    if (call == 0)
        return;
    auto slot = static_cast<uint32_t>(call - 1);
    auto generation = static_cast<uint32_t>((call - 1) >> 32);
    if (slot < _calls.size() && _calls[slot].waiting && _calls[slot].generation == generation)
        release(slot);
}

bool Clock::stale(const Due& due) const {
    return !_calls[due.slot].waiting || _calls[due.slot].generation != due.generation;
}

void Clock::release(uint32_t slot) {
    // The function's captures may hold what changes this clock when it is destroyed.
    auto last = std::move(_calls[slot].function);
    _calls[slot].function = nullptr;
    _calls[slot].waiting = false;
    // Ids and heap entries of the old call no longer match; the entries are dropped when they
    // reach the top.
    ++_calls[slot].generation;
    _free.push_back(slot);
}

void Clock::purge() {
    // Taken out first, so left() meets an empty list. What it adds stays, but calls it asks for
    // are released below.
    auto animated = std::move(_animated);
    _animated.clear();
    for (auto& entry : animated)
        if (entry)
            entry->left(*this, false);
    for (uint32_t slot = 0; slot < _calls.size(); ++slot)
        if (_calls[slot].waiting)
            release(slot);
}

bool Clock::idle() const {
    return waiting() == 0 &&
           std::none_of(_animated.begin(), _animated.end(), [](auto& entry) { return entry; });
}

// Cancelling leaves entries in the heap, so the stale ones on top must go before the first time
// can be trusted.
std::optional<double> Clock::untilNextCall() {
    while (!_due.empty() && stale(_due.front())) {
        std::pop_heap(_due.begin(), _due.end());
        _due.pop_back();
    }
    if (!_nextStep.empty())
        return 0;
    if (_due.empty())
        return std::nullopt;
    return std::max(0.0, _due.front().time - _now);
}
