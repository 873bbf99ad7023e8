/*
 * Builds puppets out of data and pictures and moves their parts along the tracks of an animation.
 * The factory makes an armature and gives each part the pictures of a skin; a picture's name may
 * be that of another puppet, which then hangs on the part. With each step the armature moves its
 * time on, reads the tracks into poses, mixes them with the earlier poses during a fade, and
 * places the parts in the data's order. Events are told after that, because a listener may start
 * another move or exchange what a part shows.
 */
#include "platform/motion/Skeleton.h"

#include "platform/basics/Report.h"
#include "platform/display/Image.h"

#include <algorithm>
#include <cmath>

// ---- A part

std::shared_ptr<DisplayObject> Bone::display() const {
    return _chosen < 0 || _choices.empty() ? nullptr : _choices[_chosen].display;
}

std::shared_ptr<Armature> Bone::armature() const {
    return _chosen < 0 || _choices.empty() ? nullptr : _choices[_chosen].armature;
}

// Puts one display in place of all the part's pictures. Animations still move it but no longer
// choose what the part shows; none leaves the part empty.
void Bone::setDisplay(std::shared_ptr<DisplayObject> display) {
    Point pin = _part->pin.value_or(Point());
    // The first picture's pin is preferred, because the factory has filled in a default where the
    // part's data has none.
    if (!_choices.empty())
        pin = _choices.front().pin;
    for (Shown& shown : std::exchange(_choices, {}))
        _owner->_display->remove(shown.display.get());
    _chosen = 0;
    _replaced = true;
    if (display)
        add({std::move(display), nullptr, pin});
}

// Puts it above everything that the parts before this one show.
void Bone::add(Shown shown) {
    auto& bones = _owner->_bones;
    int index = 0;
    // `this - bones.data()` is the part's own number, which holds only while the bone sits in its
    // owner's list. The search starts at the part itself and goes down: if part 0 shows one
    // picture and part 1 has none yet, part 1's first goes in at index 1.
    for (size_t number = this - bones.data() + 1; number > 0 && index == 0; --number)
        if (const Bone& below = bones[number - 1]; !below._choices.empty())
            index = _owner->_display->indexOf(below._choices.back().display.get()) + 1;
    _owner->_display->insert(shown.display, index);
    _choices.push_back(std::move(shown));
    if (_choices.size() == 1)
        show();
    else
        _choices.back().display->setVisible(false);
}

// A negative number hides the part's picture; one past the last is ignored, and the picture before
// it stays.
void Bone::choose(int number) {
    if (_replaced || number == _chosen || number >= static_cast<int>(_choices.size()))
        return;
    if (auto before = display())
        before->setVisible(false);
    _chosen = number;
    show();
}

void Bone::show() {
    auto now = display();
    if (!now)
        return;
    now->setMatrix(pictureMatrix());
    // A display from outside keeps the visibility and alpha it came with.
    if (!_replaced) {
        now->setVisible(true);
        now->setAlpha(_alpha);
    }
}

void Bone::place(const Matrix& matrix, float alpha) {
    // Kept even when the part shows nothing, because parts that hang on it multiply with this
    // matrix.
    _matrix = matrix;
    // Passed on only when it changes, so an alpha that somebody else set on the display lasts
    // until the animation's own one moves.
    bool fades = std::exchange(_alpha, alpha) != alpha;
    if (_chosen < 0 || _choices.empty())
        return;
    DisplayObject& display = *_choices[_chosen].display;
    display.setMatrix(pictureMatrix());
    if (fades)
        display.setAlpha(alpha);
}

// The pin is shifted to the origin before the part's matrix applies, so the picture turns and
// grows about it: with a pin of (10, 20), that point lands where `_matrix` puts (0, 0).
Matrix Bone::pictureMatrix() const {
    Point pin = _choices[_chosen].pin;
    return _matrix * Matrix{1, 0, 0, 1, -pin.x, -pin.y};
}

