// Filters: what needs a picture of a whole branch before it can be shown.
#include "platform/display/Effects.h"
#include "platform/display/Filter.h"
#include "platform/display/Gpu.h"
#include "platform/display/Image.h"
#include "platform/display/Painter.h"

namespace {

// In pixels, for the side of the grown area. The margin in makePicture comes on top: an area from
// 0 to 5000 at scale 1 is drawn at 0.8192, and its picture gets 4098 pixels.
constexpr float MAX_SIDE = 4096;
constexpr float BLUR_STEPS = 10; // a wider blur works on a smaller picture

const char* const COPY = "vec4 paint(vec2 place, vec4 color) { return first(place) * color; }";

// A bell curve along one direction: `numbers` hold the step and how many there are.
const char* const BLUR = R"(
vec4 paint(vec2 place, vec4 color) {
    vec4 sum = first(place);
    float weight = 1.0;
    for (float i = 1.0; i <= numbers.z; i++) {
        float share = exp(-4.5 * i * i / (numbers.z * numbers.z));
        sum += share * (first(place + i * numbers.xy) + first(place - i * numbers.xy));
        weight += 2.0 * share;
    }
    return sum / weight * color;
}
)";

// The picture over its own blurred outline, which is moved, coloured and strengthened.
// `values[2]` says whether that lies inside, whether the picture is shown, and whether it covers the outline.
const char* const UNDERLAY = R"(
vec4 paint(vec2 place, vec4 color) {
    vec4 picture = first(place);
    vec4 shown = picture * values[2].y;
    float outline = second(place - numbers.xy).a;
    if (values[2].x > 0.0) {
        vec4 inside = values[1] * min(1.0, (1.0 - outline) * numbers.z);
        return (inside * picture.a + shown * (1.0 - inside.a)) * color;
    }
    return (shown + values[1] * min(1.0, outline * numbers.z) * (1.0 - picture.a * values[2].z)) * color;
}
)";

Texture whole(std::shared_ptr<GpuTexture> picture, const Rect& place, float scale) {
    return {.gpu = std::move(picture),
            .frame = place,
            .content = place,
            .corners = {{0, 0}, {1, 0}, {0, 1}, {1, 1}},
            .scale = scale};
}

}

// Draws the object straight away where one pass will do, and otherwise by way of a picture that is
// kept in its effects and made anew when `changed` is set or madeFor says no.
void Painter::drawWithEffects(DisplayObject& object, bool changed) {
    DisplayObject::Effects& effects = object.effects();
    // A filter can be painted directly only if no ink from outside is set and the object does not
    // paint itself. Without a filter, a picture is needed just where an outer ink meets an object
    // that paints itself.
    const bool direct = effects.filter
                            ? effects.filter->paintsDirectly() && !_state.ink && !object.paintsItself()
                            : !_state.ink || !object.paintsItself();
    if (direct) {
        if (effects.filter)
            paintWith(effects.filter->ink());
        object.draw(*this);
        return;
    }

    const Matrix own = _state.matrix;
    // The lengths of the matrix's two columns, so a turn alone asks for no new picture: a quarter
    // turn at double size has a = 0 and b = 2, which still gives 2.
    Point scale{std::hypot(own.a, own.b), std::hypot(own.c, own.d)};
    if (changed || !effects.madeFor(scale)) {
        effects.context = gpuContext();
        effects.scale = scale;
        effects.textures.clear();
        // While the picture is made, textures are noted in this object's own list; the outer list
        // must be back in place before it is added to below.
        auto* outer = std::exchange(_texturesSeen, &effects.textures);
        makePicture(object);
        _texturesSeen = outer;
    }
    // A picture within a picture shows through.
    if (_texturesSeen)
        _texturesSeen->insert(_texturesSeen->end(), effects.textures.begin(), effects.textures.end());
    if (!effects.picture.gpu)
        return;
    // Pixel on pixel, so that what stands upright is as sharp as without the effect.
    if (own.b == 0 && own.c == 0) {
        // Moves the matrix by half a pixel at most: a corner that would fall on 10.3 is drawn at
        // 10.
        Point corner = own.map(Point{effects.picture.content.x, effects.picture.content.y});
        _state.matrix.tx += std::round(corner.x) - corner.x;
        _state.matrix.ty += std::round(corner.y) - corner.y;
    }
    rectangle(&effects.picture, effects.picture.content);
}

// A picture lasts as long as its context, the drawings counted in its textures, and its scale to
// within half a percent. At scale 1 by 1 the difference may be about 0.007 long.
bool DisplayObject::Effects::madeFor(Point scale) const {
    return context == gpuContext() && (scale - this->scale).length() <= 0.005f * scale.length() &&
           std::ranges::all_of(textures,
                               [](const auto& seen) { return seen.first->drawings == seen.second; });
}

