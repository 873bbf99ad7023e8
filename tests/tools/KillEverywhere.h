// Ends the game in the middle of whatever it does to the disk.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

// This process may rename so many files or folders, and ends just before the next.
void killAfterRenames(int renames);

// Nothing ends, but each rename to a name that this chooses fails, as on a full disk.
void failRenames(std::function<bool(const std::string& to)> chooses);

// Every change of the disk becomes visible by a rename. `run` is ended before the first rename, before the
// second, and so on; each time `check` looks at what is left in `folder`.
void killEverywhere(const std::filesystem::path& folder, const std::function<void()>& run,
                    const std::function<void(int renames)>& check);

using TellOfFolder = std::function<std::string(const std::filesystem::path& folder)>;

// The same for a game with threads or a picture, which can't be forked. `run` is not ended, but after each
// rename `folder` is copied into a new folder in `copies`. Those are returned in their order, and named after
// what had changed: "3 assets AND_HD en.json". With `tell`, only what it tells of the folder matters, and
// each different tale leaves one copy.
std::vector<std::filesystem::path> copyAfterEveryChange(const std::filesystem::path& folder,
                                                        const std::filesystem::path& copies,
                                                        const std::function<void()>& run,
                                                        const TellOfFolder& tell = nullptr);
