/*
 * Plays short scripts against the dialog manager and compares the events it sends with an expected
 * story. A letter stands for a type of request, and Called gives it a dialog with a level, so that
 * the manager can tell the letters apart by type. play reads a script and passes each step to act,
 * while the listeners write the story: "+a" and "-a" for shown and hidden, "(" or "{" for a start,
 * ")" for its completion and "." for a finished queue.
 */
#include "framework/TestFramework.h"

namespace {

// A dialog that is called by a letter and lies on a level.
template <char Letter> struct Call {
    int number = 0;
};

// This is the one request with needs. It asks for the map, which the doorkeeper below refuses, so
// 'm' is never shown.
template <> struct Call<'m'> {
    int number = 0;

    Needs needs() const { return {.place = Needs::MAP}; }
};

struct NobodyOnTheMap : IDoorkeeper {
    bool admits(const Needs& needs) const override { return needs.place != Needs::MAP; }
};

// A dialog waits for an open one of the same or a higher level and opens above one of a lower
// level. A notice makes no other dialog wait.
template <char Letter, int Level, bool IsNotice = false> class Called : public DialogFor<Call<Letter>> {
public:
    // The pack has views for the letters a to e, m and n. For 'x' the name leads nowhere, which is
    // how a dialog that can't be seen is tested.
    Called() { this->setViewClassName(std::string("Letters.") + Letter); }
    int displayLevel() const override { return Level; }
    bool isModal() const override { return Letter != 'e'; }
    bool isNotice() const override { return IsNotice; }
};

struct DialogManagerTest : testing::Test, TestFramework {
    DialogManagerTest() {
        addPack("Letters",
                R"({"name": "Letters", "c": [{"name": "a"}, {"name": "b"}, {"name": "c"}, {"name": "d"},
            {"name": "e"}, {"name": "m"}, {"name": "n"}]})");
        dialogs().bind<Called<'a', 0>>();
        dialogs().bind<Called<'b', 0>>();
        dialogs().bind<Called<'c', 2>>();
        dialogs().bind<Called<'d', 5>>();
        dialogs().bind<Called<'e', 0>>();
        dialogs().bind<Called<'m', 0>>();
        dialogs().bind<Called<'n', 5, true>>();
        dialogs().bind<Called<'x', 0>>(); // which nobody has drawn

        systemManager.registerController<IDoorkeeper>(std::make_shared<NobodyOnTheMap>());
        using namespace DialogConstants;
        DialogManager& manager = dialogs();
        // The flag tells whether the game goes on behind the dialog: "{" if it does, as with the
        // non-modal 'e', and "(" if not.
        listeners.push_back(manager.on(DIALOGS_START, [this](bool goesOn) { story += goesOn ? "{" : "("; }));
        listeners.push_back(manager.on(DIALOGS_COMPLETE, [this] { story += ")"; }));
        listeners.push_back(manager.on(DIALOGS_QUEUE_COMPLETE, [this] { story += "."; }));
        listeners.push_back(
            manager.on(SHOW_COMPLETE, [this](Dialog* dialog) { story += "+" + name(dialog); }));
        listeners.push_back(
            manager.on(HIDE_COMPLETE, [this](Dialog* dialog) { story += "-" + name(dialog); }));
    }

    // Cuts the letter out of the type's name by its first apostrophe, so Call<'a'> gives "a".
    static std::string name(Dialog* dialog) {
        std::string type(dialog->request().type().name());
        return type.substr(type.find('\'') + 1, 1);
    }

    // "+a" shows a dialog, "-a" hides it, ">a" puts it at the front of the queue, "<a" at its end, "." waits.
    template <char Letter> void act(char action) {
        // The number makes two requests of one letter differ, yet a dialog that is open is not
        // opened twice, so the type decides and not the content.
        Call<Letter> call{++number};
        if (action == '+')
            dialogs().show(call);
        if (action == '-')
            dialogs().hide<Call<Letter>>();
        if (action == '>')
            dialogs().stackAsFirst(call);
        if (action == '<')
            dialogs().enqueueAsLast(call);
    }
    // A script is a row of pairs, a sign and a letter, with dots and spaces between them. It must
    // not end with a sign, since the letter after it is read without a check.
    std::string play(std::string_view script) {
        story.clear();
        for (size_t at = 0; at < script.size(); at++) {
            char action = script[at];
            if (action == '.')
                stage.wait(0.7);
            if (action == '.' || action == ' ')
                continue;
            switch (script[++at]) {
            case 'a':
                act<'a'>(action);
                break;
            case 'b':
                act<'b'>(action);
                break;
            case 'c':
                act<'c'>(action);
                break;
            case 'd':
                act<'d'>(action);
                break;
            case 'e':
                act<'e'>(action);
                break;
            case 'm':
                act<'m'>(action);
                break;
            case 'n':
                act<'n'>(action);
                break;
            case 'x':
                act<'x'>(action);
                break;
            }
        }
        dialogs().hideCurrDialogAndRemoveQueue();
        // The copy is made before the clearing up below, so the closing of what the script left
        // open is not part of the result.
        std::string told = story;
        // The rows share one manager, and several dialogs may lie above each other, so they are
        // closed one by one until none is left for the next row.
        while (dialogs().currentDialog()) {
            dialogs().currentDialog()->hide(true);
            stage.wait(0.1);
        }
        return told;
    }

    std::string story;
    std::vector<Listener> listeners;
    int number = 0;
};

}

