/*
 * Finds pictures by name in the packs, in the order they were added, and remembers each answer in
 * `_textures`. Images are built from such textures. The remembered answer comes first, so a pack
 * added after a name was asked for does not change what that name gives.
 */
#include "match3/effects/BoardArt.h"

#include "core/Log.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"

void BoardArt::add(std::shared_ptr<Atlas> atlas) {
    // Drawn once now, small as well, so that the first match need not wait for its pictures.
    Image picture(atlas->picture());
    picture.setScale(0.25f);
    Canvas(1, 1).draw(picture);
    _atlases.push_back(std::move(atlas));
}

bool BoardArt::has(std::string_view name) const {
    for (const auto& atlas : _atlases)
        if (atlas->texture(name))
            return true;
    return false;
}

const std::shared_ptr<Texture>& BoardArt::texture(std::string_view name) const {
    const auto known = _textures.find(name);
    if (known != _textures.end())
        return known->second;
    // Makes the entry at once and fills it in place. A map's entries do not move, so the reference
    // given back stays good as more names are added.
    std::shared_ptr<Texture>& found = _textures[std::string(name)];
    for (const auto& atlas : _atlases)
        if (!found)
            found = atlas->texture(name);
    if (!found) {
        Log::error("BoardArt", "No pack has the picture", name);
        found = Texture::fromBitmap(Bitmap(1, 1));
    }
    return found;
}

// The first pack with a match gives all the frames; packs are not mixed. With no match the single
// name is tried, so the list has at least one picture.
std::vector<std::shared_ptr<Texture>> BoardArt::textures(std::string_view prefix) const {
    for (const auto& atlas : _atlases)
        if (auto found = atlas->textures(prefix); !found.empty())
            return found;
    return {texture(prefix)};
}

std::shared_ptr<Image> BoardArt::image(std::string_view name, Point position) const {
    const auto& picture = texture(name);
    auto image = std::make_shared<Image>(picture);
    image->setPivot({picture->width() / 2, picture->height() / 2});
    image->setPosition(position);
    return image;
}

void BoardArt::addPuppets(std::shared_ptr<const SkeletonData> puppets) {
    _puppets = std::make_shared<SkeletonFactory>();
    _puppets->addData("board", std::move(puppets));
    // Packs go in under their numbers, "0", "1" and so on, and only those added by now.
    for (size_t pack = 0; pack < _atlases.size(); ++pack)
        _puppets->addAtlas(std::to_string(pack), _atlases[pack]);
}

std::shared_ptr<Armature> BoardArt::puppet(std::string_view name, std::string_view skin) const {
    return _puppets ? _puppets->build(name, skin) : nullptr;
}
