/*
 * Sends requests to friends through the network and reports them to the statistics. Invitations,
 * pleas for help and gifts differ only in the report they hand to sendRequest(), which runs it
 * when the answer comes.
 */
#include "attic/services/RequestController.h"

#include "services/social/Social.h"
#include "statistics/Statistics.h"

void RequestController::invite(const IDs& friendIDs, const std::string& message, Callback callback) {
    sendRequest(friendIDs, message, std::move(callback), [message](const SentRequest& request) {
        // An answer that names nobody as invited is not counted.
        if (request.invited && !request.invited->empty())
            Statistics::trackInviteSent(*request.invited, request.requestID.value_or(""), message);
    });
}

void RequestController::askHelp(const IDs& friendIDs, const std::string& message, std::string_view helpType,
                                Callback callback) {
    // Any other help type is reported as a single space. The texts are literals, so the report can
    // keep the bare pointer.
    const char* object = helpType == HELP_TYPE_LIVES   ? "LIFE"
                         : helpType == HELP_TYPE_MOVES ? "EXTRA_MOVE"
                                                       : " ";
    sendRequest(friendIDs, message, std::move(callback), [object](const SentRequest& request) {
        const std::string id = request.requestID.value_or("");
        // A missing id and an empty one both end up as the same placeholder.
        Statistics::trackAskFor(request.sent, object, id.empty() ? "!soc_request_id[RC]" : id);
    });
}

void RequestController::sendGift(const IDs& friendIDs, const std::string& message, const Gift& gift,
                                 Callback callback) {
    // The report names the friends who were asked for, not those in the answer.
    sendRequest(friendIDs, message, std::move(callback), [friendIDs, gift](const SentRequest&) {
        Statistics::trackSendGift(friendIDs, gift.type, gift.name, gift.amount);
    });
}

void RequestController::sendRequest(const IDs& friendIDs, const std::string& message, Callback callback,
                                    std::function<void(const SentRequest&)> report) {
    _social.friendsRequest(friendIDs, message, [callback, report](const Json& answer) {
        // An unreadable answer skips the report, but the callback still gets it as it came. The
        // report runs first.
        if (const auto request = SentRequest::read(answer); request && report)
            report(*request);
        if (callback)
            callback(answer);
    });
}
