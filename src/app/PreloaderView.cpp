/*
 * Draws the loading screen and lets its bar climb smoothly to the percentage it is told.
 * setPercent only stores a target; a repeating timer moves a counter towards it and redraws the
 * number, the clipped fill and the comic pictures from that counter. COMPLETE needs both a counter
 * of 100 and a call of gameReady, which may come in either order. The layout depends on the stage
 * size alone and is worked out in the constructor and at each call of onResize.
 */
#include "app/PreloaderView.h"

#include "core/config/Device.h"
#include "framework/widgets/EmbeddedImage.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/machine/Machine.h"
#include "platform/text/Text.h"

namespace {

constexpr const char* FACE = "Comfortaa Bold Brown";
constexpr float CONTROLS_HEIGHT = 270;
constexpr float MARGIN = 40;

}

PreloaderView::PreloaderView(Stage& stage, std::shared_ptr<Texture> background, std::shared_ptr<Texture> logo)
    : _stage(stage),
      _background(std::make_shared<Image>(std::move(background))),
      _logo(std::make_shared<Image>(std::move(logo))),
      _controls(std::make_shared<Container>()),
      _fill(std::make_shared<Container>()) {
    const Folder& install = Machine::current().install;
    if (!fonts::known(FACE))
        if (auto face = install.read("embedded/Comfortaa-Bold.ttf"))
            fonts::registerFace(FACE, std::move(*face), {0.09f, 0x5b2b1b});

    add(_background);
    add(_logo);
    for (size_t i = 0; i < _comics.size(); i++) {
        _comics[i] = embeddedImage(install, "Comic" + std::to_string(i + 1) + ".png");
        _comics[i]->setVisible(false);
        add(_comics[i]);
    }
    auto bar = embeddedImage(install, "PreloaderBar.png"), fill = embeddedImage(install, "PreloaderFill.png");
    // The origin of the controls is the middle of their lower edge, so what lies above it has a
    // negative y: the bar's top is at -270 + 70 = -200.
    bar->setPosition({-bar->width() / 2, -CONTROLS_HEIGHT + 70});
    _fillWidth = fill->width();
    _fillHeight = fill->height();
    _fill->add(fill);
    // The full width is used here, so the fill keeps its left edge while showCounter changes the
    // clip.
    _fill->setPosition({-_fillWidth / 2, bar->y() + 26});
    _controls->add(bar);
    _controls->add(_fill);

    std::shared_ptr<Text> label = addText(1000, 60, 44, 0xfff3d6);
    label->setText(Device::language() == LanguageCode::RU ? "Загрузка" : "Loading");
    // Half the width of the text box to the left centres it: 1000 gives -500, and below 300 gives
    // -150 and 1300 gives -650.
    label->setPosition({-500, -CONTROLS_HEIGHT});
    _percentText = addText(300, 48, 34, 0xfff3d6);
    _percentText->setPosition({-150, bar->y() + 22});
    _hint = addText(1300, 90, 40, 0xfff3d6);
    _hint->setPosition({-650, bar->y() + 100});
    add(_controls);

    constexpr double COUNTER_SECONDS = 0.02;
    // The callback holds a bare this, so the destructor has to cancel the timer. At one step in
    // 0.02 seconds the way from 0 to 100 takes at least about 2 seconds.
    _timer = stage.clock().repeat(COUNTER_SECONDS, [this] { tick(); });
    showCounter();
    // Comes after the pictures are loaded, since the layout divides by their sizes.
    onResize();
}

PreloaderView::~PreloaderView() {
    _stage.clock().cancel(_timer);
}

std::shared_ptr<Text> PreloaderView::addText(float width, float height, float size, Color color) {
    auto text =
        std::make_shared<Text>(width, height, "", TextStyle{.font = FACE, .size = size, .color = color});
    _controls->add(text);
    return text;
}

void PreloaderView::setPercent(double percent) {
    // The cast drops the fraction: 99.9 becomes 99, and the counter then waits there without
    // completing.
    _target = static_cast<int>(percent);
}

