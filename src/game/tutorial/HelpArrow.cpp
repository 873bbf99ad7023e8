#include "game/tutorial/HelpArrow.h"

#include "core/SystemManager.h"
#include "hud/Curtain.h"
#include "platform/motion/Tween.h"

#include <numbers>

static constexpr float TO_THE_LEFT = std::numbers::pi_v<float>;

static Clock& gameClock() {
    return SystemManager::getInstance()->clock();
}

HelpArrow::HelpArrow(std::shared_ptr<Texture> picture, float size)
    : _image(std::make_shared<Image>(std::move(picture))),
      _scale(size / std::max(1.0f, std::max(_image->width(), _image->height()))) {
    _image->setPivot({_image->width(), _image->height() / 2}); // its tip
    _image->setScale(_scale);
    _image->setTouchable(false);
    SystemManager::getInstance()->dialogsLayer()->insert(_image, BetweenScreensMediator::NUM_LAYER - 1);
}

HelpArrow::~HelpArrow() {
    gameClock().removeWithTarget(_image.get());
    _image->removeFromParent(true);
}

void HelpArrow::place(Point tip, float rotation) {
    gameClock().removeWithTarget(_image.get());
    _image->setPosition(tip);
    _image->setRotation(rotation);
    _image->setScale(_scale);
}

// From the left, or from the right where there is no room.
void HelpArrow::pointAt(const Rect& thing) {
    const float length = _image->texture() ? _image->texture()->width() * _scale : 0;
    if (thing.x < length * 1.3f)
        place({thing.right(), thing.center().y}, TO_THE_LEFT);
    else
        place({thing.x, thing.center().y}, 0);
    beckon();
}

void HelpArrow::beckon() {
    constexpr double SECONDS = 0.75;
    const float way = _image->texture() ? _image->texture()->width() * _scale * 0.3f : 0;
    tween(gameClock(), _image, SECONDS)
        .to(X, _image->x() - way * std::cos(_image->rotation()))
        .repeat(0, true);
}

// From gem to gem

void HelpArrow::setPath(std::vector<Point> path) {
    _path = std::move(path);
    if (_path.empty())
        return;
    _start = _path.front();
    place(_start, TO_THE_LEFT);
    if (_path.size() > 1)
        pulse();
    else
        beckon();
}

void HelpArrow::setPoints(std::vector<Point> points) {
    _path = std::move(points);
    if (_path.empty())
        return _image->setVisible(false);
    place(_path.front(), TO_THE_LEFT);
    beckon();
}

void HelpArrow::nextPoint() {
    if (!_path.empty())
        setPoints({_path.begin() + 1, _path.end()});
}

void HelpArrow::pulse() {
    constexpr double SECONDS = 0.3;
    tween(gameClock(), _image, SECONDS).to(SCALE, _scale * 1.2f).repeat(2, true).onComplete([this] {
        glide();
    });
}

void HelpArrow::glide() {
    constexpr double SECONDS = 1;
    std::ranges::rotate(_path, _path.begin() + 1);
    tween(gameClock(), _image, SECONDS).to(X, _path[0].x).to(Y, _path[0].y).onComplete([this] {
        if (_path[0] == _start)
            pulse();
        else
            glide();
    });
}
