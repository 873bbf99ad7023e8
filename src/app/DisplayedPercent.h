// How much of the start the player sees as done. It follows the real percent in small steps, which grow when
// it is far behind.
#pragma once

class DisplayedPercent {
public:
    void setReal(double percent);
    int real() const { return _real; }

    // True where it has changed. Called in every frame, with the seconds that the game runs.
    bool advance(double now);
    double value() const { return _value; }

private:
    int _real = 0;
    double _value = 0, _step = 0.25, _time = 0;
};
