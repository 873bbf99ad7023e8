/*
 * Checks that what a Component starts for a view ends when that view is replaced or the component
 * is disposed of. Panel notes its hooks, clicks, events and delayed calls together with the name
 * of the view, and told hands over these notes and clears them, so that a check sees only what is
 * new. The tests change views between events, inside assignView and in the middle of a tap.
 */
#include "framework/components/Component.h"

#include "framework/TestFramework.h"
#include "framework/widgets/ZButton.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Tells what happens to its views, and does to itself what it is told.
struct Panel : Component {
    static constexpr Event<> PRESSED{"pressed"};

    // A click, a kept listener and a delayed call are the three ties to a view that the tests
    // follow. They are made anew for each view, so a tie that outlived its view would show up as a
    // second note.
    void assignView() override {
        story.push_back("+" + viewObject()->name());
        attach<ZButton>("Button").click([this] { story.push_back("click " + viewObject()->name()); });
        keep(on(PRESSED, [this] { story.push_back("heard by " + viewObject()->name()); }));
        clock().call(1, forView([this] { story.push_back("later " + viewObject()->name()); }));
        // The function is taken out before it is called, because it may set another view and so
        // come back into assignView. Left in place, it would call itself without end.
        if (onAssign)
            std::exchange(onAssign, nullptr)();
    }
    void updateTexts() override { story.push_back("words " + viewObject()->name()); }
    void unassignView() override { story.push_back("-" + viewObject()->name()); }

    using Component::container;
    using Component::part;
    using Component::text;

    std::vector<std::string> story;
    std::function<void()> onAssign;
};

struct ComponentTest : testing::Test, TestFramework {
    std::shared_ptr<Container> makeView(const std::string& name) {
        auto view = std::make_shared<Container>();
        view->setName(name);
        auto button = std::make_shared<Quad>(50.0f, 50.0f);
        button->setName("Button");
        view->add(button);
        // The old view has to go, so that a tap at 10, 10 meets the 50 by 50 button of the new
        // one.
        systemManager.screensLayer()->removeAll();
        systemManager.screensLayer()->add(view);
        return view;
    }
    std::vector<std::string> told() { return std::exchange(panel.story, {}); }

    Panel panel;
};

}

TEST_F(ComponentTest, WhatAViewStartedEndsWithIt) {
    auto first = makeView("first");
    panel.setViewObject(first);
    // Setting the same view again changes nothing: the story has a single "+first".
    panel.setViewObject(first);
    EXPECT_THAT(told(), ElementsAre("+first", "words first"));
    stage.tap({10, 10});
    panel.dispatch(Panel::PRESSED);
    EXPECT_THAT(told(), ElementsAre("click first", "heard by first"));

    panel.setViewObject(makeView("second"));
    EXPECT_THAT(told(), ElementsAre("-first", "+second", "words second"));
    stage.tap({10, 10});
    panel.dispatch(Panel::PRESSED);
    systemManager.languageManager()->dispatch(LanguageManager::LANGUAGE_UPDATE);
    // The second view's delayed call is due after 1 s. There is no "later first", because that
    // view was replaced before its own second had passed.
    stage.wait(1.1);
    EXPECT_THAT(told(), ElementsAre("click second", "heard by second", "words second", "later second"));

    panel.dispose();
    panel.dispatch(Panel::PRESSED);
    EXPECT_THAT(told(), ElementsAre("-second"));
    EXPECT_EQ(first->find("Button")->listenerCount(), 0);
}

TEST_F(ComponentTest, ItsViewMayChangeUnderIt) {
    auto second = makeView("second"), first = makeView("first");
    panel.onAssign = [&] { panel.setViewObject(second); };
    panel.setViewObject(first);
    // There is no "words first": the view was replaced during assignView, so its texts are not
    // updated any more.
    EXPECT_THAT(told(), ElementsAre("+first", "-first", "+second", "words second"));

    // By a click on a part of it, which then ends in the middle of its own call.
    second = makeView("second");
    panel.setViewObject(second);
    told();
    // This listener removes the view while the button is still handling the touch, and the click
    // must then not reach the panel.
    Listener listener =
        second->find("Button")->on(DisplayObject::TOUCH, [&] { panel.setViewObject(nullptr); }, 1);
    stage.tap({10, 10});
    EXPECT_THAT(told(), ElementsAre("-second"));

    // The exception must not leave setViewObject: it is logged, and the view stays set.
    panel.onAssign = [] { throw std::runtime_error("a fault of the game"); };
    panel.setViewObject(second);
    EXPECT_EQ(panel.viewObject(), second);
    EXPECT_TRUE(logged.has("a fault of the game"));
}

TEST_F(ComponentTest, PartsThatNobodyDrewAreToldOnceAndDoNoHarm) {
    panel.setViewObject(makeView("menu"));
    for (int time = 0; time < 3; time++) {
        panel.text("Boosters.tfCount").setText("5");
        panel.container("Boosters").add(std::make_shared<Quad>(1.0f, 1.0f));
    }
    EXPECT_EQ(panel.part("Button").width(), 50);
    EXPECT_EQ(logged.count("path: Boosters.tfCount"), 1);
    // Six calls on missing parts leave two messages, one for each of the paths "Boosters.tfCount"
    // and "Boosters".
    EXPECT_EQ(logged.count("Cannot get child by path!"), 2);
}
