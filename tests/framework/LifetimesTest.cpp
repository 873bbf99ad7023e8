// What must hold whenever the phone is turned or a dialog fails: showings, the rotation lock, fingers.
#include "framework/TestFramework.h"
#include "framework/widgets/ButtonPictures.h"
#include "framework/widgets/ZButton.h"
#include "platform/display/Image.h"

namespace {

struct Turnable {
    // Makes beginShowing throw, to play a dialog that cannot be shown.
    bool fails = false;
};

class TurnableDialog : public DialogFor<Turnable> {
public:
    TurnableDialog() { setViewClassNames("Turning.Tall", "Turning.Wide"); }

    int showings = 0, views = 0, clicks = 0;
    // Both are wrapped for a limited life: ofView falls silent with its view, ofShowing with the
    // showing.
    std::function<void()> ofView, ofShowing;
    int viewCalls = 0, showingCalls = 0;

private:
    void beginShowing() override {
        // Throws before anything is counted or wrapped, so a failed showing leaves no trace in the
        // counters.
        if (arguments().fails)
            throw std::runtime_error("no such gift");
        ++showings;
        ofShowing = forShowing([this] { ++showingCalls; });
    }
    void assignView() override {
        // Only the callback of the first view is kept, so after a turn it belongs to a view that
        // has gone.
        if (++views == 1)
            ofView = forView([this] { ++viewCalls; });
        // Attached for each view anew, since a turn brings another Knob.
        attach<ZButton>("Knob").click([this] { ++clicks; });
    }
};

struct Lifetimes : testing::Test, TestFramework {
    Lifetimes() {
        const Pack pack = addPack("Turning", R"({"name": "Turning", "c": [
            {"name": "Tall", "width": 200, "height": 400, "c": [{"name": "Knob"}]},
            {"name": "Wide", "width": 400, "height": 200, "c": [{"name": "Knob"}]},
            {"name": "Broken", "width": "wide"}]})");
        addPicture(pack, "Knob", 100, 100, 0xff0000);
        dialogs().bind<TurnableDialog>();
    }
    TurnableDialog& open(double seconds = 1) {
        // The cast holds because Turnable is bound to this class. The dialog must not fail here,
        // for the pointer is followed at once.
        auto* dialog = static_cast<TurnableDialog*>(dialogs().show(Turnable{}));
        stage.wait(seconds);
        return *dialog;
    }
    ResizeManager& screen() { return *systemManager.resizeManager(); }
};

}

TEST_F(Lifetimes, AShowingOutlivesItsViews) {
    TurnableDialog& dialog = open();
    stage->resizeWindow(768, 1024);
    stage.wait(1);
    dialog.ofView();
    dialog.ofShowing();
    // One showing with two views. The callback of the lost view did nothing, that of the showing
    // still counted.
    EXPECT_EQ(std::tuple(dialog.showings, dialog.views, dialog.viewCalls, dialog.showingCalls),
              std::tuple(1, 2, 0, 1));
    dialog.hide(true);
    // The showing is over, so the same call now does nothing and the count stays at 1.
    dialog.ofShowing();
    EXPECT_EQ(dialog.showingCalls, 1);
}

TEST_F(Lifetimes, ALockedScreenIsOnlyScaledUntilTheLastHoldEnds) {
    TurnableDialog& dialog = open();
    Hold swap = screen().rotationLock().hold("swap"), lesson = screen().rotationLock().hold("lesson");
    stage->resizeWindow(768, 1024);
    // One hold is left, so the screen must stay locked.
    swap.reset();
    stage.wait(1);
    EXPECT_EQ(dialog.views, 1);
    // The wide picture is squeezed into the narrow window: 768 / 1024 = 0.75.
    EXPECT_FLOAT_EQ(systemManager.displayRoot()->scaleX(), 0.75);
    lesson.reset();
    stage.wait(1);
    EXPECT_EQ(dialog.viewObject()->name(), "Tall");
    EXPECT_EQ(systemManager.displayRoot()->scaleX(), 1);
}

