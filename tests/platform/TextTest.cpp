/*
 * Lays out texts in real font files and checks lines, sizes, bounds, carets and glyph order,
 * mostly without drawing; a few tests put the words on a stage and look at pixels. The fixture
 * registers two faces once and offers a style that a test changes before it asks for a layout.
 * Characters are counted as code points, not bytes or glyphs, which is what the caret tests depend
 * on. Damaged text and fonts come from random numbers with fixed seeds, so a failure can be
 * repeated.
 */
#include "platform/text/Text.h"

#include "platform/basics/Bytes.h"
#include "platform/basics/Random.h"
#include "platform/basics/Utf8.h"
#include "platform/display/Image.h"
#include "platform/text/TextLayout.h"
#include "tools/StageForTests.h"

#include <fstream>
#include <gtest/gtest.h>
#include <iterator>

namespace {

// A file that can't be opened gives no bytes, which registerFace() refuses, so a missing font
// shows up in the assertion around it.
Bytes file(const std::string& path) {
    std::ifstream stream(path, std::ios::binary);
    return Bytes(std::istreambuf_iterator<char>(stream), {});
}

struct Words : testing::Test {
    // Runs once before the first test of this fixture, and the faces stay registered for the
    // others.
    static void SetUpTestSuite() {
        std::string folder = "/usr/share/fonts/truetype/";
        ASSERT_TRUE(
            fonts::registerFace("title", file(folder + "comfortaa/Comfortaa-Bold.ttf"), {0.1f, 0x5b2b1b}));
        ASSERT_TRUE(fonts::registerFace("sentence", file(folder + "andika/Andika-Regular.ttf")));
    }

    // GoogleTest makes a new fixture for each test, so changes to this don't reach the next one.
    TextStyle style{.font = "sentence", .size = 20};

