/*
 * Shows the first screen, with its play and login buttons, settings and cat, and leads on to the
 * first level or the lobby. beginShowing sets the login state; after that, network events, the
 * social button and closed dialogs change it through setLogin, and showLogin turns it into what
 * the buttons look like and allow. The state belongs to the showing and survives a rebuilt view,
 * while the buttons and the cat are made by assignView and dropped by unassignView.
 */
#include "features/start/StartScreen.h"

#include "core/config/Device.h"
#include "core/utils/DisplayTreeUtil.h"
#include "features/start/FbConnectDialog.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/motion/Puppet.h"
#include "game/GameController.h"
#include "heroes/HeroesController.h"
#include "hud/dialogs/SystemDialogs.h"
#include "hud/panels/SettingsPanel.h"
#include "map/MobileBackloadAssetsHelper.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "player/DialogRequests.h"
#include "player/PlayerController.h"
#include "player/TopListService.h"
#include "resource/ConstantsAsset.h"
#include "resource/MobileBackloadAssetsUpdater.h"
#include "services/BackKey.h"
#include "services/CurrentMobile.h"

#include <nlohmann/json.hpp>

StartScreen::StartScreen() {
    setViewClassNames("MainMenuV", "MainMenuH");
    // placeParts works out the scale itself, so that the background covers the window.
    viewOptions.isScale = false;
    _settings = makeComponent<StartScrceenSettingsPanel>();
}

// A login may end while a turned phone is building the view anew, so the showing listens and not the view.
void StartScreen::beginShowing() {
    _login = whoPlays();
    keepForShowing(mobile().on(Mobile::MOBILE_AUTHORIZED, [this] { setLogin(whoPlays()); }));
    keepForShowing(mobile().on(SocialManager::INITIALIZED, [this] { setLogin(Login::WAITING); }));
    keepForShowing(mobile().on(SocialManager::NOT_INITIALIZED, [this] {
        // While the invitation is open, the login stays as it is; dialogHidden looks again when
        // the invitation closes.
        if (!dialogManager()->checkShowing<FbConnect>())
            setLogin(whoPlays());
    }));
    keepForShowing(dialogManager()->on(DialogConstants::HIDE_COMPLETE,
                                       [this](const Dialog* dialog) { dialogHidden(*dialog); }));
}

void StartScreen::assignView() {
    if (auto background = assetManager()->getImage("PreloaderBg"))
        container("ContainerPreloaderBg").add(background);
    dialogManager()->hide<SisterGameStrip>(true);
    _btnPlay = &attach<ZButton>("controls.BtnPlay").click([this] { play(); });
    _btnSocial = &attach<ZButton>("controls.BtnSocialFb").click([this] { changeSocialNetwork(); });
    part("controls.LogOutSign").setTouchable(false);

    _settings->setViewObject(getViewChildByPath("controls.PanelSettings"));
    _settings->opensWith(attach<ZButton>("controls.BtnSettings"));

    keep(getController<BackKey>()->on(BackKey::PRESSED, [] { dialogManager()->show(ExitGame{}); }));
    if (_login == Login::WAITING)
        mobile().gameService().onInitiazlizeTimeout();
    // The buttons of a new view don't know the login state yet.
    showLogin();
    bringCat();
    if (!_wasCurtainOpened)
        openCurtain();
}

void StartScreen::updateTexts() {
    translate("controls.LogOutSign.txt", "log_out_btn");
}

void StartScreen::unassignView() {
    _settings->setViewObject(nullptr);
    // A null _btnPlay tells showLogin that there is no view, as login events can still come
    // between two views.
    _btnPlay = _btnSocial = nullptr;
    // The member is emptied before dispose(), so that nothing called from there finds a cat that
    // is being taken apart.
    if (auto cat = std::exchange(_cat, nullptr))
        cat->dispose();
}

