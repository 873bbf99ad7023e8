// What the offer at the end of a level's moves has in its drawing and never shows: moves for money, a login,
// and the question for friends. Its view is that dialog's.
#pragma once

#include "framework/components/Component.h"

class HiddenMovesOffers : public Component {
private:
    void assignView() override;
    void updateTexts() override;
};
