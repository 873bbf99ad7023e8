// Makes short-lived objects by their type's id, and keeps those that are let go of for the next time:
//
//     factory.registerProductConstructor<MatchAnimator>(FieldActionType::MATCH);
//     std::shared_ptr<FieldActionAnimator> animator = factory.receive(FieldActionType::MATCH);
//
// When the last holder lets go, the product's empty() releases what it held for this one use.
#pragma once

#include "core/Log.h"

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

template <class Product> class AbstractFactory {
public:
    static constexpr const char* LOG = "AbstractFactory";

    virtual ~AbstractFactory() = default;

    // A newer class for the same type replaces the older one.
    template <class Class> void registerProductConstructor(int productType) {
        auto& make = _constructors[productType];
        if (make)
            Log::warn(LOG, this,
                      ":: registerProductConstructor() : Override product constructor for :", productType);
        make = [] { return std::make_unique<Class>(); };
    }

    // Always a new one; none for a type that nobody registered.
    std::unique_ptr<Product> create(int productType) const {
        const auto found = _constructors.find(productType);
        if (found == _constructors.end()) {
            Log::info(LOG, this, "::create()", productType,
                      "- no constructor registered for this type of product");
            return nullptr;
        }
        return found->second();
    }

private:
    std::unordered_map<int, std::function<std::unique_ptr<Product>()>> _constructors;
};

// One stack for each key.
template <class Item> class PoolStorage {
public:
    void putItem(int key, std::unique_ptr<Item> item) { _stacks[key].push_back(std::move(item)); }
    std::unique_ptr<Item> getItem(int key) {
        auto& stack = _stacks[key];
        if (stack.empty())
            return nullptr;
        std::unique_ptr<Item> item = std::move(stack.back());
        stack.pop_back();
        return item;
    }
    void empty() { _stacks.clear(); }

private:
    std::unordered_map<int, std::vector<std::unique_ptr<Item>>> _stacks;
};

template <class Product> class RecycleFactory : public AbstractFactory<Product> {
public:
    // None for a type that nobody registered.
    std::shared_ptr<Product> receive(int productType) {
        std::unique_ptr<Product> product = _pool->getItem(productType);
        if (!product)
            product = this->create(productType);
        if (!product)
            return nullptr;
        return {product.release(), [home = std::weak_ptr(_pool), productType](Product* product) {
                    std::unique_ptr<Product> last(product);
                    last->empty();
                    if (auto pool = home.lock())
                        pool->putItem(productType, std::move(last));
                }};
    }

private:
    std::shared_ptr<PoolStorage<Product>> _pool = std::make_shared<PoolStorage<Product>>();
};
