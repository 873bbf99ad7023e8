/*
 * Loads the files of a pack, keeps their contents in tables by name, and answers lookups from them
 * and mostly also from the packs beneath. load() opens the pack and starts the queue, take() sorts
 * decoded files into the tables, and queueRead() cuts the atlases and ends the reading. The load
 * is complete only when no open pack of the family is still loading. Textures are also kept in a
 * cache by name, which has to be emptied when an atlas is removed.
 */
#include "resource/AssetManagerExt.h"

#include "platform/display/Image.h"
#include "platform/display/Texture.h"
#include "platform/machine/Machine.h"
#include "platform/machine/Sound.h"
#include "resource/AssetFile.h"
#include "resource/AssetRepair.h"
#include "resource/PostLoading.h"

#include <nlohmann/json.hpp>
#include <ranges>
#include <set>
#include <strings.h>

namespace {

void sortNames(std::vector<std::string>& names) {
    // Ignores case; names that differ only in case keep the order they had.
    std::stable_sort(names.begin(), names.end(), [](const std::string& first, const std::string& second) {
        return strcasecmp(first.c_str(), second.c_str()) < 0;
    });
}

bool isLayout(const Json& object) {
    return object.is_object() && object.contains("c") && object["c"].is_array();
}

const Json* findPart(const Json& layout, std::string_view name) {
    // Looks only at the direct parts of the layout, not at parts within them; the first of that
    // name is taken.
    for (const Json& part : layout["c"])
        if (part.is_object() && part.contains("name") && part["name"] == name)
            return &part;
    return nullptr;
}

}

AssetManagerExt::AssetManagerExt(std::string name) : _name(std::move(name)) {}
AssetManagerExt::~AssetManagerExt() = default;

std::string AssetManagerExt::toString() const {
    return "[AssetManagerExt name:" + _name + (isPostLoading() ? " post" : _isLoading ? " load" : "") + "]";
}

// ---- Loading

void AssetManagerExt::load(Done onComplete, Progress onProgress) {
    // Nothing is left to do, so the callback comes at once, before load() returns, and no event is
    // dispatched.
    if (_isLoaded && !_isOpen && isAllChildrenLoaded()) {
        if (onComplete)
            onComplete();
        return;
    }
    if (onComplete)
        _waiting.push_back(std::move(onComplete));
    // Tied to _alive, which purge() resets, and made before the event, whose listeners may run any
    // code.
    auto start = _alive.guard([this](Progress progress) { loadQueue(std::move(progress)); });
    // A second load() while the pack is open adds its callback to those waiting but doesn't
    // dispatch LOAD_START again.
    if (!std::exchange(_isOpen, true))
        dispatch(LOAD_START);
    start(std::move(onProgress));
}

void AssetManagerExt::loadQueue(Progress onProgress) {
    if (onProgress)
        _progress.push_back(std::move(onProgress));
    if (std::exchange(_isLoading, true))
        return; // what is new in the queue is loaded with the rest
    _loadingRatio = 0;
    _files.read();
}

void AssetManagerExt::logVerbose(const std::string& message) const {
    if (!verbose)
        return;
    if (message.find("fail") != std::string::npos || message.find("error") != std::string::npos)
        Log::error(LOG, toString(), message);
    else
        Log::info(LOG, toString(), message);
}

void AssetManagerExt::tellProgress(double ratio) {
    _loadingRatio = ratio;
    // Runs over a copy or the emptied-out list, never over _progress itself, so a callback may
    // load again or purge without disturbing the loop. At 1 the callbacks are dropped, since their
    // load has ended.
    for (const Progress& progress : ratio == 1 ? std::exchange(_progress, {}) : _progress)
        progress(ratio);
}

void AssetManagerExt::queueRead() {
    // Waits for the end of the queue, because a document may be read before the picture it cuts.
    addAtlases();
    _isLoading = false;
    _isLoaded = true;
    // Guarded before the progress callbacks run, since one of them may purge the pack. The flags
    // are set by then, so the callbacks see it as loaded.
    auto complete = _alive.guard([this] { completeIfLoaded(); });
    tellProgress(1);
    complete();
}

// Called at the end of the pack's own queue and whenever a direct child completes; whichever call
// finds nothing loading any more finishes the load.
void AssetManagerExt::completeIfLoaded() {
    for (const AssetManagerExt* pack : family())
        if (pack->_isOpen && pack->_isLoading)
            return;
    // Closes the pack before anybody is told, so completion is reported once per opening, and a
    // parent that listens no longer counts this pack as loading.
    if (!std::exchange(_isOpen, false))
        return;
    // Taken out before the event: a listener that calls load() again puts its callback into a new
    // list and waits for the next completion.
    auto waiting = std::exchange(_waiting, {});
    dispatch(LOAD_COMPLETE);
    call(std::move(waiting));
}