TEST_F(DialogManagerTest, Queue) {
    // Take "+c. +d. +a. -d. -c. .": c is on level 2, d opens above it on level 5, and a on level 0
    // waits. Hiding d is not enough, as c is still there. When c is hidden as well, ")" ends the
    // first group, "(" opens one for a, and then c is gone and a appears: "(+c+d-d)(-c+a".
    const struct {
        const char *situation, *script, *story;
    } TABLE[] = {
        {"one comes and goes", "+a. -a.", "(+a).-a"},
        {"the same level waits", "+a. +b. -a. .", "(+a)(-a+b"},
        {"a lower one waits", "+d. +c. -d. .", "(+d)(-d+c"},
        {"a higher one opens above, and what lies between waits for both", "+c. +d. +a. -d. -c. .",
         "(+c+d-d)(-c+a"},
        {"one that is open is not opened twice", "+a. +a. -a. +a .", "(+a).-a(+a"},
        {"nor while it goes", "+a. -a +a. .", "(+a).-a"},
        {"what waits comes in its order", "+a. +c <b <e -c. -a. . -b. .", "(+a+c-c)(-a+b){-b+e"},
        {"the one that is put in front goes first", "+c. <a <b >b -c. .", "(+c)(-c+b"},
        {"in front of nothing it waits for the next hide", ">a. +c. -c. .", "(+c)(-c+a"},
        {"behind some, the game goes on", "+e.", "{+e"},
        {"a notice holds nothing back", "+n. +a. +d. -n. -d. -a.", "+n(+a+d-n-d).-a"},
        {"nor does one that has waited", "+a <n <b. -a. -n.", "(+a)(-a+n+b-n"},
        {"after which the game goes on", "+a <n. -a. .", "(+a).-a+n"},
        {"one that can't be seen makes room", "+x <a. .", "()(-x+a"},
        {"one that isn't right any more lets the game go on", "+a <m. -a. +m.", "(+a).-a"},
        {"and the next one comes", "+a <m <b. -a. .", "(+a)(-a+b"},
        {"one that is closed on its way in has been there", "+a -a. .", "(+a).-a"},
    };
    for (auto& row : TABLE)
        EXPECT_EQ(play(row.script), row.story) << row.situation;
}

TEST_F(DialogManagerTest, WhatASocialNetworkHoldsBackIsForgottenWithAllOthersOrByItsName) {
    // Both requests are held back and then one thing is done to the queue. If nothing is
    // forgotten, a comes and b waits behind it; without a, b comes; after closeAll nothing does.
    const std::pair<std::function<void()>, const char*> CASES[] = {
        {[] {}, "(+a"},
        {[this] { dialogs().removeFromQueue({TypeKey::of<Call<'a'>>()}); }, "(+b"},
        {[this] { dialogs().closeAll(); }, ""}};
    for (const auto& [forget, expected] : CASES) {
        story.clear();
        Hold hold = dialogs().holdBack("a posting");
        act<'a'>('+');
        act<'b'>('+');
        stage.wait(0.3);
        EXPECT_TRUE(dialogs().isHeldBack(TypeKey::of<Call<'b'>>()));
        forget();
        // The dialogs may come only from here on, so what was forgotten before must not appear
        // now.
        hold.reset();
        stage.wait(0.7);
        EXPECT_EQ(story, expected);
        // The next case needs an empty manager, and the wait lets the hiding finish before the
        // story is cleared.
        dialogs().closeAll();
        stage.wait(0.7);
    }
}
