// Finds the configuration, shows how far the start-up is, starts the game and leaves when it is there.
// Without a network the configuration that the game carries does.
#pragma once

#include "app/LogOutlets.h"
#include "app/TextChangerByTimer.h"
#include "core/net/URLRequester.h"
#include "developer/DeveloperTools.h"
#include "platform/basics/Json.h"
#include "platform/display/Container.h"
#include "resource/URLUpdater.h"
#include "server/MobileConfigVO.h"
#include "support/DebugMobileUtils.h"

class ConfigEnterPointLoader;
class Main;
class PreloaderView;
class Stage;
class Texture;

class MobilePreloader : public Container {
public:
    static constexpr const char* LOG = "framework.preloader";
    static constexpr Event<> VIEW_ADDED{"viewAdded"};
    static constexpr Event<> CONFIG_LOAD_ERROR{"configLoadError"}; // a configuration was refused

    // The pictures are those of the splash.
    MobilePreloader(Stage& stage, const Json& launchParameters, std::shared_ptr<Texture> background,
                    std::shared_ptr<Texture> logo);
    ~MobilePreloader() override;

    void start();
    Main* application() const { return _application.get(); } // none until the configuration is there
    double displayedPercent() const { return _displayPercent; }

private:
    void loadEnterPoints();
    void loadConfig(const std::string& host);
    std::string configAddress(const std::string& host) const;
    bool isAccepted(ByteView config);
    void downloadEnded(const URLUpdater::Result& result, const std::string& embedded);
    void configLoaded(ByteView config, const char* source);
    void configRefused();
    void loadLanguage();
    void startHints();

    void onFrame();
    void checkLoading();
    void createView();
    void createApplication();
    void applicationReady();
    void setRealPercent(double percent);
    void advanceDisplay();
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
    std::unique_ptr<ConfigEnterPointLoader> _enterPoints;
    URLUpdater _config;
    URLRequester _languageRequester;
    std::shared_ptr<const Json> _language; // only for the hints
    TextChangerByTimer _hints;

    int _realPercent = 0;
    double _displayPercent = 0, _displayStep = 0.25;
    double _percentTime = 0, _displayTime = 0; // of their last changes
    bool _isApplicationDue = false; // it starts a frame after the view, or that frame would be slow
    bool _isGameReady = false, _isRefusedByServer = false;
    Listener _frameListener, _resizeListener, _keyListener, _readyListener, _viewListener;
    Alive _alive;
};
