/*
 * Holds what the rows of a letter box share: the background, the icons for the kind of letter, the
 * button, the sender and the statistics. refreshData resets the view and sets the icons, then
 * passes the letters to the subclass through showLetters. A press goes through whenOnline to the
 * subclass's accept, which can call track to report what was received.
 */
#include "features/mail/MailItemBase.h"

#include "framework/widgets/ZButton.h"
#include "heroes/HeroTypes.h"
#include "hud/motion/DialogTweenHelper.h"
#include "player/PlayerController.h"
#include "services/Online.h"
#include "shop/ShopController.h"
#include "social/MailModel.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

MailItemBase::MailItemBase(const char* shownPart) : _shownPart(shownPart) {
    setViewClassName("CommonElements.ItemMail");
    viewOptions.isScale = false;
}

MailModel& MailItemBase::mailModel() {
    return *getModel<MailModel>();
}

void MailItemBase::assignView() {
    // The name given to the constructor must be one of these two; with another, both parts would
    // be hidden.
    for (const std::string_view name : {"OneLetter", "ManyLetters"})
        part(name).setVisible(name == _shownPart);
    _button = &attach<ZButton>("BtnMail").click([this] { whenOnline([this] { accept(); }); });
}

void MailItemBase::refreshData() {
    // Without data the row keeps its last look, which is why MailDialogBase hides such rows
    // itself.
    if (!viewObject() || !dataProvider())
        return;
    // Running tweens go first, or they would overwrite the values set below. The reset is needed
    // because a row and its view serve one letter after another.
    DialogTweenHelper::removeTweens(*viewObject());
    viewObject()->setPivot({});
    viewObject()->setScale(1);
    viewObject()->setAlpha(1);

    const MailType type = dataProvider()->mailType;
    // The colours alternate by place and not by letter: rows 0 and 2 are blue, row 1 is yellow.
    part("ItemMailBgBlue").setVisible(itemIndex % 2 == 0);
    part("ItemMailBgYellow").setVisible(itemIndex % 2 != 0);
    part("BtnHeartMail").setVisible(type == MailType::LIFE);
    part("BtnHeartAsk").setVisible(type == MailType::ASK_LIFE);
    part("BtnViralMail").setVisible(type == MailType::RESOURCE || type == MailType::ASK_RESOURCE);
    part("BtnMail.IconReply").setVisible(isAsking(type));
    part("BtnMail.IconCheckMail").setVisible(!isAsking(type));
    showLetters(*dataProvider());
}

const PlayerModel& MailItemBase::senderOf(const MailItemVO& mail) {
    const PlayerModel* user = getController<PlayerController>()->getUserByID(mail.userFromID);
    // A sender who is unknown, has no name or is literally called "null" is shown as the cat, just
    // like a letter that really comes from it.
    if (user && !user->firstName().empty() && user->firstName() != "null" && !mail.isFromCat())
        return *user;
    // The cat is filled anew on each such call, so its name follows the current language. The
    // returned reference points into this row and must not outlive it.
    _cat.updateSocialData({{"id", std::to_string(HeroTypes::CAT_ID)},
                           {"first_name", languageManager()->get(HeroTypes::CAT_NAME_TEXT)},
                           {"photo_big", HeroTypes::CAT_NAME}});
    return _cat;
}

void MailItemBase::track(const MailItemVO& mail, const Tracking& names) {
    StuffShopModel& shop = getController<ShopController>()->stuffShopModel();
    auto gift = [&](const char* type, const StuffItem& item) {
        // When the shop has no such item, nothing is reported.
        if (item)
            Statistics::trackGiftReceived(mail.userFromID, type, item->itemInfo, item->askCount);
    };
    // Requests are reported as messages with a fixed kind, gifts with the caller's name for them
    // and the matching shop item. Other kinds, GIFT among them, are not reported.
    switch (mail.mailType) {
    case MailType::ASK_LIFE:
        return Statistics::trackMessageReceived(mail.userFromID, "LIFE", names.id);
    case MailType::ASK_RESOURCE:
        return Statistics::trackMessageReceived(mail.userFromID, "ASK_FOR", names.id);
    case MailType::LIFE:
        return gift(names.life, shop.getLifeStuffItemVO());
    case MailType::TIME:
        return gift(names.time, shop.getAdditionalTimeStuffItemVO());
    case MailType::MOVES:
        return gift(names.moves, shop.getAdditionalMovesStuffItemVO());
    case MailType::RESOURCE:
        return gift(names.resource, shop.getViralResourceStuffItemVO());
    default:
        return;
    }
}