// The background covers the whole window; what belongs to an edge or a corner stays there.
void StartScreen::placeParts() {
    const float socialIndent = 5 * Device::qualityCoeff();
    auto view = viewObject();
    const float width = resizeManager()->stageWidth(), height = resizeManager()->stageHeight();
    Container& background = container("ContainerPreloaderBg");
    // A background without a size would make the scale below divide by zero.
    if (background.width() <= 0 || background.height() <= 0)
        return;
    // The larger ratio makes the picture cover the window. A window of 1000 by 2000 and a
    // background of 1000 by 1000 give a scale of 2 and an x of (1000 - 2000) / 2 = -500, so both
    // sides are cut equally.
    const float scale = std::max(width / background.width(), height / background.height());
    view->setScale(scale);
    view->setPosition({(width - background.width() * scale) / 2, (height - background.height() * scale) / 2});

    // Dividing by the scale turns the window's size into the view's own units: 1000 by 2000 at
    // scale 2 becomes 500 by 1000.
    fitProscenium(Point{width, height} * (1 / scale), background.width() / 2);
    const Rect screen = resizeManager()->screenIn(*view);
    part("Logo").setY(screen.y);
    Container& controls = container("controls");
    controls.setY(screen.bottom());
    // Measured after the controls have been shrunk and moved, because the corners are placed in
    // their own coordinates.
    const Rect seen = resizeManager()->screenIn(controls);
    for (const char* corner : {"controls.BtnSocialFb", "controls.LogOutSign"})
        part(corner).setPosition({seen.x + socialIndent, seen.bottom()});
    for (const char* corner : {"controls.BtnSettings", "controls.PanelSettings"})
        part(corner).setPosition({seen.right(), seen.bottom()});
}

// A window slimmer than 16:9 shows too little of the stage, so the name and the controls shrink towards its
// middle. The drapery and the floor still reach from side to side.
void StartScreen::fitProscenium(Point seen, float middle) {
    const float leastSeen = 1152 * Device::qualityCoeff();
    // The shorter side decides, and nothing is ever enlarged. With a coefficient of 1, a seen area
    // of 864 by 1536 gives 864 / 1152 = 0.75.
    const float fit = std::min(1.0f, std::min(seen.x, seen.y) / leastSeen);
    const auto widen = [middle](DisplayObject& object, float factor) {
        object.setScaleX(factor);
        // Keeps the middle where it was: with a middle of 500 and a factor of 0.75, x is 125, and
        // the point at 500 lands on 125 + 375 = 500.
        object.setX(middle * (1 - factor));
    };
    for (const char* name : {"Logo", "controls"}) {
        widen(part(name), fit);
        part(name).setScaleY(fit);
    }
    // These lie inside the parts just shrunk, so 1 / fit undoes the shrinking across: 0.75 times 1
    // / 0.75 is 1. Where the seen area isn't wider than it is high, they keep their parent's
    // scale.
    for (const char* name : {"Logo.Valance", "controls.StageFloor"})
        widen(part(name), seen.x > seen.y ? 1 / fit : 1);
}

void StartScreen::onShowComplete() {
    const Json& last = Machine::current().store.group("uinfo").get("last_soc_net");
    // A stored network that is missing, not a string or "no" means there is no earlier login to
    // wait for, so no spinner is shown.
    const bool hadNetwork = last.is_string() && last != "no";
    if (_login == Login::WAITING && hadNetwork)
        _loginSpinner = spinnerManager()->showInternetLoading("login");
}

// The curtain opens only the first time that this screen is shown in a run.
void StartScreen::openCurtain() {
    const float half =
        1354 * Device::qualityCoeff(); // from a curtain's outer edge to the middle of the stage
    _wasCurtainOpened = true;
    for (const char* name : {"CurtainLeft", "CurtainRight"}) {
        if (!hasPart(name))
            continue;
        DisplayObject& curtain = part(name);
        const float width = curtain.bounds().width;
        // Scaling works from the pivot, so the right curtain gets it on its right edge and stays
        // fixed at the outside.
        if (name == std::string_view("CurtainRight"))
            PivotUtil::setToPoint(curtain, {width, 0});
        // Starts stretched to the middle of the stage and shrinks to its drawn width: with a
        // coefficient of 1, a curtain 677 wide begins at 1354 / 677 = 2. The lower limit of 1
        // keeps an empty curtain from dividing by zero.
        curtain.setScaleX(half / std::max(width, 1.0f));
        tween(clock(), curtain.shared_from_this(), 1.6, Ease::IN_OUT).delay(0.3).to(SCALE_X, 1);
    }
}

void StartScreen::bringCat() {
    if (!hasPart("controls.ContainerCat"))
        return;
    _cat = makePuppet(*assetManager(), ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::CAT],
                      "AnimPers_1");
    // The screen also works without the cat.
    if (!_cat)
        return;
    container("controls.ContainerCat").add(_cat->display());
    // The face is a puppet of its own, which has to play along with the body.
    auto act = [this](const char* move, const char* face) {
        _cat->play(move, 0.2);
        Bone* head = _cat->bone("anim_cat_head");
        if (auto mask = head ? head->armature() : nullptr)
            mask->play(face);
    };
    act("idle", "mouth");
    // Whichever move ends, the idle one follows, so "happy" and "curious" fall back to it without
    // a timer.
    keep(_cat->on(Armature::COMPLETE, [act] { act("idle", "mouth"); }));
    keep(_cat->display()->on(DisplayObject::TOUCH, [act](const Touch& touch) {
        if (touch.phase == TouchPhase::BEGAN)
            act("happy", "happy");
    }));
    clock().call(5, forView([act] { act("curious", "curious"); }));
}

