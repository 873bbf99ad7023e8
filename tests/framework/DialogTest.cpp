/*
 * Shows a yes/no dialog on a simulated stage and checks what the asker hears and what remains once
 * the dialog has gone. A test hands an AskExit to the dialog container, which shows the ExitDialog
 * bound to that type of argument. The buttons only set a flag and hide; the answer itself is given
 * from onHideComplete, so the ways of closing meet in one place. The fixture gathers answers in a
 * list, which tells none, one and several apart. The lengths of the waits matter: they choose the
 * phase of showing or hiding a test hits.
 */
#include "framework/TestFramework.h"
#include "framework/dialogs/DialogContainer.h"
#include "framework/widgets/ZButton.h"
#include "platform/text/Text.h"

#include <gmock/gmock.h>

using namespace DialogConstants;
using testing::ElementsAre;

// Weak, so that the program also links without a sanitizer. The name is then a null address, which
// the last test checks before it calls.
extern "C" size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));

namespace {

// Asks whether the player leaves.
struct AskExit {
    std::string question;
    // Does nothing by default, since calling an empty std::function throws and onHideComplete
    // calls this without asking.
    std::function<void(bool leaves)> answer = [](bool) {};
};

class ExitDialog : public DialogFor<AskExit> {
public:
    ExitDialog() { setViewClassNames("Popups.PopupExitV", "Popups.PopupExitH"); }

private:
    void assignView() override {
        // The same dialog object can be shown again, and a yes from an earlier showing must not
        // become the answer to a later question.
        _leaves = false;
        text("txt").setText(arguments().question);
        attach<ZButton>("BtnYes").click([this] {
            // Set before hide(), because onHideComplete reads it.
            _leaves = true;
            hide();
        });
        attach<ZButton>("BtnNo").click([this] { hide(); });
        // Something that would never end by itself.
        tween(clock(), part("BtnYes").shared_from_this(), 1).to(ALPHA, 0.5f).repeat(0, true);
        // keep() ties the listener to the dialog. AThousandOfThemLeaveNothingBehind compares
        // listener counts, so one left over from each showing would be noticed there.
        keep(systemManager()->on(SystemManager::TIMER_EVERY_SECOND, [] {}));
    }
    void updateTexts() override { translate("tfTitle", "exit_title"); }
    // Without a tap on BtnYes the flag is still false, so the close button and a plain hide()
    // count as a no.
    void onHideComplete() override { arguments().answer(_leaves); }

    // This initial value is the answer when the dialog is hidden before assignView has run.
    bool _leaves = false;
};

// Both drawings use the same part names, because one assignView serves them both. Places are
// percents of the parent: in PopupExitH the buttons start at 100 and 600 of 1000. In PopupExitV
// the same 1000 by 600 Paper is turned a quarter: its matrix takes (x, y) to (600 - y, x), so
// (1000, 600) lands on (0, 1000) and it covers 600 by 1000.
constexpr const char* LAYOUT = R"({"name": "Popups", "c": [
    {"name": "PopupExitH", "width": 1000, "height": 600, "c": [
        {"name": "Paper", "width": 1000, "height": 600},
        {"name": "tfTitle", "y": 10, "width": 1000, "height": 80, "fontName": "Comfortaa", "fontSize": 60},
        {"name": "txt", "y": 30, "width": 1000, "height": 80, "fontName": "Comfortaa", "fontSize": 60},
        {"name": "BtnYes", "x": 10, "y": 60, "width": 300, "height": 100},
        {"name": "BtnNo", "x": 60, "y": 60, "width": 300, "height": 100},
        {"name": "BtnClose", "x": 90, "y": 0, "width": 60, "height": 60}]},
    {"name": "PopupExitV", "width": 600, "height": 1000, "c": [
        {"name": "Paper", "width": 1000, "height": 600, "m": {"a": 0, "b": 1, "c": -1, "d": 0, "tx": 600, "ty": 0}},
        {"name": "tfTitle", "y": 10, "width": 600, "height": 80, "fontName": "Comfortaa", "fontSize": 60},
        {"name": "txt", "y": 30, "width": 600, "height": 80, "fontName": "Comfortaa", "fontSize": 60},
        {"name": "BtnYes", "x": 10, "y": 60, "width": 300, "height": 100},
        {"name": "BtnNo", "x": 10, "y": 80, "width": 300, "height": 100},
        {"name": "BtnClose", "x": 90, "y": 0, "width": 60, "height": 60}]}]})";

