// Shows how far the start-up is, starts the game once its configuration is there, and leaves when it can be
// played.
#pragma once

#include "app/DisplayedPercent.h"
#include "app/LoaderHints.h"
#include "app/LogOutlets.h"
#include "app/StartConfig.h"
#include "developer/DeveloperTools.h"
#include "platform/basics/Json.h"
#include "platform/display/Container.h"
#include "support/DebugMobileUtils.h"

class Main;
class PreloaderView;
class Stage;
class Texture;

class MobilePreloader : public Container {
public:
    static constexpr const char* LOG = "framework.preloader";
    static constexpr Event<> VIEW_ADDED{"viewAdded"};

    // The pictures are those of the splash.
    MobilePreloader(Stage& stage, const Json& launchParameters, std::shared_ptr<Texture> background,
                    std::shared_ptr<Texture> logo);
    ~MobilePreloader() override;

    void start();
    Main* application() const { return _application.get(); } // none until the configuration is there

private:
    enum class State : uint8_t {
        CONFIGURING, // the configuration is looked for
        CONFIGURED,  // the game starts a frame after the view, or that frame would be slow
        STARTING,    // the game, behind the view
        READY,       // it can be played once the bar is full
    };

    void endDamaged();
    void apply(Json config);

    void onFrame();
    void checkConfiguration();
    void createView();
    void createApplication();
    void applicationReady();
    void fillBar();
    void leave();

    const LogOutlets _logOutlets; // declared first, so that the others can log while they end
    Stage& _stage;
    std::shared_ptr<const Json> _launchParameters;
    std::shared_ptr<Texture> _background, _logo;
    std::shared_ptr<PreloaderView> _view;
    std::unique_ptr<Main> _application;
    const MobileConfigVO _settings;
    DebugMobileUtils _debugMobileUtils;
    DeveloperTools _developerTools;
    StartConfig _config;
    LoaderHints _hints;
    DisplayedPercent _percent;
    double _checkedAt = 0; // when the parts were last looked at
    State _state = State::CONFIGURING;
    Listener _frameListener, _resizeListener, _keyListener, _readyListener, _viewListener;
    Listener _foundListener, _damageListener;
    Alive _alive;
};
