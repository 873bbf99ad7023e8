// Files include only from rooms that src/rooms.cmake lets their own room use.
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <sstream>

namespace {

using Rooms = std::map<std::string, std::set<std::string>>; // a room and those it may include from

// Each room names only rooms declared before it, no feature names another, and nobody names the attic.
Rooms readRooms(const std::filesystem::path& path) {
    Rooms rooms;
    std::ifstream declarations(path);
    for (std::string statement; std::getline(declarations, statement, ')');) {
        const size_t start = statement.find("\nroom(");
        if (start == std::string::npos)
            continue;
        std::istringstream words(statement.substr(start + 6));
        std::string room, word;
        words >> room;
        std::set<std::string> allowed{room};
        while (words >> word && word != "LIBRARIES") {
            if (word == "USES")
                continue;
            if (word.starts_with("$")) { // ${features} or ${rooms}: all that were declared before
                for (const auto& [other, theirs] : rooms)
                    if (word == "${rooms}" || other.starts_with("features/"))
                        allowed.insert(other);
                continue;
            }
            EXPECT_TRUE(rooms.contains(word))
                << path << ": " << room << " uses " << word << " before it is declared";
            EXPECT_FALSE(room.starts_with("features/") && word.starts_with("features/"))
                << path << ": " << room << " uses its neighbour " << word;
            EXPECT_NE(word, "attic") << path << ": " << room << " uses what the game keeps for later";
            allowed.insert(word);
        }
        rooms[room] = allowed;
    }
    return rooms;
}

// The room that a file under src/ stands in: the longest name that its path begins with.
std::string roomOf(const Rooms& rooms, const std::string& file) {
    std::string found;
    for (auto& [room, allowed] : rooms)
        if (file.starts_with(room + "/") && room.size() > found.size())
            found = room;
    return found;
}

TEST(House, FilesIncludeOnlyFromRoomsTheyMayUse) {
    const std::filesystem::path source = "src";
    Rooms rooms = readRooms(source / "rooms.cmake");
    ASSERT_GT(rooms.size(), 10u) << "to be started in the project's folder";

    for (auto& entry : std::filesystem::recursive_directory_iterator(source)) {
        std::string file = entry.path().lexically_relative(source).string();
        if (!entry.is_regular_file() || file.find('/') == std::string::npos)
            continue;
        std::string room = roomOf(rooms, file);
        EXPECT_NE(room, "") << "src/" << file << " stands in no room of src/rooms.cmake";

        std::ifstream lines(entry.path());
        constexpr std::string_view INCLUDE = "#include \"";
        for (std::string line; std::getline(lines, line);) {
            if (!line.starts_with(INCLUDE))
                continue;
            std::string included = line.substr(INCLUDE.size(), line.rfind('"') - INCLUDE.size());
            std::string other = roomOf(rooms, included);
            EXPECT_TRUE(rooms[room].contains(other))
                << "src/" << file << " includes " << included << ", but the room " << room << " may not use "
                << (other.empty() ? "what is no room" : other);
        }
    }
}

}
