#include "social/MailItemVO.h"

#include "core/Log.h"
#include "server/Timestamp.h"

#include <algorithm>

std::optional<MailItemVO> MailItemVO::read(const Json& record) {
    JsonReader reader(record, "a letter");
    MailItemVO mail;
    mail.id = reader.longInteger("id");
    mail.mailType = static_cast<MailType>(reader.integer("type"));
    mail.userFromID = reader.text("user_from", "");
    mail.requestID = reader.text("soc_request_id", "");
    mail.backReward = reader.integer("back_reward", 0) == 1;
    mail.expires = Timestamp::time() + reader.integer("lifetime", 0);
    if (reader.ok() && mail.userFromID.empty())
        reader.refuse("user_from", "a sender");
    if (reader.ok())
        return mail;
    Log::warn(LOG, reader.problem());
    return {};
}

int MailItemVO::lifetime() const {
    return static_cast<int>(std::max<int64_t>(expires - Timestamp::time(), 0));
}

int MailGroup::minLifetime() const {
    int seconds = std::numeric_limits<int>::max();
    for (const MailItemVO& mail : list)
        seconds = std::min(seconds, mail.lifetime());
    return seconds;
}

std::vector<int64_t> MailGroup::mailIDs() const {
    std::vector<int64_t> ids;
    for (const MailItemVO& mail : list)
        ids.push_back(mail.id);
    return ids;
}

std::vector<std::string> MailGroup::requestUserIDs() const {
    std::vector<std::string> ids;
    for (const MailItemVO& mail : list)
        if (mail.isRequest())
            ids.push_back(mail.userFromID);
    return ids;
}