// ---- A puppet

Clock& Armature::sharedClock() {
    static Clock clock;
    return clock;
}

// `data` must lie within `source`, which is held so that the pointers to the puppet and its parts
// stay valid. The bones point back to this object.
Armature::Armature(std::shared_ptr<const SkeletonData> source, const SkeletonData::Puppet& data)
    : _source(std::move(source)),
      _data(&data),
      _display(std::make_shared<Container>()),
      _bones(data.parts.size()),
      _poses(data.parts.size()) {
    _display->setName(data.name);
    for (size_t index = 0; index < _bones.size(); ++index) {
        _bones[index]._owner = this;
        _bones[index]._part = &data.parts[index];
    }
    pose();
}

Bone* Armature::bone(std::string_view name) {
    auto found = std::ranges::find(_bones, name, &Bone::name);
    return found == _bones.end() ? nullptr : &*found;
}

const std::string& Armature::lastAnimation() const {
    // Returned by reference, so the empty name has to outlive the call.
    static const std::string none;
    return _move ? _move->name : none;
}

static const SkeletonData::Move* findMove(const SkeletonData::Puppet& puppet, std::string_view name) {
    const SkeletonData::Move* move = puppet.move(name);
    if (!move)
        report("the puppet " + puppet.name + " has no move \"" + std::string(name) + "\"");
    return move;
}

void Armature::play(std::string_view animation, double fadeIn, double seconds, int times) {
    const SkeletonData::Move* move = findMove(*_data, animation);
    if (!move)
        return;
    _playing = true;
    // `seconds` is what one round shall take: a move of 2 s that is asked to last 0.5 s runs at
    // speed 4. Negative `times` and `fadeIn` take the move's own values, and 0 times goes on
    // without end.
    _speed = seconds > 0 ? move->seconds / seconds : 1;
    _times = times < 0 ? move->plays : times;
    start(*move, 0, fadeIn < 0 ? move->fade : fadeIn);
}

// The parts stay where they are, and COMPLETE is not told.
void Armature::stop() {
    _playing = false;
    _fade = 0;
}

void Armature::stopAt(std::string_view animation, double position) {
    const SkeletonData::Move* move = findMove(*_data, animation);
    if (!move)
        return;
    _playing = false;
    start(*move, std::clamp<double>(position, 0, move->seconds), 0);
}

void Armature::start(const SkeletonData::Move& move, double time, double fade) {
    // Lets step() and tellEvents() notice that a listener has started something else.
    ++_starts;
    _move = &move;
    _time = time;
    _round = 0;
    _fade = fade;
    _faded = 0;
    // Must be copied before pose() overwrites them. They are the poses as last mixed, so a fade
    // that begins in the middle of another does not jump.
    if (fade > 0)
        _posesBefore = _poses;
    pose();
}

void Armature::dispose() {
    stop();
    for (Bone& bone : _bones)
        for (Bone::Shown& shown : bone._choices)
            if (shown.armature)
                shown.armature->dispose();
    _display->dispose();
}

bool Armature::advance(double seconds) {
    // A short move can end before its fade does; the mixing then goes on without it.
    if (_playing || isBlending())
        step(seconds);
    // Whoever hears of an event may have taken away anything.
    for (size_t index = 0; index < _bones.size(); ++index)
        if (auto hung = _bones[index].armature())
            hung->advance(seconds);
    return !_display->disposed();
}

