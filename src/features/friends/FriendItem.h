// A friend to choose: the whole card can be touched. One who was asked lately is pale.
#pragma once

#include "framework/widgets/ItemList.h"

class FriendFace;
class ZButton;

class FriendItem : public BaseItem<std::string> { // shows the friend with this social id
public:
    FriendItem();

    std::function<void(const std::string& friendID)> onClick;
    void showState(bool isLocked, bool isChosen);
    void hideCheckBox();
    void setWidth(float width);

    // How it takes its place, and how it stops on its way there.
    void comeFrom(float distance);
    void comeIn();
    void rest();

private:
    void assignView() override;
    void refreshData() override;

    FriendFace* _face = nullptr;
    ZButton* _card = nullptr;
    float _scale = 1;
};
