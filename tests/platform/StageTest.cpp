#include "tools/StageForTests.h"

#include "platform/Image.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

std::shared_ptr<Quad> quad(Rect place, Color color = 0xffffff) {
    auto quad = std::make_shared<Quad>(place.width, place.height, color);
    quad->setPosition({place.x, place.y});
    return quad;
}

struct Heard {
    explicit Heard(DisplayObject& object, std::string name, std::vector<std::string>& words)
        : listener(object.on(DisplayObject::TOUCH, [&words, name](const Touch& touch) {
              static const char* const PHASES[] = {"hover", "began", "moved", "stationary", "ended"};
              words.push_back(name + " " + PHASES[int(touch.phase)] + (touch.cancelled ? " cancelled" : ""));
          })) {}
    Listener listener;
};

}

TEST(Stage, ShowsColoursInTheirPlaces) {
    StageForTests stage(320, 240);
    auto box = std::make_shared<Container>();
    auto green = quad({40, 15, 20, 20}, 0x00ff00);
    box->setPosition({50, 100});
    box->add(quad({0, 0, 100, 50}, 0xff0000));
    box->add(green);
    stage->add(box);
    stage.expectPicture("colours", {{{10, 10}, 0x000000},
                                    {{55, 105}, 0xff0000},
                                    {{100, 125}, 0x00ff00},
                                    {{145, 145}, 0xff0000},
                                    {{55, 155}, 0x000000}});
    box->setRotation(float(M_PI / 2));
    green->setAlpha(0.5f);
    stage.expectPicture("colours turned",
                        {{{100, 125}, 0x000000}, {{25, 150}, 0x808000}, {{45, 195}, 0xff0000}});
}

TEST(Stage, AFingerStaysWithItsTargetWhateverHappensToTheTree) {
    StageForTests stage;
    std::vector<std::string> words;
    auto box = std::make_shared<Container>();
    auto button = quad({10, 10, 50, 50}), other = quad({100, 10, 50, 50});
    box->add(button);
    stage->add(box);
    stage->add(other);
    Heard heardButton(*button, "button", words), heardBox(*box, "box", words),
        heardOther(*other, "other", words);

    stage->touch(1, TouchPhase::BEGAN, {20, 20});
    stage->touch(2, TouchPhase::BEGAN, {110, 20});
    button->removeFromParent(true);
    box->removeFromParent();
    button = nullptr;
    stage->touch(1, TouchPhase::MOVED, {110, 20});
    stage->setActive(false);
    EXPECT_THAT(words, ElementsAre("button began", "box began", "other began", "box moved",
                                   "box ended cancelled", "other ended cancelled"));
}
