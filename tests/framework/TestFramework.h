// The framework on a stage without a screen, with packs that are written in the test.
#pragma once

#include "core/SystemManager.h"
#include "core/TestCore.h"
#include "framework/Managers.h"
#include "framework/dialogs/Dialog.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/Screen.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/dialogs/SpinnerManager.h"
#include "framework/layouts/ResizeManager.h"
#include "platform/basics/Json.h"
#include "platform/display/Texture.h"
#include "resource/ResourceManager.h"
#include "tools/StageForTests.h"

#include <nlohmann/json.hpp>

// Stand in for what a test doesn't look into. Both need the pack "Plain".
template <class Shown> struct EmptyScreen : ScreenFor<Shown> {
    EmptyScreen() { this->setViewClassName("Plain"); }
};
template <class Shown, int LEVEL = 0> struct EmptyDialog : DialogFor<Shown> {
    EmptyDialog() { this->setViewClassName("Plain"); }
    int displayLevel() const override { return LEVEL; }
};

struct TestFramework : TestCore {
    explicit TestFramework(int width = 1024, int height = 768, bool isHD = true) : stage(width, height) {
        machine.phone.facts.screenWidth = machine.phone.facts.screenHeight = isHD ? 1536 : 768;
        machine.phone.facts.screenDpi = 132;
        Device::initialize();
        stage->clock().add({&clock, [](Animated*) {}}); // files and frames take the same time
        addManagers(systemManager);
        systemManager.initialize();
    }

    // A pack that stays loaded, with this layout in it.
    Pack addPack(const std::string& name, const char* layout) {
        resources().setUndisposablePacks({name});
        Pack pack = resources().getAssetManagerByPackName(name);
        pack->addObject(name, Json::parse(layout));
        pack->load();
        stage.wait(0.1);
        return pack;
    }

    static void addPicture(const Pack& pack, const std::string& name, int width, int height, Color color) {
        pack->addTexture(name, Texture::fromBitmap(Bitmap(width, height, color, 1)));
    }

    ResourceManager& resources() { return *systemManager.resourceManager(); }
    DialogManager& dialogs() { return *systemManager.dialogManager(); }
    ScreenManager& screens() { return *systemManager.screenManager(); }
    SpinnerManager& spinners() { return *systemManager.spinnerManager(); }

    StageForTests stage;
    SystemManager systemManager{stage->clock(), &*stage};
};
