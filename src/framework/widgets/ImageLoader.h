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
    // A face that was loaded for a small place is shown in larger ones too, of up to this side in the
    // large drawings. All other pictures keep no more pixels than their own place has.
    static constexpr int LARGEST_FACE = 256;

    const std::string& url() const { return _url; }
    void setUrl(std::string url); // "" for the default picture
    bool loaded() const { return _loaded; }

    // How the picture lies in the box. A change places it anew.
    void setMaintainAspectRatio(bool isKept) { change(_maintainAspectRatio, isKept); } // else stretched
    void setFit(bool fit) { change(_fit, fit); } // inside the box and never enlarged; else the box is covered
    void setHAlign(AlignX align) { change(_alignX, align); }
    void setVAlign(AlignY align) { change(_alignY, align); }

    // For the next download.
    bool clipToSquare = true; // the middle of what is loaded
    bool transparent = false; // else that square is drawn onto black

    // For all loaders: what turns while a picture comes, and pictures that are known from the start.
    static void setSpinnerFactory(std::function<std::shared_ptr<DisplayObject>()> factory);
    static void cacheTexture(std::shared_ptr<Texture> texture, const std::string& key);
    // The pixels of the latest downloads; the one that came first is the first to go.
    static inline size_t maxAmountBitmapDateCache = 20;
    static void cacheBitmapDate(const std::string& url, Bitmap bitmap);
    static const Bitmap* getCachedBitmapData(const std::string& url);
    static bool checkExistUrl(const std::string& url) { return getCachedBitmapData(url) != nullptr; }

protected:
    void beginView() override;
    void endView() override;

private:
    template <class Value> void change(Value& setting, Value value) {
        if (setting == value)
            return;
        setting = value;
        placeImage();
    }
    void update();
    void showWaiting(bool isWaiting);
    void received(const HttpAnswer& answer);
    void show(std::shared_ptr<Texture> texture);
    void placeImage();

    std::string _url;
    bool _loaded = false, _maintainAspectRatio = true, _fit = false;
    AlignX _alignX = AlignX::CENTER;
    AlignY _alignY = AlignY::CENTER;
    Rect _box;
    std::shared_ptr<Quad> _placeholder;
    std::shared_ptr<DisplayObject> _spinner;
    std::shared_ptr<Image> _image;
    HttpTransfer _download;
};
