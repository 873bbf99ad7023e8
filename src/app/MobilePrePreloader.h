// The first picture: a curtain and the game's name, there the moment the program starts. A second later the
// preloader takes over.
#pragma once

#include "platform/basics/Json.h"
#include "platform/display/Container.h"

class Image;
class MobilePreloader;
class Stage;

class MobilePrePreloader : public Container {
public:
    // `launchParameters`: what the game was started with, an object.
    MobilePrePreloader(Stage& stage, const Json& launchParameters);
    ~MobilePrePreloader() override;

private:
    void layOut();
    void createPreloader();

    Stage& _stage;
    std::shared_ptr<const Json> _launchParameters;
    std::shared_ptr<Image> _background, _logo;
    std::shared_ptr<MobilePreloader> _preloader;
    Listener _resizeListener, _viewListener;
    Alive _alive;
};
