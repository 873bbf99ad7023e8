/*
 * Reads the later files of a pack through a queue of its own. Names gather in enqueue() and reach
 * the queue with start(); take() passes new pictures and sounds straight to the pack and holds
 * back the rest until queueRead() hands it over in one go.
 */
#include "resource/PostLoading.h"

static const char* hookOf(const AssetFile& file) {
    return file.picture  ? "(addTexture)"
           : file.object ? "(addObject)"
           : file.isXml  ? "(addXml)"
                         : "(addByteArray)";
}

void PostLoading::enqueue(const std::string& file) {
    Log::info(AssetManagerExt::LOG, _pack.toString(), "(postEnqueue) resourceURL:", file);
    if (std::ranges::find(_waiting, file) == _waiting.end())
        _waiting.push_back(file);
}

void PostLoading::start(AssetManagerExt::Done onComplete, AssetManagerExt::Progress onProgress) {
    if (_waiting.empty())
        return;
    for (const std::string& file : std::exchange(_waiting, {}))
        _queue.enqueue(file);
    if (onComplete)
        _done.push_back(std::move(onComplete));
    if (onProgress)
        _progress.push_back(std::move(onProgress));
    // The files and callbacks of a second start() join the run under way, so POST_LOAD_START is
    // sent once for both.
    if (std::exchange(_isRunning, true))
        return; // what is new is read with the rest
    // Guarded before the event goes out, since a listener may drop the pack and this object with
    // it.
    auto read = _alive.guard([this] { _queue.read(); });
    _pack.dispatch(AssetManagerExt::POST_LOAD_START);
    read();
}

void PostLoading::take(AssetFile& file) {
    // A picture whose name the pack doesn't know yet replaces nothing, so it needn't wait.
    const bool isNewPicture = file.picture && !_pack.getTexture(file.name);
    if (isNewPicture || file.sound)
        return _pack.take(file);
    Log::info(AssetManagerExt::LOG, _pack.toString(), "Add to post load buffer.", hookOf(file),
              "name:", file.name);
    _replacing.push_back(std::move(file));
}

void PostLoading::tellProgress(double ratio) {
    // A copy, because a callback may call start() and add to the list.
    for (const auto& progress : std::vector(_progress))
        progress(ratio);
}

void PostLoading::queueRead() {
    // Cleared first, so that a start() from one of the callbacks below begins a new run.
    _isRunning = false;
    std::vector<std::string> names;
    for (const AssetFile& file : _replacing)
        names.push_back(file.name + "." + file.kind);
    Log::info(AssetManagerExt::LOG, _pack.toString(), "Post load buffer:", names);
    for (AssetFile& file : std::exchange(_replacing, {}))
        _pack.take(file);
    _pack.addAtlases();
    auto finish = _alive.guard([this, done = std::exchange(_done, {})] {
        _pack.dispatch(AssetSource::POST_LOAD_COMPLETE);
        AssetManagerExt::call(done);
    });
    for (const auto& progress : std::exchange(_progress, {}))
        progress(1);
    finish();
}
