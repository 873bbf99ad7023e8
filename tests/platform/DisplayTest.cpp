/*
 * Renders small display trees on a test stage and compares the colours at chosen points with
 * values worked out beforehand. Coloured quads and a four-coloured bitmap make it visible which
 * part of a picture landed where. Several tests render, change something and render again, because
 * what an earlier frame left behind must neither go stale nor be redrawn without need. Others lose
 * the graphics context, count draws or watch weak pointers to see what is kept between frames.
 */
#include "tools/StageForTests.h"

#include "platform/basics/Random.h"
#include "platform/display/Filter.h"
#include "platform/display/Gpu.h"
#include "platform/display/Image.h"
#include "platform/display/Painter.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Takes the place as one rectangle: its size goes to the quad and its corner becomes the position,
// so local coordinates still begin at 0, 0.
std::shared_ptr<Quad> quad(Rect place, Color color = 0xffffff) {
    auto quad = std::make_shared<Quad>(place.width, place.height, color);
    quad->setPosition({place.x, place.y});
    return quad;
}

// Red and green above, blue and white below.
Bitmap fourColours(int size) {
    float half = float(size) / 2;
    // The bitmap starts out opaque white and three quarters are painted over, which leaves the
    // lower right one white.
    Bitmap bitmap(size, size, 0xffffff, 1);
    bitmap.fill({0, 0, half, half}, 0xff0000);
    bitmap.fill({half, 0, half, half}, 0x00ff00);
    bitmap.fill({0, half, half, half}, 0x0000ff);
    return bitmap;
}

}

TEST(Display, ATrimmedAndTurnedRegionLiesWhereThePictureHadIt) {
    StageForTests stage(320, 240);
    auto picture = Texture::fromBitmap(fourColours(64));
    auto atlas =
        Atlas::fromXml(picture,
                       "<TextureAtlas imagePath='a.png'>"
                       "<SubTexture name='whole' x='0' y='0' width='64' height='64'/>"
                       "<SubTexture name='trimmed' x='0' y='0' width='64' height='64' frameX='-10' "
                       "frameY='-20' frameWidth='100' frameHeight='100'/>"
                       "<SubTexture name='turned' x='0' y='0' width='64' height='64' rotated='true'/>"
                       "</TextureAtlas>",
                       "a");
    // Stops the test here if the atlas can't be read, since the loop below dereferences it.
    ASSERT_TRUE(atlas);
    float x = 0;
    // The images stand 100 apart. The trimmed one has its pixels 10 to the right and 20 down
    // inside a frame of 100 by 100, so x 105 hits the empty margin, x 115 is red, and 165, 75 is
    // point 55, 55 of the picture, which is white.
    for (const char* name : {"whole", "trimmed", "turned"}) {
        auto image = std::make_shared<Image>(atlas->texture(name));
        image->setX(x);
        stage->add(image);
        x += 100;
    }
    // Turned clockwise in the atlas, the picture's top left is what lies top right there.
    stage.expectPicture("regions", {{{10, 10}, 0xff0000},
                                    {{50, 10}, 0x00ff00},
                                    {{105, 30}, 0x000000},
                                    {{115, 30}, 0xff0000},
                                    {{165, 75}, 0xffffff},
                                    {{210, 10}, 0x00ff00},
                                    {{250, 10}, 0xffffff},
                                    {{210, 50}, 0xff0000}});
}

TEST(Display, BlendModes) {
    StageForTests stage(320, 60);
    stage->add(quad({0, 0, 320, 60}, 0x404040));
    float x = 0;
    for (Blend blend : {Blend::NORMAL, Blend::ADD, Blend::SCREEN, Blend::ERASE}) {
        auto over = quad({x, 10, 40, 40}, 0x800000);
        over->setBlend(blend);
        // Half of 0x80 adds 0x40 of red. Over the grey 0x40, NORMAL first halves what is below,
        // giving 0x60 red and 0x20 for the rest; ADD gives 0x80; SCREEN gives 0x40 + 0x40 * (1 -
        // 0x40 / 0xff), about 0x70; ERASE just halves the grey to 0x20.
        over->setAlpha(0.5f);
        stage->add(over);
        x += 50;
    }
    stage.expectPicture(
        "blend modes",
        {{{20, 30}, 0x602020}, {{70, 30}, 0x804040}, {{120, 30}, 0x704040}, {{170, 30}, 0x202020}});
}

