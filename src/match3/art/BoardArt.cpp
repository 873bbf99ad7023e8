/*
 * Gathers the pictures and puppets of the board from the packs of a screen and hands out textures,
 * images and armatures by name. load() fills the atlases and puppets; later lookups go through the
 * atlases in the order they were added, so the first one with a match wins. Single textures are
 * cached by name, and a blank one stands in for a picture that is not found.
 */
#include "match3/art/BoardArt.h"

#include "core/Log.h"
#include "core/config/Device.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"
#include "resource/AssetManagerExt.h"

// Scales the data in place and returns it; null passes through. Only positions, pins and the keys
// of MOVE tracks change.
static std::shared_ptr<SkeletonData> enlarged(std::shared_ptr<SkeletonData> data, float factor) {
    if (!data)
        return nullptr;
    for (SkeletonData::Puppet& puppet : data->puppets) {
        for (SkeletonData::Part& part : puppet.parts) {
            part.at = part.at * factor;
            if (part.pin)
                part.pin = *part.pin * factor;
        }
        for (SkeletonData::Move& move : puppet.moves)
            for (SkeletonData::Track& track : move.tracks)
                if (track.channel == SkeletonData::Channel::MOVE)
                    for (SkeletonData::Key& key : track.keys) {
                        // Value and slope need the same factor, or the curve between two keys
                        // would change its shape. With a factor of 2, a move of 10 becomes 20 in
                        // the same time and is twice as steep.
                        key.value = key.value * factor;
                        key.slope = key.slope * factor;
                    }
    }
    return data;
}

BoardArt::BoardArt() : _puppets(std::make_shared<SkeletonFactory>()) {}

std::shared_ptr<BoardArt> BoardArt::load(const AssetManagerExt& screenPack) {
    // A quality coefficient of 0.5 gives a factor of 2, so a picture 40 wide in the small art
    // measures 80.
    auto art = std::make_shared<BoardArt>();
    // A cell measures the same with the small art, whose pixels are therefore larger.
    const float factor = 1 / Device::qualityCoeff();
    // A pack that is not there is skipped, and a source may name no puppets at all.
    for (const auto& [pack, puppets] : SOURCES) {
        if (auto atlas = screenPack.getTextureAtlas(pack))
            art->add(atlas->enlarged(factor));
        if (const Json* data = puppets ? screenPack.getObject(puppets) : nullptr)
            art->addPuppets(puppets,
                            enlarged(SkeletonData::fromJson(*data, std::string(puppets) + ".json"), factor));
    }
    return art;
}

void BoardArt::add(std::shared_ptr<Atlas> atlas) {
    // Drawn once now, small as well, so that the first match need not wait for its pictures.
    Image picture(atlas->picture());
    picture.setScale(0.25f);
    Canvas(1, 1).draw(picture);
    // The size is read before the atlas is added, so the names count up from "0" and none repeats.
    _puppets->addAtlas(std::to_string(_atlases.size()), atlas);
    _atlases.push_back(std::move(atlas));
}

const std::shared_ptr<Texture>& BoardArt::texture(std::string_view name) const {
    const auto known = _textures.find(name);
    if (known != _textures.end())
        return known->second;
    // The empty entry is made first and filled in place. As the blank texture is stored too, a
    // missing name is searched for and logged only once.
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

// All pictures come from one atlas, the first that has any with this prefix. Otherwise the prefix
// is taken as a full name, so the list holds at least one texture.
std::vector<std::shared_ptr<Texture>> BoardArt::textures(std::string_view prefix) const {
    for (const auto& atlas : _atlases)
        if (auto found = atlas->textures(prefix); !found.empty())
            return found;
    return {texture(prefix)};
}

std::shared_ptr<Image> BoardArt::image(std::string_view name, Point position) const {
    const auto& picture = texture(name);
    auto image = std::make_shared<Image>(picture);
    // With the pivot in the middle, the position given is the centre of the picture.
    image->setPivot({picture->width() / 2, picture->height() / 2});
    image->setPosition(position);
    return image;
}

void BoardArt::addPuppets(const std::string& name, std::shared_ptr<const SkeletonData> puppets) {
    if (puppets)
        _puppets->addData(name, std::move(puppets));
}

std::shared_ptr<Armature> BoardArt::puppet(std::string_view name, std::string_view skin) const {
    return _puppets->build(name, skin);
}

// Plays a puppet once at a place and lets it clear itself away. Nothing is shown if no puppet can
// be built.
void BoardArt::burst(std::string_view name, Container& layer, Point place, Clock& clock) const {
    const std::shared_ptr<Armature> shown = puppet(name);
    if (!shown)
        return;
    layer.add(shown->display());
    shown->display()->setPosition(place);
    shown->play("burst");
    clock.add(shown);
    // The call holds the listener, which takes the puppet away, for longer than any burst lasts.
    static constexpr double LONGEST_BURST = 3;
    auto end = std::make_shared<Listener>(shown->on(
        Armature::COMPLETE, [display = shown->display().get()] { display->removeFromParent(true); }));
    clock.call(LONGEST_BURST, [end] {});
}
