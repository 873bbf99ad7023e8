// A picture from the network in a box of a drawing, such as a friend's face: a spinner while it comes, the
// default picture where it can't. Each picture is loaded once.
#pragma once

#include "framework/components/Component.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Texture.h"
#include "platform/machine/Http.h"
#include "platform/text/Text.h"

class Image;
class Quad;

class ImageLoader : public Component {
public:
    static constexpr const char* LOG = "imageloader";
    static constexpr Event<> IMAGE_LOADED{"image_loaded"}; // each time the picture is placed
    static constexpr const char* DEFAULT_KEY = "_default";

    const std::string& url() const { return _url; }
    void setUrl(std::string url); // "" for the default picture
    bool loaded() const { return _loaded; }

    bool maintainAspectRatio = true; // else stretched to the box
    bool fit = false;                // inside the box and never larger than it is; else the box is covered
    bool clipToSquare = true;        // the middle of what is loaded
    AlignX alignX = AlignX::CENTER;
    AlignY alignY = AlignY::CENTER;

    // For all loaders: what turns while a picture comes, and pictures that are known from the start.
    static void setSpinnerFactory(std::function<std::shared_ptr<DisplayObject>()> factory);
    static void cacheTexture(std::shared_ptr<Texture> texture, const std::string& key);
    static void reset(); // for tests

protected:
    void beginView() override;
    void endView() override;

private:
    void update();
    void received(const HttpAnswer& answer);
    void show(std::shared_ptr<Texture> texture);
    void placeImage();

    std::string _url;
    bool _loaded = false;
    Rect _box;
    std::shared_ptr<Quad> _placeholder;
    std::shared_ptr<DisplayObject> _spinner;
    std::shared_ptr<Image> _image;
    HttpTransfer _download;
};
