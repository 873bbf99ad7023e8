#include "resource/AssetManagerExt.h"

#include "core/URLConfig.h"
#include "platform/Machine.h"
#include "platform/Texture.h"

#include <nlohmann/json.hpp>

AssetManagerExt::AssetManagerExt(std::string name) : _name(std::move(name)) {}
AssetManagerExt::~AssetManagerExt() = default;

void AssetManagerExt::load(std::function<void()> onComplete) {
    if (_isLoaded) {
        if (onComplete)
            onComplete();
        return;
    }
    if (onComplete)
        _waiting.push_back(std::move(onComplete));
    if (std::exchange(_isLoading, true))
        return;
    Machine::current().clock.call(0, _alive.guard([this] { read(); }));
}

void AssetManagerExt::read() {
    const Folder& files = Machine::current().install;
    const std::string folder = "assets/" + URLConfig::platformDir() + _name + "/";
    std::vector<std::string> names = files.list(folder);
    for (const std::string& file : names) {
        std::string name = file.substr(0, file.rfind('.'));
        std::optional<Bytes> bytes = files.read(folder + file);
        if (!bytes)
            continue;
        if (file.ends_with(".png"))
            addTexture(name, Texture::fromBytes(*bytes, file));
        if (file.ends_with(".json"))
            if (std::optional<Json> json = parseJson(*bytes, file))
                addObject(name, std::move(*json));
    }
    for (const std::string& file : names) {
        std::string name = file.substr(0, file.rfind('.'));
        if (file.ends_with(".xml") && _textures[name])
            if (auto xml = files.readText(folder + file))
                addTextureAtlas(name, Atlas::fromXml(_textures[name], *xml, file));
    }
    _isLoading = false;
    _isLoaded = true;
    for (auto& call : std::exchange(_waiting, {}))
        call();
}

void AssetManagerExt::postLoad(std::function<void()>) {}

bool AssetManagerExt::isAllChildrenLoaded() const {
    return true;
}

std::shared_ptr<Texture> AssetManagerExt::getTexture(std::string_view name) const {
    if (auto found = _textures.find(name); found != _textures.end())
        return found->second;
    for (auto& [atlasName, atlas] : _atlases)
        if (auto texture = atlas->texture(name))
            return texture;
    return nullptr;
}

std::shared_ptr<Atlas> AssetManagerExt::getTextureAtlas(std::string_view name) const {
    auto found = _atlases.find(name);
    return found == _atlases.end() ? nullptr : found->second;
}

const Json* AssetManagerExt::getObject(std::string_view name) const {
    auto found = _objects.find(name);
    return found == _objects.end() ? nullptr : found->second.get();
}

std::shared_ptr<Sound> AssetManagerExt::getSound(std::string_view) const {
    return nullptr;
}

void AssetManagerExt::addTexture(std::string name, std::shared_ptr<Texture> texture) {
    _textures[std::move(name)] = std::move(texture);
}

void AssetManagerExt::addTextureAtlas(std::string name, std::shared_ptr<Atlas> atlas) {
    if (atlas)
        _atlases[std::move(name)] = std::move(atlas);
}

void AssetManagerExt::addObject(std::string name, Json object) {
    _objects[std::move(name)] = std::make_unique<Json>(std::move(object));
}
