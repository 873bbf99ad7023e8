// The game's two folders: what was installed with it, and what it keeps.
#pragma once

#include "platform/basics/Bytes.h"
#include "platform/motion/Clock.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The same name in its plainest form ("a/./b\c" is "a/b/c"), or none when it would leave its folder:
// absolute, with a drive, or with more ".." than it has parts. "" is the folder itself.
std::optional<std::string> insideName(std::string_view name);

struct FileFacts {
    bool folder = false;
    uint64_t size = 0;
    int64_t changed = 0; // seconds since 1970
};

// A folder and all that lies in it. Names are relative to it and can't leave it. One that is const, like the
// install folder, can only be read. What fails says so in one line of the log.
class Folder {
public:
    using Done = std::function<void(bool success)>;
    using Loaded = std::function<void(std::optional<Bytes> content)>;

    Folder(std::filesystem::path root, Clock& clock);
    Folder(const Folder&) = delete;
    ~Folder(); // finishes what was begun; nothing is called any more

    const std::filesystem::path& root() const { return _root; }
    bool exists(std::string_view name) const;
    bool isFolder(std::string_view name) const;
    std::optional<FileFacts> facts(std::string_view name) const;
    std::vector<std::string> list(std::string_view folder = {}) const; // names of files and folders, sorted
    std::vector<std::string> listAll(std::string_view folder = {}) const; // files at any depth, as "a/b.txt"
    // None where there is no such file, and also where it is there and can't be read now, as `isUnreadable`
    // tells. Whoever would write over it must know.
    std::optional<Bytes> read(std::string_view name, bool* isUnreadable = nullptr) const;
    std::optional<std::string> readText(std::string_view name) const;

    // Whoever reads a file while it is replaced, or after a crash in the middle of it, finds it whole, old or
    // new. Missing folders are made. With a `previousName` the old content stays under that name.
    bool write(std::string_view name, ByteView content, std::string_view previousName = {});
    bool append(std::string_view name, ByteView content);
    bool makeFolder(std::string_view name);
    bool move(std::string_view from, std::string_view to);
    // A file, or a folder with all that is in it. What is already gone counts as removed.
    bool remove(std::string_view name);
    // Replaces files of the same names.
    bool copy(const Folder& source, std::string_view from, std::string_view to);

    // The same in the background, one after the other. The callback comes exactly once, from the clock's next
    // step after the work is done. The calls above wait for work that is still due on their file.
    // `prepare` works in the background as well, on what was read; the callback then gets none of it. What
    // was prepared is handed out a little at a time, so that no frame takes long.
    void readLater(std::string_view name, Loaded done, std::function<void(ByteView)> prepare = nullptr) const;
    void writeLater(std::string_view name, Bytes content, Done done = nullptr,
                    std::string_view previousName = {});
    void removeLater(std::string_view name, Done done = nullptr);
    void copyLater(const Folder& source, std::string_view from, std::string_view to, Done done = nullptr);
    // Blocks until the background work is done; the clock's next step then calls back.
    void finishWork() const;
    bool working() const; // a callback is still to come

    uint64_t freeSpace() const;
    void pretendFreeSpace(std::optional<uint64_t> bytes) { _pretendedSpace = bytes; }

private:
    class Worker;

    // None, with a line in the log, for a name that leaves the folder.
    std::optional<std::filesystem::path> path(std::string_view name) const;
    // The same once the background work on the file is done.
    std::optional<std::filesystem::path> settled(std::string_view name) const;
    void later(std::optional<std::filesystem::path> path, std::function<std::string()> work, Done done,
               bool isLarge = false) const;

    std::filesystem::path _root;
    std::shared_ptr<Worker> _worker;
    std::optional<uint64_t> _pretendedSpace;
};

// Where a desktop keeps a program's data: $XDG_DATA_HOME/NAME, or ~/.local/share/NAME.
std::filesystem::path desktopStorage(std::string_view programName);
