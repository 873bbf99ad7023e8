#include "features/mail/MailItem.h"

#include "framework/widgets/ZButton.h"
#include "heroes/HeroTypes.h"
#include "hud/FriendFace.h"
#include "hud/Online.h"
#include "platform/text/Text.h"
#include "player/PlayerController.h"
#include "shop/ShopController.h"
#include "social/FriendsController.h"
#include "social/MailModel.h"
#include "statistics/Statistics.h"

#include <nlohmann/json.hpp>

namespace {

struct Kind {
    MailType type;
    const char *icon, *title, *thing;
};
constexpr Kind KINDS[] = {
    {MailType::LIFE, "BtnHeartMail", "life_recieved", "mail_life"},
    {MailType::ASK_LIFE, "BtnHeartAsk", "friend_ask", "mail_life"},
    {MailType::RESOURCE, "BtnViralMail", "resources_recieved", "mail_resource"},
    {MailType::ASK_RESOURCE, "BtnViralMail", "friend_ask", "mail_resource"},
    {MailType::GIFT, "BtnCointMail", "gift_recieved", "mail_gift"},
};
constexpr Kind HELP = {{}, "", "jammed_accept_title", "mail_gift"}; // on a hard level

const Kind& kindOf(MailType type) {
    const auto* kind = std::ranges::find(KINDS, type, &Kind::type);
    return kind == std::end(KINDS) ? HELP : *kind;
}

// "01 h 02 min", and "02 min 05 s" in the last hour.
std::string timeText(int seconds) {
    const LanguageManager& texts = *SystemManager::getInstance()->languageManager();
    auto part = [&](int value, const char* unit) {
        return (value < 10 ? "0" : "") + std::to_string(value) + texts.get(unit);
    };
    const int hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    if (seconds >= 3600)
        return part(hours, "hours_text_1") + " " + part(minutes, "minutes_text_1");
    return part(minutes, "minutes_text_1") + " " + part(seconds % 60, "seconds_text_1");
}

void track(const MailItemVO& mail) {
    StuffShopModel& shop = SystemManager::getInstance()->getController<ShopController>()->stuffShopModel();
    auto gift = [&](const char* type, const StuffItem& item) {
        if (item)
            Statistics::trackGiftReceived(mail.userFromID, type, item->itemInfo, item->askCount);
    };
    switch (mail.mailType) {
    case MailType::ASK_LIFE:
        return Statistics::trackMessageReceived(mail.userFromID, "LIFE", std::to_string(mail.id));
    case MailType::ASK_RESOURCE:
        return Statistics::trackMessageReceived(mail.userFromID, "ASK_FOR", std::to_string(mail.id));
    case MailType::LIFE:
        return gift("LIFE", shop.getLifeStuffItemVO());
    case MailType::TIME:
        return gift("TIME", shop.getAdditionalTimeStuffItemVO());
    case MailType::MOVES:
        return gift("MOVES", shop.getAdditionalMovesStuffItemVO());
    case MailType::RESOURCE:
        return gift("RESOURCE", shop.getViralResourceStuffItemVO());
    default:
        return;
    }
}

void acceptNow(const MailGroup& group, bool isSingle) {
    for (const MailItemVO& mail : group.list)
        if (!isSingle || !mail.isFake())
            track(mail);
    MailModel& mails = *SystemManager::getInstance()->getModel<MailModel>();
    if (isSingle)
        mails.acceptMail(group.list.front().id);
    else
        mails.acceptMultiplyMails(group.mailIDs(), true);
}

}

MailItem::MailItem() {
    setViewClassName("CommonElements.ItemMail");
    viewOptions.isScale = false;
}

void MailItem::assignView() {
    _face = &attach<FriendFace>("OneLetter.AvatarFriendMail");
    for (size_t face = 0; face < FACES; ++face)
        _faces[face] = &attach<FriendFace>("ManyLetters.Face_" + std::to_string(face + 1));
    _button = &attach<ZButton>("BtnMail").click([this] { accept(); });
}

void MailItem::refreshData() {
    if (!viewObject() || !dataProvider())
        return;
    part("ItemMailBgBlue").setVisible(itemIndex % 2 == 0);
    part("ItemMailBgYellow").setVisible(itemIndex % 2 != 0);
    showSenders();
    showKind();
    showTime();
}

