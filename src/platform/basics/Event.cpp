/*
 * Delivers events to listeners in order of priority. The dispatcher owns a table of lists, while a
 * Listener refers to table and entry only weakly, so either may go first. A list that a running
 * event holds is copied before it changes, and a removed entry is marked dead so that the running
 * event skips it.
 */
#include "platform/basics/Event.h"

#include <algorithm>
#include <cassert>

namespace events {

std::shared_ptr<List>* Table::find(std::string_view name) {
    for (auto& [listName, list] : lists)
        if (listName == name)
            return &list;
    return nullptr;
}

void Table::add(std::shared_ptr<Entry> entry) {
    auto* list = find(entry->name);
    if (!list) {
        lists.emplace_back(entry->name, std::make_shared<List>());
        list = &lists.back().second;
    } else if (list->use_count() > 1) {
        *list = std::make_shared<List>(**list);
    }
    // Goes before the first entry of lower priority and so behind its equals: a new 5 among 10, 5,
    // 0 becomes the third.
    auto later = std::find_if((*list)->begin(), (*list)->end(),
                              [&](const auto& other) { return other->priority < entry->priority; });
    (*list)->insert(later, std::move(entry));
}

void Table::remove(const Entry& entry) {
    auto* list = find(entry.name);
    if (!list)
        return;
    if (list->use_count() > 1)
        *list = std::make_shared<List>(**list);
    std::erase_if(**list, [&](const auto& other) { return other.get() == &entry; });
}

}

Listener& Listener::operator=(Listener&& other) noexcept {
    if (this != &other) {
        stop();
        _table = std::move(other._table);
        _entry = std::move(other._entry);
    }
    return *this;
}

void Listener::stop() {
    // Both references are emptied first, so a second stop does nothing. The locked entry lives
    // until the end of this method, even once the table has dropped it.
    auto entry = std::exchange(_entry, {}).lock();
    auto table = std::exchange(_table, {}).lock();
    if (!entry)
        return;
    entry->alive = false;
    if (table)
        table->remove(*entry);
}

bool Listener::listening() const {
    return !_entry.expired();
}

Listener EventDispatcher::listen(std::string_view name, const void* kind, int priority,
                                 std::function<void(const void*)> call) {
    if (!_table)
        _table = std::make_shared<events::Table>();
    // The name is kept as a view, so its text must outlive the table.
    auto entry = std::make_shared<events::Entry>(events::Entry{name, kind, priority, true, std::move(call)});
    Listener listener;
    listener._table = _table;
    listener._entry = entry;
    _table->add(std::move(entry));
    return listener;
}

void EventDispatcher::send(std::string_view name, const void* kind, const void* payload) {
    // Both are held here because a listener may destroy the sender.
    auto table = _table;
    auto* found = table->find(name);
    if (!found || (*found)->empty())
        return;
    // Holding the list makes add and remove work on a copy; a listener added now first hears the
    // next event.
    auto list = *found;
    // An event sent from within a listener has its own stop mark; the outer one's is put back
    // afterwards.
    bool outerStopped = std::exchange(table->stopped, false);
    for (auto& entry : *list) {
        if (!entry->alive)
            continue;
        assert(entry->kind == kind && "an event is heard with another payload than it is sent with");
        if (entry->kind == kind)
            entry->call(payload);
        if (table->stopped)
            break;
    }
    table->stopped = outerStopped;
}

void EventDispatcher::stopEvent() {
    if (_table)
        _table->stopped = true;
}

bool EventDispatcher::hasListener(std::string_view eventName) const {
    auto* list = _table ? _table->find(eventName) : nullptr;
    return list && !(*list)->empty();
}

int EventDispatcher::listenerCount() const {
    int count = 0;
    if (_table)
        for (auto& [name, list] : _table->lists)
            count += static_cast<int>(list->size());
    return count;
}
