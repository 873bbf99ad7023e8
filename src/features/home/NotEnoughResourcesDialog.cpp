#include "features/home/NotEnoughResourcesDialog.h"

#include "framework/audio/AudioManager.h"
#include "framework/audio/SoundType.h"
#include "framework/dialogs/DialogManager.h"
#include "framework/layouts/Placement.h"
#include "framework/widgets/ZButton.h"
#include "heroes/HeroLook.h"
#include "hud/panels/MapInterfaces.h"
#include "platform/display/Image.h"
#include "platform/text/Text.h"
#include "player/DialogRequests.h"
#include "services/CurrentMobile.h"

void NotEnoughResourcesDialog::beginShowing() {
    _controller.setHero(arguments().heroID);
    _offer.sellAll([this] { return _controller.missing(); });
    keepForShowing(_controller.on(HeroSkillsDialogController::UPDATE_STATS, [this] { backToSkills(); }));
    keepForShowing(_controller.on(HeroSkillsDialogController::LEVEL_UP_HERO, [this] {
        audioManager()->playSound(AudioName::HERO_LEVELUP);
        hide();
    }));
}

void NotEnoughResourcesDialog::assignView() {
    _buy = &attach<ZButton>("BtnSkillUpMoney").click([this] { buy(); });
    _buy->setEnabled(!_controller.isBuying());
    attach<ZButton>("BtnAsk").click([this] { ask(); });
    attach<ZButton>("ButtonEnerSocial").click([] { mobile().socialLogIn("fb"); });

    offerLogin(!mobile().isInSocialNetwork());
    // Once it is bought, the price of the next level is nobody's business here.
    keep(_offer.on(Offer::CHANGE, [this] {
        if (_buy->enabled())
            showOffer();
    }));
    showOffer();
    part("BtnAsk").setVisible(_controller.viralResource().missing() > 0); // friends send only this one
    keep(mobile().on(Mobile::MOBILE_AUTHORIZED, [this] { connected(); }));
}

void NotEnoughResourcesDialog::showOffer() {
    part("BtnSkillUpMoney").setVisible(_offer.price() > 0);
    text("BtnSkillUpMoney.tfCoin").setText(_offer.priceText());
}

// The account has other heroes and resources than the guest. Whoever still lacks some is shown the way to
// friends.
void NotEnoughResourcesDialog::connected() {
    if (isHiding()) // the account lacks the hero
        return;
    if (_controller.hasEnough())
        return backToSkills();
    offerLogin(!mobile().isInSocialNetwork());
    _buy->setEnabled(!_controller.isBuying());
    _offer.renew();
    showMissing();
    part("BtnAsk").setVisible(mobile().isInSocialNetwork());
    placeParts();
}

void NotEnoughResourcesDialog::offerLogin(bool isOffered) {
    for (const char* name : {"SheetForGuests", "ButtonEnerSocial"})
        part(name).setVisible(isOffered);
    part("SheetTall").setVisible(!isOffered);
}

// What stands alone stands in the middle.
void NotEnoughResourcesDialog::placeParts() {
    DialogFor::placeParts();
    for (const auto& [name, neighbor] :
         {std::pair("BtnSkillUpMoney", "BtnAsk"), {"ResourcesNeed_1", "ResourcesNeed_2"}})
        part(name).setX(part(neighbor).visible() ? drawnPlace(name).x
                                                 : Placement::middleX(part(name), part("SheetTall")));
}

// Where there is more of the hero's own resource: what a login changes is told only to guests.
const char* NotEnoughResourcesDialog::heroResourceHint() const {
    const int resource = _controller.heroResource().id;
    const auto* chests = getModel<ITreasureChestModel>();
    const auto canGive = [&](bool isLoggedIn) { return chests && chests->canGive(resource, isLoggedIn); };
    const bool isGuest = !mobile().isInSocialNetwork();
    return canGive(!isGuest)          ? "main_resource_hint"
           : isGuest && canGive(true) ? "main_resource_hint_guest"
                                      : "main_resource_hint_event";
}

// One box for each resource that is short.
void NotEnoughResourcesDialog::showMissing() {
    const HeroLook& look = HeroLook::of(arguments().heroID);
    int boxes = 0;
    const auto showBox = [&](int missing, const char* picture, const char* titles, const char* hint) {
        if (missing == 0)
            return;
        const std::string box = "ResourcesNeed_" + std::to_string(++boxes);
        Placement::fill(container(box + ".ContainerResources"), assetManager()->getImage(picture));
        text(box + ".tfCount").setText("x" + std::to_string(missing));
        translate(box + ".tfResourcesTitle", languageManager()->getPluralForm(missing, titles));
        translate(box + ".txt", hint);
    };
    showBox(_controller.viralResource().missing(), "ImageResource_1",
            "viral_resource_one,viral_resource,viral_resource", "viral_resource_hint");
    showBox(_controller.heroResource().missing(), look.resource, look.resourceTextForms, heroResourceHint());
    part("ResourcesNeed_1").setVisible(boxes > 0);
    part("ResourcesNeed_2").setVisible(boxes > 1);
}

void NotEnoughResourcesDialog::updateTexts() {
    translate("tfTitle", "not_enough_resources");
    translate("BtnAsk.tfAsk", "ask_btn");
    translate("ButtonEnerSocial.tfEnter", "connect_btn");
    translate("BtnSkillUpMoney.tfSkillUpMoney", "buy_btn");
    showMissing();
}

// What the player does about it

void NotEnoughResourcesDialog::buy() {
    _buy->setEnabled(false);
    _controller.buySkillUp(_offer, forShowing([this] {
                               if (!viewObject())
                                   return;
                               _buy->setEnabled(true);
                               showOffer();
                           }));
}

// A guest has to be known to the friends first.
void NotEnoughResourcesDialog::ask() {
    if (!mobile().isInSocialNetwork()) {
        mobile().socialLogIn("fb");
        return;
    }
    hide();
    if (mobile().socialManager().isSocOfflineAndNoInitializing())
        return dialogManager()->showConnectionErrorDialogServer();
    dialogManager()->show(AskResources{.friendID = "", .next = HeroSkills{arguments().heroID}});
}

// When a level-up follows, this dialog goes at once, so that the skills' dialog is there to hear of it.
void NotEnoughResourcesDialog::backToSkills() {
    const HeroSkills skills{arguments().heroID};
    hide(_controller.hasEnough());
    dialogManager()->show(skills);
}
