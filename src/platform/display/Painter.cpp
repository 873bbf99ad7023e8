/*
 * Turns the display tree into recordings: lists of rectangle corners, already in pixels, divided
 * into runs that share texture, blend mode and program, which the Gpu then draws. `draw` hands a
 * state down the tree and puts the old one back afterwards, while `keep` copies unchanged branches
 * from the recording of the last frame. The leaf calls `rectangle`, `quads`, `triangles` and
 * `replay` all add corners through `add`, and go on to `cut` while clip rectangles hold. Drawing
 * into a texture takes the same path with state, target and clips exchanged for fresh ones, so it
 * can happen in the middle of a frame.
 */
#include "platform/display/Painter.h"

#include "platform/display/Filter.h"
#include "platform/display/Gpu.h"
#include "platform/display/Texture.h"

#include <cstring>

namespace {

Painter* openPainter = nullptr;

// `pixelsOf` and `add` hand out references to shared pointers, so "none" needs an object that
// outlives the call.
const std::shared_ptr<GpuTexture> NO_TEXTURE;
const std::shared_ptr<const Ink> NO_INK;

const std::shared_ptr<GpuTexture>& pixelsOf(const Texture* texture) {
    return texture ? texture->gpu : NO_TEXTURE;
}

// A picture that covers less than a third of its own pixels flickers, unless smaller copies of it are used.
void noticeShrinking(const Texture& texture, const Matrix& matrix) {
    // The determinant is the number of pixels that one square point covers. With a texture scale
    // of 2 the limit is 0.36 * 4 = 1.44, so a picture drawn at scale 1 is marked and one at scale
    // 1.5 (2.25) is not. The mark is not taken back here.
    if (!texture.gpu->shrunk && std::abs(matrix.determinant()) < 0.36f * texture.scale * texture.scale)
        texture.gpu->shrunk = true;
}

// The corner at `part` of the way along an edge, for `cutPolygon`. The slot is copied, as all
// corners of one polygon come from the same rectangle.
Corner between(const Corner& from, const Corner& to, float part) {
    Corner corner{from.x + (to.x - from.x) * part,
                  from.y + (to.y - from.y) * part,
                  from.u + (to.u - from.u) * part,
                  from.v + (to.v - from.v) * part,
                  from.color,
                  from.slot};
    if (from.color == to.color)
        return corner;
    corner.color = 0;
    // Each byte is blended by itself, so that nothing carries over into its neighbour; halfway
    // from 0 to 255 gives 127.5 + 0.5 = 128.
    for (int shift = 0; shift < 32; shift += 8) {
        float first = from.color >> shift & 0xff, second = to.color >> shift & 0xff;
        corner.color |= uint32_t(first + (second - first) * part + 0.5f) << shift;
    }
    return corner;
}

}

// Makes room for corners and files them under a run. A run stores just its end, its start being
// the end of the run before; therefore the corners are added first and `count()` is read
// afterwards.
inline Corner* Painter::add(const std::shared_ptr<GpuTexture>& texture, bool smooth, uint32_t corners) {
    Corner* added = _to->add(corners);
    const std::shared_ptr<const Ink>& ink = _state.ink ? *_state.ink : NO_INK;
    // Added light needs no blend mode of its own: it is a colour that covers nothing.
    Blend blend = _state.blend == Blend::ADD && !ink ? Blend::NORMAL : _state.blend;
    Run* last = _to->runs.empty() ? nullptr : &_to->runs.back();
    if (last && last->texture == texture && last->smooth == smooth && last->blend == blend &&
        last->ink == ink)
        last->end = _to->count();
    else
        _to->runs.push_back(
            {texture, ink, _to->count(), blend, smooth, texture ? texture->slot : uint8_t(0)});
    return added;
}

// Multiplies the opacity into the colour and puts red into the lowest byte. 0xff8000 at 0.5 gives
// red 0x80, green 0x40, blue 0 and coverage 0x80, so 0x80004080. For added light without a program
// the top byte stays 0, which is what lets `add` file it as NORMAL; both conditions must stay the
// same.
inline uint32_t Painter::colorOf(Color color, float alpha) const {
    alpha *= _state.alpha;
    uint32_t covers = uint32_t(alpha * 255 + 0.5f);
    uint32_t light;
    if (color == 0xffffff)
        light = covers * 0x010101;
    else
        light = uint32_t((color >> 16 & 0xff) * alpha + 0.5f) |
                uint32_t((color >> 8 & 0xff) * alpha + 0.5f) << 8 |
                uint32_t((color & 0xff) * alpha + 0.5f) << 16;
    return _state.blend == Blend::ADD && !_state.ink ? light : light | covers << 24;
}

