/*
 * Covers the stage with two embedded pictures and after one second adds the MobilePreloader as a
 * child, handing it the textures of both. Once the preloader reports its own view, the pictures
 * here are removed. What remains is an empty container that owns the preloader and, through it,
 * the game.
 */
#include "app/MobilePrePreloader.h"

#include "app/MobilePreloader.h"
#include "framework/widgets/EmbeddedImage.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"

#include <nlohmann/json.hpp>

MobilePrePreloader::MobilePrePreloader(Stage& stage, const Json& launchParameters)
    : _stage(stage),
      _launchParameters(std::make_shared<Json>(launchParameters)),
      _background(embeddedImage(Machine::current().install, "SplashBg.jpg")),
      _logo(embeddedImage(Machine::current().install, "SplashLogo.png")) {
    constexpr double SECONDS = 1;
    add(_background);
    add(_logo);
    layOut();
    // The splash's second is time enough for the pictures of the preloader and of the game's first frame.
    prepareEmbeddedPictures(Machine::current().install,
                            {"Comic1.png", "Comic2.png", "Comic3.png", "Comic4.png", "Comic5.png",
                             "PreloaderBar.png", "PreloaderFill.png", "derezabold.png",
                             "derezaboldFigures.png", "Avatar.jpg"});
    _resizeListener = stage.on(Stage::RESIZED, [this] { layOut(); });
    stage.clock().call(SECONDS, _alive.guard([this] { createPreloader(); }));
}

MobilePrePreloader::~MobilePrePreloader() = default;

void MobilePrePreloader::createPreloader() {
    _preloader = std::make_shared<MobilePreloader>(_stage, *_launchParameters, _background->texture(),
                                                   _logo->texture());
    _viewListener = _preloader->on(MobilePreloader::VIEW_ADDED, [this] {
        // layOut() uses both pictures without a test, so resizing must no longer reach it once
        // they are null.
        _resizeListener.stop();
        // This object stays for the whole run, and the pictures need not.
        std::exchange(_background, nullptr)->removeFromParent();
        std::exchange(_logo, nullptr)->removeFromParent();
    });
    add(_preloader);
    // Called after the listener is set and the preloader is a child, so VIEW_ADDED can't be
    // missed.
    _preloader->start();
}

void MobilePrePreloader::layOut() {
    const float width = _stage.stageWidth(), height = _stage.stageHeight();
    _background->setWidth(width);
    _background->setHeight(height);
    // The size is measured unscaled, or each resize would build on the last scale. On a stage of
    // 1600 x 900 a logo of 600 x 300 gets 900 / 300 * 0.4 = 1.2 and is 360 high; on 900 x 1600 it
    // gets 1.35 and is 810 wide.
    _logo->setScale(1);
    _logo->setScale(width > height ? height / _logo->height() * 0.4f : width / _logo->width() * 0.9f);
    _logo->setPosition({(width - _logo->width()) / 2, (height - _logo->height()) / 2});
}
