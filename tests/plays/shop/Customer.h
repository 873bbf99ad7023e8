// The robot on the map, with what it needs in the shop.
#pragma once

#include "app/Robot.h"
#include "framework/layouts/GUIView.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/texts/LanguageManager.h"
#include "platform/text/Text.h"
#include "shop/ShopController.h"

// The texts of a dialog that leave the window or show a key in place of words.
inline std::string flawsOf(const DisplayObject& part) {
    // Goes down the tree and gathers the flaws of the children before those of the part itself. An
    // invisible child is skipped with everything below it, so hidden texts may be as wide as they
    // like.
    std::string flaws;
    if (const auto* parts = dynamic_cast<const Container*>(&part))
        for (int index = 0; index < parts->count(); ++index)
            if (parts->at(index)->visible())
                flaws += flawsOf(*parts->at(index));
    const ResizeManager& window = *SystemManager::getInstance()->resizeManager();
    // Measured against the root, so that the place can be compared with the window at any depth.
    const Rect place = part.bounds(part.root());
    const bool isInside = place.x >= 0 && place.y >= 0 && place.x + place.width <= window.stageWidth() &&
                          place.y + place.height <= window.stageHeight();
    // Containers and pictures may stick out without being reported; the check is for texts. An
    // opening brace left in the words marks a key that was not replaced.
    if (const auto* text = dynamic_cast<const Text*>(&part))
        if (!isInside || text->text().find('{') != std::string::npos)
            flaws += part.name() + ": " + text->text() + "\n";
    return flaws;
}

// A Robot that is already on the map once it is constructed, with shortcuts for the topmost
// dialog, the shop and the save. The shortcuts for dialogs need one to be open.
struct Customer : Robot {
    Customer(const std::filesystem::path& folder, RobotSetup setup) : Robot(folder, std::move(setup)) {
        openMap();
    }
    Customer(const TemporaryFolder& folder, RobotSetup setup) : Customer(folder.path, std::move(setup)) {}

    ShopController& shop() { return *system().getController<ShopController>(); }
    // As if they had come with an answer of the game server.
    void hear(const Json& sections) {
        system().getController<ServerConnection>()->dispatchSections(sections);
    }

    void waitUntilFree() {
        // Half a second is added after the last dialog has gone, so that the map is at rest for
        // the next press.
        until("no dialog is open", [this] { return !dialogs().currentDialog(); });
        stage.wait(0.5);
    }

    // Of the topmost dialog.
    DisplayObject& part(const std::string& path) {
        // The casts to references throw if the dialog or the part is of another kind, so a wrong
        // path doesn't go unnoticed.
        return *dynamic_cast<GUIView&>(*dialogs().currentDialog()->viewObject()).getChildByPath(path);
    }
    std::string words(const std::string& path) { return dynamic_cast<Text&>(part(path)).text(); }
    std::string flawsInAnyLanguage() {
        LanguageManager& languages = *system().languageManager();
        // The language is remembered first and set again at the end, or the rest of the test would
        // go on in the last one of the list.
        const std::string own = languages.currentLanguageCode();
        std::string flaws;
        for (const std::string& language : AppConfig::languageCodeArray()) {
            languages.setCurrentLanguageCode(language);
            flaws += flawsOf(*dialogs().currentDialog()->viewObject());
        }
        languages.setCurrentLanguageCode(own);
        return flaws;
    }
    void tap(const std::string& path) {
        stage.tap(StageForTests::middle(part(path)));
        stage.wait(0.3);
    }
    void pay() {
        // The button of the rehearsed payment needs a moment to appear, and the goods need one to
        // arrive after it was pressed.
        stage.wait(0.7);
        press("BtnRehearsalBuy");
        stage.wait(1.5);
    }

    int boosters(int id) { return boostersIn(server().getOfflineSave(), id); }
    // Static, so that it works on any save, not just the robot's own. A save without the section
    // and a booster that isn't listed both give 0.
    static int boostersIn(const Json& save, int id) {
        for (const Json& stock : save.value("user_boosters", Json::array()))
            if (ObjectUtil::integer(stock, "booster_id") == id)
                return ObjectUtil::integer(stock, "amount");
        return 0;
    }
};
