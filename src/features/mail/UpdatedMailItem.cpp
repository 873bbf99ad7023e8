/*
 * Draws one group of letters as a row and accepts the whole group with one press. showLetters()
 * fills in the faces, the title and the time, and a timer then calls showTime() every second. Both
 * the faces and the title rest on sendersOf(), so they agree on who counts as a sender. accept()
 * may first have to send something back, and accepts the letters only after that has succeeded.
 */
#include "features/mail/UpdatedMailItem.h"

#include "framework/widgets/ZButton.h"
#include "hud/friends/FriendFace.h"
#include "platform/text/Text.h"

static const char* kindWord(MailType type) {
    if (type == MailType::LIFE || type == MailType::ASK_LIFE)
        return "mail_life";
    return type == MailType::RESOURCE || type == MailType::ASK_RESOURCE ? "mail_resource" : "mail_gift";
}

void UpdatedMailItem::assignView() {
    MailItemBase::assignView();
    // The drawing numbers its faces from 1, so _faces[0] is "Face_1".
    for (size_t face = 0; face < _faces.size(); ++face)
        _faces[face] = &attach<FriendFace>("ManyLetters.ContainerPers.Face_" + std::to_string(face + 1));
    keep(systemManager()->on(SystemManager::TIMER_EVERY_SECOND, [this] { showTime(); }));
}

// Senders are told apart by address, not by name, and keep the order of their first letter. Three
// letters from A, B and A give A and B.
std::vector<const PlayerModel*> UpdatedMailItem::sendersOf(const UpdatedMailItemVO& letters) {
    std::vector<const PlayerModel*> senders;
    for (const MailItemVO& mail : letters.list)
        if (const PlayerModel* sender = &senderOf(mail); std::ranges::count(senders, sender) == 0)
            senders.push_back(sender);
    return senders;
}

void UpdatedMailItem::showLetters(const UpdatedMailItemVO& letters) {
    const std::vector<const PlayerModel*> senders = sendersOf(letters);
    // Faces beyond the last sender get null, so a row that is used again does not keep the faces
    // of its former group.
    for (size_t face = 0; face < _faces.size(); ++face)
        _faces[face]->show(face < senders.size() ? senders[face] : nullptr);
    text("ManyLetters.txt").setText(title(letters));
    part("BtnCointMail").setVisible(letters.mailType == MailType::GIFT);
    _button->setEnabled(true);
    showTime();
}

// The two largest parts: "02 d 03 h", "01 h 02 min" or "02 min 05 s".
void UpdatedMailItem::showTime() {
    // The timer also ticks while the row has no data.
    if (!dataProvider())
        return;
    constexpr int MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    const auto part = [](int value, const char* unit) {
        return (value < 10 ? "0" : "") + std::to_string(value) + languageManager()->get(unit);
    };
    // 93784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds, of which days and hours are
    // shown. The remainders by 24 and 60 keep each part below the next larger unit.
    const int seconds = dataProvider()->minLifetime();
    const std::string hours = part(seconds / HOUR % 24, "hours_text_1"),
                      minutes = part(seconds / MINUTE % 60, "minutes_text_1");
    std::string time = minutes + " " + part(seconds % MINUTE, "seconds_text_1");
    // This must be asked before the comparisons, or the mark for no end would be shown as a length
    // of time.
    if (seconds == MailItemVO::FOR_EVER)
        time.clear();
    else if (seconds >= DAY)
        time = part(seconds / DAY, "days_text_1") + " " + hours;
    else if (seconds >= HOUR)
        time = hours + " " + minutes;
    text("ManyLetters.tfTime").setText(time);
}

// The group must hold at least one letter, as the first sender gives the name.
std::string UpdatedMailItem::title(const UpdatedMailItemVO& letters) {
    const LanguageManager& texts = *languageManager();
    const std::vector<const PlayerModel*> senders = sendersOf(letters);
    const std::string name = senders.front()->firstName(), thing = texts.get(kindWord(letters.mailType));
    const bool asks = isAsking(letters.mailType);
    const int others = static_cast<int>(senders.size()) - 1;
    if (others == 0)
        return texts.get("mail_title_one",
                         {name, texts.get(asks ? "mail_friend_asked_one" : "mail_friend_gifted_one"), thing});
    // The word for friends follows the number of the others: three senders are one name and 2
    // others, which takes "friend_2".
    const char* friends = others == 1 ? "friend_1" : others <= 4 ? "friend_2" : "friend_3";
    return texts.get("mail_title_many",
                     {name, others, texts.get(friends),
                      texts.get(asks ? "mail_friend_asked" : "mail_friend_gifted"), thing});
}

// Whoever gets something back hears first that it is on its way. The row may be gone by then.
void UpdatedMailItem::accept() {
    // A copy, because the answer may come when the row has other data or none. acceptNow uses
    // nothing of the row, so the letters are accepted even if it is gone; only the failure
    // callback, which touches the button, is tied to the view.
    const UpdatedMailItemVO letters = *dataProvider();
    auto acceptNow = [letters] {
        mailModel().acceptMultiplyMails(letters.mailIDArray(), true);
        for (const MailItemVO& mail : letters.list)
            track(mail, {"LIFE", "TIME", "MOVES", "RESOURCE", std::to_string(mail.id)});
    };
    _button->setEnabled(false);
    if (letters.requestUserIDArray().empty())
        return acceptNow();
    mailModel().sendMultipleRequests(
        letters.requestUserIDArray(),
        languageManager()->get(letters.mailType == MailType::ASK_LIFE ? "post_send_life" : "post_send_coin"),
        [acceptNow, failed = forView([this] { _button->setEnabled(true); })](bool isSent) mutable {
            if (isSent)
                acceptNow();
            else
                failed();
        });
}
