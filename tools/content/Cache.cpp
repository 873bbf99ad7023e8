/*
 * Keeps made bytes in files named by the SHA-1 of recipe and source; get renews a file's time at
 * each hit, and tidy removes what has gone thirty days without one.
 */
#include "Cache.h"

using namespace std::chrono_literals;

std::string Cache::get(std::string_view recipe, std::string_view source,
                       const std::function<std::string()>& make) const {
    // The line break keeps recipe and source apart, so that "a" with "bc" is not "ab" with "c".
    std::string digest = sha1(std::string(recipe) + '\n' + std::string(source));
    fs::path file = _folder / digest.substr(0, 2) / digest.substr(2);
    std::error_code none;
    if (fs::exists(file, none)) {
        // tidy goes by this time, not by when the file was made.
        fs::last_write_time(file, fs::file_time_type::clock::now(), none);
        return readFile(file);
    }
    std::string made = make();
    writeFile(file, made);
    return made;
}

void Cache::tidy() const {
    std::error_code none;
    auto now = fs::file_time_type::clock::now(), oldest = now - 30 * 24h;
    fs::path tidied = _folder / "tidied";
    // Without a stamp file the error is set, and the sweep goes ahead.
    if (auto last = fs::last_write_time(tidied, none); !none && last > now - 24h)
        return;
    writeFile(tidied, std::to_string(now.time_since_epoch().count()));
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(_folder, none))
        if (entry.is_regular_file(none) && entry.last_write_time(none) < oldest)
            fs::remove(entry.path(), none);
}
