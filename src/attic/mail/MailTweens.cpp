/*
 * Chains of tweens for letters and their hearts, all on the system's clock. A step is started by
 * the one before it, through `next` or a callback, and the caller's callback hangs on the last
 * link. Where several objects move together, one of them carries the callback for all.
 */
#include "attic/mail/MailTweens.h"

#include "core/SystemManager.h"
#include "core/utils/DisplayTreeUtil.h"

namespace DialogTweenHelper {

namespace {

Clock& mainClock() {
    return SystemManager::getInstance()->clock();
}

void fade(const Target& target, Callback onComplete = {}) {
    tween(mainClock(), target, 0.165).to(ALPHA, 0).onComplete(std::move(onComplete));
}

// A null target is passed over, and its callback is not called. The squeeze goes to 0.9 itself,
// not to 0.9 of `scale`.
void squeeze(const Target& target, float scale, Callback onComplete = {}) {
    if (!target)
        return;
    auto back = std::make_shared<Tween>(target, 0.066);
    back->to(SCALE, scale).onComplete(std::move(onComplete));
    tween(mainClock(), target, 0.099).to(SCALE, 0.9f).next(back);
}

// With a scale of 1, the letter grows from 0.15 to 1.05, falls to 0.9 and settles at 1, which
// takes 0.33 seconds after the delay.
void showMail(const Target& mail, float scale, double delay, Callback onComplete) {
    auto grow = std::make_shared<Tween>(mail, 0.099), rest = std::make_shared<Tween>(mail, 0.099);
    grow->to(SCALE, scale - 0.1f).next(rest);
    rest->to(SCALE, scale).onComplete(std::move(onComplete));
    mail->setScale(0.15f);
    tween(mainClock(), mail, 0.132).delay(delay).to(SCALE, scale + 0.05f).to(ALPHA, 1).next(grow);
}

// It flies to the upper left corner of the screen, swinging.
void flyOff(const Target& heart, const Target& mail, const Callback& onComplete) {
    constexpr double SECONDS = 0.396;
    constexpr float SWING = -120 * float(SECONDS);
    const Point from = heart->position();
    const float corner = std::trunc(mail->toLocal({0, 0}).y);
    // The easing shapes the way to the corner, while the swing follows `part` directly and ends
    // 47.52 to the left. The bare pointer requires the heart to outlive the tween.
    auto fly = [=, heart = heart.get()](float part) {
        const auto way = static_cast<float>(eased(Ease::IN_OUT, part));
        const float swing = SWING * part;
        heart->setPosition(from + (Point{corner, corner} - from) * way + Point{swing, -std::sin(swing)});
    };
    auto burst = std::make_shared<Tween>(heart, 0.132);
    burst->to(SCALE, 1.75f).to(ALPHA, 0).onComplete([=] { fade(mail, onComplete); });
    tween(mainClock(), heart, SECONDS).to([] { return 0.0f; }, fly, 1).next(burst);
}

}

void showMails(const std::vector<Target>& mails, float scale, Callback onComplete) {
    constexpr double NEXT_SECONDS = 0.099;
    const auto isMoving = [](const Target& mail) {
        return !mail || SystemManager::getInstance()->clock().containsTarget(mail.get());
    };
    // A first letter that is null or still moving ends the call before anything changes, without a
    // callback.
    if (mails.empty() || isMoving(mails.front()))
        return;
    for (const Target& mail : mails)
        if (mail)
            mail->setAlpha(0);
    // The first letter's scale serves for all. It must be read before showMail sets that letter to
    // 0.15.
    if (scale == 0)
        scale = mails.front()->scaleX();
    double delay = 0;
    for (const Target& mail : mails) {
        if (isMoving(mail))
            return;
        PivotUtil::center(*mail);
        showMail(mail, scale, delay, mail == mails.back() ? onComplete : nullptr);
        delay += NEXT_SECONDS;
    }
}

// Equal durations let the last letter report for all. An empty list calls nothing back, so the
// caller must handle it.
void animateMoveMails(const std::vector<Target>& mails, float distance, Callback onComplete) {
    for (const Target& mail : mails)
        tween(mainClock(), mail, 0.43, Ease::IN_OUT)
            .to(Y, mail->y() - distance)
            .onComplete(mail == mails.back() ? onComplete : nullptr);
}

void animateSendMailHeart(const Target& heart, Point place, const Target& mail, Callback onComplete) {
    constexpr double SECONDS = 0.69;
    // The angle runs from 0.1 to 4.24 radians, about two thirds of a turn.
    constexpr float FIRST_ANGLE = 0.1f, LAST_ANGLE = FIRST_ANGLE + 6 * float(SECONDS);
    const Point radius{heart->width() / 2, heart->height() / 2};
    const Point middle = heart->position() + Point{-radius.x, radius.y} * 0.5f;
    auto circle = [=, heart = heart.get()](float angle) {
        heart->setPosition(middle + Point{-std::cos(angle) * radius.x, std::sin(angle) * radius.y});
    };
    auto fly = std::make_shared<Tween>(heart, SECONDS);
    // The callback comes as the fades begin, not when they end.
    fly->to(X, place.x).to(Y, place.y).onComplete([=] {
        fade(mail);
        fade(heart);
        if (onComplete)
            onComplete();
    });
    tween(mainClock(), heart, SECONDS).to([] { return FIRST_ANGLE; }, circle, LAST_ANGLE).next(fly);
}

// The envelope and its flap may be null, but the heart may not, as its scale is read first. From
// squeeze to faded letter it takes 0.165 + 0.396 + 0.132 + 0.165 = 0.858 seconds.
void animateAcceptMailHeart(const Target& heart, const Target& envelop, const Target& envelopPart,
                            const Target& mail, Callback onComplete) {
    const float scale = heart->scaleX();
    squeeze(heart, scale, [=] { flyOff(heart, mail, onComplete); });
    squeeze(envelop, scale);
    squeeze(envelopPart, scale);
}

}