    // Uses the style as it is at the time of the call. A width or height of 0 sets no limit in
    // that direction.
    TextLayout layOut(std::string_view text, float width, float height) {
        return TextLayout(text, style, width, height);
    }
};

TEST_F(Words, CastTheirShadowWhereItIsAskedFor) {
    StageForTests stage(200, 100);
    style.size = 60;
    style.color = 0xffffff;
    const auto text = std::make_shared<Text>(100, 100, "I", style);
    stage->add(text);
    stage.expectPicture("no shadow", {{{50, 52}, 0xffffff}, {{130, 52}, 0}});
    // The letter stands in the middle of its 100 wide box, at 50, so its shadow falls on 130,
    // outside the box, and must not be cut off there.
    text->setShadow(0xff0000, 1, {80, 0});
    stage.expectPicture("a far shadow", {{{50, 52}, 0xffffff}, {{130, 52}, 0xff0000}});
}

TEST_F(Words, BreakBetweenWordsAndShrinkBeforeTheyAreCutOff) {
    const char* tale = "Once upon a time there was a cat with a feathered hat.";
    EXPECT_EQ(layOut(tale, 0, 0).lines.size(), 1);
    // The empty line between the two breaks counts as well.
    EXPECT_EQ(layOut("one\ntwo\n\nfour", 500, 500).lines.size(), 4);

    TextLayout wide = layOut(tale, 200, 200);
    EXPECT_GT(wide.lines.size(), 2);
    EXPECT_EQ(wide.size, 20);
    EXPECT_LE(wide.bounds.width, 200);

    // The text has to become smaller to fit; the bounds may exceed the height of 30 a little.
    TextLayout tight = layOut(tale, 200, 30);
    EXPECT_LT(tight.size, 20);
    EXPECT_LE(tight.bounds.height, 36);

    // A line may break behind the hyphen here, while the shorter word below stays whole.
    EXPECT_EQ(layOut("Märchen-Theater", 100, 100).lines.size(), 2);
    EXPECT_EQ(layOut("Touche-les", 80, 100).lines.size(), 1);
    // A word without a place to break shrinks to the width. Once shrinking is forbidden it keeps
    // its size and is parted inside; without wrapping a line stays whole, even if it is wider than
    // allowed.
    EXPECT_LT(layOut("Donaudampfschifffahrt", 100, 0).size, 20);
    style.shrink = false;
    TextLayout parted = layOut("Donaudampfschifffahrt", 100, 0);
    EXPECT_EQ(parted.size, 20);
    EXPECT_GT(parted.lines.size(), 1);
    style.wrap = false;
    EXPECT_EQ(layOut(tale, 100, 0).lines.size(), 1);
}

TEST_F(Words, StandWhereTheyAreAligned) {
    for (auto [alignX, alignY, x, y] : {std::tuple{AlignX::LEFT, AlignY::TOP, 0.0f, 0.0f},
                                        std::tuple{AlignX::CENTER, AlignY::CENTER, 0.5f, 0.5f},
                                        std::tuple{AlignX::RIGHT, AlignY::BOTTOM, 1.0f, 1.0f}}) {
        style.alignX = alignX;
        style.alignY = alignY;
        Rect bounds = layOut("two\nlines ", 200, 100).bounds;
        // The factor is the share of the free space that lies before the text: bounds 60 wide
        // leave 140, so centred text begins at 70 and text on the right at 140. The space at the
        // end of the second line is there to see that it doesn't disturb this.
        EXPECT_NEAR(bounds.x, (200 - bounds.width) * x, 0.01);
        EXPECT_NEAR(bounds.y, (100 - bounds.height) * y, 0.01);
    }
}

TEST_F(Words, ArabicNamesAreReadFromTheRight) {
    ASSERT_TRUE(fonts::registerFace("arabic", file("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf")));
    style.font = "arabic";
    std::vector<int> characters; // from left to right
    // The loop refers to a member of the temporary layout, which keeps the whole layout alive
    // until the loop ends.
    for (const auto& glyph : layOut("Ali علي بابا!", 0, 0).glyphs)
        characters.push_back(glyph.letter.character);
    // Characters 4 to 11 are the two Arabic names with the space between them, and they stand in
    // reverse as one run. The exclamation mark, 12, follows the direction of the whole line and
    // stays at the right.
    EXPECT_EQ(characters, (std::vector{0, 1, 2, 3, 11, 10, 9, 8, 7, 6, 5, 4, 12}));
}

TEST_F(Words, ACaretFindsItsWayThroughTheLetters) {
    style.alignX = AlignX::LEFT;
    TextLayout layout = layOut("Кот в\nсапогах", 300, 100);
    // There are 13 characters with the line break, hence 14 places for a caret. Looking up the
    // middle of a caret has to lead back to its own character.
    for (int character = 0; character <= 13; ++character) {
        Rect caret = layout.caret(character);
        EXPECT_EQ(layout.characterAt(caret.center()), character);
    }
    EXPECT_GT(layout.caret(4).x, layout.caret(3).x) << "a space moves it too";
    // Place 5 is before the line break, at the end of the first line, and 6 is the start of the
    // second.
    EXPECT_GT(layout.caret(6).y, layout.caret(5).y);
}

TEST_F(Words, ACaretRunsToTheLeftThroughArabicLetters) {
    ASSERT_TRUE(fonts::registerFace("arabic", file("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf")));
    style.font = "arabic";
    // The end of the second name is one letter for two characters, and the third has an accent.
    ASSERT_EQ(layOut("علا", 0, 0).glyphs.size(), 2);
    // Lists the places where a caret can stand. In the second name 2 is missing, as it lies inside
    // the joined letter; in the third it is 1, between a letter and its accent.
    for (const auto& [name, places] : {std::pair("علي بابا", std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8}),
                                       {"علا", {0, 1, 3}},
                                       {"مَجد", {0, 2, 3, 4}}}) {
        const TextLayout layout = layOut(name, 0, 0);
        // Reading starts at the right edge and ends at the left one, and each place in between has
        // to be further left than the one before.
        EXPECT_FLOAT_EQ(layout.caret(0).x, layout.bounds.right());
        EXPECT_FLOAT_EQ(layout.caret(places.back()).x, layout.bounds.x);
        for (size_t at = 0; at < places.size(); ++at) {
            EXPECT_EQ(layout.characterAt(layout.caret(places[at]).center()), places[at]) << name;
            if (at > 0)
                EXPECT_LT(layout.caret(places[at]).x, layout.caret(places[at - 1]).x) << name;
        }
    }
    EXPECT_FLOAT_EQ(layOut("علي ", 0, 0).caret(4).x, 0) << "the next name goes on there";
    const TextLayout mixed = layOut("Ali علي!", 0, 0);
    // Place 4 is before the first Arabic letter and 7 before the exclamation mark. Where the
    // direction changes, these two share one position although three letters lie between them.
    EXPECT_EQ(mixed.caret(4).x, mixed.caret(7).x) << "before the Arabic name, and before what follows it";
    EXPECT_FLOAT_EQ(mixed.caret(8).x, mixed.bounds.right());
}