TEST(Display, ClipRectanglesCutInEveryDirectionWithoutACallOfTheirOwn) {
    StageForTests stage(320, 240);
    auto outer = std::make_shared<Container>(), inner = std::make_shared<Container>();
    outer->setClip(Rect{0, 0, 100, 100});
    // Together the two clips leave x 20 to 100 and y 20 to 40. The outer one cuts off the right
    // end and the inner one the other three sides, and the points below test just inside or
    // outside these edges.
    inner->setClip(Rect{20, 20, 200, 20});
    inner->add(std::make_shared<Image>(Texture::fromBitmap(fourColours(200))));
    outer->add(inner);
    outer->setPosition({160, 20});
    // Turned by 45 degrees, the clipped area is no longer an upright rectangle on the stage, so
    // the points are given in the outer container's space and converted.
    outer->setRotation(float(M_PI / 4));
    stage->add(outer);
    stage->add(quad({300, 220, 10, 10}));
    auto at = [&](float x, float y) { return outer->toGlobal({x, y}); };
    stage.expectPicture("clipped", {{at(50, 30), 0xff0000},
                                    {at(95, 30), 0xff0000},
                                    {at(105, 30), 0},
                                    {at(50, 15), 0},
                                    {at(50, 45), 0},
                                    {at(15, 30), 0}});
    // The clipped image and the plain quad that follows it must share a single draw call, so
    // neither the clips nor the lack of a texture may break the batch.
    EXPECT_EQ(stage->drawCalls(), 1);
    EXPECT_EQ(stage->hitTest(at(50, 30)), inner->at(0));
    // A point that is clipped away doesn't hit the image, although the image extends there. The
    // hit falls through to the stage itself.
    EXPECT_EQ(stage->hitTest(at(105, 30)), stage->shared_from_this());
}

TEST(Display, Filters) {
    StageForTests stage(400, 200);
    stage->add(quad({0, 0, 400, 200}, 0x808080));
    auto grey = quad({10, 10, 50, 50}, 0xff0000), blurred = quad({110, 10, 50, 50}, 0xff0000),
         glowing = quad({210, 10, 50, 50}, 0xff0000), shaded = quad({310, 10, 50, 50}, 0xff0000);
    // Without saturation, pure red becomes a grey of 0x4c, about 30 percent of full brightness.
    grey->setFilter(Filter::colors());
    grey->filter()->adjustSaturation(-1);
    // The sample for this one lies right on the quad's left edge, where the blur mixes red and
    // grey half and half: (0xff + 0x80) / 2 is about 0xc0, and 0x80 / 2 is 0x40.
    blurred->setFilter(Filter::blur(20, 20));
    glowing->setFilter(Filter::glow(0xffff00, 1, 15));
    // A distance of 20 at 45 degrees shifts the shadow by about 14 both ways, so it reaches to
    // 374, 74. The sample at 368, 68 is past the quad's end at 360, 60 and sees shadow alone.
    shaded->setFilter(Filter::dropShadow(20, float(M_PI / 4), 0x000000, 1, 4));
    for (auto& object : {grey, blurred, glowing, shaded})
        stage->add(object);
    stage.expectPicture("filters",
                        {{{35, 35}, 0x4c4c4c},
                         {{110, 35}, 0xc04040},
                         {{235, 35}, 0xff0000},
                         {{335, 35}, 0xff0000},
                         {{368, 68}, 0x000000}},
                        16);
    // Changes the filter in place, without setting it on the object again. The next frame must
    // notice this and not reuse the grey picture.
    grey->filter()->adjustBrightness(1);
    stage.expectPicture("filter changed", {{{35, 35}, 0xffffff}});
}

