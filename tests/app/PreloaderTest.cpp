/*
 * Checks the pieces of the loading screen one at a time, without starting the whole game: the sum
 * of the progress, the hints that take turns, the end of the view and the frame rate. Time passes
 * only when a test advances its clock or lets its stage wait, so limits such as two seconds can be
 * tested closely. Where a hint has to come from a server, the request begins first and settle()
 * then brings the answer.
 */
#include "app/FPSCounter.h"
#include "app/LoaderHints.h"
#include "app/PreloadPart.h"
#include "app/PreloaderView.h"
#include "app/TextChangerByTimer.h"
#include "core/TestCore.h"
#include "core/config/AppConfig.h"
#include "platform/display/Texture.h"
#include "tools/StageForTests.h"
#include "tools/TestServer.h"

#include <nlohmann/json.hpp>
#include <set>

TEST(PreloadParts, AddUpByTheirWeight) {
    TestCore core;
    LoggedLines& logged = core.logged;
    PreloadPart::createOrUpdatePreloadPart("preloader", 10);
    PreloadPart::setPreloadPartProgress("preloader", 1);
    PreloadPart::createOrUpdatePreloadPart("preloader", 20);
    PreloadPart::createOrUpdatePreloadPart("assets", 50);
    PreloadPart::setPreloadPartProgress("assets", 0.5);
    // The finished part counts with its new weight and the other by half: 20 * 1 + 50 * 0.5 = 45.
    EXPECT_EQ(PreloadPart::totalPercent(), 45) << "a part that is done stays done when its weight changes";
    // A ratio that is no number and a part that nobody created are both refused: each logs one
    // error, and neither changes the total or creates a part.
    PreloadPart::setPreloadPartProgress("assets", std::nan(""));
    PreloadPart::setPreloadPartProgress("nobody", 1);
    EXPECT_EQ(PreloadPart::totalPercent(), 45);
    EXPECT_EQ(logged.count("[ERROR]"), 2);
    EXPECT_EQ(PreloadPart::find("nobody"), nullptr);
    EXPECT_EQ(PreloadPart::find("assets")->currentLoadingRatio(), 0.5);
}

TEST(Hints, ComeAllBeforeAnyComesAgain) {
    Clock clock;
    std::vector<std::string> shown;
    TextChangerByTimer hints(clock);
    // Numbers may have leading zeros and gaps, as 1, 02 and 4 show, but 12 lies too far behind the
    // others to be found. The last argument is the seconds between two hints.
    hints.initialize([&](const std::string& text) { shown.push_back(text); },
                     {{"hint_1", "a"}, {"hint_02", "b"}, {"hint_4", "c"}, {"hint_12", "too far away"}},
                     "hint_", 2);
    // One hint is shown at once and five follow, which makes six: two rounds of three. The order
    // within a round is left open, so each round is compared as a set.
    for (int i = 0; i < 5; i++)
        clock.advance(2);
    ASSERT_EQ(shown.size(), 6u);
    for (int round : {0, 3})
        EXPECT_EQ(std::set(shown.begin() + round, shown.begin() + round + 3),
                  (std::set<std::string>{"a", "b", "c"}));
}

TEST(Hints, ThatComeAfterTheViewHasGoneAreForgotten) {
    TestCore core;
    TestServer server;
    server.answer("/en.json", {.body = R"({"help_in_loader_1": "Swap two gems"})"});
    AppConfig::initialize({{"lang_list", "en"}, {"lang_list_urls", {{"en", server.address("/en.json")}}}},
                          Json::object());
    for (const bool isTooLate : {false, true}) {
        std::string shown;
        LoaderHints hints(core.clock, std::make_shared<Json>(Json::object()));
        hints.showWith([&](const std::string& hint) { shown = hint; });
        hints.loadLanguage();
        // The request is already on its way here, so its answer comes in settle() after the stop,
        // and the text has to stay empty.
        if (isTooLate)
            hints.stop();
        core.settle();
        EXPECT_EQ(shown, isTooLate ? "" : "Swap two gems");
    }
}

TEST(PreloaderView, IsCompleteWhenBarAndGameAre) {
    TestCore core;
    StageForTests stage(320, 240);
    auto picture = Texture::fromBitmap(Bitmap(40, 30, 0x336699, 1));
    auto view = std::make_shared<PreloaderView>(*stage, picture, picture);
    stage->add(view);
    int completed = 0;
    Listener listener = view->on(PreloaderView::COMPLETE, [&] { completed++; });
    view->setPercent(100);
    stage.wait(1.9);
    // The game is ready after 1.9 seconds, before the bar is full, so nothing may be completed
    // yet. At 2.2 seconds both conditions hold.
    view->gameReady();
    EXPECT_EQ(completed, 0) << "the bar takes two seconds";
    stage.wait(0.3);
    EXPECT_GT(completed, 0);
}

TEST(FrameRate, IsTheMeanWithoutTheFirstMoment) {
    StageForTests stage(64, 48);
    FPSCounter counter(*stage);
    EXPECT_EQ(counter.fps(), 0);
    stage.wait(30);
    EXPECT_GE(counter.fps(), 55);
    EXPECT_LE(counter.fps(), 60);
}
