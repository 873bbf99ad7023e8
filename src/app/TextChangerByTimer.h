// Shows the hints while the game starts: each once before any comes again, in a new order every time.
#pragma once

#include "platform/basics/Json.h"
#include "platform/motion/Clock.h"

#include <functional>
#include <string>
#include <vector>

class TextChangerByTimer {
public:
    static constexpr const char* LOG = "framework.preloader.text";

    explicit TextChangerByTimer(Clock& clock) : _clock(clock) {}
    ~TextChangerByTimer() { stop(); }

    // The texts "PREFIX0", "PREFIX1" and so on, or "PREFIX01". The first is shown at once.
    void initialize(std::function<void(const std::string& text)> show, const Json& language,
                    const std::string& keyPrefix, double intervalSec);
    void start();
    void stop();

private:
    void showNext();

    Clock& _clock;
    std::function<void(const std::string&)> _show;
    std::vector<std::string> _texts, _cycle;
    double _interval = 2;
    CallId _timer = 0;
};