// Such as a flag, a joined face, or a Thai vowel that is written as two.
TEST_F(Words, ACaretStandsBehindASignOfSeveralLetters) {
    for (const char* name : {"Mia \U0001F1E9\U0001F1EA", "\U0001F468\u200D\U0001F469", "\u0E2A\u0E33"}) {
        const TextLayout layout = layOut(name, 0, 0);
        // The caret is asked for by the number of code points: 6 for the first name, as the flag
        // takes two, and 3 for the joined face.
        EXPECT_FLOAT_EQ(layout.caret(static_cast<int>(fromUtf8(name).size())).x, layout.bounds.right()) << name;
    }
}

TEST_F(Words, BrokenTextIsShownAsFarAsItGoes) {
    EXPECT_EQ(fromUtf8("a\xC3\xA9\xF0\x9F\x98\x80"), U"a\u00E9\U0001F600");
    // A sequence that breaks off becomes one replacement character.
    EXPECT_EQ(fromUtf8("\xC3"), U"\uFFFD");
    // The first two bytes lack their third and become one sign, and the z behind them survives.
    // The next five, an overlong form and a surrogate, neither allowed in UTF-8, give three signs
    // together.
    EXPECT_EQ(fromUtf8("\xE2\x82z\xC0\xAF\xED\xA0\x80!"), U"\uFFFDz\uFFFD\uFFFD\uFFFD!");
    EXPECT_EQ(toUtf8(U"a\u00E9\u20AC\U0001F600"), "a\u00E9\u20AC\U0001F600");

    Random random(7);
    for (int round = 0; round < 300; ++round) {
        std::string text(random.below(40), ' ');
        for (char& byte : text)
            byte = static_cast<char>(random.below(256));
        // Nothing is expected of this layout but that random bytes, or none at all, get through
        // it.
        TextLayout layout = layOut(text, 60, 40);
        // Compares decoded texts, since broken bytes turn into replacement characters and don't
        // come back as they were. From then on nothing may change any more.
        EXPECT_EQ(fromUtf8(toUtf8(fromUtf8(text))), fromUtf8(text));
    }
}

TEST_F(Words, BrokenFontsAreRefusedOrShownAsFarAsTheyGo) {
    EXPECT_FALSE(fonts::registerFace("broken", Bytes{}));
    EXPECT_FALSE(fonts::registerFace("broken", Bytes(5000, 'x')));
    EXPECT_FALSE(fonts::registerBitmapFont("broken", nullptr, "<font/>"));
    // A refused font must not leave its name behind.
    EXPECT_FALSE(fonts::known("broken"));

    Bytes sound = file("/usr/share/fonts/truetype/comfortaa/Comfortaa-Bold.ttf");
    Random random(3);
    for (int round = 0; round < 60; ++round) {
        Bytes broken = sound;
        // About half of the rounds keep the full length, the others are cut at a random place,
        // possibly down to nothing. That is why the loop below checks for emptiness before it
        // picks a byte.
        broken.resize(random.below(2) ? broken.size() : random.below(static_cast<int>(broken.size())));
        for (int bytes = random.below(200); bytes > 0 && !broken.empty(); --bytes)
            broken[random.below(static_cast<int>(broken.size()))] = static_cast<uint8_t>(random.below(256));
        // Refusing is a good answer. A font that is accepted despite the damage must also survive
        // layout and the drawing of its layers.
        if (!fonts::registerFace("damaged", broken, {0.1f, 0}))
            continue;
        style.font = "damaged";
        for (auto& glyph : layOut("Père Noël, Щука!", 100, 0).glyphs)
            for (auto layer : {GlyphLayer::FACE, GlyphLayer::RIM, GlyphLayer::GLOW})
                glyph.letter.font->picture(glyph.letter.glyph, {layer, true, 30, 0, 4});
    }
}

// Between them they bring Cyrillic, many accents, ß and the Spanish opening marks, so a face that
// lacks one of these is noticed below.
const char* const SENTENCES[] = {
    "A cat in boots jumps over seven lazy dwarfs.",
    "Съешь ещё этих мягких французских булок, да выпей чаю!",
    "Dès Noël, où un zéphyr haï me vêt de glaçons würmiens : ça y est, cœur !",
    "À noite, vovô Kowalsky vê o ímã cair no pé do pinguim. Coração, mãe!",
    "Zwölf Boxkämpfer jagen Viktor quer über den großen Sylter Deich.",
    "Perché no? Così è più bello: lassù c'è la città.",
    "¡El pingüino Wenceslao hizo kilómetros! ¿Y la cigüeña, mañana?",
};

