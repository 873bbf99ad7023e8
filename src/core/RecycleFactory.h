// Makes short-lived objects by their type's id, and keeps those that are let go of for the next time:
//
//     factory.registerProductConstructor<FallAction>(FieldActionType::FALL);
//     std::shared_ptr<FieldAction> action = factory.receive(FieldActionType::FALL);
//
// When the last holder lets go, the product's empty() releases what it held for this one use.
#pragma once

#include "core/Log.h"

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

template <class Product> class RecycleFactory {
public:
    static constexpr const char* LOG = "RecycleFactory";

    virtual ~RecycleFactory() = default;

    // A newer class for the same type replaces the older one.
    template <class Class> void registerProductConstructor(int productType) {
        Kind& kind = _kinds[productType];
        if (kind.make)
            Log::warn(LOG, "(registerProductConstructor) Override product constructor for:", productType);
        kind.make = [] { return std::make_unique<Class>(); };
        kind.pool = std::make_shared<Pool>();
    }

    // None for a type that nobody registered.
    std::shared_ptr<Product> receive(int productType) {
        auto found = _kinds.find(productType);
        if (found == _kinds.end()) {
            Log::info(LOG, "(receive)", productType, "- no constructor registered for this type of product");
            return nullptr;
        }
        auto& [make, pool] = found->second;
        std::unique_ptr<Product> product;
        if (pool->empty()) {
            product = make();
        } else {
            product = std::move(pool->back());
            pool->pop_back();
        }
        return {product.release(), [home = std::weak_ptr(pool)](Product* product) {
                    std::unique_ptr<Product> last(product);
                    last->empty();
                    if (auto pool = home.lock())
                        pool->push_back(std::move(last));
                }};
    }

private:
    using Pool = std::vector<std::unique_ptr<Product>>;
    struct Kind {
        std::function<std::unique_ptr<Product>()> make;
        std::shared_ptr<Pool> pool;
    };

    std::unordered_map<int, Kind> _kinds;
};
