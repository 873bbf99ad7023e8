// The one source of time. Whatever waits or moves takes its time from a clock, and a test turns it by hand.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

class Clock;

// Something that moves with a clock.
class Animated {
public:
    virtual ~Animated() = default;

    // Returns false when it has finished; the clock then lets go of it.
    virtual bool advance(double seconds) = 0;

    // Its clock has let go of it, because it had finished or because somebody removed it.
    virtual void left([[maybe_unused]] Clock& clock, [[maybe_unused]] bool finished) {}

    // What it moves, so that everything that moves one thing can be stopped together.
    virtual const void* target() const { return nullptr; }
};

using CallId = uint64_t;

// Moves what was added to it and makes calls that are due. Clocks nest, and everything may change in every
// way while they advance, their own end included: what is added then starts with the next step.
class Clock : public Animated {
public:
    double now() const { return _now; }
    bool advance(double seconds) override;

    void add(std::shared_ptr<Animated> animated);
    void remove(const Animated* animated);
    bool contains(const Animated* animated) const;
    bool containsTarget(const void* target) const;
    void removeWithTarget(const void* target);

    // Calls once after `seconds`; 0 means with the next step. The call is the caller's to guard or cancel.
    CallId call(double seconds, std::function<void()> function);
    // Calls every `seconds` until cancelled.
    CallId repeat(double seconds, std::function<void()> function);
    void cancel(CallId call);

    // Forgets everything that moves and waits.
    void purge();
    bool idle() const;
    int waiting() const { return static_cast<int>(_calls.size() - _free.size()); }

    // Seconds until the next call is due; none when nothing waits. A run without a screen jumps there.
    std::optional<double> untilNextCall();

private:
    struct Call {
        std::function<void()> function;
        double interval = 0;
        uint32_t generation = 0;
        bool waiting = false;
    };
    struct Due {
        double time;
        uint64_t order;
        uint32_t slot;
        uint32_t generation;
        bool operator<(const Due& other) const {
            return time != other.time ? time > other.time : order > other.order;
        }
    };

    // Both answer false when somebody has destroyed the clock meanwhile.
    bool moveAnimated(double seconds);
    bool makeDueCalls(double end);
    CallId schedule(double seconds, double interval, std::function<void()> function);
    void push(double time, uint32_t slot);
    bool stale(const Due& due) const;
    void release(uint32_t slot);
    void closeHoles();

    double _now = 0;
    uint64_t _order = 0;
    std::vector<std::shared_ptr<Animated>> _animated;
    std::vector<Call> _calls;
    std::vector<uint32_t> _free;
    std::vector<Due> _due;      // a heap, the next one first
    std::vector<Due> _nextStep; // what was asked for without a delay
    std::shared_ptr<char> _life = std::make_shared<char>();
    int _depth = 0;
    bool _holes = false;
};
