/*
 * Reads, writes, lists, moves and removes files below one root folder, at once or on a background
 * thread. Names pass through insideName before they become paths, and the calls that work at once
 * then wait in settled for queued jobs on the same path. The later calls hand a job to the Worker,
 * whose thread runs the jobs in the order they came; their callbacks run in advance, on the
 * clock's side. Replaced files are written beside the target, flushed and renamed over it. The
 * disk functions return problems as text, and the callers report them.
 */
#include "platform/machine/Files.h"

#include "platform/basics/Report.h"

#include <SDL.h>
#include <algorithm>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <fcntl.h>
#include <mutex>
#include <sys/sendfile.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

// Only the text is judged, so the file need not exist. "a/../b" becomes "b", while "a/../../b" is
// refused: its second ".." finds no part left to take away.
std::optional<std::string> insideName(std::string_view name) {
    std::string plain(name);
    std::replace(plain.begin(), plain.end(), '\\', '/');
    // The cast matters, because isalpha is undefined for negative char values. "c:x" counts as a
    // drive even without a slash.
    bool drive = plain.size() > 1 && plain[1] == ':' && std::isalpha(static_cast<unsigned char>(plain[0]));
    // A zero byte would end the path early in the C calls, which would then open another file than
    // the one named.
    if (plain.starts_with('/') || drive || plain.find('\0') != std::string::npos)
        return std::nullopt;

    // These are views into `plain`, which must stay unchanged while they are in use.
    std::vector<std::string_view> parts;
    // `start` passes the size by one after the last part, which ends the loop. An empty name gives
    // one empty part, which is skipped, and so an empty result.
    for (size_t start = 0; start <= plain.size();) {
        size_t end = std::min(plain.find('/', start), plain.size());
        std::string_view part = std::string_view(plain).substr(start, end - start);
        start = end + 1;
        if (part == "..") {
            if (parts.empty())
                return std::nullopt;
            parts.pop_back();
        } else if (!part.empty() && part != ".") {
            parts.push_back(part);
        }
    }
    std::string inside;
    for (std::string_view part : parts)
        inside.append(inside.empty() ? "" : "/").append(part);
    return inside;
}

// ---- The disk. These run on both threads; what went wrong is returned as a line, empty when all went well.

static std::string problemWith(const fs::path& path, int error = errno) {
    // The default argument reads `errno` at the moment of the call, so call this before anything
    // else can overwrite it.
    return path.string() + ": " + std::strerror(error);
}

// New content is written beside the old one under this name, which no list shows.
static fs::path unfinished(const fs::path& path) {
    // It lies in the same folder because rename can't cross file systems. "save.dat" is written as
    // ".save.dat.new".
    return path.parent_path() / ("." + path.filename().string() + ".new");
}

static bool isUnfinished(const std::string& name) {
    return name.starts_with('.') && name.ends_with(".new");
}

// `write` fills the open file, and tells by `errno` where it could not.
static std::string writeFile(const fs::path& path, int flags, bool flush,
                             const std::function<bool(int)>& write) {
    // A failure here isn't lost: the open below then fails and names the path.
    std::error_code ignored;
    fs::create_directories(path.parent_path(), ignored);
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | flags, 0600);
    if (file < 0)
        return problemWith(path);
    std::string problem;
    if (!write(file) || (flush && fsync(file) != 0))
        problem = problemWith(path);
    // close can still bring up a late write error. An earlier problem is kept, since it is nearer
    // to the cause.
    if (close(file) != 0 && problem.empty())
        problem = problemWith(path);
    return problem;
}

static std::string writeBytes(const fs::path& path, int flags, ByteView content, bool flush) {
    return writeFile(path, flags, flush, [&content](int file) {
        // One call may take fewer bytes than it was offered, so the loop goes on from where it
        // stopped. An interrupted call returns -1, counts as 0 bytes and is tried again.
        for (size_t written = 0; written < content.size();) {
            ssize_t count = ::write(file, content.data() + written, content.size() - written);
            if (count < 0 && errno != EINTR)
                return false;
            written += std::max<ssize_t>(count, 0);
        }
        return true;
    });
}

static constexpr const char* NO_SPACE = "no space is left"; // where a test pretends so

