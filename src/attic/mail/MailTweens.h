// How letters come and go.
#pragma once

#include "hud/motion/DialogTweenHelper.h"

namespace DialogTweenHelper {

// Letters come one after another, grow to `scale` (0: their own) and then call back.
void showMails(const std::vector<Target>& mails, float scale, Callback onComplete = {});
void animateMoveMails(const std::vector<Target>& mails, float distance, Callback onComplete = {}); // up
// The heart of a letter circles and flies to a place; the letter fades.
void animateSendMailHeart(const Target& heart, Point place, const Target& mail, Callback onComplete = {});
// The heart, the envelope and its flap are squeezed, the heart flies off and bursts, and the letter fades.
void animateAcceptMailHeart(const Target& heart, const Target& envelop, const Target& envelopPart,
                            const Target& mail, Callback onComplete = {});

}