void AssetManagerExt::call(std::vector<Done> waiting) {
    auto callAll = [waiting = std::move(waiting)] {
        for (const Done& done : waiting)
            done();
    };
    // The debug latency is given in milliseconds and the clock takes seconds: 500 becomes 0.5 if
    // the latency is a floating-point number.
    if (isDebugLoad)
        Machine::current().clock.call(debugLoadLatencyMsec / 1000, callAll);
    else
        callAll();
}

void AssetManagerExt::postEnqueue(const std::string& file) {
    // Made on first use; without a file enqueued here, postLoad() does nothing and calls nobody
    // back.
    if (!_later)
        _later = std::make_unique<PostLoading>(*this);
    _later->enqueue(file);
}

void AssetManagerExt::postLoad(Done onComplete, Progress onProgress) {
    if (_later)
        _later->start(std::move(onComplete), std::move(onProgress));
}

bool AssetManagerExt::isPostLoading() const {
    return _later && _later->isRunning();
}

// ---- What was loaded

void AssetManagerExt::fail(Event<std::string> event, const std::string& what) {
    dispatch(event, what);
}

void AssetManagerExt::damaged(const std::string& path) {
    dispatch(DAMAGED, path);
}

// Moves the content out of the file, which is not to be used for it afterwards. A later file with
// the same name and type of content replaces the earlier one.
void AssetManagerExt::take(AssetFile& file) {
    if (file.picture) {
        addTexture(file.name, Texture::fromBitmap(std::move(*file.picture)));
    } else if (file.sound) {
        _assets.sounds[file.name] = std::move(file.sound);
    } else if (file.object) {
        _assets.objects[file.name] = std::move(file.object);
    } else if (file.isXml) {
        addXml(file.name, std::string(ByteView(file.bytes).text()));
        // Only noted here; whether it describes an atlas is decided in addAtlases().
        _newDocuments.push_back(file.path);
    } else {
        addByteArray(file.name, std::move(file.bytes));
    }
}

// A document that is named like a picture tells how that picture is cut into textures.
void AssetManagerExt::addAtlases() {
    // The list is emptied first, so each document is handled once, and a later load looks only at
    // its own new ones.
    for (const std::string& path : std::exchange(_newDocuments, {})) {
        AssetFile file(path);
        std::string& document = _assets.documents[file.name];
        const auto picture = _assets.pictures.find(file.name);
        const bool hasPicture = picture != _assets.pictures.end();
        // Neither a picture of that name nor an atlas tag: a plain document, which simply stays in
        // its table.
        if (!hasPicture && document.find("<TextureAtlas") == std::string::npos)
            continue;
        const auto cut = [&] {
            return Atlas::fromXml(hasPicture ? picture->second : nullptr, document, file.name);
        };
        auto atlas = cut();
        // A document that doesn't fit its picture is copied anew and cut a second time. Without a
        // picture a new copy of the document is not tried.
        if (!atlas && hasPicture && AssetRepair::copyAnew(path)) {
            file.read();
            document = ByteView(file.bytes).text();
            atlas = cut();
        }
        // After a failed repair the damage is reported, and addTextureAtlas() ignores the null
        // atlas.
        if (!atlas) {
            AssetRepair::leaveToUpdate(path);
            dispatch(DAMAGED, path);
        }
        addTextureAtlas(file.name, atlas);
    }
}

// Overwrites the cached entry as well, or getTexture() would go on giving an older texture of that
// name.
void AssetManagerExt::addTexture(const std::string& name, std::shared_ptr<Texture> texture) {
    _cachedTextures[name] = texture;
    _assets.pictures[name] = std::move(texture);
}

void AssetManagerExt::addTextureAtlas(const std::string& name, std::shared_ptr<Atlas> atlas) {
    if (!atlas)
        return;
    // Caches every region by its own name, so that later lookups needn't search the atlases.
    for (const std::string& region : atlas->names())
        _cachedTextures[region] = atlas->texture(region);
    _assets.atlases[name] = std::move(atlas);
}

void AssetManagerExt::addObject(const std::string& name, Json object) {
    _assets.objects[name] = std::make_shared<const Json>(std::move(object));
}

void AssetManagerExt::addXml(const std::string& name, std::string document) {
    _assets.documents[name] = std::move(document);
}

void AssetManagerExt::addByteArray(const std::string& name, Bytes bytes) {
    _assets.byteArrays[name] = std::move(bytes);
}

void AssetManagerExt::removeTextureAtlas(std::string_view name) {
    auto found = _assets.atlases.find(name);
    if (found == _assets.atlases.end())
        return;
    _assets.atlases.erase(found);
    // The whole cache goes, because its entries don't tell which atlas they came from. What is
    // still loaded is found again by getTexture().
    _cachedTextures.clear();
}