void Armature::step(double seconds) {
    _faded += seconds;
    if (!_playing) {
        pose();
        return;
    }
    double before = _time, length = _move->seconds;
    _time += seconds * _speed;
    // Rounds that end within this step: a move of 1 s that stands at 0.8 and goes on by 1.5
    // reaches 2.3, so two are over and the time becomes 0.3. A move without length counts as one
    // round a step.
    double rounds = length > 0 ? std::floor(_time / length) : 1;
    bool done = _times > 0 && rounds >= _times - _round;
    // The last round stops exactly at the end instead of wrapping to the start, so the final pose
    // stays.
    if (done) {
        _time = length;
        _playing = false;
    } else if (rounds > 0) {
        _time = length > 0 ? _time - rounds * length : 0;
        // Counted only where there is an end to reach, so endless play cannot overflow it.
        _round = _times > 0 ? _round + static_cast<int>(rounds) : 0;
    }
    pose();

    bool wrapped = rounds > 0 && !done;
    unsigned starts = _starts;
    // Copied, because a listener may start another move and change `_time` between the two calls
    // below.
    double now = _time;
    if (!_move->events.empty()) {
        // After a wrap, the rest of the old round comes first, its end included, then the new one
        // from 0: from 0.8 to 1, then from 0 to just before 0.3.
        tellEvents(before, wrapped ? length : now, done || wrapped);
        if (wrapped && starts == _starts)
            tellEvents(0, now, false);
    }
    if (done && starts == _starts)
        dispatch(COMPLETE);
}

void Armature::tellEvents(double from, double to, bool toTheEnd) {
    unsigned starts = _starts;
    for (const SkeletonData::Sign& sign : _move->events) {
        // A sign on the border of two steps is told once, by the later one. The end of a round is
        // included, because no step begins there.
        if (sign.time >= from && (sign.time < to || (toTheEnd && sign.time <= to)))
            dispatch(FRAME_EVENT, sign.name);
        if (starts != _starts)
            return;
    }
}

// Moves every part to where the animation has it now.
void Armature::pose() {
    // Cleared first, so a part without a track in this move keeps nothing of the last one.
    std::ranges::fill(_poses, Pose());
    if (_move)
        for (const SkeletonData::Track& track : _move->tracks) {
            Point value = track.at(static_cast<float>(_time));
            Pose& pose = _poses[track.part];
            switch (track.channel) {
            case SkeletonData::Channel::MOVE:
                pose.move = value;
                break;
            case SkeletonData::Channel::TURN:
                pose.turn = value.x;
                break;
            case SkeletonData::Channel::SIZE:
                pose.size = value;
                break;
            case SkeletonData::Channel::ALPHA:
                pose.alpha = value.x;
                break;
            case SkeletonData::Channel::PICTURE:
                pose.picture = static_cast<int>(value.x);
                break;
            }
        }
    if (isBlending())
        blend(static_cast<float>(_faded / _fade));

    // The order has to bring a part after the one it hangs on, whose matrix must already be this
    // pass's.
    for (int number : _data->order) {
        Bone& bone = _bones[number];
        const SkeletonData::Part& part = *bone._part;
        const Pose& pose = _poses[number];
        // Move and turn are added to the part's own values, size and alpha multiplied: a part at
        // (10, 0) moved by (5, 2) stands at (15, 2), and alpha 0.5 on 0.5 gives 0.25.
        Point place = part.at + pose.move;
        float turn = part.turn + pose.turn, sine = std::sin(turn), cosine = std::cos(turn);
        float width = part.size.x * pose.size.x, height = part.size.y * pose.size.y;
        // The first pair is where the x axis goes and the second where the y axis goes: a quarter
        // turn at size 1 gives 0, 1, -1, 0.
        Matrix matrix{cosine * width, sine * width, -sine * height, cosine * height, place.x, place.y};
        // Chosen before it is placed, because place() takes the display and the pin of the chosen
        // picture.
        bone.choose(pose.picture);
        bone.place(part.on < 0 ? matrix : _bones[part.on]._matrix * matrix, part.alpha * pose.alpha);
    }
}

