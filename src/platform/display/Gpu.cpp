/*
 * Turns a recording of rectangles into few OpenGL ES calls. gather() joins neighbouring runs into
 * batches and uploads the corners, refreshCopies() renews the smaller copies that these batches
 * read, and submit() sets textures, program and blending for each batch and draws it. draw() does
 * all three in a row, while a frame is gathered once and submitFrame() can repeat the rest.
 * Batches hold bare pointers to textures and inks, so the runs that share in owning them should
 * outlast the last submit. What is made here belongs to one context, and ofContext() starts anew
 * when its number changes.
 */
#include "platform/display/Gpu.h"

#include "platform/basics/Report.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <cstring>
#include <numeric>

namespace {

// Places in `_samplers`. Filtering is set there and not in the textures, so one texture can be
// read with hard pixels in one batch and smoothly in the next.
enum Sampler { PIXELS, SMOOTH, SHRUNK };

// Positions come in pixels; `view` scales them with its first half and shifts them with its second
// into the range from -1 to 1. The slot has to be flat, because integers can't be blended between
// corners.
const char* const VERTEX_PROGRAM = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 part;
layout(location = 2) in vec4 color;
layout(location = 3) in uint slot;
uniform vec4 view;
out highp vec2 fragmentPart;
out mediump vec4 fragmentColor;
flat out uint fragmentSlot;
void main() {
    gl_Position = vec4(position * view.xy + view.zw, 0, 1);
    fragmentPart = part;
    fragmentColor = color;
    fragmentSlot = slot;
}
)";

const char* const FRAGMENT_START = R"(#version 300 es
precision mediump float;
in highp vec2 fragmentPart;
in vec4 fragmentColor;
flat in uint fragmentSlot;
out vec4 result;
)";

// One picture is read without a question; several are told apart by the corner's slot. Of the smaller copies
// of a picture the larger one is taken, which is sharper.
std::string plainFragment(int textures) {
    std::string text = FRAGMENT_START;
    if (textures > 0)
        text += "uniform sampler2D pictures[" + std::to_string(textures) + "];\n";
    text += "void main() {\n    vec4 texel = vec4(1);\n";
    if (textures == 1)
        text += "    if (fragmentSlot != 255u) texel = texture(pictures[0], fragmentPart, -0.5);\n";
    // GLSL ES 3.00 lets an array of samplers be indexed by constants only, hence one branch for
    // each slot. A corner with slot 255 meets none of them, so its texel stays white and its
    // colour alone counts.
    for (int slot = 0; slot < textures && textures > 1; slot++) {
        std::string number = std::to_string(slot);
        text += std::string(slot ? "    else " : "    ") + "if (fragmentSlot == " + number +
                "u) texel = texture(pictures[" + number + "], fragmentPart, -0.5);\n";
    }
    return text + "    result = texel * fragmentColor;\n}\n";
}

std::string inkFragment(const std::string& program) {
    // The program brings paint(), which reads its pictures through first() and second(). Both map
    // a place from 0 to 1 into a part of the texture: an origin, plus x times one side, plus y
    // times the other.
    return FRAGMENT_START + std::string(R"(
uniform sampler2D pictures[2];
uniform highp vec2 parts[6];
uniform highp vec4 values[5];
#define numbers values[0]
vec4 first(highp vec2 place) {
    return texture(pictures[0], parts[0] + place.x * parts[1] + place.y * parts[2]);
}
vec4 second(highp vec2 place) {
    return texture(pictures[1], parts[3] + place.x * parts[4] + place.y * parts[5]);
}
)") + program +
           "\nvoid main() { result = paint(fragmentPart, fragmentColor); }\n";
}

// Errors aren't asked for here: a shader that doesn't compile makes the link in build() fail,
// which is reported.
unsigned compile(GLenum kind, const char* text) {
    unsigned shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    return shader;
}

}

void Recording::grow(uint32_t corners) {
    // Twice what is needed now, so that many small additions rarely copy: 1000 corners and 100
    // more make room for 2200. Pointers that add() returned earlier are dead afterwards.
    _room = std::max(1024u, (_count + corners) * 2);
    std::unique_ptr<Corner[]> more(new Corner[_room]);
    std::copy_n(_corners.get(), _count, more.get());
    _corners = std::move(more);
}

void Recording::cut(uint32_t count) {
    _count = count;
    // A run begins where the one before it ends, and those that begin at or after the cut go. With
    // ends 8, 12 and 20, a cut at 10 drops the third and shortens the second to 10. A cut at 0
    // drops all runs, but the memory stays.
    while (!runs.empty() && (runs.size() > 1 ? runs[runs.size() - 2].end : 0) >= count)
        runs.pop_back();
    if (!runs.empty())
        runs.back().end = std::min(runs.back().end, count);
}

