/*
 * Turns the JSON of a skeleton file into puppets and works out the value of a track at a given
 * time. SkeletonData::fromJson reads the parts of a puppet, hangs them on each other, then reads
 * moves and skins; the later steps use the numbers that the parts got in the first. Names of parts
 * become indexes and degrees become radians on the way. Mistakes go to the JsonReader through
 * refuse(), and fromJson asks ok() at the end and hands out the whole data or none. Track::at
 * relies on what the reading ensures: at least one key, and key times that rise strictly.
 */
#include "platform/motion/SkeletonData.h"

#include "platform/basics/Json.h"
#include "platform/basics/Report.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <nlohmann/json.hpp>
#include <numbers>

namespace {

using Puppet = SkeletonData::Puppet;
using Part = SkeletonData::Part;
using Move = SkeletonData::Move;
using Track = SkeletonData::Track;
using Key = SkeletonData::Key;
using Channel = SkeletonData::Channel;

constexpr float DEGREE = std::numbers::pi_v<float> / 180;

// Gives -1 where no part bears the name, the same number that Part::on holds for a part without a
// carrier.
int numberOf(const Puppet& puppet, std::string_view part) {
    auto found = std::ranges::find(puppet.parts, part, &Part::name);
    return found == puppet.parts.end() ? -1 : static_cast<int>(found - puppet.parts.begin());
}

// [x, y], or one number for both.
Point readPoint(const JsonReader& from, std::string_view key, Point otherwise) {
    // The check has to come first, since looking up a missing key in a const Json is undefined.
    if (!from.has(key))
        return otherwise;
    const Json& value = from.json()[std::string(key)];
    if (value.is_number())
        return {value.get<float>(), value.get<float>()};
    std::vector<double> numbers = from.numbers(key);
    if (numbers.size() == 2)
        return {static_cast<float>(numbers[0]), static_cast<float>(numbers[1])};
    from.refuse(key, "two numbers");
    return otherwise;
}

std::vector<std::string> readPictures(const JsonReader& from, std::string_view key) {
    bool single = from.has(key) && from.json()[std::string(key)].is_string();
    return single ? std::vector{from.text(key)} : from.texts(key);
}

// Parts and the picture lists of the first skin grow side by side, so one number finds a part in
// both. That number is also its place in the file's list, which hangParts counts on.
void readParts(Puppet& puppet, const JsonReader& from) {
    puppet.skins.push_back({});
    for (const JsonReader& reader : from.list("parts")) {
        Part part;
        part.name = reader.text("name");
        // The new part is not in the list yet, so it cannot collide with itself. Of two parts with
        // one name numberOf would find only the first.
        if (numberOf(puppet, part.name) >= 0)
            reader.refuse("name", "a name that no other part has");
        part.at = readPoint(reader, "at", {});
        if (reader.has("pin"))
            part.pin = readPoint(reader, "pin", {});
        part.turn = static_cast<float>(reader.number("turn", 0)) * DEGREE;
        part.size = readPoint(reader, "size", {1, 1});
        part.alpha = static_cast<float>(reader.number("alpha", 1));
        puppet.skins.front().pictures.push_back(reader.has("pictures") ? readPictures(reader, "pictures")
                                                                       : std::vector{part.name});
        puppet.parts.push_back(std::move(part));
    }
}

// A part may hang on one that lies before or behind it, but not on itself by any way.
void hangParts(Puppet& puppet, const JsonReader& from) {
    std::vector<JsonReader> readers = from.list("parts");
    for (size_t index = 0; index < readers.size(); ++index)
        if (readers[index].has("on")) {
            // Names are looked up only after readParts has gone through the whole list, which lets
            // a part hang on one that comes later.
            puppet.parts[index].on = numberOf(puppet, readers[index].text("on"));
            if (puppet.parts[index].on < 0)
                readers[index].refuse("on", "the name of a part");
        }
    // Each pass places the parts whose carrier is already placed, until a pass places none. With
    // part 0 on 1, 1 on 2 and 2 on nothing, the passes place 2, then 1, then 0. Parts in a ring
    // wait for each other and stay unplaced, as does whatever hangs on them.
    std::vector<bool> placed(puppet.parts.size());
    for (bool more = true; more;) {
        more = false;
        for (size_t index = 0; index < puppet.parts.size(); ++index) {
            int on = puppet.parts[index].on;
            if (placed[index] || (on >= 0 && !placed[on]))
                continue;
            puppet.order.push_back(static_cast<int>(index));
            more = placed[index] = true;
        }
    }
    if (auto left = std::ranges::find(placed, false); left != placed.end() && from.ok())
        readers[left - placed.begin()].refuse("on", "a part that does not hang on this one");
}

void readSkins(Puppet& puppet, const JsonReader& from) {
    for (auto& [name, reader] : from.object("skins").members()) {
        // A skin starts as a copy of the first one, so it has to name only the parts that look
        // different.
        SkeletonData::Skin skin = puppet.skins.front();
        skin.name = name;
        for (auto& [part, pictures] : reader.members()) {
            int number = numberOf(puppet, part);
            if (number < 0)
                reader.refuse(part, "the name of a part as the key");
            else
                skin.pictures[number] = readPictures(reader, part);
        }
        puppet.skins.push_back(std::move(skin));
    }
}

// One row for each kind of track. `rest` is the value that leaves a part as it is, the same as the
// defaults of Armature::Pose: no shift, no turn, size and alpha 1, picture 0.
struct ChannelName {
    std::string_view name;
    Channel channel;
    Point rest;
    const char* expected;
};
constexpr ChannelName CHANNELS[] = {
    {"move", Channel::MOVE, {0, 0}, "[seconds, x, y]"},
    {"turn", Channel::TURN, {0, 0}, "[seconds, degrees]"},
    {"size", Channel::SIZE, {1, 1}, "[seconds, size] or [seconds, width, height]"},
    {"alpha", Channel::ALPHA, {1, 1}, "[seconds, alpha]"},
    {"picture", Channel::PICTURE, {0, 0}, "[seconds, the name of a picture or null]"},
};

// [0.5, 10, 20, "easeOut"]: when, where to, and how it comes there.
Key readKey(const JsonReader& reader, const ChannelName& channel, std::vector<std::string>& pictures) {
    std::vector<JsonReader> values = reader.list();
    Key key;
    if (values.size() < 2) {
        reader.refuse("", channel.expected);
        return key;
    }
    key.time = static_cast<float>(values[0].number());
    // A picture is kept as its place in the part's list, with -1 for null. If the list holds only
    // "open", a key that names "shut" gets 1 and "shut" is appended; a later key with that name
    // finds it there.
    if (channel.channel == Channel::PICTURE) {
        key.value.x = -1;
        if (!values[1].json().is_null()) {
            auto found = std::ranges::find(pictures, values[1].text());
            key.value.x = static_cast<float>(found - pictures.begin());
            if (found == pictures.end())
                pictures.push_back(values[1].text());
        }
        return key;
    }

    if (values.back().json().is_string()) {
        std::string name = values.back().text();
        key.ease = easeNamed(name);
        // easeNamed answers LINEAR for unknown names too, so only the name itself tells a real
        // "linear" from a misspelt curve.
        if (key.ease == Ease::LINEAR && name != "linear")
            values.back().refuse("", "a curve, such as easeOut or linear");
        values.pop_back();
    }
    // Both limits count the time as well, but no longer the curve, which was taken off above.
    size_t most = channel.channel == Channel::MOVE || channel.channel == Channel::SIZE ? 3 : 2;
    size_t least = channel.channel == Channel::MOVE ? 3 : 2;
    if (values.size() < least || values.size() > most) {
        reader.refuse("", channel.expected);
        return key;
    }
    // With a single number, values[1] is also the last entry, so [0.5, 2] for a size gives 2 for
    // width and height.
    key.value = {static_cast<float>(values[1].number()), static_cast<float>(values.back().number())};
    if (channel.channel == Channel::TURN)
        key.value = key.value * DEGREE;
    return key;
}

// Without a named curve the value flows through its keys: it rests where it turns back and passes the others.
float slopeAt(float before, float after) {
    // The harmonic mean of the slopes on both sides: 10 and 30 give 600 / 40 = 15. It stays below
    // twice the flatter slope, which keeps the curve from shooting past a key. Asking for equal
    // signs also rules out a division by zero.
    return before * after > 0 ? 2 * before * after / (before + after) : 0;
}

// The first and last key keep slope 0, so the motion starts and ends softly. The divisions need
// key times that differ, which readTracks has checked before.
void smooth(std::vector<Key>& keys) {
    for (size_t index = 1; index + 1 < keys.size(); ++index) {
        const Key &before = keys[index - 1], &after = keys[index + 1];
        Key& key = keys[index];
        Point rise = (key.value - before.value) * (1 / (key.time - before.time));
        Point next = (after.value - key.value) * (1 / (after.time - key.time));
        key.slope = {slopeAt(rise.x, next.x), slopeAt(rise.y, next.y)};
    }
}

void readTracks(Move& move, Puppet& puppet, int part, const JsonReader& from) {
    for (auto& [name, reader] : from.members()) {
        auto* channel = std::ranges::find(CHANNELS, name, &ChannelName::name);
        if (channel == std::end(CHANNELS)) {
            from.refuse(name, "move, turn, size, alpha or picture as the key");
            continue;
        }
        // Whatever is first told later begins as it is when the puppet rests.
        Track track{part, channel->channel, {}};
        // If the first key is [0.5, 10, 20] for a move, a key at 0 with the rest value goes before
        // it, and the part glides from there during the first half second.
        auto first = reader.list();
        if (!first.empty() && first[0].list().size() > 1 && first[0].list()[0].number() > 0)
            track.keys.push_back({0, channel->rest});
        for (const JsonReader& keyReader : reader.list()) {
            // The list is passed to be changed: a picture key may add a name to it.
            Key key = readKey(keyReader, *channel, puppet.skins.front().pictures[part]);
            if (key.time < 0 || (!track.keys.empty() && key.time <= track.keys.back().time)) {
                // Equal times would make a stretch of length 0, by which smooth() and Track::at
                // divide.
                keyReader.refuse("", "a later time than the one before");
                return;
            }
            track.keys.push_back(key);
        }
        if (track.keys.empty())
            continue;
        smooth(track.keys);
        // The move lasts at least until its latest key, unless the file sets "seconds" itself.
        move.seconds = std::max(move.seconds, track.keys.back().time);
        move.tracks.push_back(std::move(track));
    }
}

void readMoves(Puppet& puppet, const JsonReader& from) {
    for (auto& [name, reader] : from.object("moves").members()) {
        Move move;
        move.name = name;
        for (auto& [key, value] : reader.members()) {
            // These words belong to the move as a whole; any other key has to name a part.
            if (key == "seconds" || key == "plays" || key == "fade" || key == "events")
                continue;
            int part = numberOf(puppet, key);
            if (part < 0)
                reader.refuse(key, "the name of a part as the key");
            else
                readTracks(move, puppet, part, value);
        }
        // A length from the file replaces the one found from the keys, whether longer or shorter.
        move.seconds = static_cast<float>(std::max(0.0, reader.number("seconds", move.seconds)));
        move.plays = std::max(0, reader.integer("plays", 1));
        move.fade = static_cast<float>(std::max(0.0, reader.number("fade", 0)));
        for (const JsonReader& event : reader.list("events")) {
            std::vector<JsonReader> values = event.list();
            if (values.size() == 2)
                move.events.push_back({static_cast<float>(values[0].number()), values[1].text()});
            else
                event.refuse("", "[seconds, name]");
        }
        puppet.moves.push_back(std::move(move));
    }
}

}

