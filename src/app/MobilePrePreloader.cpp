#include "app/MobilePrePreloader.h"

#include "platform/Image.h"
#include "platform/Stage.h"

static std::shared_ptr<Image> embeddedImage(const Folder& install, const std::string& name) {
    std::optional<Bytes> bytes = install.read("embedded/" + name);
    std::shared_ptr<Texture> texture = bytes ? Texture::fromBytes(*bytes, name) : nullptr;
    return texture ? std::make_shared<Image>(texture) : nullptr;
}

MobilePrePreloader::MobilePrePreloader(Stage& stage, const Folder& install)
    : _stage(stage),
      _background(embeddedImage(install, "SplashBg.jpg")),
      _logo(embeddedImage(install, "SplashLogo.png")) {
    for (const std::shared_ptr<Image>& image : {_background, _logo})
        if (image)
            add(image);
    layOut();
    _resizeListener = stage.on(Stage::RESIZED, [this] { layOut(); });
}

void MobilePrePreloader::layOut() {
    float width = _stage.stageWidth(), height = _stage.stageHeight();
    if (_background) {
        _background->setWidth(width);
        _background->setHeight(height);
    }
    if (_logo) {
        _logo->setScale(1);
        _logo->setScale(width > height ? height / _logo->height() * 0.4f : width / _logo->width() * 0.9f);
        _logo->setPosition({(width - _logo->width()) / 2, (height - _logo->height()) / 2});
    }
}