void Recording::extend(const Run& run, uint32_t end) {
    Run* last = runs.empty() ? nullptr : &runs.back();
    // The slot has to match too, because join() takes it for what all textured corners of the run
    // hold and rewrites them only when it differs.
    if (!last || last->texture != run.texture || last->ink != run.ink || last->blend != run.blend ||
        last->smooth != run.smooth || last->slot != run.slot)
        last = &runs.emplace_back(run);
    last->end = end;
}

std::shared_ptr<Gpu> Gpu::ofContext() {
    static std::shared_ptr<Gpu> latest;
    static unsigned context = 0;
    // Before the first context both numbers are 0 and the result is null.
    if (context != gpuContext()) {
        context = gpuContext();
        latest = std::make_shared<Gpu>();
    }
    return latest;
}

Gpu::Gpu() {
    glGenBuffers(1, &_indices);
    prepare(_frame);
    prepare(_other);
    glGenSamplers(_samplers.size(), _samplers.data());
    for (unsigned sampler : _samplers) {
        bool smooth = sampler != _samplers[PIXELS];
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
        glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER,
                            sampler == _samplers[SHRUNK] ? GL_LINEAR_MIPMAP_LINEAR
                            : smooth                     ? GL_LINEAR
                                                         : GL_NEAREST);
    }
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_DITHER);
    glEnable(GL_BLEND);
}

// A vertex array remembers its index buffer, so growIndices() can refill that one buffer for all
// passes. The array and the corner buffer are still bound on return, and makeCopies() relies on
// this to fill its own.
void Gpu::prepare(Pass& pass) {
    glGenVertexArrays(1, &pass.array);
    glGenBuffers(1, &pass.buffer);
    glBindVertexArray(pass.array);
    glBindBuffer(GL_ARRAY_BUFFER, pass.buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    for (unsigned attribute = 0; attribute < 4; attribute++)
        glEnableVertexAttribArray(attribute);
    auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, x)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, u)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner), at(offsetof(Corner, color)));
    glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(Corner), at(offsetof(Corner, slot)));
}

void Gpu::draw(Recording& recording, const GpuTarget& target) {
    gather(_other, recording, target);
    // After gather(), which finds out the textures, and before submit(), because making copies
    // changes the framebuffer, the program and the vertex array.
    refreshCopies(_other);
    submit(_other, target);
}