void MailItem::showSenders() {
    _cat.updateSocialData({{"id", MailItemVO::CAT_ID},
                           {"first_name", languageManager()->get(HeroTypes::CAT_NAME_TEXT)},
                           {"photo_big", HeroTypes::CAT_NAME}});
    const std::vector<MailItemVO>& mails = dataProvider()->list;
    part("OneLetter").setVisible(mails.size() == 1);
    part("ManyLetters").setVisible(mails.size() > 1);
    _face->show(&senderOf(mails.front()));
    for (size_t face = 0; face < FACES; ++face)
        _faces[face]->show(face < mails.size() ? &senderOf(mails[face]) : nullptr);
    text(mails.size() == 1 ? "OneLetter.txt2" : "ManyLetters.txt").setText(sentence());
}

void MailItem::showKind() {
    const MailType type = dataProvider()->mailType;
    const Kind& kind = kindOf(type);
    for (const char* icon : {"BtnHeartMail", "BtnHeartAsk", "BtnViralMail", "BtnCointMail"})
        part(icon).setVisible(icon == std::string_view(kind.icon));
    part("BtnMail.IconReply").setVisible(isAsking(type));
    part("BtnMail.IconCheckMail").setVisible(!isAsking(type));
    translate("OneLetter.txt1", kind.title);

    // Where each letter lies alone, a life that there is no room for can wait.
    const MePlayerModel& me = getController<PlayerController>()->mePlayerModel();
    _button->setEnabled(!isSingle || type != MailType::LIFE || me.lifeCount() < me.maxLifeCount());
}

void MailItem::showTime() {
    if (viewObject() && dataProvider())
        text(dataProvider()->list.size() == 1 ? "OneLetter.tfTime" : "ManyLetters.tfTime")
            .setText(timeText(dataProvider()->minLifetime()));
}

const PlayerModel& MailItem::senderOf(const MailItemVO& mail) const {
    const PlayerModel* user = getController<PlayerController>()->getUserByID(mail.userFromID);
    const bool isKnown = user && !user->firstName().empty() && user->firstName() != "null";
    return isKnown && mail.userFromID != MailItemVO::CAT_ID ? *user : _cat;
}

std::string MailItem::sentence() const {
    const MailGroup& group = *dataProvider();
    const LanguageManager& texts = *languageManager();
    if (isSingle && &kindOf(group.mailType) == &HELP)
        return texts.get("jammed_accept", {getController<PlayerController>()->mePlayerModel().level()});
    const std::string name = senderOf(group.list.front()).firstName();
    const std::string thing = texts.get(kindOf(group.mailType).thing);
    const int others = static_cast<int>(group.list.size()) - 1;
    if (others == 0)
        return texts.get(
            "mail_title_one",
            {name, texts.get(isAsking(group.mailType) ? "mail_friend_asked_one" : "mail_friend_gifted_one"),
             thing});
    return texts.get("mail_title_many",
                     {name, others, texts.getPluralForm(others, texts.get("mail_friends")),
                      texts.get(isAsking(group.mailType) ? "mail_friend_asked" : "mail_friend_gifted"),
                      thing});
}

// Whoever wants something back hears first that it is on its way.
void MailItem::accept() {
    whenOnline(forView([this] {
        _button->setEnabled(false);
        const MailGroup& group = *dataProvider();
        const std::vector<std::string> users = usersToAnswer();
        if (users.empty())
            return acceptNow(group, isSingle);
        // The phone may be turned before the answer comes.
        getController<FriendsController>()->tell(
            group.mailType == MailType::ASK_LIFE ? RequestType::LIFE : RequestType::RESOURCE, users,
            [group, isSingle = isSingle, failed = forView([this] { refreshData(); })](bool isSent) mutable {
                if (isSent)
                    acceptNow(group, isSingle);
                else
                    failed();
            });
    }));
}

std::vector<std::string> MailItem::usersToAnswer() const {
    const MailGroup& group = *dataProvider();
    if (!isSingle)
        return group.requestUserIDs();
    return isAsking(group.mailType) ? std::vector{group.list.front().userFromID} : std::vector<std::string>();
}