TEST_F(Words, StandOnTheStageInSevenLanguages) {
    StageForTests stage(1000, 700);
    stage->add(std::make_shared<Quad>(1000, 700, 0xf3dcae));
    float y = 10;
    for (const char* sentence : SENTENCES) {
        auto title = std::make_shared<Text>(480, 90, sentence,
                                            TextStyle{.font = "title", .size = 30, .color = 0xfff3d6});
        title->setPosition({10, y});
        auto plain = std::make_shared<Text>(480, 90, sentence,
                                            TextStyle{.font = "sentence", .size = 22, .color = 0x5b2b1b});
        plain->setPosition({510, y});
        stage->add(title);
        stage->add(plain);
        for (const char* font : {"title", "sentence"})
            for (auto& glyph : TextLayout(sentence, {.font = font}, 480, 90).glyphs)
                EXPECT_TRUE(glyph.letter.glyph != 0 && glyph.letter.font == fonts::find(font))
                    << font << " lacks a letter of " << sentence;
        // Seven rows of 97 from 10 on: the last begins at 592 and ends at 682, within the 700 of
        // the stage.
        y += 97;
    }
    stage.expectPicture("seven languages", {{{5, 5}, 0xf3dcae}});
    // Expects the words of both faces to be drawn together, though titles and plain texts are
    // added in turn.
    EXPECT_EQ(stage->drawCalls(), 2); // the paper, and all words
}

TEST_F(Words, AreAsSharpAfterAJourneyAsWithoutOne) {
    StageForTests stage(200, 60);
    auto journey = [&](bool moves) {
        auto text = std::make_shared<Text>(300, 60, "Sharp?",
                                           TextStyle{.font = "title", .size = 40, .color = 0xffffff});
        stage->add(text);
        // Moving takes the parts 0, 0.25, 0.5, 0.75 and 1, which are exact in binary, so the last
        // one is really 1. Standing still takes only that last part. Both end at scale 0.62 and x
        // 7.3.
        for (float part = moves ? 0 : 1; part <= 1; part += 0.25f) {
            text->setScale(0.1f + part * 0.52f);
            text->setX(7.3f * part);
            stage->render();
            stage.wait(1.0 / 60);
        }
        // Gives the text time to settle at its final size before the pictures are compared byte by
        // byte.
        stage.wait(0.3);
        Bitmap picture = stage->picture();
        // The stage is shared by both journeys, so the first text has to go before the second is
        // drawn.
        text->removeFromParent(true);
        return Bytes(picture.pixels().begin(), picture.pixels().end());
    };
    EXPECT_EQ(journey(true), journey(false));
}

TEST_F(Words, CanBeMadeOfLettersFromAPicture) {
    Bitmap letters(20, 10, 0xff0000, 1);
    // The left half stays red for the first figure, the right half is blue for the second.
    letters.fill({10, 0, 10, 10}, 0x0000ff);
    StageForTests stage(100, 60);
    ASSERT_TRUE(fonts::registerBitmapFont("figures", Texture::fromBitmap(letters), R"(<font>
        <info size="10"/><common lineHeight="10" base="10"/><chars>
        <char id="49" x="0" y="0" width="10" height="10" xoffset="0" yoffset="0" xadvance="10"/>
        <char id="50" x="10" y="0" width="10" height="10" xoffset="0" yoffset="0" xadvance="15"/>
        <char id="51" x="15" y="0" width="10" height="10" xoffset="0" yoffset="0" xadvance="10"/>
        </chars><kernings><kerning first="49" second="50" amount="5"/></kernings></font>)"));
    // Size 20 doubles the measures of the font. 1 takes 10 + 5 for the kerning, 2 takes 15 and 3
    // takes 10, in all 35, or 70 + 10 = 80 when doubled: centred in 100 they begin at 10. So 1
    // covers 10 to 30, 2 covers 40 to 60, and 3 has its place from 70 to 90. Without the kerning,
    // 35 would not be the gap.
    stage->add(
        std::make_shared<Text>(100, 60, "123", TextStyle{.font = "figures", .size = 20, .color = 0xffffff}));
    // 3 lies outside of the picture: it takes its place and shows nothing.
    stage.expectPicture("figures",
                        {{{12, 30}, 0xff0000}, {{35, 30}, 0}, {{50, 30}, 0x0000ff}, {{85, 30}, 0}});
}

}