struct DialogTest : testing::Test, TestFramework {
    DialogTest() {
        Pack pack = addPack("Popups", LAYOUT);
        addPicture(pack, "Paper", 1000, 600, 0xffe9a8);
        addPicture(pack, "BtnYes", 300, 100, 0x2f7a2f);
        addPicture(pack, "BtnNo", 300, 100, 0x8f1f33);
        addPicture(pack, "BtnClose", 60, 60, 0xd05050);
        dialogs().bind<ExitDialog>();
    }

    // The answer is added to the list when the showing ends, not when this returns.
    Dialog* open() {
        return dialogs().show(AskExit{"Really?", [this](bool leaves) { answers.push_back(leaves); }});
    }
    // The dialog must have its container and the drawing a part of that name, for both pointers
    // are followed unchecked.
    const DisplayObject& part(const Dialog* dialog, std::string_view name) {
        return *dialog->displayContainer()->find(name);
    }

    std::vector<bool> answers;
};

}

TEST_F(DialogTest, HoweverItClosesItAnswersOnce) {
    const struct {
        const char* way;
        // Seconds between show() and the closing. They decide whether the dialog is still waiting,
        // being built, moving in or fully shown.
        double after;
        std::function<void(Dialog*)> close;
        bool answer;
    } WAYS[] = {
        {"yes", 1, [&](Dialog* dialog) { stage.tap(part(dialog, "BtnYes")); }, true},
        {"no", 1, [&](Dialog* dialog) { stage.tap(part(dialog, "BtnNo")); }, false},
        {"its close button", 1, [&](Dialog* dialog) { stage.tap(part(dialog, "BtnClose")); }, false},
        {"before its pack is there", 0, [](Dialog* dialog) { dialog->hide(); }, false},
        {"while it is built", 0.04, [](Dialog* dialog) { dialog->hide(); }, false},
        {"on its way in", 0.3, [](Dialog* dialog) { dialog->hide(); }, false},
        {"at once, on its way in", 0.3, [](Dialog* dialog) { dialog->hide(true); }, false},
        {"at once", 1, [](Dialog* dialog) { dialog->hide(true); }, false},
    };
    for (auto& way : WAYS) {
        SCOPED_TRACE(way.way);
        // All the ways share one fixture, so the answer of the way before has to go.
        answers.clear();
        Dialog* dialog = open();
        ASSERT_TRUE(dialog);
        stage.wait(way.after);
        way.close(dialog);
        stage.wait(1);
        // Exactly one element: a missing answer fails here just as a second one does.
        EXPECT_THAT(answers, ElementsAre(way.answer));
        EXPECT_FALSE(dialog->viewObject());
        EXPECT_FALSE(dialogs().currentDialog());
        // The screens under the dialog must take fingers again, also when it was closed halfway
        // in.
        EXPECT_TRUE(systemManager.screensLayer()->touchable());
    }
}

// While a slow phone draws it for the first time, the player still touches what lay there before.
TEST_F(DialogTest, OneThatIsThereAllAtOnceIsSeenBeforeItHearsAFinger) {
    Dialog* dialog = open();
    // Small steps stop at the first moment the view is visible while the dialog still moves in.
    while (!dialog->isShowing() || !dialog->viewObject() || !dialog->viewObject()->visible())
        stage.wait(0.01);
    // One single long frame, so the time for the way in passes without a picture in between.
    stage->step(0.8);
    stage.tap(part(dialog, "BtnYes"));
    stage.wait(1);
    // Had the first tap counted, the dialog would be gone by now. Only the tap after this line may
    // answer.
    ASSERT_TRUE(dialog->isShown());
    stage.tap(part(dialog, "BtnYes"));
    stage.wait(1);
    EXPECT_THAT(answers, ElementsAre(true));
}

