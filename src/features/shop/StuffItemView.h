// An item of the shop: its picture, how many one buys, and the words for it.
#pragma once

#include "framework/components/Component.h"
#include "shop/StuffItemVO.h"

class StuffItemView : public Component {
public:
    void setItem(const StuffItemVO& item);

    // Keys of texts.
    static const char* nameOf(const StuffItemVO& item);
    static const char* hintOf(const StuffItemVO& item);
};