TEST(Display, AFlattenedBranchStaysAsItWas) {
    StageForTests stage(320, 240);
    auto box = std::make_shared<Container>();
    auto child = quad({10, 10, 20, 20}, 0xff0000);
    box->add(child);
    stage->add(box);
    // From here on the child's move must not show, while the box's own move still does. The child
    // was flattened at x 10, so it appears at 60 to 80; its new place at 150 to 170 stays black
    // until the box is unflattened.
    box->flatten();
    child->setX(100);
    box->setX(50);
    stage.expectPicture("flattened", {{{70, 20}, 0xff0000}, {{160, 20}, 0}});
    box->unflatten();
    stage.expectPicture("unflattened", {{{70, 20}, 0}, {{160, 20}, 0xff0000}});
}

TEST(Display, AMeshPaintsWithItsOwnProgramOverTwoTextures) {
    StageForTests stage(320, 240);
    // The program takes its colour from the first texture, its strength from the alpha of the
    // second, and scales both by the first of the mesh's numbers.
    auto mesh = std::make_shared<Mesh>("vec4 paint(vec2 place, vec4 color) {"
                                       "    return first(place) * second(place).a * numbers.x * color; }");
    auto atlas = Texture::fromBitmap(fourColours(64));
    Bitmap half(10, 10);
    // The upper half becomes opaque and the lower stays clear. The black itself doesn't matter,
    // because the program reads nothing but alpha from this texture.
    half.fill({0, 0, 10, 5}, 0);
    // The region is the right half of the sheet, green above white, and places from 0 to 1 must
    // span just that region. The upper sample is therefore green times 0.5, or 0x008000, and the
    // lower one is white times an alpha of 0.
    mesh->setTextures(Texture::region(atlas, {32, 0, 32, 64}), Texture::fromBitmap(std::move(half)));
    mesh->setNumbers({0.5f, 0, 0, 0});
    mesh->setVertices({{{0, 0}, {0, 0}}, {{100, 0}, {1, 0}}, {{0, 100}, {0, 1}}, {{100, 100}, {1, 1}}},
                      {0, 1, 2, 2, 1, 3});
    stage->add(mesh);
    stage.expectPicture("mesh", {{{50, 20}, 0x008000}, {{50, 80}, 0x000000}});
    // The filter has to work on what the mesh's own program painted: green at half strength turns
    // into the grey 0x4b.
    mesh->setFilter(Filter::colors());
    mesh->filter()->adjustSaturation(-1);
    stage.expectPicture("grey mesh", {{{50, 20}, 0x4b4b4b}, {{50, 80}, 0x000000}});
}

TEST(Display, EverythingComesBackAfterTheContextWasLost) {
    StageForTests stage(320, 240);
    stage->add(std::make_shared<Image>(Texture::fromBytes(fourColours(40).toPng(), "compressed")));
    auto bitmap = std::make_shared<Image>(Texture::fromBitmap(fourColours(40)));
    bitmap->setX(50);
    stage->add(bitmap);
    Canvas canvas(40, 40);
    // The quad is a temporary and the test keeps no handle to it, so after a loss the canvas can't
    // count on the test to draw it again.
    canvas.draw(*quad({10, 10, 10, 10}, 0xff0000));
    auto drawn = std::make_shared<Image>(canvas.texture());
    drawn->setX(100);
    stage->add(drawn);
    auto flat = std::make_shared<Container>();
    flat->add(quad({150, 0, 40, 40}, 0x0000ff));
    // A filter inside a flattened branch adds pictures made on the graphics card, which have to be
    // made again as well.
    flat->at(0)->setFilter(Filter::blur(5, 5));
    flat->flatten();
    stage->add(flat);
    // The first round shows the pictures and then drops the context; the second must find the same
    // colours without any object having been touched. The loss at the end of the second round
    // isn't followed by a picture.
    for (const char* name : {"before the loss", "after the loss"}) {
        stage.expectPicture(name, {{{10, 10}, 0xff0000},
                                   {{60, 10}, 0xff0000},
                                   {{115, 15}, 0xff0000},
                                   {{105, 5}, 0},
                                   {{170, 20}, 0x0000ff}});
        stage->loseContext();
    }
}

