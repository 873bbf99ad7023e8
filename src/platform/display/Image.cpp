/*
 * The things on the stage that draw themselves as rectangles or triangles, and a canvas that
 * others are drawn into. Setters store a value and call changed(), most of them only if it
 * differs, and draw() later hands the current state to the painter. A FrameClip is an image whose
 * texture follows its time. A Mesh with a program packs textures and numbers into an ink
 * beforehand, while one without maps its vertices each time it is drawn.
 */
#include "platform/display/Image.h"

#include "platform/display/Gpu.h"
#include "platform/display/Painter.h"

Quad::Quad(float width, float height, Color color) : _width(width), _height(height), _color(color) {}

void Quad::setColor(Color color) {
    if (color == _color)
        return;
    _color = color;
    changed();
}

void Quad::resize(float width, float height) {
    if (width == _width && height == _height)
        return;
    _width = width;
    _height = height;
    changed();
}

void Quad::draw(Painter& painter) {
    painter.rectangle(nullptr, ownBounds(), _color);
}

Image::Image(std::shared_ptr<Texture> texture) : Quad(0, 0) {
    setTexture(std::move(texture));
}

void Image::setTexture(std::shared_ptr<Texture> texture) {
    if (texture == _texture)
        return;
    _texture = std::move(texture);
    // A new texture brings its own size, so an earlier resize() is lost. The same texture again
    // returns above and keeps it.
    _width = _texture ? _texture->width() : 0;
    _height = _texture ? _texture->height() : 0;
    changed();
}

void Image::setSmooth(bool smooth) {
    if (smooth == _smooth)
        return;
    _smooth = smooth;
    changed();
}

void Image::draw(Painter& painter) {
    if (!_texture)
        return;
    const Rect& content = _texture->content;
    // The content is given in the texture's own size and stretched with the image: from x = 10 and
    // 80 wide in a texture of 100, an image of 200 draws it from 20 and 160 wide.
    const float wide = _width / _texture->width(), high = _height / _texture->height();
    painter.rectangle(_texture.get(),
                      {content.x * wide, content.y * high, content.width * wide, content.height * high},
                      _color, 1, _smooth);
}

FrameClip::FrameClip(std::vector<std::shared_ptr<Texture>> frames, float framesPerSecond)
    : Image(frames.empty() ? nullptr : frames.front()),
      _frames(std::move(frames)) {
    setFramesPerSecond(framesPerSecond);
}

void FrameClip::setFramesPerSecond(float framesPerSecond) {
    // Zero, negative numbers and NaN all become 12. The time then moves to the start of the
    // current frame: frame 6 is at 0.5 seconds, and at 0.25 with 24 frames per second.
    _framesPerSecond = framesPerSecond > 0 ? framesPerSecond : 12;
    _time = _current / _framesPerSecond;
}

void FrameClip::setCurrentFrame(int frame) {
    // Without frames the upper limit would be -1, so it is raised to 0 to keep the range valid.
    _current = std::clamp(frame, 0, std::max(0, frameCount() - 1));
    _time = _current / _framesPerSecond;
    if (!_frames.empty())
        setTexture(_frames[_current]);
}

void FrameClip::play() {
    // A clip that ran out stands at its end and would complete again at once, so it begins anew.
    if (_time >= length())
        setCurrentFrame(0);
    _playing = true;
}

void FrameClip::stop() {
    _playing = false;
    setCurrentFrame(0);
}

bool FrameClip::advance(double seconds) {
    if (!_playing || _frames.empty() || seconds <= 0)
        return true;
    double time = _time + seconds;
    const bool complete = time >= length();
    // Several rounds in one long step count as one: the remainder is kept and COMPLETE is told
    // once.
    if (complete)
        time = _loop ? std::fmod(time, length()) : length();
    setCurrentFrame(int(time * _framesPerSecond + 1e-6)); // many small steps may fall just short of a frame
    // setCurrentFrame() moved the time back to the start of the frame. Without this, steps shorter
    // than a frame would never add up.
    _time = time;
    _playing = !complete || _loop;
    // Told last, when the state is settled, so that a listener can call play() or stop() and have
    // it last.
    if (complete)
        dispatch(COMPLETE);
    return true;
}

