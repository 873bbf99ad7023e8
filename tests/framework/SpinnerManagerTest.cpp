#include "framework/TestFramework.h"

namespace {

struct Lobby {};
struct Ask {};

class LobbyScreen : public ScreenFor<Lobby> {
public:
    LobbyScreen() { setViewClassName("Waiting.Lobby"); }
};
class AskDialog : public DialogFor<Ask> {
public:
    AskDialog() { setViewClassName("Waiting.Ask"); }
};

template <int Kind> struct TestSpinner : Spinner {
    TestSpinner() {
        setViewClassName("Waiting.Spinner");
        isShowTweenEnabled = isHideTweenEnabled = false;
    }
};

struct SpinnerManagerTest : testing::Test, TestFramework {
    SpinnerManagerTest() {
        addPack("Waiting", R"({"name": "Waiting", "c": [{"name": "Lobby", "cn": "gui::Container"},
            {"name": "Ask", "cn": "gui::Container"}, {"name": "Spinner", "cn": "gui::Container"}]})");
        screens().bind<LobbyScreen>();
        dialogs().bind<AskDialog>();
        spinners().setSpinnerType<TestSpinner<0>>();
        spinners().setInternetSpinnerType<TestSpinner<1>>();
    }
    bool isCovered() { return systemManager.spinnerLayer()->at(0)->visible(); }
};

}

TEST_F(SpinnerManagerTest, OneTurnsUntilItIsHidden) {
    EXPECT_FALSE(spinners().show()) << "nothing can be waited for before the first screen";
    EXPECT_FALSE(spinners().checkShowing());
    screens().show(Lobby{});
    stage.wait(1);

    Spinner* spinner = spinners().show();
    ASSERT_TRUE(spinner);
    int ended = 0;
    Listener listener = spinner->on(Spinner::HIDE_COMPLETE, [&] { ended++; });
    EXPECT_FALSE(spinners().show());
    EXPECT_FALSE(spinners().showInternetLoading());
    stage.wait(0.5);
    EXPECT_TRUE(spinner->isShown() && isCovered());
    spinners().hide();
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(spinners().isShowing());
    EXPECT_EQ(spinners().currentSpinnerInstance(), spinner);
    stage.wait(0.5);
    EXPECT_FALSE(isCovered());

    Spinner* internet = spinners().showInternetLoading();
    EXPECT_NE(internet, spinner);
    spinners().hide();
    stage.wait(0.5);
    EXPECT_FALSE(internet->viewObject()) << "it was hidden before it could be seen";
    EXPECT_EQ(spinners().show(), spinner);
}

TEST_F(SpinnerManagerTest, ItTurnsUntilADialogIsThere) {
    screens().show(Lobby{});
    stage.wait(1);
    dialogs().show(Ask{});
    EXPECT_TRUE(spinners().isShowing());
    stage.wait(0.2);
    EXPECT_FALSE(spinners().isShowing());
    dialogs().hide<Ask>(true);

    dialogs().show(Ask{});
    dialogs().hide<Ask>();
    EXPECT_FALSE(spinners().isShowing()) << "nor does it go on for a dialog that was closed before";
}