TEST(Display, OnlyWhatChangesIsDrawnAnew) {
    // A quad that counts how often it is asked to draw itself, which tells a redrawn object from
    // one whose earlier output was taken over.
    struct Counting : Quad {
        using Quad::Quad;
        void draw(Painter& painter) override {
            draws++;
            Quad::draw(painter);
        }
        int draws = 0;
    };
    StageForTests stage(320, 240);
    std::vector<std::shared_ptr<Counting>> quads;
    for (int i = 0; i < 6; i++) {
        auto box = std::make_shared<Container>();
        quads.push_back(std::make_shared<Counting>(20, 20, 0x110000 * (i + 1)));
        box->add(quads.back());
        box->setX(float(i) * 30);
        stage->add(box);
    }
    stage->render();
    // Nothing has changed since the first frame, so this one must not add to the counts.
    stage->render();
    quads[3]->setY(100);
    stage->at(5)->setVisible(false);
    // After this and the removal of quad 1, quad 0 is last in its box. Box 1 stays on the stage,
    // empty, so the others keep their order.
    stage->add(stage->at(0)); // now the last one
    quads[1]->removeFromParent();
    stage.expectPicture("changes", {{{10, 10}, 0x110000},
                                    {{40, 10}, 0},
                                    {{70, 10}, 0x330000},
                                    {{100, 10}, 0},
                                    {{100, 110}, 0x440000},
                                    {{130, 10}, 0x550000},
                                    {{160, 10}, 0}});
    std::vector<int> draws;
    for (auto& quad : quads)
        draws.push_back(quad->draws);
    // Quad 0 was drawn again for its new place in the order and quad 3 for its new position.
    // Hiding quad 5 and removing quad 1 must not cost their neighbours a draw.
    EXPECT_THAT(draws, ElementsAre(2, 1, 1, 2, 1, 1));
    // With the first box moved to the end, index 4 is now the box that was hidden as index 5.
    stage->at(4)->setVisible(true);
    stage.expectPicture("visible again", {{{160, 10}, 0x660000}, {{130, 10}, 0x550000}});
}

TEST(Display, ACanvasShowsWhatIsDrawnOnItWhereverItIsSeen) {
    StageForTests stage(320, 240);
    Canvas canvas(40, 40, 2);
    auto plain = std::make_shared<Image>(canvas.texture()),
         filtered = std::make_shared<Image>(canvas.texture());
    auto holder = std::make_shared<Container>();
    filtered->setX(50);
    // This image is seen through two filters, its own and its holder's. Drawing on the canvas must
    // therefore renew pictures that depend on it indirectly, not just the plain image.
    filtered->setFilter(Filter::dropShadow(2, 0, 0x0000ff, 1, 0));
    holder->setFilter(Filter::glow(0xffffff, 0, 0));
    holder->add(filtered);
    stage->add(plain);
    stage->add(holder);
    stage.expectPicture("empty canvas", {{{20, 20}, 0}, {{70, 20}, 0}});
    canvas.draw(*quad({10, 10, 20, 20}, 0xff0000));
    stage.expectPicture("canvas drawn on", {{{20, 20}, 0xff0000}, {{70, 20}, 0xff0000}});
    // Pixel 58 is point 29, still inside the quad's 10 to 30. At one pixel to a point it would lie
    // off the canvas.
    EXPECT_EQ(StageForTests::colorAt(canvas.read(), {58, 58}), 0xff0000u) << "two pixels to a point";
    auto eraser = quad({15, 15, 10, 10});
    eraser->setBlend(Blend::ERASE);
    // The hole spans 15 to 25, and in the shadow, shifted by 2, it spans 17 to 27. Point 20 lies
    // in both, so the filtered image shows black there and not the blue shadow.
    canvas.draw(*eraser);
    stage.expectPicture("canvas with a hole", {{{20, 20}, 0}, {{70, 20}, 0}, {{12, 12}, 0xff0000}});
}

