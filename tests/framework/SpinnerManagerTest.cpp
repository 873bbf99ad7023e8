/*
 * Puts spinners up through holds and through dialogs that are on their way, and checks when they
 * come down. A spinner stays while one of its holds is kept, and hide() ends the wait whatever
 * holds remain. The spinner types are registered with the manager, which makes the instances, so
 * tests tell them apart by pointer or by type. The first child of the spinner layer is the cover
 * that isCovered() asks about.
 */
#include "framework/TestFramework.h"

namespace {

struct Waiting {};
struct Ask {};

class LobbyScreen : public ScreenFor<Waiting> {
public:
    LobbyScreen() { setViewClassName("Waiting.Waiting"); }
};
class AskDialog : public DialogFor<Ask> {
public:
    AskDialog() { setViewClassName("Waiting.Ask"); }
};

// Kind makes separate types of the same body, so that the loading spinner, 0, can be told from the
// internet one, 1.
template <int Kind> struct TestSpinner : Spinner {
    TestSpinner() {
        setViewClassName("Waiting.Spinner");
        // Without tweens a spinner is shown and hidden at once, so HIDE_COMPLETE comes within the
        // call that ends the wait.
        isShowTweenEnabled = isHideTweenEnabled = false;
    }
};

struct SpinnerManagerTest : testing::Test, TestFramework {
    SpinnerManagerTest() {
        addPack("Waiting", R"({"name": "Waiting", "c": [{"name": "Waiting", "cn": "gui::Container"},
            {"name": "Ask", "cn": "gui::Container"}, {"name": "Spinner", "cn": "gui::Container"}]})");
        screens().bind<LobbyScreen>();
        dialogs().bind<AskDialog>();
        spinners().setSpinnerType<TestSpinner<0>>();
        spinners().setInternetSpinnerType<TestSpinner<1>>();
    }
    bool isCovered() { return systemManager.spinnerLayer()->at(0)->visible(); }
};

}

TEST_F(SpinnerManagerTest, OneTurnsUntilNobodyHoldsIt) {
    EXPECT_FALSE(spinners().show("early")) << "nothing can be waited for before the first screen";
    EXPECT_FALSE(spinners().checkShowing());
    screens().show(Waiting{});
    stage.wait(1);

    Hold first = spinners().show("first");
    Spinner* spinner = spinners().currentSpinnerInstance();
    ASSERT_TRUE(spinner);
    int ended = 0;
    Listener listener = spinner->on(Spinner::HIDE_COMPLETE, [&] { ended++; });
    // A spinner is turning already, so this adds a second hold to it and does not bring up the
    // internet one.
    Hold second = spinners().showInternetLoading("second");
    first.reset();
    stage.wait(0.5);
    EXPECT_TRUE(spinner->isShown() && isCovered());
    // The cover has to follow the window while a spinner is up, or a strip of the larger stage
    // would be left bare.
    stage->resizeWindow(1300, 1000);
    stage.wait(0.5);
    EXPECT_EQ(systemManager.spinnerLayer()->at(0)->bounds(), (Rect{0, 0, 1300, 1000}));
    second.reset();
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(spinners().isShowing());
    // The instance outlives its wait and is still the current one.
    EXPECT_EQ(spinners().currentSpinnerInstance(), spinner);
    stage.wait(0.5);
    EXPECT_FALSE(isCovered());

    Hold dismissed = spinners().showInternetLoading("dismissed");
    Spinner* internet = spinners().currentSpinnerInstance();
    EXPECT_NE(internet, spinner);
    // The hold named dismissed is still kept here. It is reset after show("later") has begun
    // another wait, and must not end that one.
    spinners().hide();
    stage.wait(0.5);
    EXPECT_FALSE(internet->viewObject());
    const Hold later = spinners().show("later");
    dismissed.reset();
    EXPECT_TRUE(spinner->isShowing() || spinner->isShown()) << "an old hold does not end a new wait";
}

