// What the dialogs that open a level share: the stars won there so far, the hero who goes along with his
// skills, and the scores of friends.
#pragma once

#include "game/top/TopFriendsDialog.h"
#include "resource/ConstantsAsset.h"

#include <memory>

class HeroSkillsBar;
class HeroesSelector;

class LevelEntryDialog : public TopFriendsDialog {
protected:
    virtual void assignOwnParts() = 0; // before the first hero comes on stage
    virtual void updateOwnTexts() = 0;
    virtual void allowStart(bool isAllowed) = 0; // a hero came on stage who may go along, or may not
    virtual void starsShown() {}
    void startLevel(); // and close
    void showHero();
    void nameHero();

private:
    std::vector<std::string> additionalPackNames() override {
        return {"GameFieldPack", ConstantsAsset::COMMON_ELEMENTS, ConstantsAsset::COMMON_ELEMENTS_BOX,
                "StarsAnim", "HeroSkins"};
    }
    void fillFriends(TopFriendsList& list) final;
    void assignView() final;
    void updateTexts() final;
    void onShowComplete() final;
    void prepareLesson();

    std::shared_ptr<HeroesSelector> _heroes;
    std::shared_ptr<HeroSkillsBar> _skills;
};
