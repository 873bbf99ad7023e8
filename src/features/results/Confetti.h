// Scraps of coloured paper that rain over the whole stage for a few seconds.
#pragma once

#include "framework/components/Component.h"

class Confetti : public Component {
private:
    void assignView() override;
    void unassignView() override;

    std::shared_ptr<Container> _scraps;
};
