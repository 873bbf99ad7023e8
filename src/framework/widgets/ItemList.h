// A list that keeps one item on screen for each entry of its data: offers, letters, friends.
//
//     class MailRow : public BaseItem<Letter> { void refreshData() override { ... } };
//
//     _rows.onCreate = [this](auto& row) { row.initialize(assetManager(), _box); };
//     _rows.itemDeltaY = 120;
//     _rows.isHorizontal = false;
//     _rows.setDataProvider(mail.letters());
#pragma once

#include "framework/components/GUIComponent.h"

// Where the items of a list stand: along a row, then on to the next one; or down a column.
struct ItemPlaces {
    bool isHorizontal = true;
    int itemStartX = 0, itemStartY = 0;
    int itemDeltaX = 0, itemDeltaY = 0; // between neighbours of one row or column
    int rowItemCount = 0;               // 0: a single one without end
    int rowDeltaX = 0, rowDeltaY = 0;   // between rows or columns

    void place(DisplayObject& item, int index) const;
};

template <class Entry> class BaseItem : public GUIComponent {
public:
    int itemIndex = -1; // until a list places it

    const std::optional<Entry>& dataProvider() const { return _entry; }
    void setDataProvider(std::optional<Entry> entry) {
        _entry = std::move(entry);
        refreshData();
    }

protected:
    virtual void refreshData() {} // shows the entry, or that there is none

private:
    std::optional<Entry> _entry;
};

template <class Item, class Entry> class ItemList : public ItemPlaces {
public:
    using ItemPtr = std::shared_ptr<Item>;

    ItemList() = default;
    ItemList(const ItemList&) = delete;
    ~ItemList() {
        onItemRemove = nullptr; // its owner is half gone
        clear();
    }

    std::function<void(Item&)> onCreate; // gives a new item its view
    std::function<void(Item&)> onItemRefresh;
    std::function<void(Item&)> onItemRemove;
    std::function<void()> onRefresh;

    const std::vector<Entry>& dataProvider() const { return _entries; }
    void setDataProvider(std::vector<Entry> entries) {
        _entries = std::move(entries);
        refreshData();
    }
    // So many items whatever the data; 0 for one each.
    void setFixedItemCount(int count) {
        _fixedItemCount = count;
        refreshData();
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
                place(*item->viewObject(), static_cast<int>(index));
            item->itemIndex = static_cast<int>(index);
            item->setDataProvider(index < _entries.size() ? std::optional(_entries[index]) : std::nullopt);
            if (onItemRefresh)
                onItemRefresh(*item);
        }
        if (onRefresh)
            onRefresh();
    }

private:
    void resize(size_t count) {
        while (_items.size() < count) {
            _items.push_back(SystemManager::getInstance()->componentManager()->createComponent<Item>());
            if (onCreate)
                onCreate(*_items.back());
        }
        while (_items.size() > count) {
            ItemPtr item = _items.back();
            _items.pop_back();
            if (onItemRemove)
                onItemRemove(*item);
            item->dispose();
        }
    }

    std::vector<Entry> _entries;
    std::vector<ItemPtr> _items;
    size_t _fixedItemCount = 0;
};
