/*
 * Draws small pictures in memory, packs them as PNG, JPEG or GIF and reads them back, first whole
 * and then damaged. Intact pictures must return with their pixels, or close to them where the
 * format loses some. Broken ones must be refused with a single reported line that names the file,
 * which ReportedLines collects. Drawing, copying and the checks of an atlas are tried on bitmaps
 * made the same way.
 */
#include "tools/StageForTests.h"
#include "tools/TestGif.h"
#include "tools/TestMachine.h"

#include "platform/display/Texture.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Stripes of all colours with a hole.
Bitmap smallPicture() {
    Bitmap picture(19, 21, 0x3060c0, 1);
    // Each row gets its own colour, so a row in the wrong place is noticed. The last, y = 20, is
    // 0xdca020, and no channel runs over into the next.
    for (int y = 0; y < 21; y++)
        picture.fill({0, float(y), 19, 1}, y * 0x0b0800 + 0x20);
    picture.erase({5, 7, 4, 4});
    return picture;
}

// Takes the bytes by value, so the whole picture stays intact for the other cases.
Bytes cut(Bytes bytes, size_t size) {
    bytes.resize(size);
    return bytes;
}

// A picture of 60,000 by 60,000 pixels in a few bytes.
Bytes huge(Bytes picture, std::initializer_list<size_t> sides) {
    // Both bytes of a side get the same value, which makes 0xeaea, or 60,138, in either byte
    // order. PNG and GIF order them differently.
    for (size_t byte : sides)
        picture[byte] = picture[byte + 1] = 0xea;
    return picture;
}

}

TEST(Bitmap, KeepsItsPixelsThroughPngAndLooksAlikeAfterJpeg) {
    Bitmap bitmap(40, 20, 0xff8000, 0.5f);
    bitmap.fill({20, 0, 20, 20}, 0x3060c0);
    std::optional<Bitmap> png = Bitmap::decode(bitmap.toPng()), jpeg = Bitmap::decode(bitmap.toJpeg(90));
    ASSERT_TRUE(png && jpeg);
    EXPECT_TRUE(std::ranges::equal(png->pixels(), bitmap.pixels()));
    // JPEG keeps no transparency, so only the right half is compared, at a point well away from
    // the edge at x = 20.
    EXPECT_LE(StageForTests::distance(StageForTests::colorAt(*jpeg, {30, 10}), 0x3060c0), 6);
}

TEST(Bitmap, ReadsGifsWithTheirRowsInAnyOrder) {
    const Bitmap picture = smallPicture();
    for (const bool isInterlaced : {false, true}) {
        const auto gif = Bitmap::decode(toGif(picture, isInterlaced));
        ASSERT_TRUE(gif && gif->width() == 19 && gif->height() == 21);
        for (int y = 0; y < 21; y++)
            for (int x = 0; x < 19; x++) {
                // Four bytes a pixel, alpha last. The first pixel of the hole, x = 5 and y = 7,
                // has its alpha at (7 * 19 + 5) * 4 + 3 = 555.
                const size_t alpha = (y * 19 + x) * 4 + 3;
                // The hole must match exactly, while colours may be off a little, since a GIF
                // takes them from a palette.
                ASSERT_EQ(gif->pixels()[alpha], picture.pixels()[alpha]) << x << ", " << y;
                const Point place(x, y);
                ASSERT_LE(StageForTests::distance(StageForTests::colorAt(*gif, place),
                                                  StageForTests::colorAt(picture, place)),
                          8)
                    << x << ", " << y;
            }
    }
}

// The sanitizers look on: a decoder that writes outside its memory would end the test.
TEST(Bitmap, AnyDamagedByteIsSurvived) {
    const Bitmap picture = smallPicture();
    for (const Bytes& whole : {toGif(picture), toGif(picture, true), picture.toPng(), picture.toJpeg()}) {
        // Unless the whole picture can be read, the refusals below would prove nothing.
        ASSERT_TRUE(Bitmap::decode(whole));
        for (size_t at = 0; at < whole.size(); at++)
            for (const int damage : {1, 0x80, 0xff}) {
                Bytes damaged = whole;
                damaged[at] ^= damage;
                // A damaged header may claim any size. The limit of 64 a side holds the result to
                // 16,384 bytes, while the true 19 by 21 still fits.
                const auto decoded = Bitmap::decode(damaged, nullptr, 64);
                EXPECT_TRUE(!decoded || decoded->pixels().size() <= 64 * 64 * 4);
            }
    }
}

