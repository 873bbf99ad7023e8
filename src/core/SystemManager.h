// The one registry of the running game. Features find each other here by type, not through constructors:
//
//     auto* shop = SystemManager::getInstance()->getController<ShopController>(); // none: not registered
//
// A service is written as a plain class: a model keeps what is true and tells when it changes, a controller
// does things with it. The table in app/ registers each once at start-up and then locks the registry. A
// service ends with the registry, the last one registered first. A test makes a registry of its own:
//
//     Clock clock;
//     SystemManager systemManager(clock);
//     systemManager.initialize();
//     systemManager.registerModel(std::make_shared<ShopModel>());
#pragma once

#include "core/BaseManager.h"
#include "core/Lock.h"
#include "core/TypeKey.h"
#include "platform/motion/Clock.h"

#include <array>
#include <memory>
#include <type_traits>
#include <unordered_map>
#include <vector>

class Container;
class Stage;

// The managers of the floors above are known here by name only.
class AudioManager;
class ComponentManager;
class DialogManager;
class FactoryManager;
class InternetConnectionManager;
class LanguageManager;
class LevelsManager;
class ResizeManager;
class ResourceManager;
class ScreenManager;
class SpinnerManager;

class SystemManager : public EventDispatcher {
public:
    static constexpr const char* LOG = "framework.system.manager";
    static constexpr Event<> TIMER_EVERY_SECOND{"timerEverySecond"}; // drives every countdown
    static constexpr Event<bool> PAUSE{"pause"};                     // paused, or going on again

    // Without a stage nothing can be seen, and all else works.
    explicit SystemManager(Clock& clock, Stage* stage = nullptr);
    ~SystemManager() override;

    // None before `initialize` and after `dispose`.
    static SystemManager* getInstance();

    // Managers are added before `initialize`, which then initialises them in the same order.
    template <class Manager> void addManager(std::shared_ptr<Manager> manager) {
        _managerOrder.push_back(manager.get());
        _managers.add(TypeKey::of<Manager>(), TypeKey::of<Manager>(), std::move(manager));
    }
    void initialize();
    void lock(); // no more registrations
    void dispose();

    // The first object of a type stays. An object can be registered under a base class, and under several:
    //     systemManager.registerController<GameController>(std::make_shared<TheatreGameController>());
    template <class Key = void, class Controller>
    void registerController(std::shared_ptr<Controller> controller) {
        using Type = std::conditional_t<std::is_void_v<Key>, Controller, Key>;
        add(_controllers, TypeKey::of<Type>(), TypeKey::of<Controller>(), std::shared_ptr<Type>(controller));
    }
    template <class Key = void, class Model> void registerModel(std::shared_ptr<Model> model) {
        using Type = std::conditional_t<std::is_void_v<Key>, Model, Key>;
        add(_models, TypeKey::of<Type>(), TypeKey::of<Model>(), std::shared_ptr<Type>(model));
    }

    template <class Type> Type* getController() const { return _controllers.find<Type>(); }
    template <class Type> Type* getModel() const { return _models.find<Type>(); }
    template <class Type> Type* getManager() const { return _managers.find<Type>(); }

    AudioManager* audioManager() const { return getManager<AudioManager>(); }
    ComponentManager* componentManager() const { return getManager<ComponentManager>(); }
    DialogManager* dialogManager() const { return getManager<DialogManager>(); }
    FactoryManager* factoryManager() const { return getManager<FactoryManager>(); }
    InternetConnectionManager* internetConnectionManager() const {
        return getManager<InternetConnectionManager>();
    }
    LanguageManager* languageManager() const { return getManager<LanguageManager>(); }
    LevelsManager* levelsManager() const { return getManager<LevelsManager>(); }
    ResizeManager* resizeManager() const { return getManager<ResizeManager>(); }
    ResourceManager* resourceManager() const { return getManager<ResourceManager>(); }
    ScreenManager* screenManager() const { return getManager<ScreenManager>(); }
    SpinnerManager* spinnerManager() const { return getManager<SpinnerManager>(); }

    Clock& clock() const { return _clock; }
    Stage* stage() const { return _stage; }

    // The root holds the seven layers, the first at the back.
    Container* displayRoot() const { return _displayRoot.get(); }
    Container* underScreensLayer() const { return _layers[0].get(); }
    Container* screensLayer() const { return _layers[1].get(); }
    Container* underDialogsLayer() const { return _layers[2].get(); }
    Container* dialogsLayer() const { return _layers[3].get(); }
    Container* topLayer() const { return _layers[4].get(); }
    Container* spinnerLayer() const { return _layers[5].get(); }
    Container* hintLayer() const { return _layers[6].get(); }

    Lock& touchLock() { return _touchLock; }               // keeps touches from the whole game
    Lock& screensTouchLock() { return _screensTouchLock; } // from the screen, but not from dialogs over it

    // While paused, no countdown goes on.
    void pause();
    void resume();
    bool isPause() const { return _isPause; }

    bool isDebug() const { return _isDebug; }
    void setIsDebug(bool isDebug); // refused once locked

private:
    struct Entry {
        TypeKey key, type;
        std::shared_ptr<void> object;
    };

    // What is registered, in order, and found by type.
    struct Registry {
        const char* kind;
        std::vector<Entry> entries;
        std::unordered_map<TypeKey, void*> byType;

        template <class Type> Type* find() const {
            auto found = byType.find(TypeKey::of<Type>());
            return found == byType.end() ? nullptr : static_cast<Type*>(found->second);
        }
        void add(TypeKey key, TypeKey type, std::shared_ptr<void> object);
        void clear();
    };

    void add(Registry& registry, TypeKey key, TypeKey type, std::shared_ptr<void> object);
    static void setTouchable(Container* layer, bool isTouchable);
    void createLayers();
    void startTick();

    Clock& _clock;
    Stage* _stage;
    std::shared_ptr<Container> _displayRoot;
    std::array<std::shared_ptr<Container>, 7> _layers;
    Lock _touchLock{[this](bool isHeld) { setTouchable(displayRoot(), !isHeld); }};
    Lock _screensTouchLock{[this](bool isHeld) { setTouchable(screensLayer(), !isHeld); }};
    std::vector<BaseManager*> _managerOrder;
    Registry _managers{"manager"}, _models{"model"}, _controllers{"controller"};
    CallId _tick = 0;
    bool _initialized = false, _locked = false, _isPause = false, _isDebug = false;
};
