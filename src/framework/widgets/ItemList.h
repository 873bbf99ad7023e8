// A list that keeps one item on screen for each entry of its data: offers, letters, friends.
//
//     class MailRow : public BaseItem<Letter> { void refreshData() override { ... } };
//
//     _rows.onItemInitialize = [this](auto& row) { row.initialize(assetManager(), _box); };
//     _rows.itemDeltaY = 120;
//     _rows.isHorizontal = false;
//     _rows.setDataProvider(mail.letters());
#pragma once

#include "framework/components/GUIComponent.h"
#include "platform/display/Stage.h"

// Where the items of a list stand: along a row, then on to the next one; or down a column.
struct ItemPlaces {
    bool isHorizontal = true;
    int itemStartX = 0, itemStartY = 0;
    int itemDeltaX = 0, itemDeltaY = 0; // between neighbours of one row or column
    int rowItemCount = 0;               // 0: a single one without end
    int rowDeltaX = 0, rowDeltaY = 0;   // between rows or columns

    // With `keepsUnstepped`, a coordinate that has no step stays as it is.
    void place(DisplayObject& item, int index, bool keepsUnstepped = false) const;
};

template <class Entry> class BaseItem : public GUIComponent {
public:
    int itemIndex = -1; // until a list places it

    // Only the first call counts, until the item is disposed.
    void initialize(Pack pack, std::shared_ptr<Container> container) override {
        if (!std::exchange(_isInitialized, true))
            GUIComponent::initialize(std::move(pack), std::move(container));
    }
    bool isInitialized() const { return _isInitialized; }
    void dispose() override {
        GUIComponent::dispose();
        _isInitialized = false;
        _entry.reset();
    }

    const std::optional<Entry>& dataProvider() const { return _entry; }
    void setDataProvider(std::optional<Entry> entry) {
        // A button that is held was pressed for the old entry.
        if (const auto& view = viewObject(); view && view->stage() && _entry != entry)
            view->stage()->giveUpPresses(*view);
        _entry = std::move(entry);
        refreshData();
    }

protected:
    virtual void refreshData() {} // shows the entry, or that there is none

private:
    std::optional<Entry> _entry;
    bool _isInitialized = false;
};

template <class Item, class Entry> class ItemList : public ItemPlaces {
public:
    using ItemPtr = std::shared_ptr<Item>;

    // For an owner that follows what the list does. No list of the game needs that yet.
    struct Callbacks {
        std::function<void(Item&)> onItemRefresh; // it has got its entry
        std::function<void(Item&)> onItemRemove;  // it is about to be disposed
        std::function<void()> onRefresh;          // all have got theirs
    };

    ItemList() = default;
    explicit ItemList(Callbacks callbacks) : _callbacks(std::move(callbacks)) {}
    ItemList(const ItemList&) = delete;
    ~ItemList() {
        _callbacks = {}; // their owner is half gone
        clear();
    }

    bool isSkipNulls = false;                    // entries that are empty pointers get no item
    std::function<void(Item&)> onItemInitialize; // gives a new item its view

    const std::vector<Entry>& dataProvider() const { return _entries; }
    void setDataProvider(std::vector<Entry> entries) {
        _entries = std::move(entries);
        if constexpr (std::is_convertible_v<std::nullptr_t, Entry> && std::is_constructible_v<bool, Entry>)
            if (isSkipNulls)
                std::erase(_entries, nullptr);
        refreshData();
    }
    // So many items whatever the data; 0 or less for one each.
    void setFixedItemCount(int count) {
        _fixedItemCount = static_cast<size_t>(std::max(count, 0));
        refreshData();
    }
    // Items that were made elsewhere: the list then makes and ends none. Without any, it does again.
    void setFixedItems(std::vector<ItemPtr> items) {
        _isFixedItems = !items.empty();
        if (_isFixedItems)
            _items = std::move(items);
        for (const ItemPtr& item : _items)
            if (onItemInitialize && !item->viewObject())
                onItemInitialize(*item);
    }

    const std::vector<ItemPtr>& getAllItems() const { return _items; }
    ItemPtr getItemByIndex(int index) const {
        return index >= 0 && index < static_cast<int>(_items.size()) ? _items[index] : nullptr;
    }
    ItemPtr getItemByData(const Entry& entry) const {
        for (auto& item : _items)
            if (item->dataProvider() && *item->dataProvider() == entry)
                return item;
        return nullptr;
    }
    // The entry, not its item; none where no entry has this id.
    template <class Id> const Entry* getItemById(const Id& id) const {
        const auto found = std::ranges::find_if(_entries, [&](const Entry& entry) { return entry.id == id; });
        return found == _entries.end() ? nullptr : &*found;
    }
    // Takes it out without ending it.
    void removeItem(const ItemPtr& item) {
        if (std::erase(_items, item) > 0)
            refreshData();
    }
    void clear() {
        _entries.clear();
        resize(0);
    }

    void refreshData() {
        resize(_fixedItemCount > 0 ? _fixedItemCount : _entries.size());
        for (size_t index = 0; index < _items.size(); ++index) {
            ItemPtr item = _items[index];
            if (item->viewObject())
                place(*item->viewObject(), static_cast<int>(index), _isFixedItems);
            item->itemIndex = static_cast<int>(index);
            item->setDataProvider(index < _entries.size() ? std::optional(_entries[index]) : std::nullopt);
            if (_callbacks.onItemRefresh)
                _callbacks.onItemRefresh(*item);
        }
        if (_callbacks.onRefresh)
            _callbacks.onRefresh();
    }

private:
    void resize(size_t count) {
        if (_isFixedItems)
            return;
        while (_items.size() < count) {
            _items.push_back(SystemManager::getInstance()->componentManager()->createComponent<Item>());
            if (onItemInitialize)
                onItemInitialize(*_items.back());
        }
        while (_items.size() > count) {
            ItemPtr item = _items.back();
            _items.pop_back();
            if (_callbacks.onItemRemove)
                _callbacks.onItemRemove(*item);
            item->dispose();
        }
    }

    Callbacks _callbacks;
    std::vector<Entry> _entries;
    std::vector<ItemPtr> _items;
    size_t _fixedItemCount = 0;
    bool _isFixedItems = false;
};
