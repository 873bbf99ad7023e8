// The leaves of the display tree that show pictures and colours.
#pragma once

#include "platform/display/Container.h"
#include "platform/display/Texture.h"
#include "platform/motion/Clock.h"

#include <array>
#include <functional>
#include <vector>

struct Ink;

// A rectangle of one colour.
class Quad : public DisplayObject {
public:
    Quad(float width, float height, Color color = 0xffffff);

    Color color() const { return _color; }
    void setColor(Color color);
    void resize(float width, float height);

    void draw(Painter& painter) override;
    Rect ownBounds() const override { return {0, 0, _width, _height}; }

protected:
    float _width, _height;
    Color _color;
};

// A texture on the stage. Its colour multiplies the picture's.
class Image : public Quad {
public:
    explicit Image(std::shared_ptr<Texture> texture);

    const std::shared_ptr<Texture>& texture() const { return _texture; }
    void setTexture(std::shared_ptr<Texture> texture); // keeps the place; takes the new size
    bool smooth() const { return _smooth; }
    void setSmooth(bool smooth);

    void draw(Painter& painter) override;

private:
    std::shared_ptr<Texture> _texture;
    bool _smooth = true;
};

// Pictures shown one after the other. It moves only while a clock holds it.
class FrameClip : public Image, public Animated {
public:
    static constexpr Event<> COMPLETE{"complete"};

    explicit FrameClip(std::vector<std::shared_ptr<Texture>> frames, float framesPerSecond = 12);

    int frameCount() const { return static_cast<int>(_frames.size()); }
    int currentFrame() const { return _current; }
    void setCurrentFrame(int frame);
    bool loop() const { return _loop; }
    void setLoop(bool loop) { _loop = loop; }
    float framesPerSecond() const { return _framesPerSecond; }
    void setFramesPerSecond(float framesPerSecond);
    bool playing() const { return _playing; }
    void play(); // from the start, where it had reached its end
    void pause() { _playing = false; }
    void stop(); // and back to the first frame

    bool advance(double seconds) override;
    const void* target() const override { return this; }

private:
    double length() const { return frameCount() / double(_framesPerSecond); }

    std::vector<std::shared_ptr<Texture>> _frames;
    float _framesPerSecond;
    double _time = 0;
    int _current = 0;
    bool _loop = true, _playing = true;
};

// Triangles with a fragment program of their own over up to two textures and four numbers.
class Mesh : public DisplayObject {
public:
    using Vertex = ::Vertex;

    // The program's text defines how a place of the textures, from 0 to 1, is painted:
    //     vec4 paint(vec2 place, vec4 color) { return first(place) * second(place).a * color * numbers.x; }
    // Colours carry their alpha multiplied in. Without a program the first texture is drawn.
    explicit Mesh(std::string program = {});

    void setVertices(std::vector<Vertex> vertices, std::vector<uint16_t> triangles);
    void setTextures(std::shared_ptr<Texture> first, std::shared_ptr<Texture> second = nullptr);
    void setNumbers(std::array<float, 4> numbers);

    void draw(Painter& painter) override;
    Rect ownBounds() const override { return _bounds; }

protected:
    bool paintsItself() const override { return !_program.empty(); }

private:
    void prepare();

    std::string _program;
    std::shared_ptr<const Ink> _ink;
    std::vector<Vertex> _vertices;
    std::vector<uint16_t> _triangles;
    std::array<std::shared_ptr<Texture>, 2> _textures;
    std::array<float, 4> _numbers{};
    Rect _bounds;
};

// A texture that display objects are drawn into, in points. It needs an open stage.
class Canvas {
public:
    Canvas(float width, float height, float scale = 1);

    // Placed by `matrix`, or else by its own.
    void draw(DisplayObject& object, const Matrix* matrix = nullptr, float alpha = 1);
    const std::shared_ptr<Texture>& texture() const { return _texture; }
    Bitmap read() const;

private:
    std::shared_ptr<Texture> _texture;
};
