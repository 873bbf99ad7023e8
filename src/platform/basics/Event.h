// Events: who says something, who listens, and how both may vanish while it is being said.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// The name of an event together with what it carries. Two events with the same text are the same event.
template <class Payload = void> struct Event { const char* name; };

namespace events {

template <class Payload> inline constexpr char kind = 0;

struct Entry {
    std::string_view name;
    const void* kind;
    int priority;
    bool alive = true;
    std::function<void(const void*)> call;
};

// Replaced as a whole when it changes while an event runs, so that the running one stays sound.
using List = std::vector<std::shared_ptr<Entry>>;

struct Table {
    std::vector<std::pair<std::string_view, std::shared_ptr<List>>> lists;
    bool stopped = false;

    std::shared_ptr<List>* find(std::string_view name);
    void add(std::shared_ptr<Entry> entry);
    void remove(const Entry& entry);
};

}

// A listener's place at its sender. It ends when this handle is destroyed, stopped or assigned anew.
class Listener {
public:
    Listener() = default;
    Listener(Listener&& other) noexcept = default;
    Listener& operator=(Listener&& other) noexcept;
    ~Listener() { stop(); }

    void stop();
    bool listening() const;

private:
    friend class EventDispatcher;
    std::weak_ptr<events::Table> _table;
    std::weak_ptr<events::Entry> _entry;
};

// Something that others can listen to. Listeners run in the order they were added, higher priorities first;
// while an event runs they may add, remove or destroy anything, the sender included.
class EventDispatcher {
public:
    EventDispatcher() = default;
    // A copy starts without listeners.
    EventDispatcher(const EventDispatcher&) {}
    EventDispatcher& operator=(const EventDispatcher&) { return *this; }
    virtual ~EventDispatcher() = default;

    // `listener` takes the payload, or nothing where it does not care.
    template <class Payload, class Function>
    [[nodiscard]] Listener on(Event<Payload> event, Function listener, int priority = 0) {
        return listen(event.name, &events::kind<Payload>, priority, erase<Payload>(std::move(listener)));
    }

    template <class Payload>
    void dispatch(Event<Payload> event, const std::type_identity_t<Payload>& payload) {
        if (_table)
            send(event.name, &events::kind<Payload>, &payload);
    }

    void dispatch(Event<void> event) {
        if (_table)
            send(event.name, &events::kind<void>, nullptr);
    }

    // Keeps the event that is running from the listeners it has not reached yet.
    void stopEvent();

    bool hasListener(std::string_view eventName) const;
    int listenerCount() const;

protected:
    void removeListeners() { _table.reset(); } // for an object that is used again

private:
    template <class Payload, class Function>
    static std::function<void(const void*)> erase(Function listener) {
        if constexpr (std::is_void_v<Payload>)
            return [listener = std::move(listener)](const void*) mutable { listener(); };
        else if constexpr (std::is_invocable_v<Function&, const Payload&>)
            return [listener = std::move(listener)](const void* payload) mutable {
                listener(*static_cast<const Payload*>(payload));
            };
        else
            return [listener = std::move(listener)](const void*) mutable { listener(); };
    }

    Listener listen(std::string_view name, const void* kind, int priority,
                    std::function<void(const void*)> call);
    void send(std::string_view name, const void* kind, const void* payload);

    std::shared_ptr<events::Table> _table;
};

// Keeps work that comes back later from reaching an owner that is gone.
//     server.apiRequest("level/start", request, _alive.guard([this](const Answer& answer) { ... }));
class Alive {
public:
    Alive() = default;
    Alive(const Alive&) {}
    Alive& operator=(const Alive&) { return *this; }

    template <class Function> auto guard(Function function) const {
        if (!_token)
            _token = std::make_shared<char>();
        return [token = std::weak_ptr<char>(_token),
                function = std::move(function)]<class... Arguments>(Arguments&&... arguments) mutable {
            // The owner may be destroyed inside the call.
            if (!token.expired())
                function(std::forward<Arguments>(arguments)...);
        };
    }

    // Silences everything guarded so far.
    void reset() { _token = nullptr; }

private:
    mutable std::shared_ptr<char> _token; // once anything is guarded
};