void PreloaderView::setText(const std::string& text) {
    _hint->setText(text);
}

void PreloaderView::gameReady() {
    _isGameReady = true;
    completeIfReady();
}

void PreloaderView::tick() {
    // A target below the counter does not pull the bar back; it stands still until the target has
    // passed it.
    if (_counter < _target) {
        _counter++;
        showCounter();
    }
    completeIfReady();
}

void PreloaderView::showCounter() {
    const int percent = std::min(_counter, 100);
    _percentText->setText(std::to_string(percent) + "%");
    _fill->setClip(Rect{0, 0, _fillWidth * static_cast<float>(percent) / 100, _fillHeight});
    // The pictures come a seventh of the way apart, 6 steps early: the first at 9, as 15 / 14.29
    // is just over 1, and the fifth at 66. At 100 the result is 7, which the range check below
    // leaves out.
    const int comic = static_cast<int>((_counter + 6) / (100.0 / 7));
    if (comic >= 1 && comic <= static_cast<int>(_comics.size()))
        _comics[comic - 1]->setVisible(true);
}

void PreloaderView::completeIfReady() {
    if (_isGameReady && _counter >= 100)
        dispatch(COMPLETE);
}

void PreloaderView::onResize() {
    constexpr float SPARE = 1.05f; // beyond the edges
    const float width = _stage.stageWidth(), height = _stage.stageHeight();
    // width() and height() follow the scale, so it goes back to 1 first; otherwise each resize
    // would build on the last one.
    _background->setScale(1);
    // The larger ratio makes the picture cover the stage: 500x500 on 1000x500 gives 2 * 1.05 =
    // 2.1, and the surplus hangs over evenly on both sides.
    _background->setScale(std::max(width / _background->width(), height / _background->height()) * SPARE);
    _background->setPosition({(width - _background->width()) / 2, (height - _background->height()) / 2});

    // Everything else keeps its size in relation to the shorter side.
    const float scale = std::min(width, height) / Device::INITIAL_HD_HEIGHT;
    _controls->setScale(scale);
    _controls->setPosition({width / 2, height - MARGIN * scale});
    _logo->setScale(1);
    _logo->setScale(height * 0.28f / _logo->height());
    _logo->setPosition({(width - _logo->width()) / 2, 0});
    // Has to be last, as it reads the logo's height and the position and scale of the controls set
    // above.
    placeComics(width, height);
}

// The strip fits between the logo and the bar: in one row, or upright in two.
void PreloaderView::placeComics(float width, float height) {
    const int columns = width > height ? 5 : 3, rows = width > height ? 1 : 2;
    // On a stage 1000 high with the controls at scale 1, their top is at 960 - 270 = 690 and the
    // logo ends at 280, which leaves 410.
    const float top = _logo->height(), room = _controls->y() - CONTROLS_HEIGHT * _controls->scaleY() - top;
    for (auto& comic : _comics)
        comic->setScale(1);
    // The smaller scale fits both ways, with 6 percent to spare. The first picture is measured for
    // all, so they should share one size.
    const float scale = std::min(width * 0.94f / (_comics[0]->width() * static_cast<float>(columns)),
                                 room * 0.94f / (_comics[0]->height() * static_cast<float>(rows)));
    const float cellWidth = _comics[0]->width() * scale, cellHeight = _comics[0]->height() * scale;
    for (int i = 0; i < static_cast<int>(_comics.size()); i++) {
        // With three columns the second row holds 5 - 3 = 2 pictures and is centred by itself.
        const int row = i / columns, inRow = row == 0 ? columns : static_cast<int>(_comics.size()) - columns;
        const float left = (width - cellWidth * static_cast<float>(inRow)) / 2;
        _comics[i]->setScale(scale);
        _comics[i]->setPosition({left + cellWidth * static_cast<float>(i % columns),
                                 top + (room - cellHeight * static_cast<float>(rows)) / 2 +
                                     cellHeight * static_cast<float>(row)});
    }
}