TEST_F(DialogTest, OneThatIsShownAgainWhileItMovesOutHasItsNewArguments) {
    DialogContainer container;
    container.initialize(systemManager.dialogsLayer());
    container.bind<ExitDialog>();
    Dialog* dialog = container.show(AskExit{"First?"});
    stage.wait(1);
    container.hide(*dialog);
    // The second show() has to come during the way out, so no time passes between hide() and here.
    ASSERT_TRUE(dialog->isHiding());
    container.show(AskExit{"Second?"});
    stage.wait(1);
    // The text is set in assignView alone, so the old dialog object must have been assigned again
    // with the second arguments.
    EXPECT_EQ(dynamic_cast<const Text&>(part(dialog, "txt")).text(), "Second?");
    container.dispose();
}

TEST_F(DialogTest, AnAnswerMayAskAgain) {
    int asked = 0;
    // Captures itself by reference, so the variable has to outlive the dialogs that hold copies of
    // it. It calls show() from inside onHideComplete, while the dialog before is still ending.
    std::function<void(bool)> again = [&](bool) {
        // Answers 1 and 2 ask again and answer 3 does not, which makes three showings for the
        // three turns below.
        if (++asked < 3) {
            EXPECT_TRUE(dialogs().show(AskExit{"Really?", again}));
        }
    };
    dialogs().show(AskExit{"Really?", again});
    for (int turn = 0; turn < 3; turn++) {
        stage.wait(1);
        dialogs().hideCurrDialogAndRemoveQueue();
    }
    stage.wait(1);
    EXPECT_EQ(asked, 3);
}

TEST_F(DialogTest, WhoeverAsksGetsHisOwnAnswer) {
    open();
    stage.wait(1);
    std::vector<std::string> others;
    // Same type of argument and so the same kind of dialog, but with a callback of its own. It
    // waits until the first one has gone.
    dialogs().enqueueAsLast(
        AskExit{"You too?", [&](bool leaves) { others.push_back(leaves ? "yes" : "no"); }});
    stage.tap(part(dialogs().currentDialog(), "BtnNo"));
    stage.wait(2);
    EXPECT_THAT(answers, ElementsAre(false));
    // The second dialog is on the screen by now and must not have heard the no meant for the
    // first.
    EXPECT_THAT(others, ElementsAre());
    stage.tap(part(dialogs().currentDialog(), "BtnYes"));
    stage.wait(1);
    EXPECT_THAT(others, ElementsAre("yes"));
    EXPECT_THAT(answers, ElementsAre(false));
}

TEST_F(DialogTest, APhoneThatIsTurnedAtAnyMomentShowsTheOtherDrawing) {
    for (double moment : {0.0, 0.02, 0.04, 0.06, 0.1, 0.3, 1.0}) {
        SCOPED_TRACE(moment);
        answers.clear();
        // The turn before left the window upright. It goes back to wide and gets time to count
        // before the dialog opens.
        stage->resizeWindow(1024, 768);
        stage.wait(0.5);
        Dialog* dialog = open();
        int shown = 0;
        Listener listener = dialog->on(SHOW_COMPLETE, [&] { shown++; });
        // The new size counts a quarter of a second after the window has it.
        stage.wait(moment);
        stage->resizeWindow(768, 1024);
        stage.wait(1.5);
        EXPECT_TRUE(dialog->isShown());
        EXPECT_EQ(dialog->viewObject()->name(), "PopupExitV");
        EXPECT_TRUE(dialog->viewObject()->visible() && dialog->viewObject()->touchable());
        EXPECT_EQ(systemManager.dialogsLayer()->bounds().width, 768) << "one dialog, and the shade";
        // The 600 by 1000 drawing stands at half size, 300 by 500: (768 - 300) / 2 = 234 and (1024
        // - 500) / 2 = 262.
        EXPECT_EQ(dialog->viewObject()->position(), (Point{234, 262})) << "in the middle";
        // One completion may come before the turn and one after it.
        EXPECT_LE(shown, 2);
        EXPECT_THAT(answers, ElementsAre());
        dialog->hide(true);
        // Turning is no closing, so the list was empty until now; hide(true) answers before it
        // returns.
        EXPECT_THAT(answers, ElementsAre(false));
    }
    stage.expectPicture("dialog turned", {});
}

