// Gathers what the tree draws into few large batches for the graphics processor.
//
// A leaf draws in its own coordinates, from inside its `draw`; place, opacity and blend mode are added here:
//
//     void Text::draw(Painter& painter) {
//         painter.quads(glyphs.texture.get(), _corners);
//     }
//
// What it drew is kept and shown again until the object, or one that holds it, says `changed()`.
#pragma once

#include "platform/basics/Geometry.h"
#include "platform/display/DisplayObject.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

class Gpu;
class Recording;
class Texture;
struct Corner;
struct GpuTarget;
struct GpuTexture;
struct Ink;

class Painter {
public:
    // Rectangles, four corners each: top left, top right, bottom left, bottom right. They join the batch
    // before them whatever its texture; without a texture they are plain colours. Texture coordinates are
    // those of the whole picture, as in `Texture::corners`.
    void quads(const Texture* texture, std::span<const Vertex> corners, bool smooth = true);
    // Triangles, three indices each; they join the same batch.
    void triangles(const Texture* texture, std::span<const Vertex> vertices,
                   std::span<const uint16_t> indices);
    // A texture's content, or a plain colour, in a rectangle. The quickest way to draw a picture.
    void rectangle(const Texture* texture, const Rect& place, Color color = 0xffffff, float alpha = 1,
                   bool smooth = true);

    // Another object, placed by its own matrix. Containers draw their children with this.
    void draw(DisplayObject& object);
    // Until the object that is drawing is done, nothing is drawn outside of this rectangle.
    void clip(const Rect& area);
    // Until the object that is drawing is done, a fragment program of its own paints what it draws.
    void paintWith(const std::shared_ptr<const Ink>& ink);

    // From the object that is drawing to the pixels of the picture.
    const Matrix& matrix() const { return _state.matrix; }
    // How many pixels one of its points covers: what must be sharp, like letters, is made for this size. An
    // object is drawn anew when this changes.
    float scale() const { return std::sqrt(std::abs(_state.matrix.determinant())); }
    // Its opacity with that of all who hold it.
    float alpha() const { return _state.alpha; }

    // Remembers what an object draws, `scale` pixels for each point, to draw it in the place of the one that
    // is drawing.
    std::shared_ptr<Recording> record(DisplayObject& object, float scale);
    void replay(const Recording& recording);

    // The painter of the stage that is open.
    static Painter* current();
    Painter();
    ~Painter();

    // A frame of the stage. What did not change since the last one is taken from there.
    void drawFrame(DisplayObject& stage, const GpuTarget& target);
    void drawInto(GpuTexture& texture, DisplayObject& object, const Matrix& matrix, float alpha = 1);
    // Something changed that no object knows of: the window's size, the context, or the pixels of a texture.
    void drawAllAnew() { _epoch++; }
    void drawnOn(GpuTexture& texture);
    // A texture that nobody else can restore.
    void addCanvas(const std::shared_ptr<GpuTexture>& texture);
    void keepCanvases(); // the context may be lost now
    void contextLost();
    // True when a frame drawn now would look like the last one.
    bool upToDate(const DisplayObject& stage) const;
    int drawCalls() const;

private:
    // What holds for the object that is drawing.
    struct State {
        Matrix matrix;
        float alpha = 1;
        Blend blend = Blend::NORMAL;
        bool anew = true;                           // nothing of the last frame can be used
        uint16_t clips = 0;                         // how many of `_clips` cut it
        uint32_t begin = 0, lastBegin = 0;          // where it stands in this recording and in the last one
        const std::shared_ptr<const Ink>* ink = {}; // what paints it, owned by whoever asked for it
    };
    // The lines around a clip rectangle.
    struct Clip {
        float x[4], y[4], least[4];
        // How far inside of a line it lies.
        float depth(const Corner& corner, int side) const;
    };

    Corner* add(const std::shared_ptr<GpuTexture>& texture, bool smooth, uint32_t corners);
    void keep(uint32_t first, uint32_t count);
    uint32_t colorOf(Color color, float alpha) const;
    uint32_t faded(uint32_t color) const;

    void cut(const std::shared_ptr<GpuTexture>& texture, bool smooth, uint32_t first);
    bool insideClips(uint32_t first) const;
    void cutPolygon(const Clip& clip, int side);

    void drawNested(GpuTexture& texture, const std::function<void()>& draw);
    void recordNested(Recording& recording, const std::function<void()>& draw);

    void drawWithEffects(DisplayObject& object, bool changed);
    void makePicture(DisplayObject& object);
    std::shared_ptr<GpuTexture> render(int width, int height, const std::function<void()>& draw);
    std::shared_ptr<GpuTexture> paint(int width, int height, Ink ink);
    std::shared_ptr<GpuTexture> blurred(const std::shared_ptr<GpuTexture>& picture, Point reach);
    std::shared_ptr<GpuTexture> filtered(const Filter& filter, const std::shared_ptr<GpuTexture>& picture,
                                         Point scale);

    std::shared_ptr<Gpu> _gpu;
    State _state;
    std::vector<Clip> _clips;
    std::vector<Corner> _uncut, _polygon, _keptPolygon;
    std::vector<Vertex> _triangles;
    std::unique_ptr<Recording> _frame, _lastFrame;
    std::vector<std::unique_ptr<Recording>> _spare;
    std::vector<std::weak_ptr<GpuTexture>> _canvases;
    // In the picture that is being made for an effect; none while there is no such picture.
    std::vector<std::pair<std::shared_ptr<GpuTexture>, unsigned>>* _texturesSeen = nullptr;
    Recording* _to = nullptr;
    const Recording* _last = nullptr; // only while a frame of the stage is drawn
    size_t _lastRun = 0;
    bool _settles = false; // what is drawn now counts as shown
    unsigned _epoch = 1, _shownEpoch = 0;
};