Painter* Painter::current() {
    return openPainter;
}

Painter::Painter()
    : _gpu(Gpu::ofContext()),
      _frame(std::make_unique<Recording>()),
      _lastFrame(std::make_unique<Recording>()) {
    // There is one pointer for the whole program, so `current()` relies on one painter being alive
    // at a time.
    openPainter = this;
}

Painter::~Painter() {
    openPainter = nullptr;
}

void Painter::draw(DisplayObject& object) {
    if (!object._visible || object._alpha <= 0)
        return;
    const State outer = _state;
    // `_drawnAt` counts from the start of the parent, not of the recording, so it stays right for
    // everything below a branch that `keep` moves as a whole. A parent that began at 40 in the
    // last frame and a child at 8 give 48.
    const uint32_t begin = _to->count(), lastBegin = outer.lastBegin + object._drawnAt;
    const bool changed = object._changed || object._changedBelow;
    if (!outer.anew && !changed && !object._moved) {
        keep(lastBegin, object._drawnCorners);
        // The branch itself is unchanged, but siblings before it may have grown or shrunk, so its
        // place is noted again.
        object._drawnAt = begin - outer.begin;
        return;
    }
    _state.begin = begin;
    _state.lastBegin = lastBegin;
    // A change further below is left out on purpose: it makes this object draw again, but its
    // other children can still be kept.
    _state.anew |= object._moved || object._changed;
    _state.matrix = outer.matrix * object.matrix();
    _state.alpha *= object._alpha;
    if (object._blend != Blend::NORMAL)
        _state.blend = object._blend;
    // Drawing into a texture must leave the marks alone, or the next frame of the stage would miss
    // the change.
    if (_settles)
        object._changed = object._changedBelow = object._moved = false;
    // An object with a program of its own can't simply be drawn under the program of one that
    // holds it, as a run has room for a single one.
    if (object._effects || (_state.ink && object.paintsItself()))
        drawWithEffects(object, changed);
    else
        object.draw(*this);
    _state = outer;
    // Without a last frame this is a nested recording, and its positions would spoil those that
    // the next frame of the stage looks up.
    if (_last) {
        object._drawnAt = begin - outer.begin;
        object._drawnCorners = _to->count() - begin;
    }
}

// Takes over what an unchanged branch drew in the last frame.
void Painter::keep(uint32_t first, uint32_t count) {
    if (!count)
        return;
    std::memcpy(_to->add(count), _last->corners() + first, count * sizeof(Corner));
    // `_lastRun` stays where the previous call ended, so branches drawn in the old order need few
    // steps. Going back is for those that now come in another order. A count above zero means that
    // a run ending after `first` exists.
    while (_lastRun > 0 && _last->runs[_lastRun - 1].end > first)
        _lastRun--;
    while (_last->runs[_lastRun].end <= first)
        _lastRun++;
    // Repeats the old run borders at the new place. With runs ending at 8, 20 and 32, taking 16
    // corners from 12 to position 100 extends the second run to 108 and the third to 116.
    for (uint32_t at = first, to = _to->count() - count;; _lastRun++) {
        const Run& run = _last->runs[_lastRun];
        uint32_t end = std::min(run.end, first + count);
        to += end - at;
        at = end;
        _to->extend(run, to);
        if (at == first + count)
            return;
    }
}

void Painter::rectangle(const Texture* texture, const Rect& place, Color color, float alpha, bool smooth) {
    // Maps one corner and adds the two turned edges to it, which is less work than mapping four
    // points.
    const Matrix& m = _state.matrix;
    // `first` has to be read before `add`, since `cut` works on everything from there to the end.
    const uint32_t ink = colorOf(color, alpha), first = _to->count();
    Corner* corner = add(pixelsOf(texture), smooth, 4);
    const uint32_t slot = texture ? _to->runs.back().slot : Corner::PLAIN;
    static constexpr Point NO_PART[4]{};
    const Point* part = texture ? texture->corners : NO_PART;
    const float x = m.a * place.x + m.c * place.y + m.tx, y = m.b * place.x + m.d * place.y + m.ty;
    const float rightX = m.a * place.width, rightY = m.b * place.width;
    const float downX = m.c * place.height, downY = m.d * place.height;
    corner[0] = {x, y, part[0].x, part[0].y, ink, slot};
    corner[1] = {x + rightX, y + rightY, part[1].x, part[1].y, ink, slot};
    corner[2] = {x + downX, y + downY, part[2].x, part[2].y, ink, slot};
    corner[3] = {x + rightX + downX, y + rightY + downY, part[3].x, part[3].y, ink, slot};
    if (texture)
        noticeShrinking(*texture, m);
    if (_state.clips)
        cut(pixelsOf(texture), smooth, first);
}

