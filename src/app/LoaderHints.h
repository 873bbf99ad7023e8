// The hints of the progress view, in the player's language. They come when the language has arrived and the
// view is there; the start waits for neither.
#pragma once

#include "app/TextChangerByTimer.h"
#include "core/net/URLRequester.h"

#include <memory>

class LoaderHints {
public:
    static constexpr const char* LOG = "framework.preloader";

    LoaderHints(Clock& clock, std::shared_ptr<const Json> launchParameters);

    void loadLanguage(); // once the configuration tells where it is
    void showWith(std::function<void(const std::string& hint)> show);
    void stop(); // for good

private:
    void take(std::string_view language);
    void start();

    std::shared_ptr<const Json> _launchParameters, _language;
    std::function<void(const std::string&)> _show;
    URLRequester _requester;
    TextChangerByTimer _changer;
};
