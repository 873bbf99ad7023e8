// Reads the files of a pack, a few at a time: from the storage, from where the game was installed, or from
// the web. A file that can't be read is tried once more; then the pack does without it.
#pragma once

#include "platform/basics/Event.h"

#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

struct AssetFile;
struct HttpAnswer;

class AssetQueue {
public:
    // The pack that the files belong to.
    class Receiver {
    public:
        virtual void take(AssetFile& file) = 0;
        // One of the pack's events, with the file or the name of what is broken.
        virtual void fail(Event<std::string> event, const std::string& what) = 0;
        virtual void damaged(const std::string& path) = 0; // and no other copy of it is at hand
        virtual void logVerbose(const std::string& message) const = 0;
        virtual void tellProgress(double ratio) = 0; // below 1
        virtual void queueRead() = 0;

    protected:
        ~Receiver() = default;
    };

    explicit AssetQueue(Receiver& receiver) : _receiver(receiver) {}

    // A file, a folder with all that lies in it, or an address of the web.
    void enqueue(const std::string& file);
    void read(); // all of it, and what is added until it ends
    void clear();

    // A test may pretend that the storage is slow: how many seconds each queue waits for it.
    static inline std::function<double()> pretendedSeconds;

private:
    void start();
    void readNext();
    void read(std::shared_ptr<AssetFile> file, bool isAgain = false);
    void received(const std::shared_ptr<AssetFile>& file, HttpAnswer answer, bool isAgain);
    void fileRead(const std::shared_ptr<AssetFile>& file, std::string problem, bool isAgain);
    void logFailure(const AssetFile& file, const std::string& problem);
    void whenActive(std::function<void()> deliver);
    void fail(Event<std::string> event, const std::string& what);
    void fileDone();

    Receiver& _receiver;
    std::vector<std::string> _queue;
    std::set<std::string> _addresses; // of the web that were in the queue before
    std::deque<std::string> _files;   // of the queue that is being read
    int _fileCount = 0, _readCount = 0, _reading = 0;
    bool _hasLoggedStorage = false;
    std::vector<std::function<void()>> _undelivered; // read while the game was in the background
    Listener _activationListener;
    Alive _alive;
};
