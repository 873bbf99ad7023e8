/*
 * Gives a result dialog its list of friends' scores, requested for the level that the subclass
 * names, and a puppet of the activated hero. assignView() builds the list, while a subclass calls
 * showHero() itself once the view is there. The puppet appears only when its pack has loaded, and
 * unassignView() takes it away again.
 */
#include "features/results/ResultDialog.h"

#include "game/top/TopFriendsList.h"
#include "heroes/HeroesController.h"
#include "hud/Puppet.h"
#include "resource/ResourceManager.h"
#include "services/MobileController.h"

namespace {

struct HeroPuppet {
    const char *name, *pack, *puppet;
    float width; // of the frame that all its parts are drawn in
};
constexpr HeroPuppet PUPPETS[] = {{HeroTypes::CAT_NAME, "AnimPersAndSkill_1", "AnimPers_1", 460},
                                  {HeroTypes::GIRL_NAME, "AnimPersAndSkill_2", "AnimPers_2", 460},
                                  {HeroTypes::PIG_NAME, "AnimPersAndSkill_3", "AnimPers_3", 540}};
constexpr float FRAME_HEIGHT = 680;

// A name that is not in the table gets the first entry, so there is always a puppet to load.
const HeroPuppet& heroPuppet() {
    const std::string name =
        SystemManager::getInstance()->getController<HeroesController>()->getActivatedHero();
    for (const HeroPuppet& puppet : PUPPETS)
        if (name == puppet.name)
            return puppet;
    return PUPPETS[0];
}

}

Mobile& ResultDialog::mobile() {
    return getController<MobileController>()->mobile();
}

void ResultDialog::assignView() {
    _friends = componentManager()->createComponent<TopFriendsList>();
    attach(_friends);
    _friends->initialize(assetManager(), viewContainer());
    _friends->requestTop(level());
}

void ResultDialog::unassignView() {
    // The puppet goes before the pack that it was made from.
    if (auto hero = std::exchange(_hero, nullptr))
        hero->dispose();
    _heroPack = nullptr;
}

void ResultDialog::showHero(const char* move, int times) {
    const HeroPuppet& puppet = heroPuppet();
    _heroPack = resourceManager()->getAssetManagerByPackName(puppet.pack);
    // The captured reference stays valid through the loading, because it points into the constant
    // table PUPPETS.
    _heroPack->load(forView([this, &puppet, move, times] {
        if (!(_hero = makePuppet(*_heroPack, puppet.pack, puppet.puppet)))
            return;
        Container& stage = container("ContainerPers");
        const Rect room = stage.ownBounds();
        // The height decides the scale. In a room 340 high it is 0.5, so a frame 460 wide takes
        // 230 and starts 115 to the left of the room's centre.
        const float scale = room.height / FRAME_HEIGHT;
        stage.add(_hero->display());
        _hero->display()->setScale(scale);
        _hero->display()->setPosition({room.center().x - scale * puppet.width / 2, room.y});
        _hero->play(move, -1, -1, times);
        keep(_hero->on(Armature::COMPLETE, [this] { _hero->play("idle"); }));
    }));
}

void ResultDialog::centerDialog() {
    _friends->centerBeside(*guiView());
}
