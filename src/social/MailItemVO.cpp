/*
 * Reads letters from the server's records and works out what a group of them needs for display and
 * acceptance. A lifetime comes in as seconds left and is kept as a moment, so the remaining time
 * can be worked out whenever it is asked for. A record that can't be read is logged and left out,
 * and the others keep their order.
 */
#include "social/MailItemVO.h"

#include "core/Log.h"
#include "core/utils/ObjectUtil.h"
#include "server/Timestamp.h"

#include <algorithm>
#include <nlohmann/json.hpp>

std::optional<MailItemVO> MailItemVO::read(const Json& record) {
    JsonReader reader(record, "a letter");
    reader.acceptLooseNumbers(); // some servers count fractions of a second
    MailItemVO mail;
    mail.id = reader.longInteger("id");
    mail.mailType = static_cast<MailType>(reader.integer("type"));
    mail.userFromID = reader.text("user_from", "");
    mail.requestID = reader.text("soc_request_id", "");
    mail.backReward = reader.integer("back_reward", 0) == 1;
    // A date that is not a number leaves 0 here instead of spoiling the letter.
    if (ObjectUtil::valueOf(record, "date").is_number())
        mail.sendDate = reader.longInteger("date");
    // At server time 1000, a lifetime of 60 gives 1060. Without one, the end lies at the largest
    // moment there is.
    mail.expires = reader.has("lifetime") ? Timestamp::time() + reader.integer("lifetime")
                                          : std::numeric_limits<int64_t>::max();
    if (!reader.ok())
        Log::warn(LOG, TypeKey::of<MailItemVO>(), reader.problem());
    else if (mail.userFromID.empty())
        Log::warn(LOG, TypeKey::of<MailItemVO>(), "user", mail.userFromID, "not found");
    else
        return mail;
    return {};
}

std::vector<MailItemVO> MailItemVO::readAll(const Json& list) {
    std::vector<MailItemVO> mails;
    for (const Json& record : list)
        if (auto mail = read(record))
            mails.push_back(std::move(*mail));
    return mails;
}

int MailItemVO::lifetime() const {
    return Timestamp::secondsUntil(expires);
}

// The letter that ends first decides: 300 and 40 seconds give 40. An empty group gives FOR_EVER.
int UpdatedMailItemVO::minLifetime() const {
    int seconds = MailItemVO::FOR_EVER;
    for (const MailItemVO& mail : list)
        seconds = std::min(seconds, mail.lifetime());
    return seconds;
}

std::vector<int64_t> UpdatedMailItemVO::mailIDArray() const {
    std::vector<int64_t> ids;
    for (const MailItemVO& mail : list)
        ids.push_back(mail.id);
    return ids;
}

// May be shorter than mailIDArray(), so the two must not be matched by position.
std::vector<std::string> UpdatedMailItemVO::requestUserIDArray() const {
    std::vector<std::string> ids;
    for (const MailItemVO& mail : list)
        if (mail.isRequest())
            ids.push_back(mail.userFromID);
    return ids;
}
