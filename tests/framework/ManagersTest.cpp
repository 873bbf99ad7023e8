/*
 * Checks that the component registry makes a subclass in place of the type it is asked for, and
 * goes back to the plain type when that is registered again.
 */
#include "framework/Managers.h"

#include "core/SystemManager.h"
#include "core/TestCore.h"
#include "framework/components/Component.h"

#include <gtest/gtest.h>

namespace {

struct Shadow {
    int depth = 3;
};
struct Button : Component {
    virtual std::string click() const { return "clack"; }
};
// Shadow stands before Button, so a pointer to the whole need not equal the pointer to its Button,
// and the registry has to convert it.
struct GameButton : Shadow, Button {
    std::string click() const override { return "click"; }
};

}

TEST(Managers, MakeTheGamesOwnButtons) {
    TestCore core;
    Preferences::initialize("settings");
    SystemManager systemManager(core.clock);
    addManagers(systemManager);
    systemManager.initialize();

    ComponentManager& components = *systemManager.componentManager();
    EXPECT_EQ(components.createComponent<Button>()->click(), "clack");
    components.registerComponentType<Button, GameButton>();
    EXPECT_EQ(components.createComponent<Button>()->click(), "click");
    // The component carries the key it was asked for by, Button, although a GameButton was made.
    EXPECT_EQ(components.createComponent<Button>()->componentType, TypeKey::of<Button>());
    components.registerComponentType<Button, Button>();
    EXPECT_EQ(components.createComponent<Button>()->click(), "clack");
    EXPECT_EQ(core.logged.count("Overwrite componentClass"), 1);
}
