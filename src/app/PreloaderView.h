// What the player sees while the game starts: a bar that fills, hints, and a little story in five pictures.
#pragma once

#include "platform/display/Container.h"
#include "platform/motion/Clock.h"

#include <array>
#include <string>

class Image;
class Stage;
class Text;
class Texture;

class PreloaderView : public Container {
public:
    static constexpr Event<> COMPLETE{"complete"}; // the bar is full and the game is there

    // Background and logo are those of the splash, so that nothing jumps.
    PreloaderView(Stage& stage, std::shared_ptr<Texture> background, std::shared_ptr<Texture> logo);
    ~PreloaderView() override;

    void setPercent(double percent); // the bar follows in steps of one
    void setText(const std::string& text);
    void gameReady();
    void onResize();

private:
    std::shared_ptr<Text> addText(float width, float height, float size, Color color);
    void tick();
    void showCounter();
    void completeIfReady();
    void placeComics(float width, float height);

    Stage& _stage;
    std::shared_ptr<Image> _background, _logo;
    std::array<std::shared_ptr<Image>, 5> _comics;
    std::shared_ptr<Container> _controls, _fill;
    std::shared_ptr<Text> _percentText, _hint;
    float _fillWidth = 0, _fillHeight = 0;
    int _target = 0, _counter = 0;
    bool _isGameReady = false;
    CallId _timer = 0;
};
