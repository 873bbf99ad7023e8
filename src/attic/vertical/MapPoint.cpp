/*
 * Draws the points of one location and answers for their state. MapPoints makes a point for each
 * suitably named container and finds points by level or by touch. Each point sets up its number,
 * stars and background, then its effects, and update() marks the player's current level. Friends'
 * faces gather above a point and fan out when a chosen face is tapped; that face is told from the
 * others by being touchable.
 */
#include "attic/vertical/MapPoint.h"

#include "core/types/ILevelModel.h"
#include "match3/board/level/LevelTypes.h"
#include "platform/display/Stage.h"
#include "platform/display/Texture.h"
#include "platform/text/Text.h"

namespace vertical {

constexpr int MOST_STARS = 3;
constexpr const char* POINT_FONT = "fontMap";

// The atlas has cut off the picture's empty borders.
std::string describeDigits(const Texture& digits) {
    // Digits stand in cells 24 wide, each cut to what the atlas kept. If the drawn part begins at
    // 3, digit 0 gets x 0, width 21 and xoffset 3 - 0 - 2 = 1, while digit 1 gets x 21, width 24
    // and xoffset -2.
    constexpr float DIGIT_WIDTH = 24;
    const Rect& drawn = digits.content;
    const auto attribute = [](const std::string& name, float value) {
        return " " + name + "='" + std::to_string(std::lround(value)) + "'";
    };
    std::string xml = "<font><info size='30'/><common lineHeight='36' base='30'/><chars>";
    for (int digit = 0; digit < 10; ++digit) {
        const float left = float(digit) * DIGIT_WIDTH;
        const Rect cell = Rect{left, drawn.y, DIGIT_WIDTH, drawn.height}.intersected(drawn);
        // The ids are character codes, 48 to 57, by which the text finds its digits.
        xml += "<char xadvance='19'" + attribute("id", float('0' + digit)) +
               attribute("x", cell.x - drawn.x) + attribute("width", cell.width) +
               attribute("height", cell.height) + attribute("xoffset", cell.x - left - 2) +
               attribute("yoffset", cell.y) + "/>";
    }
    return xml + "</chars></font>";
}

MapPoint::MapPoint(MapSetup setup, int level) : _setup(std::move(setup)), _level(level) {
    setViewClassName("VerticalMap.Point");
    viewOptions.isScale = false;
}

void MapPoint::assignView() {
    // Comes before setEnabled(), which fades the label along with the background.
    createLabel();
    keep(viewObject()->on(DisplayObject::TOUCH, [this](const Touch& touch) {
        systemManager()->stage()->setPointer(touch.on(*viewObject()));
    }));
    // createStars() only switches stars on, so all of them are hidden first.
    hideStars();
    createStars();
    chooseBackground();
    // The effects must exist before update(), which adds the glow and the rays on the current
    // level.
    _animation.emplace(assetManager(), *displayContainer(), clock());
    setEnabled(isAvailableLevel());
    update();
}

void MapPoint::unassignView() {
    _isFontRegistered = false; // its picture may go with the pack
    _tapListener = {};
    _friendAvatars.clear();
    _animation.reset();
    _label.reset();
}

void MapPoint::createLabel() {
    constexpr float SIDE = 40;
    // Without the picture the flag stays unset, so a later createLabel() tries again.
    if (const auto digits = _isFontRegistered ? nullptr : assetManager()->getTexture("digits"))
        _isFontRegistered = fonts::registerBitmapFont(POINT_FONT, digits, _setup.MapPointBitmapFont(*digits));
    part("digits").setVisible(false);
    _label =
        std::make_shared<Text>(SIDE, SIDE, std::to_string(_level),
                               TextStyle{.font = POINT_FONT, .size = 30, .color = 0xffffff, .wrap = false});
    Container& place = container("NumContainer");
    _label->setX((place.width() - SIDE) / 2 - 4);
    place.setTouchable(false);
    place.add(_label);
}

void MapPoint::chooseBackground() {
    static constexpr std::pair<int, const char*> BACKGROUNDS[] = {
        {LevelType::ERA_OF_TRANSITION, "BgPoint_Boss"},
        {LevelType::FULL_DOWN_ELEMENTS, "BgPoint_Down"},
        {LevelType::MOVES, "BgPoint_Moves"},
        {LevelType::TIME, "BgPoint_Time"}};
    // Stays chosen for a level type that the table doesn't list.
    std::string_view chosen = "BgPoint_Bomb";
    for (const auto& [type, name] : BACKGROUNDS)
        if (type == _setup.LevelModelType->getLevelTypeById(_level))
            chosen = name;
    for (const auto& background : container("BgPoint").children())
        background->setVisible(background->name() == chosen);
}

void MapPoint::setEnabled(bool isEnabled) {
    _enabled = isEnabled;
    part("BgPoint").setTouchable(isEnabled);
    part("BgPoint").setAlpha(isEnabled ? 0.999f : 0.5f);
    _label->setAlpha(part("BgPoint").alpha());
}

void MapPoint::update() {
    if (!isCurrentLevel())
        return;
    _animation->addGlow(bounds().center());
    highlightHoveredLevel(true);
}

void MapPoint::highlightHoveredLevel(bool isHovered) {
    // The current level keeps its rays when the pointer leaves, and a level that isn't available
    // never gets them. A repeated call with the same state changes nothing.
    if (isHovered == _highlighted || !isAvailableLevel() || (!isHovered && isCurrentLevel()))
        return;
    _highlighted = isHovered;
    if (isHovered)
        _animation->addRays(bounds().center());
    else
        _animation->removeRays();
}

// Three bursts: above the point at once, at its left edge after 0.333 seconds and at its right
// edge after 0.533. For a box 60 by 60 centred on 100, 200 they lie at 100, 140, then 70, 200,
// then 130, 200.
void MapPoint::addSalute() {
    const Rect box = bounds();
    _animation->addFirework("top", box.center() - Point{0, box.height}, 2, 0);
    const Point aside{box.width / 2, 0};
    clock().call(0.333,
                 forView([=, this] { _animation->addFirework("left", box.center() - aside, 1.5f, -30); }));
    clock().call(0.533,
                 forView([=, this] { _animation->addFirework("right", box.center() + aside, 1.6f, 30); }));
}

// Stars

void MapPoint::hideStars() {
    for (int index = 0; index < MOST_STARS; ++index) {
        star(index).setVisible(false);
        star(index).setTouchable(false);
    }
}

// Animated, three stars appear at 0, 0.5 and 1 second, and onComplete runs at 1 second, along with
// the last star. With one star or none it runs at once, as it does without animation.
void MapPoint::createStars(bool animate, std::function<void()> onComplete) {
    constexpr double STAR_SECONDS = 0.5;
    const auto afterStars = [&](int stars, const std::function<void()>& step) {
        if (animate && stars > 0)
            clock().call(stars * STAR_SECONDS, forView(step));
        else
            step();
    };
    // A level without progress counts as having no stars.
    const auto progress = _setup.LevelModelType->getLevelProgressByLevel(_level);
    const int count = progress ? std::min(progress->stars, MOST_STARS) : 0;
    for (int index = 0; index < count; ++index)
        afterStars(index, [this, index] { star(index).setVisible(true); });
    if (onComplete)
        afterStars(count - 1, onComplete);
}

// Friends

void MapPoint::addFriend(const PlayerModel& player) {
    // The current level takes one friend fewer, since the player's own face stands there too.
    if (std::ssize(_friendAvatars) >= (isCurrentLevel() ? 2 : 3))
        return;
    const auto avatar = _friendAvatars.emplace_back(makeComponent<MapFriendAvatar>(player));
    avatar->initialize(assetManager(), displayContainer());
    DisplayObject& face = *avatar->viewObject();
    face.setTouchable(false);
    // Index 0 puts each newcomer behind the faces already there.
    displayContainer()->insert(avatar->viewObject(), 0);
    face.setPosition({bounds().center().x - face.width() / 2, bounds().y - 1.25f * face.height()});
    // The first friend's face becomes the button once there is a second. On the current level the
    // player's face does this, through MapAvatarController.
    if (!isCurrentLevel() && _friendAvatars.size() > 1)
        _tapListener = fanFriendsOnTap(*_friendAvatars.front()->viewObject());
}

// The caller must keep the listener for as long as taps should work, and the face, held by
// reference, must outlive it.
Listener MapPoint::fanFriendsOnTap(DisplayObject& face) {
    face.setTouchable(true);
    return face.on(DisplayObject::TOUCH, [this, &face](const Touch& touch) {
        face.stopTouch();
        if (touch.phase != TouchPhase::ENDED || touch.cancelled)
            return;
        _areFriendsFanned = !_areFriendsFanned;
        _areFriendsFanned ? showAllFriendAvatar() : hideAllFriendAvatar();
    });
}

// The shift adds up from face to face: two faces 40 high move by 45 and 90. The opposite direction
// undoes this exactly, provided the same faces are touchable. The touchable face itself stays put.
void MapPoint::shiftFriends(float direction) {
    float shift = 0;
    for (const auto& avatar : _friendAvatars)
        if (DisplayObject& face = *avatar->viewObject(); !face.touchable()) {
            shift += direction * (face.height() + 5);
            face.setY(face.y() + shift);
        }
}

// All points of a location

void MapPoints::assignView() {
    for (const auto& child : displayContainer()->children()) {
        const std::string& name = child->name();
        const auto place = std::dynamic_pointer_cast<Container>(child);
        if (!place || !name.starts_with("Point_") || name.starts_with("Point_S"))
            continue;
        // Reads the digits after the first underscore, so Point_12 gives level 12.
        const int level = std::atoi(name.c_str() + name.find('_') + 1);
        (_points[level] = makeComponent<MapPoint>(_setup, level))->initialize(_setup.pack, place);
    }
}

MapPoint* MapPoints::getPointByLevelId(int level) const {
    const auto found = _points.find(level);
    return found == _points.end() ? nullptr : found->second.get();
}

// Points that are not enabled are found too; the caller has to check.
MapPoint* MapPoints::pointUnder(const Touch& touch) const {
    for (const auto& [level, point] : _points)
        if (point->viewObject() && touch.on(*point->viewObject()))
            return point.get();
    return nullptr;
}

void MapPoints::update() {
    for (const auto& [level, point] : _points)
        point->update();
}

}
