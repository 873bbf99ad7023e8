/*
 * Shows a single letter in its row and accepts it when the button is pressed. The base class calls
 * showLetters when the data is refreshed, and accept after a press once the player is online.
 * Accepting works on a copy of the letter: gifts are taken at once, while a letter that asks for
 * something is accepted only after the reply was sent.
 */
#include "features/mail/MailItem.h"

#include "core/Log.h"
#include "framework/widgets/ZButton.h"
#include "hud/friends/FriendFace.h"
#include "player/PlayerController.h"
#include "social/MailModel.h"

namespace {

struct LetterTexts {
    MailType type;
    const char *title, *description;
};
// Letters of all other kinds bring help with a level.
constexpr LetterTexts LETTER_TEXTS[] = {
    {MailType::LIFE, "life_recieved", "life_recieved_single"},
    {MailType::GIFT, "gift_recieved", "gift_recieved_single"},
    {MailType::ASK_LIFE, "friend_ask", "life_asked_desc_single"},
    {MailType::ASK_RESOURCE, "friend_ask", "resources_asked_desc_single"},
    {MailType::RESOURCE, "resources_recieved", "post_send_gift_0"},
};

}

void MailItem::assignView() {
    Log::info(MailModel::LOG, this, "(initialize) MailItem");
    MailItemBase::assignView();
    _face = &attach<FriendFace>("OneLetter.AvatarFriendMail");
    part("BtnCointMail").setVisible(false);
}

void MailItem::unassignView() {
    Log::info(MailModel::LOG, this, "(dispose) MailItem");
}

void MailItem::showLetters(const UpdatedMailItemVO& letters) {
    // The list must not be empty. MailDialog keeps to this by putting exactly one letter into each
    // row's data.
    const MailItemVO& mail = letters.list.front();
    const PlayerModel& sender = senderOf(mail);
    // Needed for the button at the end: with 4 of 5 lives a LIFE letter can be accepted, with 5 of
    // 5 it cannot.
    const MePlayerModel& me = getController<PlayerController>()->mePlayerModel();
    _face->show(&sender);
    // TIME and MOVES have no entry in the table, so the search reaches its end and they get the
    // texts about a level, with the player's own level filled in.
    if (const auto* texts = std::ranges::find(LETTER_TEXTS, mail.mailType, &LetterTexts::type);
        texts != std::end(LETTER_TEXTS)) {
        translate("OneLetter.txt1", texts->title, {sender.firstName()});
        translate("OneLetter.txt2", texts->description,
                  {sender.firstName(), languageManager()->get("tab_resources")});
    } else {
        translate("OneLetter.txt1", "jammed_accept_title");
        translate("OneLetter.txt2", "jammed_accept", {me.level()});
    }
    // A life that there is no room for can wait.
    _button->setEnabled(mail.mailType != MailType::LIFE || me.lifeCount() < me.maxLifeCount());
}

// Whoever has asked for something hears first that it is on its way. The row may be gone by then.
void MailItem::accept() {
    // A copy, because the row may be given another letter, or none, before the reply has been
    // sent.
    const MailItemVO mail = dataProvider()->list.front();
    // Captures the letter and not the row, so it can still run when the row is gone.
    auto acceptNow = [mail] {
        mailModel().acceptMail(mail.id);
        if (!mail.isFake())
            track(mail, {"life", "time", "moves", "resource", mail.requestID});
    };
    _button->setEnabled(false); // a second press would send the friend a second request
    if (!isAsking(mail.mailType))
        return acceptNow();
    const std::string message =
        languageManager()->get(mail.mailType == MailType::ASK_LIFE ? "post_send_life" : "post_send_coin",
                               {senderOf(mail).firstName()});
    // Only the failure part touches the button, so only that part is bound to the view.
    mailModel().sendMultipleRequests({mail.userFromID}, message, [acceptNow, failed = forView([this] {
                                                                                 _button->setEnabled(true);
                                                                             })](bool isSent) mutable {
        // A failed reply leaves the letter unaccepted and enables the button again, so the player
        // can retry.
        if (isSent)
            acceptNow();
        else
            failed();
    });
}