// Puts `next`, which is whole and on the disk, in the place of `path`, or throws it away where that fails.
static std::string putInPlace(const fs::path& next, const fs::path& path, std::string problem,
                              const fs::path& previous = {}) {
    // A problem handed in by the writer skips both renames, so the old file stays as it is and
    // only `next` is deleted. ENOENT means that there was no old content to keep, which is no
    // failure.
    if (problem.empty() && !previous.empty() && rename(path.c_str(), previous.c_str()) != 0 &&
        errno != ENOENT)
        problem = problemWith(previous);
    if (problem.empty() && rename(next.c_str(), path.c_str()) != 0)
        problem = problemWith(path);
    if (!problem.empty())
        unlink(next.c_str());
    return problem;
}

static std::string replaceFile(const fs::path& path, ByteView content, const fs::path& previous = {}) {
    const fs::path next = unfinished(path);
    // The argument is evaluated first, so the new content is flushed before any rename begins.
    return putInPlace(next, path, writeBytes(next, O_TRUNC, content, true), previous);
}

// `content`: memory that nobody needs any more.
static std::optional<Bytes> readBytes(const fs::path& path, std::string& problem, Bytes content = {}) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) {
        // A file that isn't there gives none without a problem. Folder::read tells a missing file
        // from an unreadable one by this.
        if (errno != ENOENT && errno != ENOTDIR && errno != ENAMETOOLONG)
            problem = problemWith(path);
        return std::nullopt;
    }
    // One byte more than it should hold finds the end without a second round.
    struct stat facts{};
    fstat(file, &facts);
    // For 100 bytes the buffer has 101: the first read fills 100, and the next returns 0 and ends
    // the loop. A buffer of exactly 100 would look full and be doubled.
    content.resize(std::max<off_t>(facts.st_size, 0) + 1);
    size_t filled = 0;
    while (ssize_t count = ::read(file, content.data() + filled, content.size() - filled)) {
        if (count < 0 && errno != EINTR) {
            problem = problemWith(path);
            break;
        }
        filled += std::max<ssize_t>(count, 0);
        // There must always be room left: a read into no room returns 0, which would pass for the
        // end of the file. This also covers files that grow while they are read.
        if (filled == content.size())
            content.resize(filled * 2);
    }
    close(file);
    if (!problem.empty())
        return std::nullopt;
    content.resize(filled);
    return content;
}

// The files at any depth, relative to `folder`.
static std::vector<std::string> filesBelow(const fs::path& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // A folder that is missing or can't be opened gives an empty list, and an error on the way
    // ends the walk with what was found so far.
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        std::error_code ignored;
        if (!isUnfinished(entry->path().filename().string()) && !entry->is_directory(ignored))
            names.push_back(entry->path().lexically_relative(folder).string());
    }
    std::sort(names.begin(), names.end());
    return names;
}

// The system copies, so that a large file never stands in the memory.
static std::string copyFile(const fs::path& from, const fs::path& to) {
    const int original = open(from.c_str(), O_RDONLY | O_CLOEXEC);
    if (original < 0)
        return problemWith(from);
    const fs::path next = unfinished(to);
    std::string problem = writeFile(next, O_TRUNC, true, [original](int copy) {
        constexpr size_t AT_ONCE = 1 << 30;
        // Without an offset, sendfile advances the position of `original` itself, so each round
        // goes on where the last one ended, until 0 marks the end.
        while (ssize_t count = sendfile(copy, original, nullptr, AT_ONCE))
            if (count < 0 && errno != EINTR)
                return false;
        return true;
    });
    close(original);
    // The copy takes the same way as a write, so an existing target is replaced only once the new
    // file is complete.
    return putInPlace(next, to, std::move(problem));
}

static std::string copyAll(const fs::path& from, const fs::path& to) {
    std::error_code error;
    if (!fs::is_directory(from, error))
        return copyFile(from, to);
    // Listed first, because the copy may lie inside the folder.
    std::vector<std::string> names = filesBelow(from);
    fs::create_directories(to, error);
    // The first problem ends the work; files copied before it stay.
    for (const std::string& name : names)
        if (std::string problem = copyFile(from / name, to / name); !problem.empty())
            return problem;
    return {};
}

static std::string removeAll(const fs::path& path) {
    std::error_code error;
    fs::remove_all(path, error);
    return error ? path.string() + ": " + error.message() : "";
}

// ---- Background work

// Works through its jobs on a thread of its own and hands the results out from the clock's steps.
class Folder::Worker : public Animated, public std::enable_shared_from_this<Worker> {
public:
    // A job moves from `_waiting` to `_finished` with its `problem` filled in, and advance then
    // takes it out to call `done`.
    struct Job {
        fs::path path;
        std::function<std::string()> work; // on the thread; returns the problem
        std::function<void(bool success)> done;
        bool isLarge = false; // what `done` gets may take long to use
        std::string problem;
    };

