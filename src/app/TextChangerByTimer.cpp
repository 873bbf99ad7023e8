/*
 * Collects numbered texts from the language data and passes them one by one to a callback at a
 * fixed interval. initialize() must come first, since it supplies the texts and the callback;
 * stop() and start() then pause and resume. showNext() uses up a working copy that is refilled
 * when it runs out.
 */
#include "app/TextChangerByTimer.h"

#include "core/Log.h"
#include "core/utils/ArrayUtil.h"
#include "core/utils/ObjectUtil.h"

void TextChangerByTimer::initialize(std::function<void(const std::string&)> show, const Json& language,
                                    const std::string& keyPrefix, double intervalSec) {
    constexpr int MOST_MISSING = 5; // numbers may be left out
    _texts.clear();
    // Gaps are counted over the whole run and not in a row: with texts 1 to 3 only, 0, 4, 5, 6 and
    // 7 are missing, and the search ends after 7.
    for (int number = 0, missing = 0; missing < MOST_MISSING; number++) {
        std::string text;
        for (const char* zero : {"", "0"})
            if (text.empty())
                text = ObjectUtil::toText(
                    ObjectUtil::getValueByKeys(language, {keyPrefix + zero + std::to_string(number)}));
        if (text.empty())
            missing++;
        else
            _texts.push_back(std::move(text));
    }
    if (_texts.empty()) {
        Log::warn(LOG, this, "(initialize) there are no texts that begin with:", keyPrefix);
        return;
    }
    _show = std::move(show);
    _interval = intervalSec;
    showNext();
    start();
}

void TextChangerByTimer::start() {
    // Without this a second start would leave two timers running.
    stop();
    if (!_texts.empty())
        _timer = _clock.repeat(_interval, [this] { showNext(); });
}

void TextChangerByTimer::stop() {
    _clock.cancel(std::exchange(_timer, 0));
}

void TextChangerByTimer::showNext() {
    if (_cycle.empty()) {
        _cycle = _texts;
        ArrayUtil::shuffled(_cycle);
    }
    std::string text = std::move(_cycle.back());
    _cycle.pop_back();
    _show(text);
}