TEST_F(SpinnerManagerTest, ItTurnsUntilADialogIsThere) {
    screens().show(Waiting{});
    stage.wait(1);
    dialogs().show(Ask{});
    EXPECT_TRUE(spinners().isShowing());
    stage.wait(0.2);
    EXPECT_FALSE(spinners().isShowing());
    dialogs().hide<Ask>(true);

    // The dialog is closed before it has come, so its spinner has to go with it, or nothing would
    // be left to end the wait.
    dialogs().show(Ask{});
    dialogs().hide<Ask>();
    EXPECT_FALSE(spinners().isShowing()) << "nor does it go on for a dialog that was closed before";
}

TEST_F(SpinnerManagerTest, TheLoadingOneStandsInForOneThatFails) {
    struct Broken : Spinner {
        // Throws while it is being made, so the manager has to log the error and put up the type
        // from setSpinnerType() instead.
        Broken() { throw std::runtime_error("no picture"); }
    };
    spinners().setInternetSpinnerType<Broken>();
    screens().show(Waiting{});
    stage.wait(1);
    const Hold hold = spinners().showInternetLoading("login");
    EXPECT_TRUE(logged.has("Error while showing Spinner!"));
    EXPECT_TRUE(dynamic_cast<TestSpinner<0>*>(spinners().currentSpinnerInstance()));
    EXPECT_TRUE(spinners().currentSpinnerInstance()->isShowReady());
}

TEST_F(SpinnerManagerTest, OneThatSlidesInMayDismissItself) {
    struct Sliding : Spinner {
        // It keeps its tweens, unlike TestSpinner, and so is showing for a while before it is
        // shown.
        Sliding() { setViewClassName("Waiting.Spinner"); }
    };
    spinners().setSpinnerType<Sliding>();
    screens().show(Waiting{});
    stage.wait(1);
    const Hold hold = spinners().show("login");
    Spinner& spinner = *spinners().currentSpinnerInstance();
    EXPECT_TRUE(spinner.isShowing() && !spinner.isLoading());
    stage.wait(2);
    EXPECT_TRUE(spinner.isShown());
    // Called on the spinner and not on the manager, which has to take note of it: isShowing() is
    // false at once, although the hold is still kept.
    spinner.hide();
    EXPECT_FALSE(spinners().isShowing());
    stage.wait(2);
    EXPECT_FALSE(spinner.viewObject() || isCovered());
}

TEST_F(SpinnerManagerTest, ABrowserShowsALightOneUntilTheFineOneHasCome) {
    struct LightFirst : TestSpinner<2> {
        LightFirst() {
            isStartWithLowQuality = true;
            webAssetPackNameLow = "Light";
        }
    };
    // Both layouts have the same Spinner view with one child, and the name of that child tells
    // which of them was built.
    const auto layout = [](const std::string& part) {
        return R"({"name": "Waiting", "c": [{"name": "Spinner", "cn": "gui::Container",
            "c": [{"name": ")" +
               part + R"(", "cn": "gui::Container"}]}]})";
    };
    screens().show(Waiting{});
    const Pack light = addPack("Light", "{}");
    light->addObject("Waiting", Json::parse(layout("light")));
    machine.storage.write("fine/Waiting.json", layout("fine"));
    // The fine layout is put off and not loaded now: the second that passes below does not bring
    // it, and the spinner is still light when it first appears.
    light->postEnqueue("fine/Waiting.json");
    stage.wait(1);
    Device::initialize(false);
    spinners().setSpinnerType<LightFirst>();

    const Hold hold = spinners().show("login");
    const auto shown = [&] {
        const auto view =
            std::dynamic_pointer_cast<Container>(spinners().currentSpinnerInstance()->viewObject());
        // A view that is hidden or has no parent counts as nothing, even if it has been built.
        return view && view->visible() && view->parent() ? view->at(0)->name() : "nothing";
    };
    EXPECT_EQ(shown(), "light");
    settle();
    stage.wait(0.5);
    EXPECT_EQ(shown(), "fine");
}
