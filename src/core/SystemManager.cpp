/*
 * Runs the life of the game's registry: it builds the display layers, starts the managers, ticks
 * every second and takes everything down again. `initialize` makes this object the global
 * instance, registrations follow until `lock`, and `dispose` undoes it all. Pausing stops the
 * tick, and with it whatever counts by that event.
 */
#include "core/SystemManager.h"

#include "core/Log.h"
#include "platform/display/Container.h"
#include "platform/display/Stage.h"

namespace {

SystemManager* instance = nullptr;

}

SystemManager::SystemManager(Clock& clock, Stage* stage) : _clock(clock), _stage(stage) {}

SystemManager::~SystemManager() {
    dispose();
}

SystemManager* SystemManager::getInstance() {
    return instance;
}

void SystemManager::initialize() {
    // A second registry is refused while another is the instance. It stays uninitialised, so its
    // own `dispose` does nothing to the first.
    if (_initialized || instance) {
        Log::log(LOG, this, "(initialize) ignored. isInitialized:", _initialized, "instance:", instance);
        return;
    }
    Log::log(LOG, this, "(initialize)");
    _initialized = true;
    // The instance and the layers are set before the loop, so a manager can already use both while
    // it initialises. No manager may be added during the loop, since growing the vector can
    // invalidate its iterators.
    instance = this;
    createLayers();
    for (BaseManager* manager : _managerOrder)
        manager->initialize(*this);
    startTick();
}

void SystemManager::createLayers() {
    _displayRoot = std::make_shared<Container>();
    for (auto& layer : _layers) {
        layer = std::make_shared<Container>();
        _displayRoot->add(layer);
    }
    // The layers are built without a stage too, so their getters work in a test.
    if (_stage)
        _stage->add(_displayRoot);
}

void SystemManager::startTick() {
    _tick = _clock.repeat(1, [this] { dispatch(TIMER_EVERY_SECOND); });
}

void SystemManager::lock() {
    Log::log(LOG, this, "(lock) prev-isLocked:", _locked);
    _locked = true;
}

void SystemManager::dispose() {
    // Lets the destructor follow an explicit `dispose` without doing the work twice.
    if (!_initialized)
        return;
    Log::log(LOG, this, "(dispose)");
    _initialized = _locked = _isPause = false;
    _clock.cancel(_tick);
    // Managers are told first, while all controllers, models and managers are still registered.
    for (BaseManager* manager : _managerOrder)
        manager->dispose();
    _displayRoot->removeFromParent();
    _displayRoot->removeAll();

    // They end one by one, so that a destructor still finds the services that were registered before its own.
    _controllers.clear();
    _models.clear();
    // These are bare pointers to objects that `_managers` owns, so they go before their owners.
    _managerOrder.clear();
    _managers.clear();
    _layers = {};
    _displayRoot.reset();
    // Cleared last, so that destructors running above can still call `getInstance`.
    instance = nullptr;
}

void SystemManager::Registry::add(TypeKey key, TypeKey type, std::shared_ptr<void> object) {
    // `find` casts this pointer straight back to the key's type, so `object` must already have
    // been converted to that type, as the register templates do. It is read here before `object`
    // is moved away.
    byType[key] = object.get();
    entries.push_back({key, type, std::move(object)});
}

void SystemManager::Registry::clear() {
    while (!entries.empty()) {
        // The entry leaves the list and the map before its object is released at the end of the
        // pass. A destructor that looks itself up therefore finds nothing, while earlier entries
        // are still found.
        Entry last = std::move(entries.back());
        entries.pop_back();
        byType.erase(last.key);
    }
}

void SystemManager::add(Registry& registry, TypeKey key, TypeKey type, std::shared_ptr<void> object) {
    std::string kind = registry.kind;
    // Duplicates are looked for before the lock is checked, so a repeated type is reported as a
    // duplicate even when locked.
    for (const Entry& entry : registry.entries)
        if (entry.key == key) {
            kind[0] = static_cast<char>(std::toupper(kind[0]));
            Log::warn(LOG, this,
                      kind + " of type '" + std::string(key.name()) + "' is already registered! prev-" +
                          registry.kind + ":",
                      entry.type, std::string("new-") + registry.kind + ":", type);
            return;
        }
    if (_locked) {
        Log::warn(LOG, this,
                  "SystemManager is already locked! You cannot register any global " + kind + ". " + kind +
                      "Type:",
                  key, kind + ":", type);
        return;
    }
    registry.add(key, type, std::move(object));
}

void SystemManager::pause() {
    if (_isPause)
        return;
    _isPause = true;
    _clock.cancel(_tick);
    dispatch(PAUSE, true);
}

void SystemManager::resume() {
    if (!_isPause)
        return;
    _isPause = false;
    // Starts a fresh repeat instead of continuing the cancelled one, so the part of a second that
    // had run before the pause is not counted.
    startTick();
    dispatch(PAUSE, false);
}

void SystemManager::setIsDebug(bool isDebug) {
    // Setting the value it already has passes silently, even when locked.
    if (_isDebug == isDebug)
        return;
    if (_locked) {
        Log::warn(LOG, this, "SystemManager is already locked! Cannot set isDebug. cur-isDebug:", _isDebug,
                  "value:", isDebug);
        return;
    }
    Log::info(LOG, this, "(set-isDebug) prev:", _isDebug, "new:", isDebug);
    _isDebug = isDebug;
}

void SystemManager::setTouchable(Container* layer, bool isTouchable) {
    // The layers exist only between `initialize` and `dispose`; a touch lock that changes outside
    // that time finds null here.
    if (layer)
        layer->setTouchable(isTouchable);
}
