// A picture of a ring that fills clockwise from the top, such as the charge of a hero's skill.
#pragma once

#include "platform/display/Image.h"

class CircularProgressBar : public Mesh {
public:
    explicit CircularProgressBar(const std::shared_ptr<Texture>& ring);

    float progress() const { return _progress; } // from 0 to 1
    void setProgress(float progress);

private:
    float _progress = 0;
    std::array<float, 3> _shape{};
};