Mesh::Mesh(std::string program) : _program(std::move(program)) {}

void Mesh::setVertices(std::vector<Vertex> vertices, std::vector<uint16_t> triangles) {
    _vertices = std::move(vertices);
    _triangles = std::move(triangles);
    // The first vertex replaces both. Corners at (1, 2), (4, 0) and (3, 6) give x 1, y 0, width 3
    // and height 6.
    Point least{INFINITY, INFINITY}, most{-INFINITY, -INFINITY};
    for (const Vertex& vertex : _vertices) {
        least = {std::min(least.x, vertex.position.x), std::min(least.y, vertex.position.y)};
        most = {std::max(most.x, vertex.position.x), std::max(most.y, vertex.position.y)};
    }
    _bounds = _vertices.empty() ? Rect{} : Rect{least.x, least.y, most.x - least.x, most.y - least.y};
    changed();
}

void Mesh::setTextures(std::shared_ptr<Texture> first, std::shared_ptr<Texture> second) {
    _textures = {std::move(first), std::move(second)};
    prepare();
}

void Mesh::setNumbers(std::array<float, 4> numbers) {
    _numbers = numbers;
    prepare();
}

void Mesh::prepare() {
    changed();
    if (_program.empty())
        return;
    // A new one each time, because runs share inks and compare them by address. Changing the old
    // one would also change what was recorded with it.
    auto ink = std::make_shared<Ink>();
    ink->program = _program;
    std::copy(_numbers.begin(), _numbers.end(), ink->numbers.begin());
    for (int i = 0; i < 2; i++) {
        if (!_textures[i])
            continue;
        const Point* corners = _textures[i]->corners;
        ink->textures[i] = _textures[i]->gpu;
        // An origin and two sides, as the program's first() and second() add them up.
        ink->parts[i] = {corners[0], corners[1] - corners[0], corners[2] - corners[0]};
    }
    _ink = std::move(ink);
}

void Mesh::draw(Painter& painter) {
    if (_ink) {
        // The vertices go out unchanged here, as the ink carries the way into the texture.
        painter.paintWith(_ink);
        painter.triangles(nullptr, _vertices, _triangles);
        return;
    }
    const Texture* texture = _textures[0].get();
    if (!texture) {
        painter.triangles(nullptr, _vertices, _triangles);
        return;
    }
    // A copy, so that the mesh keeps places from 0 to 1 and another texture can be set later. With
    // corners from 0.25 to 0.5 across, a place of 0.5 becomes 0.375.
    std::vector<Vertex> vertices = _vertices;
    const Point *corners = texture->corners, right = corners[1] - corners[0], down = corners[2] - corners[0];
    for (Vertex& vertex : vertices)
        vertex.texture = corners[0] + right * vertex.texture.x + down * vertex.texture.y;
    painter.triangles(texture, vertices, _triangles);
}

Canvas::Canvas(float width, float height, float scale)
    : _texture(Texture::empty(int(std::ceil(width * scale)), int(std::ceil(height * scale)), scale)) {
    if (Painter* painter = Painter::current())
        painter->addCanvas(_texture->gpu);
}

void Canvas::draw(DisplayObject& object, const Matrix* matrix, float alpha) {
    Painter* painter = Painter::current();
    if (!painter)
        return;
    const float scale = _texture->scale;
    // The scale is applied last and turns points into pixels: at scale 2, what the matrix puts at
    // (10, 5) lands at (20, 10). A given matrix replaces the object's own, while a given alpha is
    // multiplied with the object's.
    painter->drawInto(*_texture->gpu, object,
                      Matrix{scale, 0, 0, scale, 0, 0} * (matrix ? *matrix : object.matrix()),
                      alpha * object.alpha());
    painter->drawnOn(*_texture->gpu);
}

Bitmap Canvas::read() const {
    return Painter::current() ? _texture->gpu->read() : Bitmap();
}
