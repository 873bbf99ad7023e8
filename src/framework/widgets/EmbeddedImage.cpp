/*
 * Gives out textures and images read from the install folder, from a background store where that
 * has finished and by reading the file at once where not. Names are entered in the store first,
 * and the finished texture is later put into the waiting entry.
 */
#include "framework/widgets/EmbeddedImage.h"

#include "platform/basics/Report.h"
#include "platform/display/Image.h"
#include "platform/machine/Files.h"
#include "platform/machine/PerRun.h"
#include "resource/AssetFile.h"

#include <map>

// Until they are asked for. An entry without a texture is still being decoded.
static PerRun<std::map<std::string, std::shared_ptr<Texture>>> preparedPictures;

void prepareEmbeddedPictures(const Folder& install, const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        (*preparedPictures)[name];
        // Shared by both callbacks: decoding fills it, and keep() makes the texture if it did.
        const auto picture = std::make_shared<std::optional<Bitmap>>();
        const auto keep = [name, picture](const std::optional<Bytes>&) {
            // The entry is gone if embeddedTexture() took it out meanwhile; the late picture is
            // then dropped.
            const auto wanted = preparedPictures->find(name);
            if (*picture && wanted != preparedPictures->end())
                wanted->second = Texture::fromBitmap(std::move(**picture));
        };
        install.readLater("embedded/" + name, keep,
                          [picture](ByteView file) { *picture = AssetFile::decodePicture(file, nullptr); });
    }
}

std::shared_ptr<Texture> embeddedTexture(const Folder& install, const std::string& name) {
    // Takes the entry out, ready or not, so a prepared texture is handed out once.
    if (const auto prepared = preparedPictures->extract(name); prepared && prepared.mapped())
        return prepared.mapped();
    AssetFile file("embedded/" + name);
    auto bytes = install.read(file.path);
    if (!bytes)
        return nullptr;
    file.take(*bytes);
    if (file.picture)
        return Texture::fromBitmap(std::move(*file.picture));
    report("The picture " + name + " can't be shown: " + file.problem);
    return nullptr;
}

std::shared_ptr<Image> embeddedImage(const Folder& install, const std::string& name) {
    const std::shared_ptr<Texture> texture = embeddedTexture(install, name);
    return std::make_shared<Image>(texture ? texture : Texture::fromBitmap(Bitmap(1, 1)));
}
