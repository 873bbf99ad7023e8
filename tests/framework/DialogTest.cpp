#include "framework/TestFramework.h"
#include "framework/ZButton.h"
#include "platform/Text.h"

namespace {

// Asks whether the player leaves.
struct AskExit {
    std::string question;
    std::function<void(bool leaves)> answer = [](bool) {};
};

class ExitDialog : public DialogFor<AskExit> {
public:
    ExitDialog() { setViewClassName("PopupsPack_1.PopupExit"); }

private:
    void assignView() override {
        _leaves = false;
        text("txt").setText(arguments().question);
        attach<ZButton>("BtnYes").click([this] {
            _leaves = true;
            hide();
        });
        attach<ZButton>("BtnNo").click([this] { hide(); });
    }
    void updateTexts() override { translate("tfTitle", "exit_title"); }
    void onHideComplete() override { arguments().answer(_leaves); }

    bool _leaves = false;
};

constexpr const char* LAYOUT = R"({"name": "PopupsPack_1", "width": 800, "height": 600, "c": [
    {"name": "PopupExit", "width": 800, "height": 600, "c": [
        {"name": "tfTitle", "x": 0, "y": 10, "width": 800, "height": 80, "fontName": "Comfortaa", "fontSize": 60},
        {"name": "txt", "x": 0, "y": 30, "width": 800, "height": 80, "fontName": "Comfortaa", "fontSize": 60},
        {"name": "BtnYes", "x": 10, "y": 60, "width": 300, "height": 100, "cn": "gui::Container"},
        {"name": "BtnNo", "x": 60, "y": 60, "width": 300, "height": 100, "cn": "gui::Container"},
        {"name": "BtnClose", "x": 90, "y": 0, "width": 60, "height": 60, "cn": "gui::Container"}]}]})";

struct DialogTest : testing::Test, TestFramework {
    DialogTest() {
        addPack("PopupsPack_1", LAYOUT);
        dialogs().bind<ExitDialog>();
    }
};

}

TEST_F(DialogTest, ADialogGivesItsAnswerOnce) {
    std::vector<bool> answers;
    Dialog* dialog = dialogs().show(AskExit{"Really?", [&](bool leaves) { answers.push_back(leaves); }});
    ASSERT_TRUE(dialog);
    stage.wait(1);
    ASSERT_TRUE(dialog->isShown());
    dialog->hide();
    stage.wait(1);
    EXPECT_EQ(answers, std::vector{false});
    EXPECT_EQ(dialogs().currentDialog(), nullptr);
}
