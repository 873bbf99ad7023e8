/*
 * Makes an untouchable image of a particle's picture, or null if the pack lacks the texture; a
 * given container receives it with its middle at the container's origin.
 */
#include "attic/map/ParticleID.h"

#include "platform/display/Image.h"
#include "resource/AssetManagerExt.h"

std::shared_ptr<Image> linkImage(Container* container, ParticleID id, const AssetManagerExt& pictures) {
    auto texture = pictures.getTexture(textureNameOf(id));
    if (!texture)
        return nullptr;
    auto image = std::make_shared<Image>(std::move(texture));
    image->setTouchable(false);
    if (container) {
        image->setPosition({-image->width() / 2, -image->height() / 2});
        container->add(image);
    }
    return image;
}