    explicit Worker(Clock& clock) : _clock(clock) {}

    // The Worker must be held by a shared_ptr, as the Folder's constructor makes it, or
    // shared_from_this throws. The thread starts with the first job, so a Folder without
    // background work has none.
    void add(Job job) {
        {
            std::lock_guard lock(_mutex);
            _waiting.push_back(std::move(job));
        }
        // The background thread doesn't touch `_open`, so it needs no lock; in return add, waitFor
        // and advance must be called from one thread.
        ++_open;
        _clock.add(shared_from_this());
        if (!_thread.joinable())
            _thread = std::thread([this] {
                run();
                SDL_TLSCleanup(); // Decoding a sound leaves a note with this thread that SDL didn't start.
            });
        _wake.notify_one();
    }

    // Blocks while there is work on `path`, on a folder around it or on something in it.
    void waitFor(const fs::path& path) {
        if (_open == 0)
            return;
        std::unique_lock lock(_mutex);
        // Both directions count: removing "a" concerns a reader of "a/b", and writing "a/b"
        // concerns whoever lists "a".
        _jobDone.wait(lock, [&] {
            return std::none_of(_waiting.begin(), _waiting.end(), [&](const Job& job) {
                return contains(job.path, path) || contains(path, job.path);
            });
        });
    }

    bool working() const { return _open > 0; }

    bool advance(double) override {
        using Time = std::chrono::steady_clock;
        constexpr auto PORTION = std::chrono::milliseconds(8);
        const Time::time_point start = Time::now();
        // The count is taken once, so jobs that finish during the callbacks are left for the next
        // step.
        for (size_t count = finished(); count > 0; --count) {
            Job job = takeFinished();
            // Counted down before the callback, so working() is already false inside the last one,
            // unless it adds a new job. The mutex is free by then, so callbacks may add jobs or
            // wait for them.
            --_open;
            if (!job.problem.empty())
                report(job.problem);
            if (job.done)
                job.done(job.problem.empty());
            // The callback may have destroyed the Folder, whose destructor calls end; the
            // remaining callbacks are then dropped.
            if (_ended)
                return false;
            // The time is looked at only after a large job, so at least one job is handed out in a
            // step that has any. If each takes 5 ms, the second brings it to 10 and the rest wait
            // for the next step.
            if (job.isLarge && Time::now() - start > PORTION)
                break;
        }
        return _open > 0;
    }

    // `_stop` is set under the mutex, or the thread could miss it between its test and its sleep.
    // run leaves only when nothing is waiting, so the join lasts until all queued work is done,
    // though its callbacks are not called.
    void end() {
        _ended = true;
        _clock.remove(this);
        {
            std::lock_guard lock(_mutex);
            _stop = true;
        }
        _wake.notify_one();
        if (_thread.joinable())
            _thread.join();
    }

private:
    size_t finished() {
        std::lock_guard lock(_mutex);
        return _finished.size();
    }

    Job takeFinished() {
        std::lock_guard lock(_mutex);
        Job job = std::move(_finished.front());
        _finished.pop_front();
        return job;
    }

    static bool contains(const fs::path& outer, const fs::path& inner) {
        // "a/b" contains "a/b" and "a/b/c", but not "a/bc", because the next character must be a
        // slash.
        const std::string &folder = outer.native(), &name = inner.native();
        return name.starts_with(folder) && (name.size() == folder.size() || name[folder.size()] == '/');
    }

    void run() {
        std::unique_lock lock(_mutex);
        while (true) {
            _wake.wait(lock, [this] { return _stop || !_waiting.empty(); });
            if (_waiting.empty())
                return;
            // It stays in the list while it runs, for those who wait for its file.
            auto work = std::move(_waiting.front().work);
            // Unlocked, so that jobs can be added meanwhile. add only appends and only this thread
            // removes from the front, so front() is still the same job afterwards.
            lock.unlock();
            std::string problem = work();
            // Frees what the work had captured, such as the bytes of a write, while the lock is
            // not held.
            work = nullptr;
            lock.lock();
            // The move and the pop happen under one lock, and the waiting are woken only after the
            // job has left the list they look through.
            _finished.push_back(std::move(_waiting.front()));
            _finished.back().problem = std::move(problem);
            _waiting.pop_front();
            _jobDone.notify_all();
        }
    }

    Clock& _clock;
    std::thread _thread;
    int _open = 0; // jobs whose callback has not been called
    bool _ended = false;

    std::mutex _mutex; // guards what follows
    std::condition_variable _wake, _jobDone;
    std::deque<Job> _waiting, _finished;
    bool _stop = false;
};