// Nothing shines through the stage, whatever is erased from it.
void Gpu::submitFrame(const GpuTarget& target) {
    refreshCopies(_frame);
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    // Red is in the highest of the three bytes: 0x336699 becomes 0.2, 0.4, 0.6.
    glClearColor((target.color >> 16 & 0xff) / 255.0f, (target.color >> 8 & 0xff) / 255.0f,
                 (target.color & 0xff) / 255.0f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    // Alpha is locked only after the clear has set it to 1. The mask also holds for clears and for
    // drawing into textures, so it has to be opened again below.
    glColorMask(true, true, true, false);
    submit(_frame, target);
    glColorMask(true, true, true, true);
    if (!target.window)
        glFlush(); // nobody shows it, so nothing else would have it drawn
}

// Runs become batches: as many as possible share one, each texture with a unit of its own.
void Gpu::gather(Pass& pass, Recording& recording, const GpuTarget& target) {
    pass.batches.clear();
    uint32_t first = 0;
    for (Run& run : recording.runs) {
        const bool large = isLarge(recording.corners() + first, recording.corners() + run.end, target);
        if (pass.batches.empty() || !join(pass.batches.back(), run, recording.corners(), first, large)) {
            pass.batches.push_back({.first = first, .end = first, .blend = run.blend, .ink = run.ink.get()});
            // Can't fail, since the new batch is empty and has the run's blending and ink. It
            // enters the texture and moves the end.
            join(pass.batches.back(), run, recording.corners(), first, large);
        }
        first = run.end;
    }
    growIndices(recording.count());
    // The upload has to follow the loop, because join() may change slots in the corners.
    glBindBuffer(GL_ARRAY_BUFFER, pass.buffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(recording.count() * sizeof(Corner)), recording.corners(),
                 GL_STREAM_DRAW);
}

// Where several textures share a call, each pixel may cost as much as all of them. Whatever covers a good
// part of the picture is better drawn alone. Each rectangle is judged by itself, because many small ones
// between those of another texture would otherwise cost a call each time the texture changes.
bool Gpu::isLarge(const Corner* first, const Corner* end, const GpuTarget& target) {
    float area = 0;
    // Looks at the first four rectangles at most. The cross product of two sides gives the area
    // even when turned. On 1920 by 1080 the limit is 259200 pixels: 600 by 400 is not large, 600
    // by 500 is.
    for (const Corner* corner = first; corner < end && corner < first + 16; corner += 4)
        area = std::max(area, std::abs((corner[1].x - corner->x) * (corner[2].y - corner->y) -
                                       (corner[1].y - corner->y) * (corner[2].x - corner->x)));
    return area * 8 > float(target.width) * float(target.height);
}

bool Gpu::join(Batch& batch, Run& run, Corner* corners, uint32_t first, bool large) {
    if (batch.blend != run.blend || batch.ink != run.ink.get())
        return false;
    const bool alike = batch.textureCount == 1 && batch.textures[0] == run.texture.get();
    // Large runs share a batch only with runs of its single texture; an empty batch takes
    // anything.
    if (batch.end > batch.first && (large || batch.large) && !alike)
        return false;
    batch.large |= large;
    if (run.texture) {
        int slot = 0;
        // A sampler belongs to a unit, so the same texture takes a second slot when it is wanted
        // both smooth and not.
        while (slot < batch.textureCount &&
               (batch.textures[slot] != run.texture.get() || batch.smooth[slot] != run.smooth))
            slot++;
        // With an ink only the first unit is open to the run, because the second belongs to the
        // ink's own second texture.
        if (slot == (run.ink ? 1 : SLOTS))
            return false;
        if (slot == batch.textureCount) {
            batch.textures[slot] = run.texture.get();
            batch.smooth[slot] = run.smooth;
            batch.textureCount++;
        }
        // The run remembers what its corners hold, so gathering the same recording again rewrites
        // nothing while the slots stay the same. Corners marked PLAIN keep their mark and go on
        // without a texture.
        if (run.slot != slot) {
            for (uint32_t corner = first; corner < run.end; corner++)
                if (corners[corner].slot != Corner::PLAIN)
                    corners[corner].slot = slot;
            run.slot = run.texture->slot = slot;
        }
    }
    batch.end = run.end;
    return true;
}

void Gpu::submit(const Pass& pass, const GpuTarget& target) {
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glViewport(0, 0, target.width, target.height);
    glBindVertexArray(pass.array);
    for (const Batch& batch : pass.batches) {
        for (int slot = 0; slot < batch.textureCount; slot++)
            bind(slot, *batch.textures[slot], batch.smooth[slot]);
        const Program& program = this->program(batch);
        // The program couldn't be built, so this batch is left out and the others are still drawn.
        if (!program.id)
            continue;
        glUseProgram(program.id);
        // In a window y is turned over: at a height of 600, y = 0 lands at 1, the top, and y = 600
        // at -1. In a texture y = 0 lands at -1, which is its first row.
        float up = target.window ? -1 : 1;
        glUniform4f(program.view, 2.0f / target.width, up * 2.0f / target.height, -1, -up);
        if (batch.ink) {
            // These replace what was bound above; where the first is missing, unit 0 keeps the
            // texture of the run.
            for (int i = 0; i < 2; i++)
                if (batch.ink->textures[i])
                    bind(i, *batch.ink->textures[i], true);
            glUniform2fv(program.parts, 6, &batch.ink->parts[0][0].x);
            glUniform4fv(program.numbers, 5, batch.ink->numbers.data());
        }
        // Colours are premultiplied, so the source goes in whole, without being multiplied by its
        // alpha again.
        switch (batch.blend) {
        case Blend::NORMAL:
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            break;
        case Blend::ADD:
            glBlendFunc(GL_ONE, GL_ONE);
            break;
        case Blend::SCREEN:
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
            break;
        case Blend::MULTIPLY:
            glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
            break;
        case Blend::ERASE:
            glBlendFunc(GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
            break;
        }
        // Four corners have six indices. A batch from corner 8 to 20 draws 18 of them, beginning
        // at index 12, which is byte 48.
        glDrawElements(GL_TRIANGLES, GLsizei((batch.end - batch.first) / 4 * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t(batch.first) / 4 * 6 * sizeof(uint32_t)));
        drawCalls++;
    }
}

// Of all pictures of a pass that are shown much smaller than they are.
void Gpu::refreshCopies(const Pass& pass) {
    auto refresh = [this](GpuTexture& texture) {
        // id() comes first for what it does: it may make the texture anew, and that marks the
        // copies as stale.
        if (texture.shrunk && (texture.id(), texture.copiesStale))
            makeCopies(texture);
    };
    for (const Batch& batch : pass.batches) {
        for (int slot = 0; slot < batch.textureCount; slot++)
            if (batch.smooth[slot])
                refresh(*batch.textures[slot]);
        for (int i = 0; batch.ink && i < 2; i++)
            if (batch.ink->textures[i])
                refresh(*batch.ink->textures[i]);
    }
}

// Each half as large as the one before. The driver could do it too, but would first build programs of its own
// for it, in the middle of a frame.
void Gpu::makeCopies(GpuTexture& texture) {
    if (!_copier) {
        constexpr uint32_t WHITE = 0xffffffff;
        // A square from 0 to 1, which the view of 2, 2, -1, -1 below stretches over the whole
        // level.
        const Corner corners[] = {
            {0, 0, 0, 0, WHITE, 0}, {1, 0, 1, 0, WHITE, 0}, {0, 1, 0, 1, WHITE, 0}, {1, 1, 1, 1, WHITE, 0}};
        growIndices(std::size(corners));
        prepare(_copy);
        glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STATIC_DRAW);
        glGenFramebuffers(1, &_copier);
    }
    texture.makeRoomForCopies(_copier);
    const Program& program = this->program({.textureCount = 1});
    glUseProgram(program.id);
    glUniform4f(program.view, 2, 2, -1, -1);
    glBindFramebuffer(GL_FRAMEBUFFER, _copier);
    glBindVertexArray(_copy.array);
    bind(0, texture, true);
    // Replaces the sampler that bind() chose, which would look for smaller copies while they are
    // still being made.
    glBindSampler(0, _samplers[SMOOTH]);
    glDisable(GL_BLEND);
    for (int level = 1; level < texture.levels(); level++) {
        // Only the level before can be read, so the one being drawn into is never read at the same
        // time. A picture of 100 by 60 gets copies of 50 by 30, 25 by 15 and 12 by 7.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, level - 1);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, level - 1);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.id(), level);
        glViewport(0, 0, std::max(1, texture.width >> level), std::max(1, texture.height >> level));
        glDrawElements(GL_TRIANGLES, 6, GL_UNSIGNED_INT, nullptr);
    }
    // What is drawn into keeps its memory, even when the picture has gone.
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
    // Opens all levels again; otherwise the picture would be read from a small copy.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, texture.levels() - 1);
    glEnable(GL_BLEND);
    texture.copiesStale = false;
}

void Gpu::bind(int unit, GpuTexture& texture, bool smooth) {
    // The unit is chosen before id(), which may itself bind the texture while making or filling it
    // and would disturb another unit.
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, texture.id());
    glBindSampler(unit, _samplers[!smooth ? PIXELS : texture.shrunk ? SHRUNK : SMOOTH]);
}

