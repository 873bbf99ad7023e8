// The graphics processor as the painter uses it: pictures that come back after a lost context, and recordings
// of rectangles that are drawn in as few calls as possible. Only the painter, the textures and the letters
// need this.
#pragma once

#include "platform/display/Bitmap.h"
#include "platform/display/DisplayObject.h"

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

// A picture in the graphics processor's memory.
struct GpuTexture {
    GpuTexture(int width, int height) : width(width), height(height) {}
    ~GpuTexture();
    GpuTexture(const GpuTexture&) = delete;

    unsigned id();          // makes the texture when it is missing, from what is kept here
    unsigned framebuffer(); // to draw into it
    int levels() const;     // itself and its smaller copies
    // Few pictures are ever shown small, and the copies take a third of a picture's own memory.
    void makeRoomForCopies(unsigned spareFramebuffer);
    void upload(const Rect& area);
    Bitmap read();

    // A picture that has a `source` goes to the graphics processor in strips, a few in each frame, because
    // a whole sheet would hold a frame up. Whoever needs it sooner gets the rest at once.
    static void uploadGradually(const std::shared_ptr<GpuTexture>& texture);
    static void continueUploads(double seconds);

    int width, height;
    Bitmap pixels;                       // what it is made from
    std::shared_ptr<const Bytes> source; // the same, compressed; the pixels then go once they are uploaded
    unsigned drawings = 0;               // how often it was drawn on since it can be shown
    bool shrunk = false; // shown at half its size or smaller somewhere, so that it needs smaller copies
    bool packed = false; // four bits for each channel, which takes half the memory
    bool copiesStale = true;
    uint8_t slot = 0; // its place among the textures of the batch that it was last drawn with

private:
    void make(const uint8_t* pixels); // without any, nobody knows yet what it shows
    void uploadRows(int count);
    int rowsInStrip() const;
    bool isMade() const;
    unsigned newStorage(int levels) const;

    unsigned _id = 0, _framebuffer = 0, _context = 0;
    bool _hasRoomForCopies = false;
    int _missingRows = 0; // the last ones of `pixels`, while it is uploaded gradually
};

// A fragment program of its own: the colour filter, the blur and every mesh that brings one.
struct Ink {
    std::string program; // defines vec4 paint(vec2 place, vec4 color)
    std::array<float, 20> numbers{};
    std::array<std::shared_ptr<GpuTexture>, 2> textures; // without a first one, that of the run
    std::array<std::array<Point, 3>, 2> parts{{{{{0, 0}, {1, 0}, {0, 1}}}, {{{0, 0}, {1, 0}, {0, 1}}}}};
};

struct Corner {
    static constexpr uint32_t PLAIN = 255; // the slot of a corner without a texture

    float x, y, u, v;
    uint32_t color; // premultiplied, red in the lowest byte
    uint32_t slot;
};

// Rectangles in a row that look alike.
struct Run {
    std::shared_ptr<GpuTexture> texture;
    std::shared_ptr<const Ink> ink;
    uint32_t end = 0; // the first corner after it
    Blend blend = Blend::NORMAL;
    bool smooth = true;
    uint8_t slot = 0; // what its corners hold
};

// Everything that was drawn, four corners for each rectangle.
class Recording {
public:
    Corner* add(uint32_t corners) {
        if (_room - _count < corners)
            grow(corners);
        _count += corners;
        return &_corners[_count - corners];
    }
    // More corners at the end look like `run`.
    void extend(const Run& run, uint32_t end);
    uint32_t count() const { return _count; }
    Corner* corners() { return _corners.get(); }
    const Corner* corners() const { return _corners.get(); }
    void cut(uint32_t count);
    void clear() { cut(0); }

    std::vector<Run> runs;
    float scale = 1; // pixels for each point, where it is drawn more than once

private:
    void grow(uint32_t corners);

    std::unique_ptr<Corner[]> _corners; // not filled with anything until they are drawn
    uint32_t _count = 0, _room = 0;
};

// Where a picture is drawn.
struct GpuTarget {
    unsigned framebuffer = 0;
    int width = 0, height = 0;
    bool window = false; // whose rows begin at the bottom
    Color color = 0;     // under a whole frame
};

// Turns recordings into calls. It ends with its context, and with it all that was made there.
class Gpu {
public:
    static constexpr int SLOTS = 8;

    static std::shared_ptr<Gpu> ofContext(); // each context has one
    Gpu();

    void draw(Recording& recording, const GpuTarget& target);
    // A frame of the stage is handed over once and drawn as often as it is shown.
    void gatherFrame(Recording& recording, const GpuTarget& target) { gather(_frame, recording, target); }
    void submitFrame(const GpuTarget& target);

    int drawCalls = 0;

private:
    struct Program {
        unsigned id = 0;
        int view = -1, numbers = -1, parts = -1;
    };
    // What is drawn with one call.
    struct Batch {
        uint32_t first = 0, end = 0;
        Blend blend = Blend::NORMAL;
        uint8_t textureCount = 0;
        bool large = false;
        std::array<GpuTexture*, SLOTS> textures{};
        std::array<bool, SLOTS> smooth{};
        const Ink* ink = nullptr;
    };
    struct Pass {
        unsigned array = 0, buffer = 0;
        std::vector<Batch> batches;
    };

    void prepare(Pass& pass);
    void gather(Pass& pass, Recording& recording, const GpuTarget& target);
    static bool isLarge(const Corner* first, const Corner* end, const GpuTarget& target);
    static bool join(Batch& batch, Run& run, Corner* corners, uint32_t first, bool large);
    void submit(const Pass& pass, const GpuTarget& target);
    void growIndices(uint32_t corners);
    const Program& program(const Batch& batch);
    Program build(const std::string& fragment);
    void bind(int unit, GpuTexture& texture, bool smooth);
    void refreshCopies(const Pass& pass);
    void makeCopies(GpuTexture& texture);

    Pass _frame, _other, _copy;
    unsigned _copier = 0; // draws smaller copies
    std::array<Program, SLOTS + 1> _plain;
    std::map<std::string, Program> _inks;
    std::array<unsigned, 3> _samplers{};
    unsigned _indices = 0;
    uint32_t _indexedCorners = 0;
};

// Every context has a number of its own, so that textures know what they have lost; 0 while there is none.
unsigned gpuContext();
void newGpuContext();
void endGpuContext();
