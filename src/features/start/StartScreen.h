// The first screen: a stage with its curtain, the cat, and one big button to play.
#pragma once

#include "framework/dialogs/Screen.h"
#include "player/DialogRequests.h"
#include "resource/ConstantsAsset.h"

#include <nlohmann/json_fwd.hpp>

class Armature;
class StartScrceenSettingsPanel;
class ZButton;

class StartScreen : public ScreenFor<Start> {
public:
    StartScreen();

    bool isSpinnerEnabled() const override { return false; }

private:
    std::vector<std::string> additionalPackNames() override {
        return {"PopupConnectionLost", "PreloaderBg",
                ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::CAT]};
    }
    std::vector<std::string> postLoadPackNames() override { return {"sound"}; } // its buttons click
    void beginShowing() override;
    void assignView() override;
    void updateTexts() override;
    void unassignView() override;
    void placeParts() override;
    void onShowComplete() override;
    void endShowing() override { _loginSpinner.reset(); }

    void play();
    void startFirstLevel();
    void fitProscenium(Point seen, float middle);
    void openCurtain();
    void bringCat();

    // The login runs beside the start; nothing can be pressed until somebody plays.
    enum class Login {
        WAITING, // for whoever will play, at the start and while somebody logs in or out
        GUEST,
        CONNECTING, // a guest who wants to log in, and may still decide against it
        PLAYER,     // of a social network
    };
    static Login whoPlays();
    void setLogin(Login login);
    void showLogin();
    void changeSocialNetwork();
    void dialogHidden(const Dialog& dialog);

    std::shared_ptr<StartScrceenSettingsPanel> _settings;
    std::shared_ptr<Armature> _cat;
    ZButton *_btnPlay = nullptr, *_btnSocial = nullptr;
    std::shared_ptr<const nlohmann::json> _levelTop; // scores of friends in the first level
    Login _login = Login::WAITING;
    Hold _loginSpinner; // at most until somebody plays
    bool _wasCurtainOpened = false;
    Alive _alive;
};
