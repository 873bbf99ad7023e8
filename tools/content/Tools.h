// Small things that the whole content tool needs: files, digests, work on all cores, one-line complaints.
#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace fs = std::filesystem;

// What is wrong with a source, said in one line that begins with its file.
class Complaint : public std::runtime_error {
public:
    Complaint(const fs::path& file, const std::string& what);
};

std::string readFile(const fs::path& file);
nlohmann::ordered_json readJson(const fs::path& file); // remarks are allowed
// The files directly in a folder whose names end so, sorted; none where there is no such folder.
std::vector<fs::path> filesIn(const fs::path& folder, std::string_view ending);
// The file is written whole or not at all. One that holds these bytes already is not touched.
void writeFile(const fs::path& file, std::string_view bytes);

// Nobody else holds the same file's lock while this lives.
class FileLock {
public:
    explicit FileLock(const fs::path& file);
    ~FileLock();
    FileLock(const FileLock&) = delete;

private:
    int _file;
};

std::string sha1(std::string_view bytes);

// Runs work(0) to work(count - 1) on all cores. Complaints of all are gathered into one.
void inParallel(size_t count, const std::function<void(size_t)>& work);