void Painter::quads(const Texture* texture, std::span<const Vertex> corners, bool smooth) {
    const uint32_t first = _to->count();
    if (corners.size() < 4)
        return;
    // Corners left over after the last full four are dropped: 7 become 4. Fewer than four have
    // returned above, so no empty run arises.
    Corner* to = add(pixelsOf(texture), smooth, uint32_t(corners.size() / 4 * 4));
    const uint32_t slot = texture ? _to->runs.back().slot : Corner::PLAIN;
    for (size_t i = 0; i < corners.size() / 4 * 4; i++) {
        const Vertex& from = corners[i];
        Point place = _state.matrix.map(from.position);
        to[i] = {place.x, place.y, from.texture.x, from.texture.y, colorOf(from.color, from.alpha), slot};
    }
    if (_state.clips)
        cut(pixelsOf(texture), smooth, first);
}

// Two triangles that share an edge make one rectangle of the batch; one alone has a corner twice.
void Painter::triangles(const Texture* texture, std::span<const Vertex> vertices,
                        std::span<const uint16_t> indices) {
    _triangles.clear();
    for (size_t i = 0; i + 3 <= indices.size(); i += 3) {
        // The second triangle must start with the third and second index of the first: 0 1 2, 2 1
        // 3 becomes the rectangle 0 1 2 3. Other orders are drawn as two separate ones, 0 1 2 2
        // for the first.
        bool paired =
            i + 6 <= indices.size() && indices[i + 3] == indices[i + 2] && indices[i + 4] == indices[i + 1];
        uint16_t last = paired ? indices[i + 5] : indices[i + 2];
        // One index out of range drops the whole call, also the triangles before it, because
        // `quads` comes last.
        if (std::max({indices[i], indices[i + 1], indices[i + 2], last}) >= vertices.size())
            return;
        for (uint16_t index : {indices[i], indices[i + 1], indices[i + 2], last})
            _triangles.push_back(vertices[index]);
        i += paired ? 3 : 0;
    }
    quads(texture, _triangles);
}

// Stores each side as a line with its inner side positive. The centre decides the sign, so
// mirrored matrices work too. For a square of 10 at the origin the upper side gets x 0, y 10,
// least 0: the point (3, 2) has depth 20 and (3, -1) has -10.
void Painter::clip(const Rect& area) {
    const Matrix& m = _state.matrix;
    Point center = m.map(area.center());
    Point corners[5] = {m.map(Point{area.x, area.y}), m.map(Point{area.right(), area.y}),
                        m.map(Point{area.right(), area.bottom()}), m.map(Point{area.x, area.bottom()})};
    corners[4] = corners[0];
    Clip clip{};
    for (int side = 0; side < 4; side++) {
        Point along = corners[side + 1] - corners[side];
        float inside = along.x * (center.y - corners[side].y) - along.y * (center.x - corners[side].x);
        float sign = inside < 0 ? -1 : 1;
        clip.x[side] = -along.y * sign;
        clip.y[side] = along.x * sign;
        clip.least[side] = clip.x[side] * corners[side].x + clip.y[side] * corners[side].y;
    }
    // An empty rectangle shows nothing.
    if (area.empty())
        clip = {{0, 0, 0, 0}, {0, 0, 0, 0}, {1, 1, 1, 1}};
    // `draw` restores the number of clips but not the list, so those of objects already done are
    // dropped here. The new one adds to the outer ones rather than replacing them.
    _clips.resize(_state.clips);
    _clips.push_back(clip);
    _state.clips++;
}

