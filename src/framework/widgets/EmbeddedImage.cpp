#include "framework/widgets/EmbeddedImage.h"

#include "platform/display/Image.h"
#include "platform/machine/Files.h"

std::shared_ptr<Image> embeddedImage(const Folder& install, const std::string& name) {
    std::optional<Bytes> bytes = install.read("embedded/" + name);
    std::shared_ptr<Texture> texture = bytes ? Texture::fromBytes(*bytes, name) : nullptr;
    return std::make_shared<Image>(texture ? texture : Texture::fromBitmap(Bitmap(1, 1)));
}
