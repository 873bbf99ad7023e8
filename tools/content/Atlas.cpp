/*
 * Sorts the sprites and lays them out page by page until none is left. For each page, plan tries
 * out one width after another on a fresh Skyline without drawing anything; the best plan is then
 * drawn, with its XML written alongside. What found no place goes on to the next page in the same
 * order. Sprites must have passed fitsAtlas: one that fits no width would leave the best plan
 * without places to read.
 */
#include "Atlas.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <tuple>

static constexpr int LARGEST_SIDE = 2048; // what every phone's graphics processor takes
static constexpr int LARGEST_SPRITE = 1 << 20;
static constexpr int BORDER = 1; // each picture's edge is repeated round it, so that no neighbour shines in

struct Place {
    int x = 0, y = INT_MAX;
};

// The upper edge of what is filled so far, as steps from left to right; pictures grow downwards from it.
class Skyline {
public:
    explicit Skyline(int width) : _heights(width, 0) {}

    // The highest place, and of those the leftmost, for something so wide.
    Place find(int width) const {
        Place best;
        // Trying the left end of each step is enough, since starting further inside a step takes
        // in more on the right and can't lie higher up. With heights 5 5 2 2 and a width of 2, x =
        // 0 gives 5 and x = 2 gives 2, so the place is {2, 2}. The strict comparison keeps the
        // leftmost of equals.
        for (int x = 0; x + width <= int(_heights.size());) {
            int y = *std::max_element(_heights.begin() + x, _heights.begin() + x + width);
            if (y < best.y)
                best = {x, y};
            int step = _heights[x];
            while (x < int(_heights.size()) && _heights[x] == step)
                ++x;
        }
        return best;
    }
    void fill(Place place, int width, int height) {
        // Whatever gap lies between the old edge and the picture is lost to later ones, since just
        // the lower edge is remembered.
        std::fill_n(_heights.begin() + place.x, width, place.y + height);
    }
    int height() const { return *std::max_element(_heights.begin(), _heights.end()); }

private:
    std::vector<int> _heights;
};

struct Plan {
    std::vector<Place> places; // y is INT_MAX for what found none
    int width = 0, height = 0;
    size_t placed = 0;
};

// Places keep the order of the sprites, so that places[i] belongs to sprites[i]. A sprite that
// finds none leaves the skyline alone, and smaller ones after it may still get in.
static Plan plan(const std::vector<Sprite>& sprites, int width) {
    Plan plan{{}, width};
    Skyline skyline(width);
    for (const Sprite& sprite : sprites) {
        int wide = sprite.picture.width + 2 * BORDER, high = sprite.picture.height + 2 * BORDER;
        Place place = wide <= width ? skyline.find(wide) : Place{};
        // The height is taken from the limit rather than added to y, because y is INT_MAX when
        // there is no place and the sum would overflow.
        if (place.y <= LARGEST_SIDE - high) {
            skyline.fill(place, wide, high);
            ++plan.placed;
        } else {
            place.y = INT_MAX;
        }
        plan.places.push_back(place);
    }
    plan.height = skyline.height();
    return plan;
}

static void drawWithBorder(Picture& page, const Picture& picture, int x, int y) {
    for (int line = -BORDER; line < picture.height + BORDER; ++line) {
        // Lines above and below the picture take its first and last row, and the fills below then
        // repeat the end pixels, so the corners are covered too. The picture must have at least
        // one pixel.
        const uint32_t* from = picture.row(std::clamp(line, 0, picture.height - 1));
        uint32_t* to = page.row(y + line) + x;
        std::copy_n(from, picture.width, to);
        std::fill_n(to - BORDER, BORDER, from[0]);
        std::fill_n(to + picture.width, BORDER, from[picture.width - 1]);
    }
}

static void describe(pugi::xml_node atlas, const Sprite& sprite, int x, int y) {
    pugi::xml_node node = atlas.append_child("SubTexture");
    node.append_attribute("name") = sprite.name.c_str();
    node.append_attribute("x") = x;
    node.append_attribute("y") = y;
    node.append_attribute("width") = sprite.picture.width;
    node.append_attribute("height") = sprite.picture.height;
    // Only a sprite that was trimmed needs a frame. The offsets are negative: with 5 columns cut
    // off at the left, frameX is -5.
    if (sprite.picture.width == sprite.width && sprite.picture.height == sprite.height)
        return;
    node.append_attribute("frameX") = -sprite.left;
    node.append_attribute("frameY") = -sprite.top;
    node.append_attribute("frameWidth") = sprite.width;
    node.append_attribute("frameHeight") = sprite.height;
}

bool fitsAtlas(const Sprite& sprite) {
    int width = sprite.picture.width, height = sprite.picture.height;
    // The area counts as well as the sides: 2046 by 512 is 1047552 pixels and passes, 2046 by 513
    // is 1049598 and doesn't.
    return std::max(width, height) <= LARGEST_SIDE - 2 * BORDER && width * height <= LARGEST_SPRITE;
}

std::vector<AtlasPage> packAtlas(const std::string& name, std::vector<Sprite> sprites) {
    std::sort(sprites.begin(), sprites.end(), [](const Sprite& a, const Sprite& b) {
        // False sorts before true, so puppet parts come first, then the taller pictures. The name
        // settles ties, which keeps the pages the same from build to build.
        return std::tuple(!a.isPuppetPart, -a.picture.height, a.name) <
               std::tuple(!b.isPuppetPart, -b.picture.height, b.name);
    });
    std::vector<AtlasPage> pages;
    while (!sprites.empty()) {
        // Puppet parts lead the order, and the order survives from page to page, so a look at the
        // first leftover tells whether any part missed the first page.
        if (!pages.empty() && sprites.front().isPuppetPart)
            throw std::runtime_error(name +
                                     ": the parts of its puppets don't fit on one page; put some of them "
                                     "into an atlas of their own");
        // The width with which all fit and the least is left empty; failing that, the one that takes most.
        Plan best;
        for (int width = 64; width <= LARGEST_SIDE; width += 64) {
            Plan next = plan(sprites, width);
            // The number placed comes before the area. Of equal areas the narrower page stays, as
            // it was tried first.
            if (next.placed > best.placed ||
                (next.placed == best.placed && next.width * next.height < best.width * best.height))
                best = std::move(next);
        }

        AtlasPage page{Picture(best.width, best.height), {}};
        std::string pageName = pages.empty() ? name : name + "_" + std::to_string(pages.size() + 1);
        pugi::xml_document document;
        pugi::xml_node atlas = document.append_child("TextureAtlas");
        atlas.append_attribute("imagePath") = (pageName + ".png").c_str();
        std::vector<Sprite> later;
        for (size_t i = 0; i < sprites.size(); ++i) {
            Place place = best.places[i];
            if (place.y == INT_MAX) {
                later.push_back(std::move(sprites[i]));
                continue;
            }
            drawWithBorder(page.picture, sprites[i].picture, place.x + BORDER, place.y + BORDER);
            describe(atlas, sprites[i], place.x + BORDER, place.y + BORDER);
        }
        std::ostringstream xml;
        document.save(xml, " ");
        page.xml = std::move(xml).str();
        pages.push_back(std::move(page));
        sprites = std::move(later);
    }
    return pages;
}
