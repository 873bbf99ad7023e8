// The first picture: a curtain and the game's name, there the moment the program starts.
#pragma once

#include "platform/Container.h"
#include "platform/Files.h"

class Image;
class Stage;

class MobilePrePreloader : public Container {
public:
    MobilePrePreloader(Stage& stage, const Folder& install);

private:
    void layOut();

    Stage& _stage;
    std::shared_ptr<Image> _background, _logo;
    Listener _resizeListener;
};