TEST(Display, PicturesAreSharpAtTheirOwnSizeAndSmoothWhenSmall) {
    Bitmap stripes(64, 64, 0x000000, 1);
    // Paints the even columns white, so neighbouring pixels differ as much as they can and a shift
    // or blur of one pixel would show.
    for (int x = 0; x < 64; x += 2)
        stripes.fill({float(x), 0, 1, 64}, 0xffffff);
    StageForTests stage(400, 200);
    auto twice = std::make_shared<Container>();
    twice->setScale(2);
    stage->add(twice);
    // At two pixels to a point the picture is 32 points wide, and the doubled container brings it
    // back to 64 pixels, one for one.
    auto texture = Texture::fromBitmap(std::move(stripes), 2);
    auto plain = std::make_shared<Image>(texture), glowing = std::make_shared<Image>(texture),
         small = std::make_shared<Image>(texture);
    glowing->setX(50.2f); // whose picture moves to the next whole pixel
    glowing->setFilter(Filter::glow(0, 0, 3));
    small->setX(100);
    // Shrunk to 16 pixels, the picture has four columns to a pixel, two white and two black. Their
    // mean is 0x80, whereas picking single columns would give black or white.
    small->setScale(0.25f);
    for (auto& image : {plain, glowing, small})
        twice->add(image);
    stage.expectPicture(
        "sharp", {{{20, 20}, 0xffffff}, {{21, 20}, 0x000000}, {{120, 20}, 0xffffff}, {{121, 20}, 0x000000}});
    stage.expectPicture("smooth", {{{206, 6}, 0x808080}, {{207, 6}, 0x808080}, {{208, 6}, 0x808080}}, 12);
}

TEST(Display, LetsGoOfTexturesThatNothingShows) {
    StageForTests stage;
    auto image = std::make_shared<Image>(Texture::fromBitmap(fourColours(8)));
    // Weak pointers watch the texture and its pixels without keeping them alive.
    std::weak_ptr<Texture> texture = image->texture();
    std::weak_ptr<GpuTexture> pixels = image->texture()->gpu;
    stage->add(image);
    stage->render();
    image->removeFromParent(true);
    image = nullptr;
    // One more frame without the image lets the renderer drop what it still held from the frame
    // before.
    stage->render();
    EXPECT_TRUE(texture.expired());
    EXPECT_TRUE(pixels.expired());
}

