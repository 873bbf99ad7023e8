/*
 * Turns the words of the command line into the settings for a desktop start. The environment gives
 * the first values, then the words are taken from left to right: a switch is turned on, an option
 * hands the next word to readValue, and anything else must be the id of a level. Both methods
 * answer with an empty string when all is well and otherwise with the message for the user. The
 * first problem ends the reading, and what was set before it stays set.
 */
#include "desktop/Options.h"

#include "core/utils/ObjectUtil.h"

#include <charconv>
#include <fstream>

// True when the whole text is a number from `least` to `most`.
template <class Number>
static bool readNumber(std::string_view text, Number& number, Number least, Number most) {
    // Comparing the end refuses text such as 12x, and an empty text is an error by itself. The
    // number is written before its range is checked, so a refused one may already be stored.
    const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    return error == std::errc() && end == text.end() && number >= least && number <= most;
}

// A variable that is set but empty counts as not set.
static bool isSet(const char* variable) {
    const char* value = std::getenv(variable);
    return value && *value;
}

static std::string friendsWhoPlay() {
    std::string names;
    for (const backstage::Person& person : backstage::CAST)
        if (person.plays() && std::string_view(person.id) != backstage::PLAYER)
            names += (names.empty() ? "" : ", ") + std::string(person.id);
    return names;
}

static bool isLevel(const std::string& id, const std::filesystem::path& content) {
    // Parsing is told not to throw. A missing or broken file gives a value that is no array, and
    // then no word is a level.
    const Json levels = Json::parse(std::ifstream(content / "server/AND_HD/levels.json"), nullptr, false);
    return levels.is_array() && std::ranges::any_of(levels, [&](const Json& level) {
               return ObjectUtil::text(level, "id") == id;
           });
}

std::string Options::read(const std::vector<std::string>& words, const std::filesystem::path& content) {
    stage.offscreen = !isSet("DISPLAY") && !isSet("WAYLAND_DISPLAY");
    isLogShown = isSet("THEATRE_LOG");
    const std::map<std::string, bool*> switches = {
        {"--offscreen", &stage.offscreen}, {"--log", &isLogShown}, {"--alone", &isAlone}};

    for (size_t place = 0; place < words.size(); ++place) {
        const std::string& word = words[place];
        if (const auto found = switches.find(word); found != switches.end()) {
            *found->second = true;
        } else if (word.starts_with('-')) {
            // Moving on here takes the value out of the loop: after --size at place 0 and 1280x720
            // at place 1, reading goes on at 2. An option at the very end gets an empty value.
            if (std::string problem = readValue(word, ++place < words.size() ? words[place] : "");
                !problem.empty())
                return problem;
        } else if (isLevel(word, content)) {
            launchParameters["level"] = word;
        } else {
            return "There is no level " + word + ".";
        }
    }
    // Checked after the loop, so the order of --as and --alone makes no difference.
    if (user != backstage::PLAYER && isAlone)
        return "--as needs backstage, so it doesn't go with --alone.";
    return "";
}

std::string Options::readValue(const std::string& option, const std::string& value) {
    // The message for --size names these limits too, so they have to be changed together.
    constexpr int SMALLEST = 200, LARGEST = 8192;
    if (option == "--seconds")
        return readNumber(value, seconds, 0.001, 1e9) ? "" : "--seconds wants a number above 0.";
    if (option == "--size") {
        const size_t cross = value.find('x');
        const bool isRight = cross != std::string::npos &&
                             readNumber(value.substr(0, cross), stage.width, SMALLEST, LARGEST) &&
                             readNumber(value.substr(cross + 1), stage.height, SMALLEST, LARGEST);
        return isRight ? "" : "--size wants a width and a height from 200 to 8192, such as 1280x720.";
    }
    if (option == "--set") {
        // The first equals sign divides: a=b=c sets a to b=c. The name can't be empty, but the
        // value can.
        const size_t equals = value.find('=');
        if (equals == 0 || equals == std::string::npos)
            return "--set wants NAME=VALUE, such as language=de.";
        launchParameters[value.substr(0, equals)] = value.substr(equals + 1);
        return "";
    }
    if (option == "--as") {
        user = value;
        // tolower is undefined for negative values, which a plain char may hold, hence the
        // unsigned letter.
        std::ranges::transform(user, user.begin(), [](unsigned char letter) { return std::tolower(letter); });
        stage.title += " (" + user + ")";
        const backstage::Person* person = backstage::findPerson(user);
        return person && person->plays() ? "" : "--as wants one of " + friendsWhoPlay() + ".";
    }
    return "There is no option " + option + "; ./play --help lists them.";
}
