/*
 * Reads and writes files, locks them, makes digests and spreads work over threads. What goes wrong
 * with a file is thrown as a `Complaint` that names it, and `inParallel` collects such messages
 * from its threads and throws them as one error at the end. `writeFile` may be called from several
 * threads or processes at once, since each call writes to a temporary file of its own.
 */
#include "Tools.h"

#include <algorithm>
#include <atomic>
#include <fcntl.h>
#include <fstream>
#include <mutex>
#include <nlohmann/json.hpp>
#include <openssl/evp.h>
#include <set>
#include <sstream>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

Complaint::Complaint(const fs::path& file, const std::string& what)
    : std::runtime_error(fs::proximate(file).string() + ": " + what) {}

std::string readFile(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::ostringstream text;
    // Inserting a buffer without a single byte sets the stream's fail bit, which is why an empty
    // file is refused too.
    if (!in || !(text << in.rdbuf()))
        throw Complaint(file, "can't be read, or is empty");
    return std::move(text).str();
}

nlohmann::ordered_json readJson(const fs::path& file) {
    using Json = nlohmann::ordered_json;
    // Of two members with one key the first would be lost without a word.
    std::vector<std::set<std::string>> objects;
    // Each open object has its own set of keys on the stack, so the same key may stand in a nested
    // object or a neighbour.
    const auto check = [&](int, Json::parse_event_t event, const Json& parsed) {
        if (event == Json::parse_event_t::object_start)
            objects.emplace_back();
        else if (event == Json::parse_event_t::object_end)
            objects.pop_back();
        else if (event == Json::parse_event_t::key && !objects.back().insert(parsed).second)
            throw Complaint(file, "\"" + parsed.get<std::string>() + "\" stands there twice");
        return true;
    };
    try {
        return Json::parse(readFile(file), check, true, true);
    } catch (const nlohmann::json::parse_error& error) {
        std::string_view what = error.what();
        // Drops the library's tag in square brackets, and keeps the text with the place of the
        // error.
        throw Complaint(file, std::string(what.substr(std::min(what.size(), what.find("] ") + 2))));
    }
}

std::vector<fs::path> filesIn(const fs::path& folder, std::string_view ending) {
    std::vector<fs::path> files;
    if (fs::is_directory(folder))
        for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
            std::string name = entry.path().filename().string();
            if (name.ends_with(ending) && !name.starts_with('.'))
                files.push_back(entry.path());
        }
    // A directory is listed in no certain order; sorting makes the result the same everywhere.
    std::sort(files.begin(), files.end());
    return files;
}

void writeFile(const fs::path& file, std::string_view bytes) {
    std::error_code none;
    if (fs::file_size(file, none) == bytes.size() && !none && readFile(file) == bytes)
        return;
    fs::create_directories(file.parent_path());
    static std::atomic<int> number;
    fs::path fresh = file;
    // Process id and counter keep writers apart: "a.json" is written as, say, "a.json.4711.0.new".
    // It lies in the same folder, so the rename replaces the old file in one step.
    fresh += "." + std::to_string(getpid()) + "." + std::to_string(number++) + ".new";
    std::ofstream out(fresh, std::ios::binary);
    out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Closed before the check, because the last bytes may fail only when they are flushed.
    out.close();
    if (!out) {
        fs::remove(fresh, none);
        throw Complaint(file, "can't be written");
    }
    fs::rename(fresh, file);
}

// Makes the file if need be and waits until the lock is free. O_CLOEXEC keeps started programs
// from inheriting the descriptor and, with it, the lock.
FileLock::FileLock(const fs::path& file) : _file(open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644)) {
    if (_file < 0 || flock(_file, LOCK_EX) != 0)
        throw Complaint(file, "can't be locked");
}

FileLock::~FileLock() {
    // This gives the lock back; the file itself stays.
    close(_file);
}

std::string sha1(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_sha1(), nullptr);
    std::string text;
    for (unsigned i = 0; i < length; ++i) {
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 15];
    }
    return text;
}

void inParallel(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    std::mutex mutex;
    // A set, so that equal complaints appear once and their order doesn't depend on which thread
    // was faster.
    std::set<std::string> complaints;
    auto worker = [&] {
        // Each thread fetches the next free index, so long and short jobs even out. A complaint
        // doesn't stop the remaining ones.
        for (size_t i; (i = next++) < count;) {
            try {
                work(i);
            } catch (const std::exception& complaint) {
                std::lock_guard lock(mutex);
                complaints.insert(complaint.what());
            }
        }
    };
    std::vector<std::jthread> threads;
    // Starts at 1 because the calling thread works too; if the number of cores is unknown (0), it
    // does everything alone.
    for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(worker);
    worker();
    // Joins the threads: only then may `complaints` be read without the mutex.
    threads.clear();
    if (complaints.empty())
        return;
    std::string all;
    for (const std::string& complaint : complaints)
        all += (all.empty() ? "" : "\n") + complaint;
    throw std::runtime_error(all);
}