// ---- The folder

Folder::Folder(fs::path root, Clock& clock)
    : _root(fs::absolute(root / ".").lexically_normal().parent_path()),
      _worker(std::make_shared<Worker>(clock)) {}

// The thread must be joined here: destroying a std::thread that is still joinable ends the
// program.
Folder::~Folder() {
    _worker->end();
}

std::optional<fs::path> Folder::path(std::string_view name) const {
    auto inside = insideName(name);
    // Appending an empty name would add a slash at the end, and the result would no longer equal
    // `_root`, which remove and removeLater compare with.
    if (inside)
        return inside->empty() ? _root : _root / *inside;
    report("refused a file name that leaves its folder: " + std::string(name));
    return std::nullopt;
}

// This keeps the order of calls: a read after writeLater on the same name finds the new content. A
// job's own work must not come here, as it would wait for itself.
std::optional<fs::path> Folder::settled(std::string_view name) const {
    auto settled = path(name);
    if (settled)
        _worker->waitFor(*settled);
    return settled;
}

// Says what went wrong, if anything did.
static bool succeeded(const std::string& problem) {
    if (!problem.empty())
        report(problem);
    return problem.empty();
}

bool Folder::exists(std::string_view name) const {
    return facts(name).has_value();
}

bool Folder::isFolder(std::string_view name) const {
    auto found = facts(name);
    return found && found->folder;
}

std::optional<FileFacts> Folder::facts(std::string_view name) const {
    // Addresses of all kinds are asked for here, so a name that leaves is simply not there.
    struct stat found{};
    // insideName is asked first because path would log the refusal, and settled would then have no
    // value to dereference.
    if (!insideName(name) || stat(settled(name)->c_str(), &found) != 0)
        return std::nullopt;
    return FileFacts{S_ISDIR(found.st_mode), static_cast<uint64_t>(found.st_size), found.st_mtime};
}

std::vector<std::string> Folder::list(std::string_view folder) const {
    std::vector<std::string> names;
    auto path = settled(folder);
    std::error_code error;
    // A refused name becomes an empty path, which can't be opened, so the list stays empty.
    for (fs::directory_iterator entry(path.value_or(""), error), end; !error && entry != end;
         entry.increment(error))
        if (std::string name = entry->path().filename().string(); !isUnfinished(name))
            names.push_back(std::move(name));
    std::sort(names.begin(), names.end());
    return names;
}

std::vector<std::string> Folder::listAll(std::string_view folder) const {
    auto path = settled(folder);
    return path ? filesBelow(*path) : std::vector<std::string>{};
}

std::optional<Bytes> Folder::read(std::string_view name, bool* isUnreadable) const {
    auto path = settled(name);
    if (!path)
        return std::nullopt;
    std::string problem;
    auto content = readBytes(*path, problem);
    // A missing file leaves `problem` empty and so counts as read here, although `content` is
    // none.
    const bool isRead = succeeded(problem);
    if (isUnreadable)
        *isUnreadable = !isRead;
    return content;
}

std::optional<std::string> Folder::readText(std::string_view name) const {
    auto content = read(name);
    return content ? std::optional<std::string>(ByteView(*content).text()) : std::nullopt;
}

bool Folder::write(std::string_view name, ByteView content, std::string_view previousName) {
    auto path = settled(name);
    // An empty path means that no old content is to be kept; none means that the name was refused,
    // and then nothing is written.
    auto previous = previousName.empty() ? fs::path() : settled(previousName);
    // An optional that isn't set never equals 0, so this applies only after pretendFreeSpace(0).
    if (_pretendedSpace == 0)
        return succeeded(std::string(name) + ": " + NO_SPACE);
    return path && previous && succeeded(replaceFile(*path, content, *previous));
}

bool Folder::append(std::string_view name, ByteView content) {
    auto path = settled(name);
    // Adds to the file in place, without a second file and without a flush, so a crash can lose
    // what was added last.
    return path && succeeded(writeBytes(*path, O_APPEND, content, false));
}

bool Folder::makeFolder(std::string_view name) {
    auto path = settled(name);
    std::error_code error;
    if (path)
        fs::create_directories(*path, error);
    return path && succeeded(error ? path->string() + ": " + error.message() : "");
}

bool Folder::move(std::string_view from, std::string_view to) {
    auto source = settled(from), target = settled(to);
    if (!source || !target)
        return false;
    std::error_code ignored;
    fs::create_directories(target->parent_path(), ignored);
    return succeeded(rename(source->c_str(), target->c_str()) == 0 ? "" : problemWith(*source));
}

