// Makes components, so that the game's own class can stand in for a general one:
//
//     componentManager->registerComponentType<ZButton, TQButton>();
//     std::shared_ptr<ZButton> button = componentManager->createComponent<ZButton>(); // a TQButton
#pragma once

#include "core/BaseManager.h"
#include "core/Log.h"

#include <functional>
#include <memory>
#include <unordered_map>

// The one way to make a component. However its last owner lets go, it is disposed while it is still whole, so
// its unassignView() always runs.
template <class Type, class... Arguments> std::shared_ptr<Type> makeComponent(Arguments&&... arguments) {
    return {new Type(std::forward<Arguments>(arguments)...), [](Type* component) {
                component->dispose();
                delete component;
            }};
}

class ComponentManager : public BaseManager {
public:
    static constexpr const char* LOG = "framework.component.manager";

    // A newer class replaces the older one.
    template <class Type, class Implementation> void registerComponentType() {
        auto& entry = _types[TypeKey::of<Type>()];
        if (entry.make)
            Log::warn(LOG, this, "Overwrite componentClass in registerComponentType! componentType:",
                      TypeKey::of<Type>(), "prev-componentClass:", entry.implementation,
                      "new-componentClass:", TypeKey::of<Implementation>());
        Log::log(LOG, this, "(registerComponentType)", TypeKey::of<Type>(), TypeKey::of<Implementation>());
        // Kept as a pointer to the type that is asked for.
        entry = {TypeKey::of<Implementation>(), [] {
                     return std::shared_ptr<void>(std::shared_ptr<Type>(makeComponent<Implementation>()));
                 }};
    }

    template <class Type> std::shared_ptr<Type> createComponent() const {
        auto found = _types.find(TypeKey::of<Type>());
        auto component = found == _types.end() ? makeComponent<Type>()
                                               : std::static_pointer_cast<Type>(found->second.make());
        component->componentType = TypeKey::of<Type>();
        logCreation(component->componentType);
        return component;
    }

    void dispose() override {
        _types.clear();
        BaseManager::dispose();
    }

private:
    void logCreation(TypeKey type) const { Log::info(LOG, this, "(createComponent)", type); }

    struct Entry {
        TypeKey implementation;
        std::function<std::shared_ptr<void>()> make;
    };

    std::unordered_map<TypeKey, Entry> _types;
};
