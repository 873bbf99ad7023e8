/*
 * Keeps pictures in the graphics processor's memory and makes them again when the context they
 * were made in has gone. Each texture notes the number of its context; isMade() compares it with
 * the current one, and id() rebuilds from the pixels or the compressed source whatever is missing.
 * Pixels are kept with plain colours and premultiplied in a copy on their way up. Gradual uploads
 * wait in a queue that continueUploads() works off from the front, and id() finishes one at once
 * when the picture is needed sooner.
 */
#include "platform/display/Gpu.h"

#include <epoxy/gl.h>

#include <chrono>
#include <deque>

namespace {

unsigned contexts = 0; // how many there have been
unsigned context = 0;
std::deque<std::weak_ptr<GpuTexture>> uploads; // the first one is under way

void premultiply(std::span<uint8_t> pixels) {
    for (size_t i = 0; i < pixels.size(); i += 4) {
        unsigned alpha = pixels[i + 3];
        if (alpha == 255)
            continue;
        // Adding 127 rounds to the nearest: 200 at alpha 128 becomes 100.
        for (size_t channel = i; channel < i + 3; channel++)
            pixels[channel] = static_cast<uint8_t>((pixels[channel] * alpha + 127) / 255);
    }
}

Bitmap premultiplied(Bitmap bitmap) {
    premultiply(bitmap.pixels());
    return bitmap;
}

}

unsigned gpuContext() {
    return context;
}

void newGpuContext() {
    // The count goes on after a context has ended, so no number comes twice and old textures can't
    // take themselves for made.
    context = ++contexts;
}

void endGpuContext() {
    context = 0;
}

GpuTexture::~GpuTexture() {
    // The names of a lost context mean nothing in the present one, or belong to something else
    // there, so they aren't deleted.
    if (!isMade())
        return;
    glDeleteTextures(1, &_id);
    if (_framebuffer)
        glDeleteFramebuffers(1, &_framebuffer);
}

int GpuTexture::levels() const {
    int levels = 1;
    // At most three copies, and none once the shorter side is down to 1: 256 by 64 has 4 levels, 5
    // by 3 has 2.
    for (int side = std::min(width, height); side > 1 && levels < 4; side /= 2)
        levels++;
    return levels;
}

unsigned GpuTexture::newStorage(int levels) const {
    unsigned id = 0;
    glGenTextures(1, &id);
    // Stays bound on return; make() and makeRoomForCopies() fill it right afterwards.
    glBindTexture(GL_TEXTURE_2D, id);
    glTexStorage2D(GL_TEXTURE_2D, levels, packed ? GL_RGBA4 : GL_RGBA8, width, height);
    return id;
}

void GpuTexture::make(const uint8_t* pixels) {
    _context = context;
    // Dropped without deleting, because it went with the old context.
    _framebuffer = 0;
    _missingRows = 0;
    _hasRoomForCopies = shrunk;
    _id = newStorage(shrunk ? levels() : 1);
    if (pixels)
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    copiesStale = true;
}

bool GpuTexture::isMade() const {
    return _id && _context == context;
}

void GpuTexture::uploadGradually(const std::shared_ptr<GpuTexture>& texture) {
    std::erase_if(uploads, [](const auto& waiting) { return waiting.expired(); });
    uploads.push_back(texture);
}

void GpuTexture::continueUploads(double seconds) {
    using Time = std::chrono::steady_clock;
    const auto end = Time::now() + std::chrono::duration<double>(seconds);
    // Each round takes one step: make the empty texture, send one strip, or drop a picture that is
    // finished, gone or has no source. Time is looked at between steps only, so the last may run
    // over. After a lost context the picture begins again at its first row.
    while (!uploads.empty() && Time::now() < end) {
        const std::shared_ptr<GpuTexture> next = uploads.front().lock();
        if (next && next->isMade() && next->_missingRows > 0) {
            next->uploadRows(next->rowsInStrip());
        } else if (next && !next->isMade() && !next->pixels.empty() && next->source) {
            next->make(nullptr);
            next->_missingRows = next->height;
        } else {
            uploads.pop_front();
        }
    }
}

