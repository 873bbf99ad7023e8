// What a skeleton file holds: puppets made of flat parts on pins, and how they move. docs/skeletons.md tells
// how to write one.
#pragma once

#include "platform/basics/Geometry.h"
#include "platform/motion/Tween.h"

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct SkeletonData {
    struct Part {
        std::string name;
        int on = -1;              // the part that carries it; none for the puppet itself
        Point at;                 // its pin, seen from the pin of the part that carries it
        std::optional<Point> pin; // the point of its picture that lies there; else the middle
        float turn = 0;           // radians
        Point size{1, 1};
        float alpha = 1;
    };

    // What each part shows: names of pictures or of other puppets, of which a move chooses one at a time.
    struct Skin {
        std::string name;
        std::vector<std::vector<std::string>> pictures;
    };

    enum class Channel : uint8_t { MOVE, TURN, SIZE, ALPHA, PICTURE };
    struct Key {
        float time = 0;
        Point value;
        Point slope;              // of the value over time, where no curve is named
        std::optional<Ease> ease; // how it comes here from the key before
    };
    struct Track {
        int part = 0;
        Channel channel = Channel::MOVE;
        std::vector<Key> keys;

        Point at(float time) const;
    };
    struct Sign {
        float time = 0;
        std::string name;
    };
    struct Move {
        std::string name;
        float seconds = 0;
        int plays = 1; // 0 for ever
        float fade = 0;
        std::vector<Track> tracks;
        std::vector<Sign> events;
    };

    struct Puppet {
        std::string name;
        std::vector<Part> parts; // from the back to the front
        std::vector<int> order;  // of their numbers, each after the one that carries it
        std::vector<Skin> skins; // the first is its own
        std::vector<Move> moves;

        const Move* move(std::string_view name) const;
    };

    std::vector<Puppet> puppets;

    // None where anything is wrong, with one line in the log. Whoever checks a file gets that line as the
    // `problem`, and the log then also names keys that nothing reads.
    static std::shared_ptr<SkeletonData> fromJson(const nlohmann::json& json, std::string_view fileName,
                                                  std::string* problem = nullptr);
};