void AssetManagerExt::removeObject(std::string_view name) {
    if (auto found = _assets.objects.find(name); found != _assets.objects.end())
        _assets.objects.erase(found);
}

void AssetManagerExt::purge() {
    // Comes first, so that calls guarded for the load in progress are cut off before its data
    // goes.
    _alive.reset();
    _assets = {};
    _cachedTextures.clear();
    _files.clear();
    _later.reset();
    _newDocuments.clear();
    // Whoever still waits for the load is dropped without being called.
    _waiting.clear();
    _progress.clear();
    _isOpen = _isLoading = _isLoaded = false;
    _loadingRatio = 0;
}

void AssetManagerExt::dispose() {
    Log::info(LOG, toString(), "(dispose)");
    // The children are left only after the pack's own content is gone; they are released, not
    // purged, as others may share them.
    purge();
    _isDisposed = true;
    _childListeners.clear();
    _children.clear();
}

// ---- The packs beneath

void AssetManagerExt::addChildManager(std::shared_ptr<AssetManagerExt> child) {
    // Refuses null, the pack itself and a child it already has, which would otherwise be listened
    // to twice.
    if (!child || child.get() == this || _childListeners.contains(child.get()))
        return;
    // A child that completes may be the last one this pack was waiting for.
    _childListeners[child.get()] = child->on(LOAD_COMPLETE, [this] { completeIfLoaded(); });
    child->_parentName = _name;
    _children.push_back(std::move(child));
}

void AssetManagerExt::removeChildManager(const AssetManagerExt* child) {
    // Ends the listening too, so that the removed pack can no longer trigger a completion here.
    _childListeners.erase(child);
    std::erase_if(_children, [child](const auto& pack) { return pack.get() == child; });
}

bool AssetManagerExt::isAllChildrenLoaded() const {
    return std::all_of(_children.begin(), _children.end(),
                       [](const auto& child) { return child->isLoaded(); });
}

// The pack itself, then each child followed at once by its own children: A with children B and C,
// where B has D, gives A, B, D, C. This order decides which pack wins when two hold the same name.
std::vector<const AssetManagerExt*> AssetManagerExt::family() const {
    std::vector<const AssetManagerExt*> family{this};
    auto addChildren = [&](const AssetManagerExt& pack, auto& addBelow) -> void {
        for (const auto& child : pack._children)
            if (std::find(family.begin(), family.end(), child.get()) == family.end()) {
                family.push_back(child.get());
                addBelow(*child, addBelow);
            }
    };
    addChildren(*this, addChildren);
    return family;
}

// ---- Asking for it

template <class Value>
const Value* AssetManagerExt::find(Table<Value> Assets::* table, std::string_view name) const {
    // Gives a pointer into the table of the first pack that has the name; it must not be kept
    // beyond the removal of that entry.
    for (const AssetManagerExt* pack : family())
        if (auto found = (pack->_assets.*table).find(name); found != (pack->_assets.*table).end())
            return &found->second;
    return nullptr;
}

// Only warns: the lookup still goes on, and finds the tables empty after dispose().
void AssetManagerExt::warnIfDisposed(const char* lookup, std::string_view name) const {
    if (_isDisposed)
        Log::warn(LOG, toString(), "AssetManagerExt ::", lookup, ":: invalid asset manager, name:", _name,
                  "texture:", name, "parentName:", _parentName);
}

std::shared_ptr<Texture> AssetManagerExt::getTexture(std::string_view name) const {
    warnIfDisposed("getTexture", name);
    if (auto found = _cachedTextures.find(name); found != _cachedTextures.end())
        return found->second;
    for (const AssetManagerExt* pack : family())
        if (auto texture = pack->ownTexture(name))
            return _cachedTextures[std::string(name)] = std::move(texture);
    return nullptr;
}

std::shared_ptr<Texture> AssetManagerExt::ownTexture(std::string_view name) const {
    // A picture of its own goes before an atlas region of the same name.
    if (auto found = _assets.pictures.find(name); found != _assets.pictures.end())
        return found->second;
    for (auto& [atlasName, atlas] : _assets.atlases)
        if (auto texture = atlas->texture(name))
            return texture;
    return nullptr;
}

std::shared_ptr<Atlas> AssetManagerExt::getTextureAtlas(std::string_view name) const {
    auto* atlas = find(&Assets::atlases, name);
    return atlas ? *atlas : nullptr;
}

std::shared_ptr<Sound> AssetManagerExt::getSound(std::string_view name) const {
    auto* sound = find(&Assets::sounds, name);
    return sound ? *sound : nullptr;
}

const Bytes* AssetManagerExt::getByteArray(std::string_view name) const {
    return find(&Assets::byteArrays, name);
}

