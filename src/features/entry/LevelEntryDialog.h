// What the dialogs that open a level share: the stars won there so far, the hero who goes along with his
// skills, and the scores of friends.
#pragma once

#include "framework/dialogs/Dialog.h"

#include <memory>

class HeroSkillsBar;
class HeroesSelector;
class TopFriendsList;

class LevelEntryDialog : public Dialog {
protected:
    virtual int level() const = 0;
    virtual void allowStart(bool isAllowed) = 0; // a hero came on stage who may go along, or may not
    virtual void starsShown() {}
    void startLevel(); // and close

    // Those who override these call them.
    void assignView() override;
    void updateTexts() override;
    void onShowComplete() override;

    std::vector<std::string> additionalPackNames() override {
        return {"GameFieldPack", "CommonElements", "CommonElementsBox", "HeroSkins"};
    }
    void centerDialog() override;
    void showHero();

private:
    void prepareLesson();

    std::shared_ptr<HeroesSelector> _heroes;
    std::shared_ptr<HeroSkillsBar> _skills;
    std::shared_ptr<TopFriendsList> _friends;
};
