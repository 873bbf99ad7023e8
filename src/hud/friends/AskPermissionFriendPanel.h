// The part of a dialog that asks to see the player's friends, over the place where they would be.
//
//     _permission = &attach<AskPermissionFriendPanel>("PermissionShowFriendsMail");
//     keep(_permission->on(AskPermissionFriendPanel::ANSWERED, [this](bool isGranted) { ... }));
#pragma once

#include "framework/components/Component.h"

class AskPermissionFriendPanel : public Component {
public:
    static constexpr Event<bool> ANSWERED{"permissionAnswered"}; // whether the player has granted it

    // The names of its parts and the key of the button's text. They must be set before it gets its view.
    std::string descriptionName = "txt", buttonName = "BtnOK", buttonText = "ok_btn";

    void setDescriptionText(std::string key);
    void setVisible(bool isVisible);

private:
    void assignView() override;
    void updateTexts() override;

    std::string _descriptionText = "solve_friends_3";
};