// Every rectangle is two triangles over the same six numbers, so the indices are written once.
void Gpu::growIndices(uint32_t corners) {
    if (corners <= _indexedCorners)
        return;
    // Grows to more than double, so it happens seldom: first 4096 corners, then 12288. Rounding
    // down to whole rectangles loses nothing, as corners come in fours.
    _indexedCorners = std::max(corners, 2 * _indexedCorners + 4096) / 4 * 4;
    std::vector<uint32_t> indices;
    indices.reserve(_indexedCorners / 4 * 6);
    for (uint32_t corner = 0; corner < _indexedCorners; corner += 4)
        for (uint32_t index : {0, 1, 2, 2, 1, 3})
            indices.push_back(corner + index);
    // Without this, binding the index buffer would change whichever vertex array is bound.
    glBindVertexArray(0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint32_t)), indices.data(),
                 GL_STATIC_DRAW);
}

const Gpu::Program& Gpu::program(const Batch& batch) {
    if (!batch.ink) {
        Program& plain = _plain[batch.textureCount];
        if (!plain.id)
            plain = build(plainFragment(batch.textureCount));
        return plain;
    }
    // Inks with the same text share a program. One that failed stays in the map with id 0, so it
    // isn't built and reported again in each frame.
    auto [place, isNew] = _inks.try_emplace(batch.ink->program);
    if (isNew)
        place->second = build(inkFragment(place->first));
    return place->second;
}

Gpu::Program Gpu::build(const std::string& fragment) {
    unsigned id = glCreateProgram();
    for (unsigned shader :
         {compile(GL_VERTEX_SHADER, VERTEX_PROGRAM), compile(GL_FRAGMENT_SHADER, fragment.c_str())}) {
        glAttachShader(id, shader);
        // Only marks the shader; it lives on as long as the program it is attached to.
        glDeleteShader(shader);
    }
    glLinkProgram(id);
    int linked = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &linked);
    if (!linked) {
        char why[1024] = "";
        glGetProgramInfoLog(id, sizeof why, nullptr, why);
        report("A fragment program can't be used: " + std::string(why));
        glDeleteProgram(id);
        return {};
    }
    glUseProgram(id);
    std::array<int, SLOTS> units;
    std::iota(units.begin(), units.end(), 0);
    // Slot and unit are the same number, so this is set once for good. GL ignores units beyond the
    // end of a shorter array, and a program without pictures, whose location is -1.
    glUniform1iv(glGetUniformLocation(id, "pictures"), SLOTS, units.data());
    return {id, glGetUniformLocation(id, "view"), glGetUniformLocation(id, "values"),
            glGetUniformLocation(id, "parts")};
}
