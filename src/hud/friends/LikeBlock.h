// Facebook's own like button, which the web page around a browser build lays over a part of a dialog.
#pragma once

#include "platform/basics/Event.h"

class DisplayObject;

class LikeBlock {
public:
    ~LikeBlock() { hide(); }

    // Puts it on, or moves it. False where there is no page.
    bool show(const DisplayObject& area, bool isOverPicture, std::function<void()> liked);
    void hide();
    bool isOn() const { return _isOn; }

private:
    bool _isOn = false;
    Listener _likedOffer;
};