void Armature::blend(float share) {
    // Eases in and out: a quarter of the fade gives 0.0625 * 2.5, about 0.16. The picture's number
    // is not mixed, so it changes at once.
    share = share * share * (3 - 2 * share);
    auto mix = [&](auto from, auto to) { return from + (to - from) * share; };
    for (size_t index = 0; index < _poses.size(); ++index) {
        Pose& pose = _poses[index];
        const Pose& before = _posesBefore[index];
        pose.move = mix(before.move, pose.move);
        pose.turn = mix(before.turn, pose.turn);
        pose.size = mix(before.size, pose.size);
        pose.alpha = mix(before.alpha, pose.alpha);
    }
}

// ---- The factory

void SkeletonFactory::addData(std::string name, std::shared_ptr<const SkeletonData> data) {
    _data[std::move(name)] = std::move(data);
}

void SkeletonFactory::addAtlas(std::string name, std::shared_ptr<Atlas> atlas) {
    _atlases[std::move(name)] = std::move(atlas);
}

std::shared_ptr<Armature> SkeletonFactory::build(std::string_view puppet, std::string_view skin) const {
    for (auto& [name, data] : _data) {
        std::vector<std::string_view> holders;
        if (auto built = data ? build(name, data, puppet, skin, holders) : nullptr)
            return built;
    }
    return nullptr;
}

// `holders` are the puppets that this one will hang on.
std::shared_ptr<Armature> SkeletonFactory::build(const std::string& dataName,
                                                 const std::shared_ptr<const SkeletonData>& data,
                                                 std::string_view puppet, std::string_view skin,
                                                 std::vector<std::string_view>& holders) const {
    // The outermost puppet has no holders, so five can hang in a row. A sixth, or one within
    // itself, is refused, and the caller then looks for a texture of that name.
    constexpr size_t DEEPEST = 4;
    auto found = std::ranges::find(data->puppets, puppet, &SkeletonData::Puppet::name);
    bool holdsItself = std::ranges::find(holders, puppet) != holders.end();
    if (found == data->puppets.end() || holdsItself || holders.size() > DEEPEST)
        return nullptr;

    std::shared_ptr<Armature> armature(new Armature(data, *found));
    auto wanted = std::ranges::find(found->skins, skin, &SkeletonData::Skin::name);
    // An unknown skin falls back to the first, so the data must have at least one, with a list of
    // pictures for each part.
    const SkeletonData::Skin& shown = wanted == found->skins.end() ? found->skins.front() : *wanted;
    // On the list only while its own parts are built, so a puppet may hang on several parts side
    // by side but not inside itself.
    holders.push_back(puppet);
    for (size_t index = 0; index < found->parts.size(); ++index) {
        Bone& bone = armature->_bones[index];
        const auto& pin = found->parts[index].pin;
        for (const std::string& picture : shown.pictures[index]) {
            if (auto hung = build(dataName, data, picture, skin, holders)) {
                bone.add({hung->display(), hung, pin.value_or(Point())});
            } else if (auto texture = this->texture(dataName, picture)) {
                // Without a pin a picture turns about its middle, one of 100 by 40 about (50, 20),
                // but a hung puppet about its own origin.
                Point middle(texture->width() / 2, texture->height() / 2);
                bone.add({std::make_shared<Image>(texture), nullptr, pin.value_or(middle)});
            } else {
                // Something empty keeps the place, so that the other pictures keep their numbers.
                report(dataName + ": " + found->name + "." + bone.name() + ": no picture \"" + picture +
                       "\"");
                bone.add({std::make_shared<Container>(), nullptr, pin.value_or(Point())});
            }
        }
    }
    holders.pop_back();
    return armature;
}

std::shared_ptr<Texture> SkeletonFactory::texture(std::string_view dataName, std::string_view name) const {
    // The atlas named like the data goes first, so a picture of the same name in another atlas
    // does not take its place.
    if (auto own = _atlases.find(dataName); own != _atlases.end() && own->second)
        if (auto texture = own->second->texture(name))
            return texture;
    for (auto& [atlasName, atlas] : _atlases)
        if (auto texture = atlas ? atlas->texture(name) : nullptr)
            return texture;
    return nullptr;
}
