// The windows of the developer's tools, each on a bare stage.
#pragma once

#include "developer/widgets/LabelButton.h"
#include "framework/TestFramework.h"

#include <gmock/gmock.h>

struct WindowsTest : testing::Test, TestFramework {
    WindowsTest() {
        const Folder faces("/usr/share/fonts/truetype", clock);
        fonts::registerFace(ButtonLook::MONOSPACE, faces.read("dejavu/DejaVuSansMono.ttf").value());
    }

    // The first of this name and class, wherever it stands.
    template <class Class = LabelButton>
    Class* find(const std::string& name, const Container* within = nullptr) {
        // Goes depth first: a child is tested before its own children, and those before its next
        // sibling. An object with the right name but another class does not match, yet is still
        // searched inside.
        for (const auto& child : (within ? *within : *stage).children()) {
            if (auto* found = dynamic_cast<Class*>(child.get()); found && child->name() == name)
                return found;
            if (const auto* inner = dynamic_cast<Container*>(child.get()))
                if (auto* found = find<Class>(name, inner))
                    return found;
        }
        return nullptr;
    }
    void click(const std::string& name) {
        // ASSERT_TRUE returns from click alone, so the calling test goes on after a missing
        // button.
        ASSERT_TRUE(find(name)) << name;
        stage.tap(*find(name));
    }
    std::string savedLog() {
        // Takes the first file whose name starts with log_, and gives an empty text when there is
        // none.
        for (const std::string& name : machine.storage.list())
            if (name.starts_with("log_"))
                return machine.storage.readText(name).value();
        return "";
    }
};
