// The game itself: starts the framework, brings the assets up to date, loads what every screen needs and
// shows the first screen.
#pragma once

#include "app/FPSCounter.h"
#include "core/SystemManager.h"

#include <optional>
#include <string>

class Main : public EventDispatcher {
public:
    static constexpr const char* LOG = "framework.core.main";
    static constexpr Event<> APPLICATION_READY{"applicationReady"};

    static void setUpLog(); // which channels are written, from which priority up

    explicit Main(Stage& stage);
    ~Main() override;

    void start();
    bool isApplicationStarted() const { return _isApplicationStarted; } // the first screen was shown
    void setVisible(bool visible);
    SystemManager& systemManager() { return _systemManager; }

private:
    void startStep(const std::string& label);
    void prepareStage();
    void createTextureFirst();
    void initializeManagers();
    void countLoadSteps();
    int secondsRunning() const;
    void preloadAndStart();
    void loadLanguages();
    bool checkForceUpdateVersion();
    void loadLevels();
    void startApplication();
    void startLaunchedLevel();
    void tellOfDamage(const char* what);
    void fileDamaged(const std::string& path);
    void warnOfDamage();
    void cacheCatsFace();
    void applicationStarted();

    Stage& _stage;
    SystemManager _systemManager;
    std::vector<Listener> _loadListeners;
    Listener _loginListener, _screenListener, _failureListener, _stepListener, _contentListener,
        _socialListener, _damageListener, _fetchListener, _frameListener;
    std::optional<FPSCounter> _frameRate;
    bool _isApplicationStarted = false, _hasDamagedFile = false, _canBeFetched = true;
    Alive _alive;
};
