/*
 * Shows the picture of a URL in a box, from the textures or bitmaps that all loaders share, or
 * else by a download. setUrl() and beginView() both lead to update(), which drops the old picture
 * and either calls show() at once or waits for received(). That one decodes, crops and shrinks the
 * picture and stores it for the other loaders before showing it. A loader works without a view
 * too, but adds its picture only once it has one.
 */
#include "framework/widgets/ImageLoader.h"

#include "core/Secrets.h"
#include "core/config/Device.h"
#include "core/net/InternetChecker.h"
#include "core/utils/DisplayTreeUtil.h"
#include "platform/display/Image.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"

#include <deque>

namespace {

// No picture takes more as a file than its pixels take in the memory.
constexpr uint64_t LARGEST_FILE = 4 * Bitmap::MAX_WEB_SIDE * Bitmap::MAX_WEB_SIDE;

struct SharedByLoaders {
    // Textures keep their own pixels, so that they come back when the graphics processor loses them.
    std::map<std::string, std::shared_ptr<Texture>> textures;
    std::deque<std::pair<std::string, Bitmap>> latestBitmaps; // the newest first
    std::function<std::shared_ptr<DisplayObject>()> spinnerFactory;
    // True while no loader holds the spinner.
    std::map<std::shared_ptr<DisplayObject>, bool> isSpinnerFree;

    // None without a factory.
    std::shared_ptr<DisplayObject> lendSpinner() {
        // Finding a free spinner and marking it as taken are one step. A new one is made only when
        // all are lent.
        for (auto& [spinner, isFree] : isSpinnerFree)
            if (std::exchange(isFree, false))
                return spinner;
        const auto spinner = spinnerFactory ? spinnerFactory() : nullptr;
        if (spinner)
            isSpinnerFree[spinner] = false;
        return spinner;
    }

    void takeBack(const std::shared_ptr<DisplayObject>& spinner) {
        // One whose view was disposed around it can't be shown again.
        if (spinner->disposed())
            isSpinnerFree.erase(spinner);
        // Not found are spinners disposed of above and those lent before setSpinnerFactory()
        // emptied the map. Neither is lent again.
        const auto known = isSpinnerFree.find(spinner);
        if (known != isSpinnerFree.end())
            known->second = true;
        spinner->removeFromParent(known == isSpinnerFree.end());
    }
};
PerRun<SharedByLoaders> shared;

// On black, a colour is left with its share by alpha: 200 at alpha 128 becomes 100. Alpha is set
// to 255 last, because the three channels before it need the old value.
void drawOntoBlack(Bitmap& picture) {
    const std::span<uint8_t> pixels = picture.pixels();
    for (size_t at = 0; at < pixels.size(); at += 4) {
        for (size_t channel = at; channel < at + 3; ++channel)
            pixels[channel] = static_cast<uint8_t>(pixels[channel] * pixels[at + 3] / 255);
        pixels[at + 3] = 255;
    }
}

Bitmap middleSquare(const Bitmap& picture, bool isTransparent) {
    // A picture of 300 by 200 gives a side of 200, copied from x 50 and y 0.
    int side = std::min(picture.width(), picture.height());
    Bitmap square(side, side);
    square.copy(
        picture,
        {float((picture.width() - side) / 2), float((picture.height() - side) / 2), float(side), float(side)},
        {0, 0});
    if (!isTransparent)
        drawOntoBlack(square);
    return square;
}

// Leaves enough to cover a square of that side. Halving blends all pixels, of which one long step would skip
// most.
Bitmap shrunk(Bitmap picture, int side) {
    // The shorter side ends at exactly the wanted length. For 1000 by 600 and a side of 256, the
    // steps are 500 by 300 and then 426 by 256. A picture that is small enough comes back as it
    // is.
    while (std::min(picture.width(), picture.height()) > side) {
        const int shorter = std::min(picture.width(), picture.height()), next = std::max(side, shorter / 2);
        picture = picture.scaled(picture.width() * next / shorter, picture.height() * next / shorter);
    }
    return picture;
}

}

void ImageLoader::setSpinnerFactory(std::function<std::shared_ptr<DisplayObject>()> factory) {
    shared->spinnerFactory = std::move(factory);
    shared->isSpinnerFree.clear();
}

void ImageLoader::cacheTexture(std::shared_ptr<Texture> texture, const std::string& key) {
    shared->textures[key] = std::move(texture);
}

void ImageLoader::cacheBitmapDate(const std::string& url, Bitmap bitmap) {
    // A URL that is held already keeps its bitmap and its place in the order.
    if (checkExistUrl(url))
        return;
    shared->latestBitmaps.emplace_front(url, std::move(bitmap));
    if (shared->latestBitmaps.size() > maxAmountBitmapDateCache)
        shared->latestBitmaps.pop_back();
}

// The pointer leads into the shared list and holds only until that entry is pushed out, so use or
// copy the bitmap at once.
const Bitmap* ImageLoader::getCachedBitmapData(const std::string& url) {
    for (const auto& [known, bitmap] : shared->latestBitmaps)
        if (known == url)
            return &bitmap;
    return nullptr;
}

void ImageLoader::setUrl(std::string url) {
    if (url.empty())
        url = DEFAULT_KEY;
    if (url == _url)
        return;
    _url = std::move(url);
    update();
}

