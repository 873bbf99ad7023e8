// A card of the paged coin shop or of the sale: a picture and a count, with bonus coins, endless lives or
// both where its pack has them.
#pragma once

#include "features/shop/GoodsPicture.h"
#include "framework/widgets/ItemList.h"
#include "platform/text/Text.h"
#include "shop/CashItemVO.h"

template <class Entry> class GoodsCard : public BaseItem<Entry> {
protected:
    GoodsCard() { this->viewOptions.isScale = false; }

    void updateTexts() override {
        this->translate("ElementsInfinityLifes.txt", "unlim_life_text_2");
        this->translate("ElementsInfinityLifes.InfiniteLife.tfTime.txt", "time_meter_text");
    }

    // True where it is a plain card, whose count the caller shows.
    bool showGoods(const CashItemVO* pack, int count, const std::string& picture) {
        const bool hasCoins = pack && pack->coinsBonusCashItemVO;
        const bool hasLives = pack && !pack->otherBonusCashItemVOVec.empty();
        const std::string coins = std::to_string(count),
                          bonus = hasCoins ? std::to_string(pack->coinsBonusCashItemVO->bonusCount) : "";
        this->part("ElementsBonusCoins").setVisible(hasCoins && !hasLives);
        this->part("ElementsInfinityLifes").setVisible(hasLives);
        show("ElementsBonusCoins.tfCount", coins, true);
        show("ElementsBonusCoins.tfPlus", "+", true);
        show("ElementsBonusCoins.tfCountBonus", bonus, true);
        show("ElementsInfinityLifes.tfCount_1", coins, !hasCoins);
        show("ElementsInfinityLifes.tfCount_2", coins, hasCoins);
        show("ElementsInfinityLifes.tfCountBonus", "+" + bonus, hasCoins);

        const bool isPlain = !hasCoins && !hasLives;
        showGoodsPicture(*this->assetManager(), isPlain ? "" : picture, this->container("ContainerItems_1"));
        showGoodsPicture(*this->assetManager(), isPlain ? picture : "", this->container("ContainerItems_2"));
        return isPlain;
    }

    void show(const char* path, const std::string& words, bool isVisible) {
        this->text(path).setText(words);
        this->text(path).setVisible(isVisible);
    }
};