TEST_F(Lifetimes, ThePictureFollowsThePhoneTwoSecondsAfterTheLock) {
    Hold swap = screen().rotationLock().hold("swap");
    machine.phone.orientation = Orientation::ROTATED_LEFT;
    swap.reset();
    stage.wait(1);
    // Locked again after 1 second, too early for the picture to turn. The time waited so far must
    // not count later.
    swap = screen().rotationLock().hold("swap");
    stage.wait(3);
    swap.reset();
    // 1.9 seconds after the last release nothing has turned yet; 1.5 more pass the two seconds.
    stage.wait(1.9);
    EXPECT_EQ(stage->orientation(), Orientation::DEFAULT);
    stage.wait(1.5);
    // The picture turns against the phone: left for the phone is right for the stage.
    EXPECT_EQ(stage->orientation(), Orientation::ROTATED_RIGHT);
    EXPECT_TRUE(screen().isPortraitOrientation());
}

TEST_F(Lifetimes, AResizeDoesNotCutTheWayInShort) {
    TurnableDialog& dialog = open(0.1);
    // Still a wide window, so the drawing stays the same, but the view is built again for the new
    // size.
    stage->resizeWindow(1100, 768);
    stage.wait(0.3);
    EXPECT_TRUE(dialog.isShowing());
    screen().dispatch(ResizeManager::FULL_SCREEN_CHANGE);
    stage.wait(1);
    EXPECT_TRUE(dialog.isShown());
    // Two messages about the size, yet only one new view.
    EXPECT_EQ(dialog.views, 2);
    // The 400 wide drawing stands at half size, 200: (1100 - 200) / 2 = 450.
    EXPECT_EQ(dialog.viewObject()->x(), 450);
    EXPECT_EQ(dialogs().displayingDialogsCount(), 1);
}

TEST_F(Lifetimes, AFingerDoesNotClickWhatLeavesUnderIt) {
    TurnableDialog& dialog = open();
    // Taken before hiding, so that the finger can lift at the same point when the button is
    // leaving.
    const Point knob = StageForTests::middle(*dialog.displayContainer()->find("Knob"));
    stage.tap(knob);
    stage->touch(1, TouchPhase::BEGAN, knob);
    dialog.hide();
    stage->touch(1, TouchPhase::ENDED, knob);
    // The one click is the tap before. The finger that went down and came up around hide() adds
    // none.
    EXPECT_EQ(dialog.clicks, 1);
}

TEST_F(Lifetimes, ADialogThatFailsLeavesNothingBehind) {
    // The exception does not reach the caller, who gets null and a line in the log.
    EXPECT_FALSE(dialogs().show(Turnable{.fails = true}));
    EXPECT_TRUE(logged.has("Error while showing dialog!"));
    // The same dialog must still open and close after its failure, and the touch lock must then be
    // free.
    open().hide(true);
    EXPECT_FALSE(systemManager.screensTouchLock().isHeld());
    EXPECT_FALSE(GUIView::create(resources().getAssetManagerByPackName("Turning"), "Turning.Broken"));
}

TEST_F(Lifetimes, AButtonWithoutFiltersLeavesItsViewAsItFoundIt) {
    const auto view = std::make_shared<Container>();
    const auto face = std::make_shared<Quad>(8.0f, 8.0f, 0x800000),
               label = std::make_shared<Quad>(2.0f, 2.0f);
    view->add(face);
    view->add(label);
    {
        // Lives only in this block; its end is what puts the view back.
        ButtonPictures pictures(*view);
        pictures.show(ZButton::STATE_DISABLED);
        const Bitmap grey = stage->picture(*view->at(0));
        // Half of the face's 0x80, which is 128, with 2 to spare for rounding.
        EXPECT_NEAR(grey.pixels()[1], 64, 2);
        EXPECT_EQ(label->alpha(), 0.5);
    }
    // The very same object is back in its old place, not a copy.
    EXPECT_EQ(view->at(0), face);
    EXPECT_EQ(label->alpha(), 1);
}