void ImageLoader::beginView() {
    auto view = displayContainer();
    if (!view) {
        Log::error(LOG, this, "Image Loader Need Been Initialized With Container");
        return;
    }
    // Measured before the placeholder and the spinner are added, so that neither counts towards
    // the box.
    _box = view->bounds();
    view->setClip(_box);
    _placeholder = std::make_shared<Quad>(_box.width, _box.height);
    _placeholder->setPosition({_box.x, _box.y});
    view->add(_placeholder);
    if ((_spinner = shared->lendSpinner())) {
        // A lent spinner still has the scale from its last box, so that is undone before it is
        // measured. It is then shrunk to fit but never enlarged: 100 by 100 in a box of 50 by 80
        // gets 0.5.
        _spinner->setScale(1);
        PivotUtil::center(*_spinner);
        float width = _spinner->width(), height = _spinner->height();
        if (width > 0 && height > 0)
            _spinner->setScale(std::min({_box.width / width, _box.height / height, 1.0f}));
        _spinner->setPosition(_box.center());
        view->add(_spinner);
    }
    update();
}

void ImageLoader::endView() {
    _download.cancel();
    if (_spinner)
        shared->takeBack(_spinner);
    if (_placeholder)
        _placeholder->removeFromParent(true);
    if (_image)
        _image->removeFromParent(true);
    _placeholder = nullptr;
    _spinner = nullptr;
    _image = nullptr;
    _loaded = false;
}

void ImageLoader::update() {
    // received() stores its result under the current _url, so the request for an earlier one has
    // to end before another begins.
    _download.cancel();
    _loaded = false;
    if (_image)
        _image->removeFromParent(true);
    _image = nullptr;
    showWaiting(true);

    // _url is empty only until the first setUrl(), which turns an empty one into DEFAULT_KEY.
    // Neither of the two is ever sent as a request.
    auto known = shared->textures.find(_url.empty() ? "null" : _url);
    if (known != shared->textures.end())
        show(known->second);
    else if (const Bitmap* bitmap = getCachedBitmapData(_url))
        show(shared->textures[_url] = Texture::fromBitmap(*bitmap));
    else if (_url.empty() || _url == DEFAULT_KEY)
        show(nullptr);
    else
        _download = Machine::current().http.send({.url = _url, .largest = LARGEST_FILE},
                                                 [this](const HttpAnswer& answer) { received(answer); });
}

void ImageLoader::received(const HttpAnswer& answer) {
    std::string problem = answer.problem;
    auto picture = answer.ok() ? Bitmap::decode(answer.body, &problem, Bitmap::MAX_WEB_SIDE) : std::nullopt;
    if (picture) {
        if (clipToSquare)
            picture = middleSquare(*picture, transparent);
        // The longer side of the box counts, so that the shrunk picture can cover it. With a
        // qualityCoeff() of 0.5, a box of 80 keeps 128 and a box of 200 keeps 200.
        const int place = static_cast<int>(std::max(_box.width, _box.height));
        picture = shrunk(std::move(*picture),
                         std::max(place, static_cast<int>(LARGEST_FACE * Device::qualityCoeff())));
        // A face stays for the whole run. Its pixels need not: a small file brings them back.
        if (clipToSquare && !transparent)
            picture = Bitmap::decodeFile(picture->toJpeg()).value_or(*picture);
        // The cache gets a copy here, before the next line moves the pixels into the texture.
        cacheBitmapDate(_url, *picture);
        shared->textures[_url] = Texture::fromBitmap(std::move(*picture));
    } else {
        Log::error(LOG, this, "no picture from", secrets::maskedUrl(_url), problem);
        // An answer that arrived but can't be decoded says nothing against the connection.
        if (!answer.ok() && answer.failure != HttpFailure::SECURITY)
            InternetChecker::checkInternetConnection();
        // Shown for the rest of the run, without asking again.
        if (auto byDefault = shared->textures.find(DEFAULT_KEY); byDefault != shared->textures.end())
            shared->textures[_url] = byDefault->second;
    }
    // Nothing is found where the download failed and no default texture was cached. The box then
    // stays empty, and the next update() for this URL asks again.
    auto texture = shared->textures.find(_url);
    show(texture == shared->textures.end() ? nullptr : texture->second);
}

void ImageLoader::showWaiting(bool isWaiting) {
    if (_placeholder)
        _placeholder->setVisible(isWaiting);
    if (_spinner)
        _spinner->setVisible(isWaiting);
}

void ImageLoader::show(std::shared_ptr<Texture> texture) {
    // Means that the waiting is over, so it is also set when there is no texture to show.
    _loaded = !_url.empty();
    showWaiting(false);
    // The placeholder exists only between beginView() and endView(), so it also tells whether
    // there is a view to add to.
    if (!texture || !_placeholder)
        return;
    _image = std::make_shared<Image>(std::move(texture));
    displayContainer()->add(_image);
    placeImage();
}

void ImageLoader::placeImage() {
    if (!_image)
        return;
    // width() and height() follow the scale, so it is reset before the new one is worked out from
    // them.
    _image->setScale(1);
    float scaleX = _box.width / _image->width(), scaleY = _box.height / _image->height();
    // For a picture of 200 by 100 in a box of 100 by 100, the scales are 0.5 and 1. Fitting takes
    // 0.5; covering takes 1, and the clip of the view cuts off what stands out.
    if (_maintainAspectRatio)
        scaleX = scaleY = _fit ? std::min({scaleX, scaleY, 1.0f}) : std::max(scaleX, scaleY);
    _image->setScaleX(scaleX);
    _image->setScaleY(scaleY);
    // 0 at the left or top, 1 at the right or bottom.
    float x = static_cast<float>(_alignX) / 2, y = static_cast<float>(_alignY) / 2;
    // The space left over is negative for a covering picture: 100 - 200 at the centre gives an x
    // of -50, so both sides are cut alike.
    _image->setPosition(
        {_box.x + (_box.width - _image->width()) * x, _box.y + (_box.height - _image->height()) * y});
    dispatch(IMAGE_LOADED);
}
