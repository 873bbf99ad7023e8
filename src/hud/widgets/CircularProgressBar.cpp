#include "hud/widgets/CircularProgressBar.h"

// `numbers`: how much of a full turn can be seen, the point it turns around, and the shape of the picture.
static constexpr const char* PROGRAM = R"(
vec4 paint(vec2 place, vec4 color) {
    vec2 way = (place - numbers.yz) * vec2(numbers.w, 1.0);
    float turn = fract(atan(way.x, -way.y) / 6.28318531 + 1.0);
    return turn < numbers.x ? first(place) * color : vec4(0);
}
)";

CircularProgressBar::CircularProgressBar(const std::shared_ptr<Texture>& ring) : Mesh(PROGRAM) {
    const Rect& place = ring->content; // without its empty border
    const Point middle{ring->width() / 2, ring->height() / 2};
    _shape = {(middle.x - place.x) / place.width, (middle.y - place.y) / place.height,
              place.width / place.height};
    setVertices({{{place.x, place.y}, {0, 0}},
                 {{place.right(), place.y}, {1, 0}},
                 {{place.x, place.bottom()}, {0, 1}},
                 {{place.right(), place.bottom()}, {1, 1}}},
                {0, 1, 2, 1, 3, 2});
    setTextures(ring);
}

void CircularProgressBar::setProgress(float progress) {
    _progress = progress;
    setNumbers({progress, _shape[0], _shape[1], _shape[2]});
}