// The copies are changed in two ways, by drawing and by writing through pixels(), and either must
// leave the other two as they were. The first byte is red, so 0x77 turns 0x102030 into 0x772030.
TEST(Bitmap, ACopyThatIsChangedLeavesTheOthersAlone) {
    Bitmap first(4, 4, 0x102030, 1);
    const Bitmap second = first;
    Bitmap third = second;
    first.fill({0, 0, 4, 4}, 0xffffff);
    third.pixels()[0] = 0x77;
    EXPECT_EQ(StageForTests::colorAt(first, {0, 0}), 0xffffffu);
    EXPECT_EQ(StageForTests::colorAt(second, {0, 0}), 0x102030u);
    EXPECT_EQ(StageForTests::colorAt(third, {0, 0}), 0x772030u);
}

TEST(Bitmap, BrokenPicturesAreRefusedByName) {
    Bitmap noise(64, 64);
    // Only the low eight bits are kept: i = 50 gives 2500 >> 3 = 312, stored as 56. Such uneven
    // bytes pack badly, which leaves plenty of data to cut in half.
    for (size_t i = 0; i < noise.pixels().size(); i++)
        noise.pixels()[i] = uint8_t(i * i >> 3);
    const Bytes png = noise.toPng(), jpeg = noise.toJpeg(), gif = toGif(noise);
    ReportedLines reports;
    const std::pair<const char*, Bytes> pictures[] = {{"nothing.png", {}},
                                                      {"words.png", {'h', 'e', 'l', 'l', 'o'}},
                                                      {"start.png", cut(png, 20)},
                                                      {"half.png", cut(png, png.size() / 2)},
                                                      {"huge.png", huge(Bitmap(4, 4).toPng(), {18, 22})},
                                                      {"start.jpg", cut(jpeg, 30)},
                                                      {"half.jpg", cut(jpeg, jpeg.size() / 2)},
                                                      {"start.gif", cut(gif, 9)},
                                                      {"half.gif", cut(gif, gif.size() / 2)},
                                                      {"huge.gif", huge(gif, {794, 796})}};
    for (const auto& [name, bytes] : pictures) {
        // Cleared for each picture, so that exactly one line is expected and it must come from
        // this one.
        reports.lines.clear();
        EXPECT_FALSE(Texture::fromBytes(bytes, name)) << name;
        EXPECT_THAT(reports.lines, ElementsAre(HasSubstr(name)));
    }
}

TEST(Bitmap, BrokenAtlasesAreRefusedByName) {
    auto picture = Texture::fromBitmap(Bitmap(32, 32));
    ReportedLines reports;
    // The parts that do have numbers fail by their place: 30 + 8 = 38 lies beyond the 32 pixels of
    // the picture, -1 before its edge, and nan and inf are no places at all.
    for (const char* xml :
         {"", "<TextureAtlas><SubTexture name='a' x='0' y='0' width='8' hei", "<Other/>",
          "<TextureAtlas><SubTexture name='a' x='30' y='0' width='8' height='8'/></TextureAtlas>",
          "<TextureAtlas><SubTexture name='a' x='-1' y='0' width='8' height='8'/></TextureAtlas>",
          "<TextureAtlas><SubTexture name='a' x='nan' y='0' width='inf' height='8'/></TextureAtlas>",
          "<TextureAtlas><SubTexture name='a'/></TextureAtlas>"}) {
        reports.lines.clear();
        EXPECT_FALSE(Atlas::fromXml(picture, xml, "gems.xml")) << xml;
        EXPECT_THAT(reports.lines, ElementsAre(HasSubstr("gems.xml"))) << xml;
    }
    EXPECT_FALSE(Atlas::fromXml(nullptr, "<TextureAtlas/>", "gems.xml"));
}

TEST(Bitmap, DrawsLinesCirclesAndHoles) {
    Bitmap bitmap(100, 100, 0x202020, 1);
    bitmap.line({20, 20}, {80, 20}, 10, 0xff0000);
    bitmap.circle({50, 60}, 20, 0x00ff00, 0.5f);
    bitmap.erase({45, 55, 10, 10});
    bitmap.line({-1000, 95}, {1000, 95}, 4, 0x0000ff); // what lies outside is not drawn
    StageForTests::save(bitmap, "drawn on the processor");
    // The line is 10 wide, so its round end reaches 5 from (20, 20): (17, 20) is 3 away and red,
    // (15, 15) is about 7 away and untouched.
    auto at = [&](float x, float y) { return StageForTests::colorAt(bitmap, {x, y}); };
    EXPECT_EQ(at(50, 20), 0xff0000u);
    EXPECT_EQ(at(17, 20), 0xff0000u);
    EXPECT_EQ(at(15, 15), 0x202020u); // round ends
    // Half of the green over 0x202020: red and blue fall from 32 to 16, green becomes (32 + 255) /
    // 2, about 0x90. The point lies inside the circle but above the hole.
    EXPECT_LE(StageForTests::distance(at(50, 45), 0x109010), 2);
    EXPECT_EQ(bitmap.pixels()[(60 * 100 + 50) * 4 + 3], 0);
    EXPECT_EQ(at(50, 95), 0x0000ffu);
}