void StartScreen::play() {
    dialogManager()->hide<SisterGameStrip>();
    const MePlayerModel& player = getController<PlayerController>()->mePlayerModel();
    if (MobileBackloadAssetsHelper::askToLoad(*dialogManager(), player.level()))
        return;
    // A player still on the first level skips the lobby, unless there is no life left to play
    // with.
    if (player.level() <= 1 && player.lifeCount() > 0)
        startFirstLevel();
    else
        screenManager()->show(Lobby{});
}

void StartScreen::startFirstLevel() {
    _levelTop = nullptr; // somebody else may play now
    // Scores that are cached come at once. The level doesn't wait for others: they are cached for its next
    // start.
    if (!mobile().socialManager().isNoSocialNetwork())
        TopListService::downloadLevelTop(1, _alive.guard([this](std::shared_ptr<const Json> levelTop) {
            _levelTop = std::move(levelTop);
        }));
    getController<HeroesController>()->setActivatedHero(HeroTypes::CAT_NAME); // whoever played before
    // The scores are null here unless they came during the call above.
    getController<GameController>()->startGame(1, _levelTop);
}

// The login

StartScreen::Login StartScreen::whoPlays() {
    // Whether a player is there is asked first, since without one the network can't tell a guest
    // from a player. CONNECTING never comes from here; changeSocialNetwork sets it.
    return !mobile().isPlayerThere()      ? Login::WAITING
           : mobile().isInSocialNetwork() ? Login::PLAYER
                                          : Login::GUEST;
}

void StartScreen::setLogin(Login login) {
    _login = login;
    // The spinner stands for WAITING, so any other state takes it away.
    if (login != Login::WAITING)
        _loginSpinner.reset();
    showLogin();
}

void StartScreen::showLogin() {
    // The state is already stored, and assignView draws it once there is a view again.
    if (!_btnPlay)
        return;
    const bool isGuest = _login == Login::GUEST || _login == Login::CONNECTING;
    const bool isOffered = isGuest && !mobile().socialManager().isSocOfflineAndNoInitializing();
    part("controls.BtnSocialFb").setAlpha(isOffered ? 1 : 0.5f);
    part("controls.BtnSocialFb.Coins_txt").setVisible(isOffered);
    part("controls.LogOutSign").setVisible(mobile().isInSocialNetwork());
    // While CONNECTING, play is locked but this button isn't, so the player can start the login
    // again.
    _btnSocial->setEnabled(_login != Login::WAITING);
    _btnPlay->setEnabled(_login == Login::GUEST || _login == Login::PLAYER);
}

void StartScreen::changeSocialNetwork() {
    dialogManager()->hide<SisterGameStrip>();
    if (mobile().isInSocialNetwork())
        return mobile().socialLogOut();
    // Set before either way on, so that dialogHidden can take it back if the login is given up. A
    // stored "fb" save name leads straight to the login; otherwise the invitation comes first.
    setLogin(Login::CONNECTING);
    if (mobile().gameServerManager().offlineGameModel().loadSave("fb").contains("saveName"))
        mobile().socialLogIn("fb");
    else
        dialogManager()->show(FbConnect{});
}

// Notices a login that was given up: the invitation was closed, the download it needs was refused,
// or the connection failed.
void StartScreen::dialogHidden(const Dialog& dialog) {
    const TypeKey type = dialog.request().type();
    const bool isInvitation = type == TypeKey::of<FbConnect>();
    // A login that waits for the rest of the game goes on when that has come.
    const bool isDownloadRefused =
        type == TypeKey::of<LoadOriginContent>() && MobileBackloadAssetsUpdater::isBaseContentUsed();
    // An error above an open invitation doesn't count, as the player can still try again there.
    const bool hasFailed =
        type == TypeKey::of<ConnectionError>() && !dialogManager()->checkShowing<FbConnect>();
    // After a successful login the state is no longer CONNECTING, so the invitation closing by
    // itself changes nothing here.
    if (_login == Login::CONNECTING && (isInvitation || isDownloadRefused || hasFailed))
        setLogin(whoPlays());
}
