// The framework with the game's own drawings, faces and words, as they were built.
//
//     RealContent game(1024, 768);
//     auto view = game.build("PopupsPack_1.PopupVictory");
#pragma once

#include "core/config/URLConfig.h"
#include "framework/TestFramework.h"
#include "framework/layouts/GUIView.h"
#include "framework/texts/FontProvider.h"
#include "framework/texts/LanguageManager.h"
#include "tools/DecodedAssets.h"

struct RealContent : TestFramework {
    RealContent(int width, int height) : TestFramework(width, height) {
        DecodedAssets::use();
        std::filesystem::remove(folder.path / "install");
        std::filesystem::create_directory_symlink(std::filesystem::absolute("build/content/install"),
                                                  folder.path / "install");
        FontProvider::registerBitmapFonts();
        FontProvider::registerEmbedFonts();
        resources().loadRootPathURL = URLConfig::loadRootPathURL();
        resources().preload();
        for (int frame = 0; frame < 10; ++frame) { // each step of the preloading has a frame of its own
            settle();
            stage.wait(1.0 / 60);
        }
        logged.lines.clear(); // there is no configuration here
    }

    // With everything that drawings share beneath it.
    Pack load(const std::string& name) {
        Pack pack = resources().getAssetManagerByPackName(name, {"CommonElements", "CommonElementsBox"});
        pack->load();
        for (int step = 0; step < 1000 && !(pack->isLoaded() && pack->isAllChildrenLoaded()); ++step) {
            settle();
            stage.wait(1.0 / 60);
        }
        EXPECT_TRUE(pack->isLoaded()) << name;
        return _packs.emplace_back(pack);
    }

    // In the middle of the screen, as dialogs stand.
    std::shared_ptr<GUIView> build(const std::string& name) {
        auto view = GUIView::create(load(name.substr(0, name.find('.'))), name);
        if (!view)
            return nullptr;
        systemManager.screensLayer()->add(view);
        view->setPosition((Point{stage->stageWidth(), stage->stageHeight()} - view->size()) * 0.5f);
        return view;
    }

private:
    std::vector<Pack> _packs; // loaded once
};
