/*
 * Draws a button's first child into a bitmap, recolours copies of it for the other states, and
 * swaps the picture for the current state into the view's first place. The view is held by
 * reference and must outlive this object, whose destructor restores the picture at rest.
 */
#include "framework/widgets/ButtonPictures.h"

#include "core/utils/DisplayTreeUtil.h"
#include "framework/widgets/ZButton.h"
#include "platform/display/Image.h"
#include "platform/display/Texture.h"

static Bitmap recolored(Bitmap picture, const Filter::ColorMatrix& matrix) {
    const std::span<uint8_t> pixels = picture.pixels();
    for (size_t at = 0; at < pixels.size(); at += 4) {
        // The old bytes are copied because every new channel is computed from all four. With the
        // over matrix, 100 becomes 110, and 20 would be -10 and is clamped to 0.
        const std::array<uint8_t, 4> old{pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]};
        for (size_t channel = 0; channel < 4; ++channel) {
            const float* row = &matrix[channel * 5];
            const float value =
                row[0] * old[0] + row[1] * old[1] + row[2] * old[2] + row[3] * old[3] + row[4];
            pixels[at + channel] = static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f));
        }
    }
    return picture;
}

ButtonPictures::ButtonPictures(Container& view) : _view(view), _pictures{view.at(0)} {
    const Bitmap up = displayToBitmap(*view.at(0));
    const Rect place = view.at(0)->bounds(&view);
    // The order matters, since show() uses the state as an index.
    for (const auto& matrix : {overedStateColorMatrix, downStateColorMatrix, disableStateColorMatrix}) {
        const auto image = std::make_shared<Image>(Texture::fromBitmap(recolored(up, matrix)));
        image->setPosition({place.x, place.y});
        _pictures.push_back(image);
    }
}

ButtonPictures::~ButtonPictures() {
    show(ZButton::STATE_UP);
}

void ButtonPictures::show(int state) {
    // Taken out first, so the pictures themselves are not dimmed with the other children.
    for (const auto& picture : _pictures)
        picture->removeFromParent();
    for (const auto& other : _view.children())
        other->setAlpha(state == ZButton::STATE_DISABLED ? 0.5f : 1);
    _view.insert(_pictures.at(state), 0);
}

Bitmap ButtonPictures::displayToBitmap(DisplayObject& object) {
    return DisplayUtil::copyToBitmap(object, std::abs(object.scaleX()), std::abs(object.scaleY()));
}