TEST_F(DialogTest, APuppetComesAndGoesByItsOwnMoves) {
    struct AskPuppet {};
    struct PuppetDialog : DialogFor<AskPuppet> {
        PuppetDialog() {
            setViewClassName("Popups.PopupExitH");
            viewOptions.isCreateBySkeleton = true;
        }
    };
    Pack pack = resources().getAssetManagerByPackName("Popups");
    // The moves set the times: ACTION lasts 2 seconds and HIDE 0.2.
    pack->addObject("PopupExitH_skeleton", Json::parse(R"({"puppets": [{"name": "PopupExitH",
        "parts": [{"name": "BtnNo"}], "moves": {
            "ACTION": {"BtnNo": {"turn": [[0, 90], [2, 0]]}}, "HIDE": {"BtnNo": {"turn": [[0, 0], [0.2, 90]]}}}}]})"));
    pack->addTextureAtlas("Popups", std::make_shared<Atlas>());
    dialogs().bind<PuppetDialog>();

    Dialog* dialog = dialogs().show(AskPuppet{});
    stage.wait(1.5);
    // After 1.5 seconds the dialogs without a puppet have long arrived, but this one waits for its
    // 2 seconds of ACTION.
    EXPECT_TRUE(dialog->isShowing());
    stage.wait(1);
    EXPECT_TRUE(dialog->isShown());
    dialog->hide();
    stage.wait(0.1);
    EXPECT_TRUE(dialog->isHiding());
    stage.wait(0.2);
    EXPECT_FALSE(dialogs().currentDialog());
}

TEST_F(DialogTest, AThousandOfThemLeaveNothingBehind) {
    // Waits until running moves have ended, then counts what a forgotten dialog would leave: clock
    // entries, listeners and holders of the pack.
    auto traces = [&] {
        stage.wait(1.2);
        Clock& clock = systemManager.clock();
        return std::vector<int>{clock.waiting(),
                                systemManager.listenerCount(),
                                systemManager.resizeManager()->listenerCount(),
                                systemManager.languageManager()->listenerCount(),
                                dialogs().listenerCount(),
                                resources().holderCount("Popups"),
                                clock.idle()};
    };
    auto showAndHide = [&](int times) {
        for (int time = 0; time < times; time++) {
            open();
            // Rounds 0, 50, 100 and so on let the dialog arrive; the others close it on its way
            // in. Each third round closes at once.
            stage.wait(time % 50 ? 0.15 : 1);
            dialogs().currentDialog()->hide(time % 3 == 0);
            stage.wait(time % 50 ? 0.01 : 0.6);
            dialogs().hideCurrDialogAndRemoveQueue();
            if (dialogs().currentDialog())
                stage.wait(0.6);
        }
        answers = {};
    };
    Log::onTrace = nullptr; // which would keep every line
    // The first rounds bring whatever is made once and then kept to its lasting size, so the
    // figures taken afterwards can be compared.
    showAndHide(60);
    const std::vector<int> before = traces();
    size_t bytes = __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : 0;
    showAndHide(1000);
    EXPECT_EQ(traces(), before);
    // Zero means that nothing could be measured.
    if (bytes) {
        // 2000 bytes over 1000 showings is 2 bytes each, so even one small object lost per showing
        // goes over the limit.
        EXPECT_LT(__sanitizer_get_current_allocated_bytes(), bytes + 2000);
    }
}
