// Puppets on the stage, put together from a skeleton's data and the pictures of an atlas.
//     auto cat = factory.build("cat");
//     hero->add(cat->display());
//     Armature::sharedClock().add(cat);
//     cat->play("idle");
#pragma once

#include "platform/display/Container.h"
#include "platform/motion/Clock.h"
#include "platform/motion/SkeletonData.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class Armature;
class Atlas;
class Texture;

// A part of a puppet, with what it shows.
class Bone {
public:
    const std::string& name() const { return _part->name; }

    // What is shown now; none for a bare pin. Whatever takes its place stands where the picture stood and
    // moves with the bone.
    std::shared_ptr<DisplayObject> display() const;
    void setDisplay(std::shared_ptr<DisplayObject> display);
    // The puppet that hangs here, if one does; it plays moves of its own, such as a face.
    std::shared_ptr<Armature> armature() const;

private:
    friend class Armature;
    friend class SkeletonFactory;
    struct Shown {
        std::shared_ptr<DisplayObject> display;
        std::shared_ptr<Armature> armature;
        Point pin; // the point of it that lies on the bone
    };
    void add(Shown shown);
    void choose(int number);
    void show();
    Matrix pictureMatrix() const;
    void place(const Matrix& matrix, float alpha);

    Armature* _owner = nullptr;
    const SkeletonData::Part* _part = nullptr;
    std::vector<Shown> _choices; // its pictures, of which one can be seen
    int _chosen = 0;             // -1 for none
    bool _replaced = false;
    Matrix _matrix;
    float _alpha = 1;
};

// A puppet. It moves while a clock holds it.
class Armature : public EventDispatcher, public Animated {
public:
    static constexpr Event<> COMPLETE{"animationComplete"};        // a move was played as often as it should
    static constexpr Event<std::string> FRAME_EVENT{"frameEvent"}; // a move came to a sign that its data sets

    // Advanced once a frame, for every puppet of the game.
    static Clock& sharedClock();

    const std::string& name() const { return _data->name; }
    const std::shared_ptr<Container>& display() const { return _display; }
    Bone* bone(std::string_view name); // none where there is no such part

    // Below 0 each takes what the data says: seconds to blend over from the present pose, seconds a round
    // takes, how many rounds (0 for ever). An unknown animation changes nothing.
    void play(std::string_view animation, double fadeIn = -1, double seconds = -1, int times = -1);
    void stop();
    void stopAt(std::string_view animation, double position = 0);
    bool playing() const { return _playing; }
    bool hasAnimation(std::string_view name) const { return _data->move(name); }
    const std::string& lastAnimation() const; // the one that was started last; empty before the first

    // Gives back its display and everything on it.
    void dispose();

    bool advance(double seconds) override;
    const void* target() const override { return _display.get(); }

private:
    friend class Bone;
    friend class SkeletonFactory;
    struct Pose {
        Point move;
        float turn = 0;
        Point size{1, 1};
        float alpha = 1;
        int picture = 0;
    };

    Armature(std::shared_ptr<const SkeletonData> source, const SkeletonData::Puppet& data);
    void start(const SkeletonData::Move& move, double time, double fade);
    void step(double seconds);
    void tellEvents(double from, double to, bool toTheEnd);
    void pose();
    bool isBlending() const { return _fade > 0 && _faded < _fade; }
    void blend(float share);

    std::shared_ptr<const SkeletonData> _source;
    const SkeletonData::Puppet* _data;
    std::shared_ptr<Container> _display;
    std::vector<Bone> _bones;
    std::vector<Pose> _poses, _posesBefore;

    const SkeletonData::Move* _move = nullptr;
    double _time = 0, _speed = 1, _fade = 0, _faded = 0;
    int _times = 1, _round = 0;
    unsigned _starts = 0;
    bool _playing = false;
};

// Builds puppets from the data and the atlases it was given under their names.
class SkeletonFactory {
public:
    void addData(std::string name, std::shared_ptr<const SkeletonData> data);
    void addAtlas(std::string name, std::shared_ptr<Atlas> atlas);

    // Pictures come from the atlas that bears the data's name, or else from any other. None where no data
    // knows the puppet.
    std::shared_ptr<Armature> build(std::string_view puppet, std::string_view skin = {}) const;

private:
    std::shared_ptr<Armature> build(const std::string& dataName,
                                    const std::shared_ptr<const SkeletonData>& data, std::string_view puppet,
                                    std::string_view skin, std::vector<std::string_view>& holders) const;
    std::shared_ptr<Texture> texture(std::string_view dataName, std::string_view name) const;

    std::map<std::string, std::shared_ptr<const SkeletonData>, std::less<>> _data;
    std::map<std::string, std::shared_ptr<Atlas>, std::less<>> _atlases;
};