void Painter::makePicture(DisplayObject& object) {
    DisplayObject::Effects& effects = *object._effects;
    const Filter* filter = effects.filter.get();
    // Emptied first, so that the early return below leaves no old picture behind; drawWithEffects
    // then draws nothing.
    effects.picture = {};
    Rect area = object.ownBounds();
    if (filter) {
        // Both sides grow by the same reach, whichever way the offset points: a blur of 4 with an
        // offset of -3 adds 7 on the left and 7 on the right.
        Point reach{filter->blurX() + std::abs(filter->offset().x),
                    filter->blurY() + std::abs(filter->offset().y)};
        area = {area.x - reach.x, area.y - reach.y, area.width + 2 * reach.x, area.height + 2 * reach.y};
    }
    Point scale{std::min(effects.scale.x, MAX_SIDE / area.width),
                std::min(effects.scale.y, MAX_SIDE / area.height)};
    if (area.empty() || scale.x <= 0 || scale.y <= 0)
        return;

    // An empty pixel all around keeps the edges soft when the picture is turned.
    const float left = std::floor(area.x * scale.x) - 1, top = std::floor(area.y * scale.y) - 1;
    // From 0.5 to 10.5 at scale 1, `left` is -1 and the right edge 12, which makes 13 pixels.
    const int width = int(std::ceil(area.right() * scale.x) + 1 - left);
    const int height = int(std::ceil(area.bottom() * scale.y) + 1 - top);
    const Matrix toPicture{scale.x, 0, 0, scale.y, -left, -top};
    std::shared_ptr<GpuTexture> picture = render(width, height, [&] {
        _state.matrix = toPicture;
        object.draw(*this);
    });
    if (filter)
        picture = filtered(*filter, picture, scale);
    // Back in the object's own units, so that drawing it under the object's matrix puts each pixel
    // where it belongs: at scale 2, a `left` of -1 and 13 pixels become -0.5 and 6.5.
    const Rect place{left / scale.x, top / scale.y, width / scale.x, height / scale.y};
    effects.picture = whole(picture, place, scale.x);
}

std::shared_ptr<GpuTexture> Painter::filtered(const Filter& filter,
                                              const std::shared_ptr<GpuTexture>& picture, Point scale) {
    if (filter.kind() == Filter::Kind::COLORS) {
        // A copy, because the filter's own ink is shared and must not hold on to this picture.
        Ink ink = *filter.ink();
        ink.textures[0] = picture;
        return paint(picture->width, picture->height, std::move(ink));
    }
    std::shared_ptr<GpuTexture> soft = blurred(picture, {filter.blurX() * scale.x, filter.blurY() * scale.y});
    if (filter.kind() == Filter::Kind::BLUR)
        return soft;
    Ink ink{.program = UNDERLAY, .textures = {picture, soft}};
    // The program reads places from 0 to 1, so the offset becomes a share of the picture: 4 units
    // at scale 2 in 100 pixels are 0.08.
    ink.numbers[0] = filter.offset().x * scale.x / picture->width;
    ink.numbers[1] = filter.offset().y * scale.y / picture->height;
    // A blurred edge is half as strong as what it belongs to, but a glow begins there at its full strength.
    ink.numbers[2] = filter.kind() == Filter::Kind::GLOW ? 2 : 1;
    // Red, green and blue, already multiplied by alpha as the program expects: 0xff8000 at alpha
    // 0.5 gives 0.5, 0.25 and 0.
    for (int channel = 0; channel < 3; channel++)
        ink.numbers[4 + channel] = float(filter.color() >> (16 - 8 * channel) & 0xff) / 255 * filter.alpha();
    ink.numbers[7] = filter.alpha();
    // With neither flag the picture is shown and covers the outline. `knockout` leaves a hole in
    // the picture's shape, while `hideObject` alone leaves the outline whole.
    const auto [inner, knockout, hideObject] = filter.overlap();
    ink.numbers[8] = inner;
    ink.numbers[9] = !knockout && !hideObject;
    ink.numbers[10] = knockout || !hideObject;
    return paint(picture->width, picture->height, std::move(ink));
}

// `reach` is in pixels of `picture`. The result may be smaller than that, or `picture` itself if
// there is nothing to blur; places from 0 to 1 fit either.
std::shared_ptr<GpuTexture> Painter::blurred(const std::shared_ptr<GpuTexture>& picture, Point reach) {
    std::shared_ptr<GpuTexture> result = picture;
    // A reach of 25 by 5 gives 2.5: 200 pixels become 80, and the reach there is 10 by 2.
    float shrink = std::max(1.0f, std::max(reach.x, reach.y) / BLUR_STEPS);
    int width = std::max(1, int(picture->width / shrink)),
        height = std::max(1, int(picture->height / shrink));
    if (shrink > 1) {
        picture->shrunk = true;
        result = paint(width, height, {.program = COPY, .textures = {result}});
    }
    // First across, then down: two passes of 10 steps read 21 + 21 places for a pixel, where one
    // pass over the square would read 441.
    for (Point way : {Point{reach.x / shrink, 0}, Point{0, reach.y / shrink}}) {
        float steps = std::ceil(way.length());
        // A direction without reach is left out; the program would divide by its zero steps.
        if (steps < 1)
            continue;
        Ink ink{.program = BLUR, .textures = {result}};
        ink.numbers = {way.x / steps / width, way.y / steps / height, steps};
        result = paint(width, height, std::move(ink));
    }
    return result;
}

std::shared_ptr<GpuTexture> Painter::render(int width, int height, const std::function<void()>& draw) {
    auto picture = std::make_shared<GpuTexture>(width, height);
    drawNested(*picture, draw);
    return picture;
}

// A whole picture made by one program.
std::shared_ptr<GpuTexture> Painter::paint(int width, int height, Ink ink) {
    // `ink` is empty after the move, so the texture below is taken from `shared`. Its first
    // texture must be set, and is stretched over the whole new picture.
    auto shared = std::make_shared<const Ink>(std::move(ink));
    const Rect place{0, 0, float(width), float(height)};
    const Texture picture = whole(shared->textures[0], place, 1);
    return render(width, height, [&] {
        paintWith(shared);
        rectangle(&picture, place);
    });
}
