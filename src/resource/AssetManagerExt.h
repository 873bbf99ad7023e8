// One asset pack: the layouts, pictures, puppets and sounds of a screen, by their names. A pack also finds
// what the packs beneath it hold.
#pragma once

#include "core/Log.h"
#include "resource/AssetSource.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Atlas;
class Texture;

class AssetManagerExt : public AssetSource {
public:
    static constexpr const char* LOG = "framework.resource.assetmanager";

    explicit AssetManagerExt(std::string name);
    ~AssetManagerExt() override;

    const std::string& name() const { return _name; }

    // Calls back once when everything is there, at once where it is already. Whoever calls guards the call;
    // several may wait for one pack.
    void load(std::function<void()> onComplete = nullptr);
    // What can come later, such as sounds. Does nothing, and calls nobody, where there is no such thing.
    void postLoad(std::function<void()> onComplete = nullptr);
    bool isLoading() const { return _isLoading; }
    bool isLoaded() const { return _isLoaded; }
    bool isAllChildrenLoaded() const;

    // None where neither this pack nor one beneath it has it.
    std::shared_ptr<Texture> getTexture(std::string_view name) const;
    std::shared_ptr<Atlas> getTextureAtlas(std::string_view name) const;
    // "PopupsPack_1.PopupExit" is the part "PopupExit" of the layout "PopupsPack_1".
    const Json* getObject(std::string_view name) const override;
    std::shared_ptr<Sound> getSound(std::string_view name) const override;

    // Something made by hand, under its name.
    void addTexture(std::string name, std::shared_ptr<Texture> texture);
    void addTextureAtlas(std::string name, std::shared_ptr<Atlas> atlas);
    void addObject(std::string name, Json object);

private:
    void read();

    std::string _name;
    std::vector<std::function<void()>> _waiting;
    Alive _alive;
    bool _isLoading = false, _isLoaded = false;
    std::map<std::string, std::shared_ptr<Texture>, std::less<>> _textures;
    std::map<std::string, std::shared_ptr<Atlas>, std::less<>> _atlases;
    std::map<std::string, std::unique_ptr<Json>, std::less<>> _objects;
};
