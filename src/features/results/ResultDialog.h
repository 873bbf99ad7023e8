// What the dialogs that close a level share: the hero who went along on a little stage, and the scores of
// friends beside them.
#pragma once

#include "framework/dialogs/Dialog.h"

#include <memory>

class Armature;
class Mobile;
class TopFriendsList;

class ResultDialog : public Dialog {
protected:
    virtual int level() const = 0;

    // Those who override these call them.
    std::vector<std::string> additionalPackNames() override {
        return {"CommonElements", "CommonElementsBox"};
    }
    void assignView() override;
    void unassignView() override;
    void centerDialog() override;

    // In the drawing's ContainerPers, as soon as his pictures are there. After so many times (0: never) he
    // comes to rest.
    void showHero(const char* move, int times);
    static Mobile& mobile();

private:
    std::shared_ptr<TopFriendsList> _friends;
    Pack _heroPack;
    std::shared_ptr<Armature> _hero;
};
