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

#include "platform/Geometry.h"

#include <cstdint>
#include <span>

class DisplayObject;
class Texture;

class Painter {
public:
    // Rectangles, four corners each: top left, top right, bottom left, bottom right. They join the batch
    // before them whatever its texture; without a texture they are plain colours. Texture coordinates are
    // those of the whole picture, as in `Texture::corners`.
    void quads(const Texture* texture, std::span<const Vertex> corners);
    // Triangles, three indices each; they join the same batch.
    void triangles(const Texture* texture, std::span<const Vertex> vertices,
                   std::span<const uint16_t> indices);

    // Another object, placed by its own matrix. Containers draw their children with this.
    void draw(DisplayObject& object);

    // From the object that is drawing to the pixels of the picture.
    const Matrix& matrix() const;
    // How many pixels one of its points covers: what must be sharp, like letters, is made for this size. An
    // object is drawn anew when this changes.
    float scale() const;
    // Its opacity with that of all who hold it.
    float alpha() const;
};
