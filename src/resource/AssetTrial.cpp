/*
 * Tries each new pack before it may replace the installed one. begin() gathers the files that lie
 * in the waiting folder, next() loads the one at the end of the list, and loaded() judges it: a
 * good one leads back to next(), a bad one is refused and ends the trial. The pack, the problem
 * found and the callback are members shared by these steps, so only one trial can run at a time.
 */
#include "resource/AssetTrial.h"

#include "core/config/URLConfig.h"
#include "core/utils/FileUtil.h"
#include "platform/basics/Codec.h"
#include "platform/display/Texture.h"
#include "platform/machine/Machine.h"
#include "platform/machine/PerRun.h"
#include "resource/RefusedFiles.h"

#include <nlohmann/json.hpp>

static constexpr std::string_view DOCUMENT = ".json";
static PerRun<AssetTrial::Reader> assetReader;

void AssetTrial::setReader(Reader reader) {
    *assetReader = std::move(reader);
}

static std::string askReader(const std::string& pack, const std::string& name, const Json& content,
                             const AssetTrial::HasPack& hasPack) {
    // Until a reader is set, each document passes.
    return *assetReader ? (*assetReader)(pack, name, content, hasPack) : "";
}

std::string AssetTrial::findLevelsProblem(const Json& levels) {
    // Levels on their own belong to no pack, hence the empty name. There is no record to look
    // packs up in either, so whatever pack they name counts as published.
    return askReader("", "levels", levels, [](const std::string&) { return true; });
}

void AssetTrial::begin(const PendingAssets& pending, const VersionRecord& record,
                       std::function<void(bool)> done) {
    // This comes first, so that a load still under way for an earlier trial can't call loaded() on
    // the new list.
    _alive.reset();
    _done = std::move(done);
    _waiting.clear();
    _record = record;
    // The record lists the whole version. Entries with no file in the waiting folder are skipped,
    // and with none at all the trial succeeds at once.
    for (auto& [folder, entries] : record.content)
        for (const VersionEntry& entry : entries)
            if (const std::string path = pending.path(folder + "/" + entry.place());
                Machine::current().storage.exists(path))
                _waiting.push_back({path, "assets/" + folder + "/" + entry.place(), entry});
    next();
}

void AssetTrial::next() {
    _pack.reset();
    if (_waiting.empty()) {
        // The member is emptied before the call, so the callback may begin another trial.
        auto done = std::exchange(_done, nullptr);
        return done(true);
    }
    _problem.clear();
    _pack = std::make_unique<AssetManagerExt>(_waiting.back().entry.place());
    _pack->enqueue(_waiting.back().path);
    _damageListener = _pack->on(AssetManagerExt::DAMAGED,
                                [this](const std::string& path) { _problem = path + ": it can't be read"; });
    _pack->load(_alive.guard([this] { loaded(); }));
}

// A picture that a layout or a puppet names may go together with the part that showed it. The game itself
// asks for the others.
std::string AssetTrial::findLostPicture(const std::string& installed) const {
    const Folder& install = Machine::current().install;
    std::vector<std::string> pictures;
    std::string before, now;
    for (const std::string& file : install.list(installed)) {
        const Bytes content = install.read(installed + "/" + file).value_or(Bytes());
        if (file.ends_with(".xml"))
            std::ranges::move(Atlas::namesIn(ByteView(content).text()), std::back_inserter(pictures));
        else if (file.ends_with(DOCUMENT))
            before += ByteView(content).text();
    }
    for (const std::string& name : _pack->getObjectNames())
        now += toText(*_pack->getObject(name));
    // A picture is lost if the new pack lacks it, unless the installed JSON names it and the new
    // JSON does not. One that neither names still counts as lost.
    const auto lost = std::ranges::find_if(pictures, [&](const std::string& picture) {
        // With its quotes, "hat" is not found inside "hat_2".
        const std::string named = '"' + picture + '"';
        const bool hasPartGone = before.find(named) != before.npos && now.find(named) == now.npos;
        return !hasPartGone && !_pack->getTexture(picture);
    });
    return lost == pictures.end() ? "" : *lost;
}

// A list of the first lands alone leaves the packs of the others to a later one.
bool AssetTrial::hasPack(const std::string& pack) const {
    const std::string device = URLConfig::platformCode();
    return _record.isBase.value_or(false) || _record.find(device, pack + ".zip") ||
           _record.hasFilesIn(device, pack);
}

// The game will also ask for whatever it came with.
std::string AssetTrial::findProblem(const Waiting& tried) const {
    // Names come from the new pack and from the installed folder, where "map.json" gives "map". A
    // document that only the installed pack has thus reaches the reader as a null Json, and the
    // reader decides whether it can be missed.
    std::vector<std::string> documents = _pack->getObjectNames();
    for (const std::string& file : Machine::current().install.list(tried.installed))
        if (file.ends_with(DOCUMENT))
            documents.push_back(file.substr(0, file.size() - DOCUMENT.size()));
    for (const std::string& name : documents) {
        const Json* content = _pack->getObject(name);
        const std::string problem = askReader(_pack->name(), name, content ? *content : Json(),
                                              [this](const std::string& pack) { return hasPack(pack); });
        if (!problem.empty())
            return tried.path + ": " + name + ": " + problem;
    }
    const std::string picture = findLostPicture(tried.installed);
    return picture.empty() ? "" : tried.path + ": it has no picture " + picture;
}

void AssetTrial::loaded() {
    if (_problem.empty())
        _problem = findProblem(_waiting.back());
    // Taken out before the list shrinks, since its path and entry are needed below and next()
    // loads whatever is then at the end.
    const Waiting tried = std::move(_waiting.back());
    _waiting.pop_back();
    if (_problem.empty())
        return next();

    Log::error("framework.resource.updater", TypeKey::of<AssetTrial>(), "new assets are refused:", _problem);
    // An archive was whole, or it could not have been unpacked. A file may have been damaged on its way.
    const auto content = tried.entry.isArchive() ? std::nullopt : FileUtil::read(tried.path);
    // Where the file can't be read, the version from the list is noted, as for an archive. The
    // reading has to come before the removal.
    RefusedFiles::add(content ? sha1(*content) : tried.entry.ver);
    Machine::current().storage.remove(tried.path);
    auto done = std::exchange(_done, nullptr);
    done(false);
}
