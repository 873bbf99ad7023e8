/*
 * Plays a rewarded video as a placard with a countdown. show() waits for the service's delayed
 * answer, then reports failure or calls `opened` and puts up the placard. The timer, the close
 * button and the back key all finish in end(), which takes the placard down and reports the
 * outcome.
 */
#include "backstage/phone/RehearsalVideos.h"

#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "platform/text/Text.h"

namespace backstage {

RehearsalVideos::RehearsalVideos(Traffic& traffic, const Folder& content, std::string provider)
    : Service(traffic),
      _content(content),
      _provider(std::move(provider)) {}

RehearsalVideos::~RehearsalVideos() {
    Machine::current().clock.cancel(_countdown);
}

bool RehearsalVideos::available() const {
    return _isLoaded && !_traffic.isGone("video") && Machine::current().network.reachable();
}

void RehearsalVideos::show(std::function<void()> opened, std::function<void(VideoOutcome)> closed) {
    const auto open = [this, opened, closed](Fault::Kind fault) {
        // While a placard stands, a second show() fails without touching `_closed`, which still
        // belongs to the first.
        if (fault == Fault::FAILING || fault == Fault::NONSENSE || _placard || !Stage::current())
            return closed(VideoOutcome::FAILED);
        _closed = closed;
        opened();
        if (fault == Fault::CANCELLED)
            end(VideoOutcome::CLOSED_EARLY);
        else
            showPlacard();
    };
    answerLater("video", {{"provider", _provider}}, _opening.guard(open));
}

void RehearsalVideos::showPlacard() {
    constexpr int SECONDS = 3;
    auto close = [this] { end(VideoOutcome::CLOSED_EARLY); };
    _placard = std::make_unique<Sheet>(*Stage::current(), _content, "video", close);
    auto sentence = [](int left) { return Sheet::translate("rehearsal_video_text", std::to_string(left)); };
    _placard->addTitle({170, 44, 660, 96}, Sheet::translate("rehearsal_video_title"));
    Text& text = _placard->addSentence({110, 540, 780, 120}, sentence(SECONDS));
    _placard->addButton("BtnRehearsalClose", "no", {500, 735}, Sheet::translate("rehearsal_close"), close);
    // Counts down from three: the first two ticks write 2 and 1, the third reaches 0 and ends as
    // watched. `text` belongs to the placard, so the timer must not outlive it.
    _countdown = Machine::current().clock.repeat(1, [this, &text, sentence, left = SECONDS]() mutable {
        if (--left > 0)
            text.setText(sentence(left));
        else
            end(VideoOutcome::WATCHED);
    });
}

void RehearsalVideos::end(VideoOutcome outcome) {
    // The timer goes before the placard whose text it writes. `_closed` is emptied before it is
    // called, so the callback may start the next video.
    Machine::current().clock.cancel(std::exchange(_countdown, 0));
    _placard.reset();
    std::exchange(_closed, nullptr)(outcome);
}

}