bool Folder::remove(std::string_view name) {
    auto path = settled(name);
    // "" and "a/.." both come out as the root.
    if (path == _root)
        return succeeded(_root.string() + ": is never removed as a whole");
    return path && succeeded(removeAll(*path));
}

bool Folder::copy(const Folder& source, std::string_view from, std::string_view to) {
    // Each side waits on its own Folder's jobs, since every Folder has its own Worker.
    auto original = source.settled(from), target = settled(to);
    return original && target && succeeded(copyAll(*original, *target));
}

void Folder::later(std::optional<fs::path> path, std::function<std::string()> work, Done done,
                   bool isLarge) const {
    // A refused name still becomes a job, so `done` is called with false in its turn like any
    // other. The given work is replaced because it would dereference the missing path.
    if (!path)
        work = [] { return std::string("nothing was done for the refused name"); };
    _worker->add({path.value_or(""), std::move(work), std::move(done), isLarge, {}});
}

void Folder::readLater(std::string_view name, Loaded done, std::function<void(ByteView)> prepare) const {
    auto file = path(name);
    // Shared by the work and the callback. It needs no lock of its own: the callback runs after
    // the job has passed through the Worker's mutex.
    auto content = std::make_shared<std::optional<Bytes>>();
    const bool isLarge = prepare != nullptr;
    auto read = [file, content, prepare = std::move(prepare)] {
        thread_local Bytes spare; // new memory costs more than what is read into it
        std::string problem;
        *content = readBytes(*file, problem, prepare ? std::exchange(spare, {}) : Bytes());
        // The buffer goes back to `spare` for the next read. `content` then holds empty bytes
        // rather than none, so the callback can still tell a file that was read from one that
        // wasn't.
        if (*content && prepare) {
            prepare(**content);
            spare = std::exchange(**content, {});
        }
        return problem;
    };
    // The success flag is ignored because missing content already says it. `done` must be callable
    // here, while writeLater also takes a null one.
    later(
        file, std::move(read), [content, done = std::move(done)](bool) { done(std::move(*content)); },
        isLarge);
}

void Folder::writeLater(std::string_view name, Bytes content, Done done, std::string_view previousName) {
    auto file = path(name);
    auto previous = previousName.empty() ? fs::path() : path(previousName);
    // Looked up now, on the caller's thread, so that the job reads no field of the Folder while it
    // runs.
    const bool isFull = _pretendedSpace == 0;
    auto write = [=, content = std::move(content)]() -> std::string {
        return isFull ? NO_SPACE : replaceFile(*file, content, *previous);
    };
    // When the previous name was refused, its empty optional is passed on, so later turns down the
    // whole write.
    later(previous ? file : previous, std::move(write), std::move(done));
}

void Folder::removeLater(std::string_view name, Done done) {
    auto file = path(name);
    // Without a path the root is treated like a refused name, and `done` gets false.
    if (file == _root)
        file.reset();
    later(file, [file] { return removeAll(*file); }, std::move(done));
}

void Folder::copyLater(const Folder& source, std::string_view from, std::string_view to, Done done) {
    // Within one Folder the queue already keeps the order. Another Folder's jobs run on another
    // thread, so its due work on `from` is waited for here, which may block.
    auto original = &source == this ? path(from) : source.settled(from);
    auto target = original ? path(to) : std::nullopt;
    later(target, [original, target] { return copyAll(*original, *target); }, std::move(done));
}

void Folder::finishWork() const {
    // Job paths lie at or below the root, so this waits for all of them.
    _worker->waitFor(_root);
}

bool Folder::working() const {
    return _worker->working();
}

uint64_t Folder::freeSpace() const {
    if (_pretendedSpace)
        return *_pretendedSpace;
    // The folder itself is only made with its first file.
    fs::path existing = _root;
    std::error_code error;
    // Climbs to the nearest folder that exists, because the space can't be asked of a path that
    // isn't there. The root of the file system ends the climb.
    while (!fs::exists(existing, error) && existing != existing.root_path())
        existing = existing.parent_path();
    auto space = fs::space(existing, error);
    return error ? 0 : space.available;
}

fs::path desktopStorage(std::string_view programName) {
    const char* data = std::getenv("XDG_DATA_HOME");
    // A relative value is passed over in favour of the home folder; where HOME is unset or empty
    // too, /tmp takes its place.
    if (data && *data == '/')
        return fs::path(data) / programName;
    const char* home = std::getenv("HOME");
    return fs::path(home && *home ? home : "/tmp") / ".local/share" / programName;
}
