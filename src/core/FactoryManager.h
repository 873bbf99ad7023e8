// Holds one factory for each base class of factories, so that shared code gets the game's own one.
#pragma once

#include "core/BaseManager.h"
#include "core/Log.h"

#include <memory>
#include <unordered_map>

class FactoryManager : public BaseManager {
public:
    static constexpr const char* LOG = "FactoryManager";

    // A newer factory replaces the older one:
    //     factoryManager.registerFactory<AnimatorFactory>(std::make_shared<QuietAnimatorFactory>());
    template <class Key> void registerFactory(std::shared_ptr<Key> factory) {
        auto& place = _factories[TypeKey::of<Key>()];
        if (place)
            Log::warn(LOG, this, ":: registerFactory() : Override registered factory :", TypeKey::of<Key>());
        place = std::move(factory);
    }
    template <class Key> void unregisterFactory() {
        if (_factories.erase(TypeKey::of<Key>()) == 0)
            Log::warn(LOG, this, ":: unregisterFactory() : Factory is not registered :", TypeKey::of<Key>());
    }
    template <class Key> Key* getFactory() const {
        auto found = _factories.find(TypeKey::of<Key>());
        return found == _factories.end() ? nullptr : static_cast<Key*>(found->second.get());
    }

    void dispose() override {
        _factories.clear();
        BaseManager::dispose();
    }

private:
    std::unordered_map<TypeKey, std::shared_ptr<void>> _factories;
};
