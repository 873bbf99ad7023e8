// A friend to choose: the whole card can be touched. One who was asked lately is pale.
#pragma once

#include "framework/widgets/ItemList.h"

class FriendFace;
class ZButton;

class BaseFriendItem : public BaseItem<std::string> { // shows the friend with this social id
public:
    BaseFriendItem(bool hasCheckBox, std::function<void(const std::string& friendID)> onClick);

    void showState(bool isLocked, bool isChosen);

private:
    void assignView() override;
    void refreshData() override;

    bool _hasCheckBox;
    std::function<void(const std::string&)> _onClick;
    FriendFace* _face = nullptr;
    ZButton* _card = nullptr;
};
