/*
 * Puts a text field on a small stage, sends it taps and keys, and checks its text, caret, focus
 * and picture. The fixture writes the field's events into one string, in which a change appears as
 * the new text in brackets, so a single comparison covers their kind, content and order. Keys
 * reach the field through the stage and only count while it has the focus.
 */
#include "platform/text/TextInput.h"

#include "tools/StageForTests.h"

#include <SDL_clipboard.h>
#include <SDL_keycode.h>

namespace {

struct Writing : testing::Test {
    StageForTests stage{400, 200};
    // The last argument is the limit of 12 characters. As a member the field is made before SetUp
    // registers its font, so the font must be there before letters are needed.
    std::shared_ptr<TextInput> field =
        std::make_shared<TextInput>(200, 30, TextStyle{.font = "sentence", .size = 20}, 12);
    std::string heard;
    std::vector<Listener> listeners;

    void SetUp() override {
        std::ifstream stream("/usr/share/fonts/truetype/andika/Andika-Regular.ttf", std::ios::binary);
        std::vector<uint8_t> bytes(std::istreambuf_iterator<char>(stream), {});
        // If this fails, the body of the test is not run.
        ASSERT_TRUE(fonts::registerFace("sentence", bytes));
        stage->add(field);
        listeners.push_back(field->on(TextInput::CHANGED, [this] { heard += "[" + field->text() + "]"; }));
        listeners.push_back(field->on(TextInput::ENTERED, [this] { heard += "enter"; }));
        listeners.push_back(field->on(TextInput::FOCUS_OUT, [this] { heard += "out"; }));
    }

    // Typed text and pressed keys are separate events: pressing SDLK_a writes no letter.
    void type(const char* text) { stage->key({.typed = text}); }
    void press(int code, bool control = false) { stage->key({.code = code, .control = control}); }
};

TEST_F(Writing, IsTouchedAllOverItsNewSize) {
    // At first the field covers 200 by 30, so this place is outside in both directions; after
    // resizing to 350 by 60 it is inside.
    stage.tap({300, 50});
    EXPECT_FALSE(field->focused());
    field->resize(350, 60);
    stage.tap({300, 50});
    EXPECT_TRUE(field->focused());
}

TEST_F(Writing, FollowsTheKeyboardWhileItIsTouched) {
    type("x");
    EXPECT_EQ(field->text(), "");
    stage.tap(*field);
    ASSERT_TRUE(field->focused());
    type("К");
    type("от");
    // The caret goes from 3 to 2, backspace takes the letter before it, and the new one goes in at
    // 1, which leaves the caret at 2. It counts characters: these letters have two bytes each in
    // UTF-8.
    press(SDLK_LEFT);
    press(SDLK_BACKSPACE);
    type("и");
    press(SDLK_RETURN);
    EXPECT_EQ(heard, "[К][Кот][Кт][Кит]enter");
    EXPECT_EQ(field->caret(), 2);

    // Control and A select everything, so what is typed next replaces the old text, cut off after
    // 12 characters.
    press(SDLK_a, true);
    type("a far too long word\n");
    EXPECT_EQ(field->text(), "a far too lo");
    press(SDLK_a, true);
    SDL_SetClipboardText("Mia");
    press(SDLK_v, true);
    EXPECT_EQ(field->text(), "Mia");
    press(SDLK_a, true);
    press(SDLK_DELETE);
    EXPECT_EQ(field->text(), "");

    heard.clear();
    stage.tap(Point(300, 150));
    EXPECT_FALSE(field->focused());
    type("x");
    EXPECT_EQ(heard, "out");
}

TEST_F(Writing, KeepsItsKeysToItself) {
    int others = 0;
    auto listener = stage->on(Stage::KEY_DOWN, [&] { ++others; });
    field->focus();
    type("a");
    press(SDLK_a);
    press(SDLK_LEFT);
    // The field takes this key as well and gives up the focus; only the next key reaches the
    // listener on the stage.
    stage->key({.code = SDLK_ESCAPE, .back = true});
    EXPECT_EQ(others, 0);
    EXPECT_FALSE(field->focused()) << "the back key only put the keyboard away";
    press(SDLK_a);
    EXPECT_EQ(others, 1);
}

TEST_F(Writing, EndsWithItsPlaceOnTheStage) {
    auto other = std::make_shared<TextInput>(200, 30, field->style());
    stage->add(other);
    field->focus();
    // Focus moves from one field to the other, which is the first "out". The second comes when the
    // field leaves the stage; the other field has no listener here.
    other->focus();
    EXPECT_FALSE(field->focused());
    other->removeFromParent(true);
    EXPECT_FALSE(other->focused());
    field->focus();
    stage->remove(field.get());
    // From here on the key and the frames have to do without the field. A late change would also
    // fail in the listener, which reads the text through this pointer.
    field.reset();
    type("x");
    stage.wait(2);
    EXPECT_EQ(heard, "outout");
}

TEST_F(Writing, ShowsTheCaretInALongLine) {
    field->setText("WWWWWWWWWWWW");
    field->focus();
    // Goes to the bottom, behind the field, as paper for the samples.
    stage->insert(std::make_shared<Quad>(400, 200, 0xf3dcae), 0);
    // The caret stands behind the last letter, so the line is shifted until its end is seen at the
    // right edge, 200. Nothing may show beyond it, at 250.
    stage.expectPicture("a long line", {{{199, 15}, 0x000000}, {{250, 15}, 0xf3dcae}});
    press(SDLK_HOME);
    stage.expectPicture("a long line from its start", {{{1, 15}, 0x000000}});
}

TEST_F(Writing, ShowsTheCaretInALongArabicLine) {
    std::ifstream stream("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf", std::ios::binary);
    ASSERT_TRUE(fonts::registerFace("arabic", Bytes(std::istreambuf_iterator<char>(stream), {})));
    field->resize(60, 30);
    field->setText("ددددددددددد");
    field->focus();
    stage->insert(std::make_shared<Quad>(400, 200, 0xf3dcae), 0);
    // The line runs to the left, so its end is at the left edge and its start at the right: the
    // two samples inside swap when HOME is pressed.
    stage.expectPicture("a long Arabic line", {{{1, 8}, 0x000000}, {{61, 8}, 0xf3dcae}});
    press(SDLK_HOME);
    stage.expectPicture("a long Arabic line from its start", {{{1, 8}, 0xf3dcae}, {{59, 8}, 0x000000}});
}

}