// Cuts what was just added along the clip rectangles, however they are turned; so they cost no call of their
// own.
void Painter::cut(const std::shared_ptr<GpuTexture>& texture, bool smooth, uint32_t first) {
    if (insideClips(first))
        return;
    // Copied first, because the corners are taken out of the recording and the pieces are written
    // to the same place.
    _uncut.assign(_to->corners() + first, _to->corners() + _to->count());
    _to->cut(first);
    for (size_t quad = 0; quad < _uncut.size(); quad += 4) {
        // The last two are exchanged to go round the outline; the batch has them row by row.
        _polygon = {_uncut[quad], _uncut[quad + 1], _uncut[quad + 3], _uncut[quad + 2]};
        for (uint32_t clip = 0; clip < _state.clips; clip++)
            for (int side = 0; side < 4; side++)
                cutPolygon(_clips[clip], side);
        // Splits the polygon into rectangles that share its first corner. Five corners give 0 1 3
        // 2 and then 0 3 4 4, a single triangle with one corner twice. Fewer than three corners
        // give nothing.
        for (size_t i = 1; i + 1 < _polygon.size(); i += 2) {
            Corner* corner = add(texture, smooth, 4);
            corner[0] = _polygon[0];
            corner[1] = _polygon[i];
            corner[2] = _polygon[std::min(i + 2, _polygon.size() - 1)];
            corner[3] = _polygon[i + 1];
        }
    }
}

// A corner exactly on a line counts as inside, as in `cutPolygon`.
bool Painter::insideClips(uint32_t first) const {
    for (uint32_t clip = 0; clip < _state.clips; clip++)
        for (int side = 0; side < 4; side++)
            for (uint32_t corner = first; corner < _to->count(); corner++)
                if (_clips[clip].depth(_to->corners()[corner], side) < 0)
                    return false;
    return true;
}

// Keeps the part of the polygon on the inner side of one line. An empty polygon passes through, as
// the loop and its remainder by the size are not reached.
void Painter::cutPolygon(const Clip& clip, int side) {
    _keptPolygon.clear();
    for (size_t i = 0; i < _polygon.size(); i++) {
        const Corner &from = _polygon[i], &to = _polygon[(i + 1) % _polygon.size()];
        float here = clip.depth(from, side), there = clip.depth(to, side);
        if (here >= 0)
            _keptPolygon.push_back(from);
        // One depth is negative and the other is not, so the divisor can't be zero. From 20 to -10
        // the new corner lies at 20 / 30 of the way.
        if ((here >= 0) != (there >= 0))
            _keptPolygon.push_back(between(from, to, here / (here - there)));
    }
    _polygon.swap(_keptPolygon);
}

void Painter::paintWith(const std::shared_ptr<const Ink>& ink) {
    // Just the address is kept, so the caller's shared pointer must stay in place until its object
    // is drawn.
    _state.ink = &ink;
}

bool Painter::upToDate(const DisplayObject& stage) const {
    return _shownEpoch == _epoch && !stage._moved && !stage._changed && !stage._changedBelow;
}

void Painter::drawFrame(DisplayObject& stage, const GpuTarget& target) {
    _gpu->drawCalls = 0;
    if (!upToDate(stage)) {
        std::swap(_frame, _lastFrame);
        _frame->clear();
        _state = {.anew = _shownEpoch != _epoch};
        // Noted before drawing, so that a `drawAllAnew` during the drawing still makes the next
        // frame a new one.
        _shownEpoch = _epoch;
        _to = _frame.get();
        _last = _lastFrame.get();
        _lastRun = 0;
        _settles = true;
        draw(stage);
        _settles = false;
        _last = nullptr;
        _lastFrame->clear(); // with the textures that nothing shows any more
        _gpu->gatherFrame(*_frame, target);
    }
    // Also called when nothing changed; the frame gathered earlier is then submitted again.
    _gpu->submitFrame(target);
}

// `matrix` and `alpha` stand in for the object's own, and its visibility is not asked; its blend
// mode and effects do count.
void Painter::drawInto(GpuTexture& texture, DisplayObject& object, const Matrix& matrix, float alpha) {
    bool settles = std::exchange(_settles, false);
    drawNested(texture, [&] {
        _state.matrix = matrix;
        _state.alpha = alpha;
        _state.blend = object._blend;
        if (object._effects)
            drawWithEffects(object, true);
        else
            object.draw(*this);
    });
    _settles = settles;
}

void Painter::drawnOn(GpuTexture& texture) {
    texture.drawings++;
    drawAllAnew();
}

void Painter::addCanvas(const std::shared_ptr<GpuTexture>& texture) {
    // The list holds weak pointers, so canvases that are gone have to be swept out for it not to
    // grow forever.
    std::erase_if(_canvases, [](const std::weak_ptr<GpuTexture>& canvas) { return canvas.expired(); });
    _canvases.push_back(texture);
}