// Whatever changes, a frame that takes over what stayed looks like one that is drawn from scratch.
TEST(Display, RandomChangesLookLikeAFreshDrawing) {
    StageForTests stage(80, 60);
    // The fixed seed makes each run take the same steps, so the step named in a failure can be
    // reached again.
    Random random(7);
    auto below = [&](int limit) { return int(random.below(limit)); };
    std::vector<std::shared_ptr<Container>> boxes;
    std::vector<std::shared_ptr<DisplayObject>> objects;
    std::shared_ptr<Texture> textures[] = {Texture::fromBitmap(fourColours(16)),
                                           Texture::fromBitmap(fourColours(10))};
    // The boxes are listed among the objects too, so they get moved, filtered and nested in one
    // another like the rest.
    for (int i = 0; i < 8; i++)
        objects.push_back(boxes.emplace_back(std::make_shared<Container>()));
    for (int i = 0; i < 24; i++)
        objects.push_back(i % 3 ? std::make_shared<Image>(textures[i % 2])
                                : quad({0, 0, 12, 9}, 0x100f0d * i));
    // One entry is picked at random with equal chance. Moving and inserting are listed twice,
    // which makes them twice as likely as the others.
    const std::function<void(DisplayObject&)> changes[] = {
        [&](DisplayObject& object) { object.setPosition({float(below(50)), float(below(40))}); },
        [&](DisplayObject& object) { object.setPosition({float(below(50)), float(below(40))}); },
        [&](DisplayObject& object) { object.setRotation(float(below(7))); },
        [&](DisplayObject& object) { object.setScale(0.5f + float(below(3)) / 2); },
        [&](DisplayObject& object) { object.setAlpha(float(below(4)) / 3); },
        [&](DisplayObject& object) { object.setVisible(below(3)); },
        [&](DisplayObject& object) { object.setBlend(Blend(below(4))); },
        [&](DisplayObject& object) { object.setFilter(below(2) ? nullptr : Filter::glow(0xffff00, 1, 3)); },
        [&](DisplayObject& object) { object.setFilter(below(2) ? nullptr : Filter::colors()); },
        [&](DisplayObject& object) {
            if (object.filter())
                object.filter()->adjustContrast(0.3f);
        },
        [&](DisplayObject& object) {
            if (auto* box = dynamic_cast<Container*>(&object))
                box->setClip(below(2) ? std::nullopt : std::optional(Rect{2, 3, 20, 15}));
        },
        [&](DisplayObject& object) { object.removeFromParent(); },
        [&](DisplayObject& object) { boxes[below(8)]->insert(object.shared_from_this(), below(5)); },
        [&](DisplayObject& object) { boxes[below(8)]->insert(object.shared_from_this(), below(5)); },
        [&](DisplayObject& object) { stage->add(object.shared_from_this()); },
    };
    for (int step = 0; step < 300; step++) {
        // Makes one to four changes before looking, since i starts at 0 to 3 and counts down
        // through 0.
        for (int i = below(4); i >= 0; i--)
            changes[below(std::size(changes))](*objects[below(int(objects.size()))]);
        const Bitmap seen = stage->picture();
        // Reporting both textures as drawn on keeps the next picture from being taken over from
        // the last, so the same tree is rendered twice in two ways.
        for (const std::shared_ptr<Texture>& texture : textures)
            Painter::current()->drawnOn(*texture->gpu);
        const Bitmap fresh = stage->picture();
        // A filter's picture may have been made for a size that differs by a hair.
        if (std::ranges::equal(seen.pixels(), fresh.pixels(),
                               [](int first, int second) { return std::abs(first - second) < 24; }))
            continue;
        FAIL() << "after " << step << " steps: " << StageForTests::keep(seen, "kept") << " differs from "
               << StageForTests::keep(fresh, "fresh");
    }
}

TEST(Display, ASheetIsWholeWheneverItsUploadIsCutShort) {
    for (const bool isContextLost : {false, true})
        for (const double seconds : {0.0, 0.0002, 0.002, 10.0}) {
            // A new stage and texture for each of the eight combinations, so no upload carries
            // over from one to the next.
            StageForTests stage(64, 64);
            Bitmap sheet(2048, 1024, 0xff0000, 1);
            sheet.fill({0, 512, 2048, 512}, 0x0000ff);
            const auto image = std::make_shared<Image>(Texture::fromBytes(sheet.toJpeg(100), "sheet"));
            image->setWidth(64);
            image->setHeight(64);
            // Uploading gets a limited time, from none at all to more than enough, before the
            // image is first shown. The context may then be lost with the sheet at any of these
            // stages.
            GpuTexture::continueUploads(seconds);
            if (isContextLost)
                stage->loseContext();
            stage->add(image);
            // The samples lie near the top and the bottom: row 62 of 64 is about row 992 of the
            // sheet's 1024, so a missing end would show.
            stage.expectPicture("sheet", {{{32, 2}, 0xff0000}, {{32, 62}, 0x0000ff}});
        }
}

TEST(Display, AFlatBranchFades) {
    StageForTests stage(160, 60);
    const auto flat = std::make_shared<Container>();
    flat->add(quad({100, 0, 40, 40}, 0xff0000));
    flat->flatten();
    stage->add(flat);
    stage.expectPicture("first colours", {{{120, 20}, 0xff0000}});
    // The alpha of the flattened container itself still counts after flattening. Half of 0xff over
    // black is 0x80, so the colours kept from the first frame must be adjusted.
    flat->setAlpha(0.5f);
    stage.expectPicture("changed colours", {{{120, 20}, 0x800000}});
}