// Understands "layout.part" as well as plain names. An unknown layout gives an empty object, while
// a plain name that is not found gives null.
const Json* AssetManagerExt::getObject(std::string_view name) const {
    static const Json NOTHING = Json::object();
    const size_t dot = name.find('.');
    if (dot != std::string_view::npos && dot > 0) {
        const std::string_view layoutName = name.substr(0, dot);
        // Anything after a second dot is ignored: "window.button.txt" looks for "button" in
        // "window". Without a second dot the length is very large, and substr() stops at the end
        // of the name.
        const std::string_view partName = name.substr(dot + 1, name.find('.', dot + 1) - dot - 1);
        bool isLayoutKnown = false;
        for (const AssetManagerExt* pack : family()) {
            auto layout = pack->_assets.objects.find(layoutName);
            // A pack may hold an object of that name that is no layout; the search then goes on
            // beneath.
            if (layout == pack->_assets.objects.end() || !isLayout(*layout->second))
                continue;
            isLayoutKnown = true;
            if (const Json* part = findPart(*layout->second, partName))
                return part;
        }
        if (!isLayoutKnown)
            return &NOTHING;
    }
    // Also reached when the layout is known but lacks the part: the whole name, dot included, may
    // be that of an object.
    auto* object = find(&Assets::objects, name);
    return object ? object->get() : nullptr;
}

const std::string* AssetManagerExt::getXml(std::string_view name) const {
    // Looks in this pack alone, unlike the lookups that go through the family.
    auto found = _assets.documents.find(name);
    return found == _assets.documents.end() ? nullptr : &found->second;
}

template <class Value>
std::vector<std::string> AssetManagerExt::names(const Table<Value>& table, std::string_view prefix) {
    std::vector<std::string> names;
    // The table is ordered by name, so those with the prefix lie side by side and the loop can
    // stop at the first other. The prefix is matched with its case.
    for (auto entry = table.lower_bound(prefix); entry != table.end() && entry->first.starts_with(prefix);
         ++entry)
        names.push_back(entry->first);
    sortNames(names);
    return names;
}

std::vector<std::string> AssetManagerExt::getTextureNames(std::string_view prefix) const {
    warnIfDisposed("getTextureNames", prefix);
    std::vector<std::string> all;
    std::set<std::string> known;
    for (const AssetManagerExt* pack : family()) {
        std::vector<std::string> own = names(pack->_assets.pictures, prefix);
        for (auto& [atlasName, atlas] : pack->_assets.atlases)
            std::ranges::move(atlas->names(prefix), std::back_inserter(own));
        // Pictures and regions are sorted together within a pack, but the packs stay in family
        // order: all names of this pack come before those beneath.
        sortNames(own);
        // insert() tells whether the name is new, so a name in several packs is listed only once.
        std::ranges::copy_if(own, std::back_inserter(all),
                             [&](const std::string& name) { return known.insert(name).second; });
    }
    return all;
}

std::vector<std::shared_ptr<Texture>> AssetManagerExt::getTextures(std::string_view prefix) const {
    std::vector<std::shared_ptr<Texture>> textures;
    // Keeps the order of the names, on which the order of frames in an animation depends.
    for (const std::string& name : getTextureNames(prefix))
        textures.push_back(getTexture(name));
    return textures;
}

std::vector<std::string> AssetManagerExt::getSoundNames(std::string_view prefix) const {
    std::vector<std::string> all;
    for (const AssetManagerExt* pack : family())
        std::ranges::move(names(pack->_assets.sounds, prefix), std::back_inserter(all));
    return all;
}

std::vector<std::string> AssetManagerExt::getObjectNames(std::string_view prefix) const {
    return names(_assets.objects, prefix);
}

std::vector<std::string> AssetManagerExt::getXmlNames(std::string_view prefix) const {
    return names(_assets.documents, prefix);
}

std::shared_ptr<Image> AssetManagerExt::getImage(std::string_view textureName) const {
    if (auto texture = getTexture(textureName))
        return std::make_shared<Image>(std::move(texture));
    Log::error(LOG, toString(), "(getImage) Error to create Image name:", textureName, Log::getStack());
    return nullptr;
}

std::shared_ptr<FrameClip> AssetManagerExt::getFrameAnimation(std::string_view prefix,
                                                              float framesPerSecond) const {
    // Frames play in the order of their names as text: "walk_10" comes before "walk_2", so numbers
    // need leading zeros.
    auto frames = getTextures(prefix);
    if (!frames.empty())
        return std::make_shared<FrameClip>(std::move(frames), framesPerSecond);
    Log::error(LOG, toString(), "(getFrameAnimation) no texture begins with:", prefix, Log::getStack());
    return nullptr;
}
