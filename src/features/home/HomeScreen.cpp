#include "features/home/HomeScreen.h"

#include "features/home/BaseHero.h"
#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/dialogs/ScreenManager.h"
#include "framework/layouts/ResizeManager.h"
#include "framework/widgets/ZButton.h"
#include "game/GameModel.h"
#include "game/tutorial/HeroLevelUpTutorial.h"
#include "heroes/HeroTypes.h"
#include "heroes/HeroesModel.h"
#include "heroes/ResourcesModel.h"
#include "hud/panels/CornerButtons.h"
#include "hud/panels/TopPanel.h"
#include "platform/display/Image.h"
#include "resource/ConstantsAsset.h"
#include "resource/ResourceManager.h"
#include "services/BackKey.h"
#include "services/CurrentMobile.h"

HomeScreen::HomeScreen() {
    setViewClassNames("ScreenHomelocation.ScreenHomelocationV", "ScreenHomelocation.ScreenHomelocationH",
                      "ScreenHomelocation");
}

std::string HomeScreen::roomPackName() const {
    return resizeManager()->isPortraitOrientation() ? "BgHomelocationV" : "BgHomelocationH";
}

std::vector<std::string> HomeScreen::additionalPackNames() {
    return {roomPackName(),
            ConstantsAsset::COMMON_ELEMENTS,
            "HeroSkins",
            ConstantsAsset::TUTORIAL,
            ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::CAT],
            ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::GIRL],
            ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::PIGS]};
}

// The heroes may have learnt something on another phone. The server is asked while the screen loads.
void HomeScreen::beginShowing() {
    getModel<HeroesModel>()->updateFromServerHeroes();
    getModel<ResourcesModel>()->updateFromServerResources();
}

void HomeScreen::assignView() {
    dialogManager()->hide<SisterGameStrip>(true);
    // A browser shows the pack's whole layout, in which the phone's two drawings are parts as well.
    for (const char* drawing : {"ScreenHomelocationV", "ScreenHomelocationH"})
        if (const auto part = displayContainer()->find(drawing))
            part->removeFromParent(true);

    // Both rooms have a picture of this name, and the phone may just have been turned.
    _roomPack = resourceManager()->getAssetManagerByPackName(roomPackName());
    _roomPack->load(forView([this] {
        if ((_room = _roomPack->getImage("Bg")))
            container("ContainerBgHomelocation").add(_room);
        placeParts();
    }));
    int place = 0;
    for (int hero : {HeroTypes::CAT_ID, HeroTypes::PIG_ID, HeroTypes::GIRL_ID}) {
        _figures.push_back(makeComponent<BaseHero>(hero, assetManager()));
        attach(_figures.back())
            .setViewObject(getViewChildByPath("ItemPersAll.ItemPers_" + std::to_string(++place)));
    }
    attach<TopPanel>("TopPanelButtons");
    attach<CornerButtons>("SettingsButtons");
    keep(mobile().on(Mobile::MOBILE_AUTHORIZED, [] { getModel<HeroesModel>()->updateHero(); }));
    auto& back = attach<ZButton>("BtnBackHomelocation").click([this] { goToMap(); });
    back.setEnabled(!dialogManager()->currentDialog());
    keep(dialogManager()->on(DialogConstants::HIDE_COMPLETE, [&back] { back.setEnabled(true); }));
    keep(getController<BackKey>()->on(BackKey::PRESSED, [] { screenManager()->show(Lobby{}); }));
}

void HomeScreen::unassignView() {
    _figures.clear();
    _room = nullptr;
    _roomPack = nullptr;
}

// Panels and buttons keep to the corners of every window, and the heroes stand on its lower edge.
void HomeScreen::placeParts() {
    viewObject()->setScale(TopPanel::screenScale());
    Screen::placeParts();
    const Rect screen = resizeManager()->screenIn(*viewObject());
    const Point corner{screen.x, screen.y}, opposite{screen.right(), screen.bottom()};
    const auto shift = [this](const char* name, float x, float y) {
        part(name).setPosition(drawnPlace(name) + Point{x, y});
    };
    shift("TopPanelButtons", corner.x, corner.y);
    shift("SettingsButtons", corner.x, -corner.y);
    shift("BtnBackHomelocation", -corner.x, -corner.y);

    // The heroes fill the room already, so they don't grow with the buttons.
    DisplayObject& heroes = part("ItemPersAll");
    const Point drawnFloor{(corner.x + opposite.x) / 2, corner.y + opposite.y};
    heroes.setScale(resizeManager()->appScale() / TopPanel::screenScale());
    heroes.setPosition(Point{drawnFloor.x, opposite.y} +
                       (drawnPlace("ItemPersAll") - drawnFloor) * heroes.scaleX());

    if (!_room)
        return;
    const Rect room = _room->ownBounds();
    const float scale = std::max(screen.width / room.width, screen.height / room.height);
    _room->setScale(scale);
    _room->setPosition({screen.center().x - room.width * scale / 2, opposite.y - room.height * scale});
}

void HomeScreen::onShowComplete() {
    playMusic(AudioName::LOBBY_MUSIC);
    double pause = 0.3;
    for (const auto& hero : _figures)
        clock().call(pause += 0.4, forView([hero] { hero->greet(); }));
    HeroLevelUpTutorial::arrived(HeroLevelUpTutorial::HOME, *this);
}

// A player who came from an event goes back to the event's map.
void HomeScreen::goToMap() {
    if (getModel<IEventLocationModel>()->isInEventLocation())
        screenManager()->show(EventLocation{});
    else
        screenManager()->show(Lobby{});
}