int GpuTexture::rowsInStrip() const {
    constexpr int STRIP_PIXELS = 128 * 1024;
    // At a width of 2048 this is 64 rows, or half a megabyte.
    return std::max(1, STRIP_PIXELS / width);
}

void GpuTexture::uploadRows(int count) {
    count = std::min(count, _missingRows);
    // Rows go from the top: with 30 of 100 missing, the next is row 70.
    const int top = height - _missingRows;
    const size_t rowBytes = size_t(width) * 4;
    // The pixels stay as they are until all have gone, for a context that is lost meanwhile.
    const auto rows = std::as_const(pixels).pixels().subspan(top * rowBytes, count * rowBytes);
    static Bytes strip; // its memory serves all of them
    strip.assign(rows.begin(), rows.end());
    premultiply(strip);
    glBindTexture(GL_TEXTURE_2D, _id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, top, width, count, GL_RGBA, GL_UNSIGNED_BYTE, strip.data());
    _missingRows -= count;
    // Without a source the pixels are the only way to make the picture again, so they stay.
    if (_missingRows == 0 && source)
        pixels = {};
}

unsigned GpuTexture::id() {
    if (!isMade()) {
        if (pixels.empty() && source)
            pixels = Bitmap::decode(*source).value_or(Bitmap());
        // With pixels the loop below sends them all. Without any, also when decoding fails, a new
        // bitmap is sent instead; it lives until make() has returned.
        make(pixels.empty() ? Bitmap(width, height).pixels().data() : nullptr);
        _missingRows = pixels.empty() ? 0 : height;
    }
    while (_missingRows > 0)
        uploadRows(rowsInStrip());
    return _id;
}

// The size of a texture's memory is settled when it is made, so its content moves into a larger one.
void GpuTexture::makeRoomForCopies(unsigned spareFramebuffer) {
    // id() first sends the rows that are still missing, so that the copy is whole. If it had to
    // make the texture for a shrunk picture, there is room already.
    const unsigned small = id();
    if (std::exchange(_hasRoomForCopies, true))
        return;
    glBindFramebuffer(GL_FRAMEBUFFER, spareFramebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, small, 0);
    _id = newStorage(levels());
    // Reads from the old texture through the spare framebuffer and writes into the new one, which
    // newStorage() left bound.
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, width, height);
    // The picture's own framebuffer still points at the old texture and has to move before that is
    // deleted. Its name stays the same for those who know it.
    if (_framebuffer) {
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _id, 0);
    }
    glDeleteTextures(1, &small);
}

unsigned GpuTexture::framebuffer() {
    // One that nothing was drawn into yet needs no pixels to begin with.
    const bool isNew = pixels.empty() && !source && !isMade();
    if (isNew)
        make(nullptr);
    const unsigned texture = id();
    copiesStale = true;
    pixels = {}; // no longer what it shows
    // A framebuffer that exists is returned without being bound, so callers have to bind it
    // themselves.
    if (_framebuffer)
        return _framebuffer;
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    // New storage holds undefined content until it is cleared.
    if (isNew) {
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    return _framebuffer;
}

void GpuTexture::upload(const Rect& area) {
    if (!isMade())
        return; // it will be made with the new pixels
    Bitmap part(int(area.width), int(area.height));
    part.copy(pixels, area, {0, 0});
    glBindTexture(GL_TEXTURE_2D, _id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, int(area.x), int(area.y), part.width(), part.height(), GL_RGBA,
                    GL_UNSIGNED_BYTE, premultiplied(std::move(part)).pixels().data());
    copiesStale = true;
}

Bitmap GpuTexture::read() {
    Bitmap bitmap(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, bitmap.pixels().data());
    std::span<uint8_t> data = bitmap.pixels();
    for (size_t i = 0; i < data.size(); i += 4) {
        unsigned alpha = data[i + 3];
        // Full alpha needs no change, and zero can't be divided by.
        if (alpha == 255 || alpha == 0)
            continue;
        for (size_t channel = i; channel < i + 3; channel++)
            data[channel] = static_cast<uint8_t>(std::min(255u, (data[channel] * 255 + alpha / 2) / alpha));
    }
    return bitmap;
}
