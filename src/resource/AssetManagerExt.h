// One asset pack: the layouts, pictures, puppets and sounds of a screen, by the names of their files without
// folder and ending. A pack also finds what the packs beneath it hold.
#pragma once

#include "core/Log.h"
#include "resource/AssetQueue.h"
#include "resource/AssetSource.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Atlas;
class FrameClip;
class Image;
class PostLoading;
class Texture;

class AssetManagerExt : public AssetSource, private AssetQueue::Receiver {
public:
    static constexpr const char* LOG = "framework.resource.assetmanager";
    static constexpr Event<> LOAD_START{"loadStart"}, LOAD_COMPLETE{"loadComplete"},
        POST_LOAD_START{"postLoadStart"};
    static constexpr Event<std::string> IO_ERROR{"ioError"}, SECURITY_ERROR{"securityError"}; // the file
    static constexpr Event<std::string> PARSE_ERROR{"parseError"}; // the name of what is broken
    // With the path of a file that is on the device and of no use.
    static constexpr Event<std::string> DAMAGED{"damaged"};

    using Done = std::function<void()>;
    using Progress = std::function<void(double ratio)>; // from 0 to 1

    // Makes every load last longer, for developers.
    static inline bool isDebugLoad = false;
    static inline double debugLoadLatencyMsec = 2000;

    explicit AssetManagerExt(std::string name = {});
    ~AssetManagerExt() override;

    const std::string& name() const { return _name; }
    std::string toString() const; // how its log lines name it
    bool verbose = false;         // whether files that can't be read are logged

    // What is to be loaded: a file of the storage, a folder with all that lies in it, or an address of the
    // web.
    void enqueue(const std::string& file) { _files.enqueue(file); }
    // Calls back once when everything is there, that of the packs beneath included; at once where it is
    // already. Whoever calls guards the call; several may wait for one pack.
    void load(Done onComplete = nullptr, Progress onProgress = nullptr);
    // Loads what was added to the queue of a pack that is loaded. The last progress is 1.
    void loadQueue(Progress onProgress = nullptr);

    // For what can come later. What replaces something of the same name is shown only when all is there.
    void postEnqueue(const std::string& file);
    // Does nothing, and calls nobody, where nothing waits to be loaded later.
    void postLoad(Done onComplete = nullptr, Progress onProgress = nullptr);

    bool isLoading() const { return _isLoading; }
    bool isLoaded() const { return _isLoaded; } // its own files; the packs beneath may still load
    bool isPostLoading() const;
    double loadingRatio() const { return _loadingRatio; }

    void addChildManager(std::shared_ptr<AssetManagerExt> child);
    void removeChildManager(const AssetManagerExt* child);
    const std::vector<std::shared_ptr<AssetManagerExt>>& children() const { return _children; }
    bool isAllChildrenLoaded() const;

    // None where neither this pack nor one beneath it has it.
    std::shared_ptr<Texture> getTexture(std::string_view name) const;
    std::shared_ptr<Atlas> getTextureAtlas(std::string_view name) const;
    std::shared_ptr<Sound> getSound(std::string_view name) const override;
    // "PopupsPack_1.PopupExit" is the part "PopupExit" of the layout "PopupsPack_1"; an empty object where no
    // pack has that layout.
    const Json* getObject(std::string_view name) const override;

    // Everything whose name begins so, in the order of the names, case ignored; then that of the packs
    // beneath.
    std::vector<std::string> getTextureNames(std::string_view prefix = {}) const;
    std::vector<std::shared_ptr<Texture>> getTextures(std::string_view prefix = {}) const;

    // A new one each time. None, with a line in the log, where there is no such texture.
    std::shared_ptr<Image> getImage(std::string_view textureName) const;
    std::shared_ptr<FrameClip> getFrameAnimation(std::string_view prefix = {},
                                                 float framesPerSecond = 12) const;

    // Something made by hand, under its name.
    void addTexture(const std::string& name, std::shared_ptr<Texture> texture);
    void addTextureAtlas(const std::string& name, std::shared_ptr<Atlas> atlas);
    void addObject(const std::string& name, Json object);
    void addXml(const std::string& name, std::string document);
    void addByteArray(const std::string& name, Bytes bytes);

    // Forgets everything it holds, and what is still being loaded.
    void purge();
    // The same for good, when the game ends.
    void dispose();

    // ---- Nothing in the game asks for these.

    const Bytes* getByteArray(std::string_view name) const;
    const std::string* getXml(std::string_view name) const; // only of this pack
    std::vector<std::string> getSoundNames(std::string_view prefix = {}) const;
    std::vector<std::string> getObjectNames(std::string_view prefix = {}) const; // only of this pack
    std::vector<std::string> getXmlNames(std::string_view prefix = {}) const;    // only of this pack
    void removeTextureAtlas(std::string_view name);
    void removeObject(std::string_view name);

private:
    friend PostLoading;
    template <class Value> using Table = std::map<std::string, Value, std::less<>>;
    struct Assets {
        Table<std::shared_ptr<Texture>> pictures;
        Table<std::shared_ptr<Atlas>> atlases;
        Table<std::shared_ptr<const Json>> objects;
        Table<std::string> documents; // XML
        Table<Bytes> byteArrays;
        Table<std::shared_ptr<Sound>> sounds;
    };

    void take(AssetFile& file) override;
    void fail(Event<std::string> event, const std::string& what) override;
    void damaged(const std::string& path) override;
    void logVerbose(const std::string& message) const override;
    void tellProgress(double ratio) override;
    void queueRead() override;
    void warnIfDisposed(const char* lookup, std::string_view name) const;
    void addAtlases();
    void completeIfLoaded();
    static void call(std::vector<Done> waiting);
    std::shared_ptr<Texture> ownTexture(std::string_view name) const;
    // This pack and all beneath it, each once, in the order in which they are asked.
    std::vector<const AssetManagerExt*> family() const;
    template <class Value> const Value* find(Table<Value> Assets::* table, std::string_view name) const;
    template <class Value>
    static std::vector<std::string> names(const Table<Value>& table, std::string_view prefix);

    std::string _name, _parentName;
    Assets _assets;
    mutable Table<std::shared_ptr<Texture>> _cachedTextures; // of atlases and packs beneath as well
    std::vector<std::shared_ptr<AssetManagerExt>> _children;
    std::map<const AssetManagerExt*, Listener> _childListeners;

    AssetQueue _files{*this};
    std::unique_ptr<PostLoading> _later; // none until something is put off
    std::vector<std::string> _newDocuments;
    std::vector<Done> _waiting;
    std::vector<Progress> _progress;
    bool _isOpen = false; // somebody asked for it, and it is not complete
    bool _isLoading = false, _isLoaded = false, _isDisposed = false;
    double _loadingRatio = 0;
    Alive _alive;
};

// Holds a pack. Copies share one holding; when the last copy goes, the pack's count is given back.
using Pack = std::shared_ptr<AssetManagerExt>;