// What is drawn meanwhile goes into a recording of its own and from there into the texture.
void Painter::drawNested(GpuTexture& texture, const std::function<void()>& draw) {
    std::unique_ptr<Recording> recording = std::make_unique<Recording>();
    // The recording leaves the spare list while in use, so a drawing nested in this one gets
    // another.
    if (!_spare.empty()) {
        recording = std::move(_spare.back());
        _spare.pop_back();
    }
    recordNested(*recording, draw);
    // Notes each texture with its number of drawings, which `drawnOn` raises. Just neighbours are
    // compared, so a texture can appear again after another one.
    for (const Run& run : recording->runs)
        if (_texturesSeen && run.texture &&
            (_texturesSeen->empty() || _texturesSeen->back().first != run.texture))
            _texturesSeen->emplace_back(run.texture, run.texture->drawings);
    _gpu->draw(*recording, {texture.framebuffer(), texture.width, texture.height});
    recording->clear();
    _spare.push_back(std::move(recording));
}

void Painter::recordNested(Recording& recording, const std::function<void()>& draw) {
    State state = std::exchange(_state, {});
    Recording* to = std::exchange(_to, &recording);
    const Recording* last = std::exchange(_last, nullptr);
    // The clips must be moved away as well: the fresh state counts none, so the first `clip`
    // inside would empty the outer list.
    std::vector<Clip> clips = std::exchange(_clips, {});
    draw();
    _state = state;
    _to = to;
    _last = last;
    _clips = std::move(clips);
}

std::shared_ptr<Recording> Painter::record(DisplayObject& object, float scale) {
    auto recording = std::make_shared<Recording>();
    recording->scale = scale;
    bool settles = std::exchange(_settles, false);
    recordNested(*recording, [&] {
        _state.matrix = {scale, 0, 0, scale, 0, 0};
        // Calls the object's own `draw` directly, which leaves out its matrix, opacity, blend mode
        // and effects.
        object.draw(*this);
    });
    _settles = settles;
    return recording;
}

void Painter::replay(const Recording& recording) {
    // Undoes the scale of the recording, which therefore must not be zero.
    const float shrink = 1 / recording.scale;
    const Matrix m = _state.matrix * Matrix{shrink, 0, 0, shrink, 0, 0};
    // With full opacity and no added light the recorded colours can be copied as they are.
    const bool plain = _state.alpha >= 1 && (_state.blend != Blend::ADD || _state.ink);
    uint32_t at = 0;
    for (const Run& run : recording.runs) {
        State outer = _state;
        if (run.blend != Blend::NORMAL)
            _state.blend = run.blend;
        if (run.ink)
            _state.ink = &run.ink;
        uint32_t first = _to->count();
        Corner* to = add(run.texture, run.smooth, run.end - at);
        uint32_t slot = _to->runs.back().slot;
        for (; at < run.end; at++, to++) {
            *to = recording.corners()[at];
            Point place = m.map(Point{to->x, to->y});
            to->x = place.x;
            to->y = place.y;
            // The recorded slot belonged to the other recording; plain colours have no texture and
            // keep their mark.
            if (to->slot != Corner::PLAIN)
                to->slot = slot;
            if (!plain)
                to->color = faded(to->color);
        }
        // Must come before the state is put back, because `cut` adds the pieces with the blend
        // mode and program of this run.
        if (_state.clips)
            cut(run.texture, run.smooth, first);
        _state = outer;
    }
}

// All four bytes shrink alike, as the opacity is already multiplied in: 0x80004080 at 0.5 becomes
// 0x40002040, or 0x00002040 as added light.
uint32_t Painter::faded(uint32_t color) const {
    uint32_t result = 0;
    for (int shift = 0; shift < 32; shift += 8)
        result |= uint32_t((color >> shift & 0xff) * _state.alpha + 0.5f) << shift;
    return _state.blend == Blend::ADD && !_state.ink ? result & 0xffffff : result;
}

// Grows with the length of the side, so it is no distance in pixels; its users need the sign and
// the ratio of two depths.
float Painter::Clip::depth(const Corner& corner, int side) const {
    return corner.x * x[side] + corner.y * y[side] - least[side];
}

int Painter::drawCalls() const {
    return _gpu->drawCalls;
}

void Painter::contextLost() {
    _gpu = Gpu::ofContext();
    drawAllAnew();
}

// What was drawn into textures can't be drawn again by anyone, so it is fetched before the context may go.
void Painter::keepCanvases() {
    // Canvases that nobody holds any more are skipped.
    for (const std::weak_ptr<GpuTexture>& canvas : _canvases)
        if (std::shared_ptr<GpuTexture> texture = canvas.lock())
            texture->pixels = texture->read();
}
