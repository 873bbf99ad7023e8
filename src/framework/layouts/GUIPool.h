// Text fields and placeholders come and go with every dialog, so the memory of the last few is used again.
// One that is handed out is always as new.
#pragma once

#include <memory>
#include <vector>

template <class Item> class GUIPool {
public:
    static constexpr size_t MAX_POOL_LENGTH = 1; // a pool that is longer takes nothing back

    template <class... Arguments> std::shared_ptr<Item> get(Arguments&&... arguments) {
        if (_free->empty())
            _free->push_back(std::make_unique<Memory>());
        Item* item = new (_free->back().get()) Item(std::forward<Arguments>(arguments)...);
        Memory* memory = _free->back().release();
        _free->pop_back();
        return {item, [free = _free, memory](Item* item) {
                    std::unique_ptr<Memory> owned(memory);
                    item->~Item();
                    if (free->size() <= MAX_POOL_LENGTH)
                        free->push_back(std::move(owned));
                }};
    }

private:
    struct Memory {
        alignas(Item) std::byte bytes[sizeof(Item)];
    };
    using Stack = std::vector<std::unique_ptr<Memory>>;

    std::shared_ptr<Stack> _free = std::make_shared<Stack>();
};