std::shared_ptr<SkeletonData> SkeletonData::fromJson(const Json& json, std::string_view fileName,
                                                     std::string* problem) {
    auto data = std::make_shared<SkeletonData>();
    JsonReader file(json, fileName);
    if (problem)
        file.rememberKeys();
    for (const JsonReader& reader : file.list("puppets")) {
        // The reference is good only until the next emplace_back, so nothing may keep it beyond
        // this round.
        Puppet& puppet = data->puppets.emplace_back();
        puppet.name = reader.text("name");
        readParts(puppet, reader);
        hangParts(puppet, reader);
        // Moves come before skins because their picture keys can lengthen the lists of the first
        // skin, which readSkins then copies.
        readMoves(puppet, reader);
        readSkins(puppet, reader);
    }
    if (file.ok() && data->puppets.empty())
        file.refuse("puppets", "at least one puppet");
    if (file.ok()) {
        // Unread keys can be asked for only now that every reader has taken what it knows.
        for (const std::string& key : file.unknownKeys())
            report(std::string(fileName) + ": nothing reads \"" + key + "\"; is it written right?");
        return data;
    }
    if (problem)
        *problem = file.problem();
    else
        report(file.problem());
    return nullptr;
}

const SkeletonData::Move* SkeletonData::Puppet::move(std::string_view name) const {
    auto found = std::ranges::find(moves, name, &Move::name);
    return found == moves.end() ? nullptr : &*found;
}

// Before the first key its value holds, after the last key that one's. Exactly on a key the search
// has already passed it, so its own value comes out. Pictures jump from key to key, as there is
// nothing between two of them.
Point SkeletonData::Track::at(float time) const {
    auto after = std::ranges::find_if(keys, [&](const Key& key) { return key.time > time; });
    if (after == keys.begin())
        return keys.front().value;
    const Key& from = after[-1];
    if (after == keys.end() || channel == Channel::PICTURE)
        return from.value;
    const Key& to = *after;
    float length = to.time - from.time, x = (time - from.time) / length;
    Point way = to.value - from.value;
    // The curve belongs to the key that is being approached, and the slopes then play no part.
    if (to.ease)
        return from.value + way * static_cast<float>(eased(*to.ease, x));
    float rest = 1 - x;
    // A cubic Hermite curve: it meets both values and has the slope of each key there. Slopes are
    // per second, hence the factor `length`. With slopes 0, a way from 0 to 10 stands at 0.0625 *
    // 2.5 * 10 = 1.56 after a quarter of the time.
    return from.value + way * (x * x * (3 - 2 * x)) + from.slope * (length * x * rest * rest) -
           to.slope * (length * x * x * rest);
}
