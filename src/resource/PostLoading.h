// What of a pack may come later. It is read while the pack is in use already, and what replaces something is
// exchanged all at once, so that no screen shows half of it.
#pragma once

#include "resource/AssetFile.h"
#include "resource/AssetManagerExt.h"

class PostLoading final : private AssetQueue::Receiver {
public:
    explicit PostLoading(AssetManagerExt& pack) : _pack(pack) {}

    void enqueue(const std::string& file);
    bool isRunning() const { return _isRunning; }
    // Does nothing, and calls nobody, where nothing waits.
    void start(AssetManagerExt::Done onComplete, AssetManagerExt::Progress onProgress);

private:
    void take(AssetFile& file) override;
    void fail(Event<std::string> event, const std::string& what) override { _pack.fail(event, what); }
    void damaged(const std::string& path) override { _pack.damaged(path); }
    void logVerbose(const std::string& message) const override { _pack.logVerbose(message); }
    void tellProgress(double ratio) override;
    void queueRead() override;

    AssetManagerExt& _pack;
    std::vector<std::string> _waiting;
    AssetQueue _queue{*this};
    std::vector<AssetFile> _replacing;
    std::vector<AssetManagerExt::Done> _done;
    std::vector<AssetManagerExt::Progress> _progress;
    bool _isRunning = false;
    Alive _alive;
};
