// Unpacks archives beside themselves: "AND_HD/Popups.zip" becomes the folder "AND_HD/Popups". The archive is
// removed afterwards; of one that is broken or finds no room, nothing stays. It fills no folder but its own.
#pragma once

#include "platform/basics/Codec.h"
#include "platform/basics/Event.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class UnzipHelper : public std::enable_shared_from_this<UnzipHelper> {
public:
    static constexpr const char* LOG = "framework.resource.unzip";
    static constexpr uint64_t MAX_ZIP_FACTOR = 2; // bytes of free space for each byte of the archive
    using Done = std::function<void(bool success)>;

    // `path` is a name in the storage. Calls back once; whoever calls guards the call.
    // With `isShortPath` the entry "a/b/c.png" becomes "a/c.png" in the root of the storage, unless that file
    // is there already. Nothing asks for that yet.
    static void checkZipUnpacked(const std::string& path, Done done, bool isShortPath = false);

private:
    UnzipHelper(std::string path, Done done, bool isShortPath);
    void open(std::optional<Bytes> content);
    void writeNext();
    void write(const std::string& name, Bytes content);
    void finish(const std::string& problem = {});

    std::string _path;
    std::string _place;  // the folder that the archive lies in
    std::string _folder; // what it becomes
    std::optional<ZipArchive> _archive;
    int _next = 0, _writing = 0, _written = 0;
    bool _isShortPath, _isBroken = false;
    bool _isDamaged = false; // as it was published, unless it suffered on its way
    Done _done;
};

// Unpacks one archive after the other.
class UnzipQueueHelper {
public:
    // `success` tells whether all were unpacked. At once where there are none.
    void checkZipArrayUnpacked(std::vector<std::string> paths, UnzipHelper::Done done,
                               std::function<void(double ratio)> progress = nullptr);

private:
    void next();

    std::vector<std::string> _paths;
    size_t _unpacked = 0;
    bool _success = true;
    UnzipHelper::Done _done;
    std::function<void(double)> _progress;
    Alive _alive;
};
