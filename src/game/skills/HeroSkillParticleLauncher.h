// Each matched gem that charges a skill sends a spark to the skill's button, whose ring grows when it
// arrives.
#pragma once

#include "game/skills/HeroItemSpell.h"
#include "heroes/HeroSkillEvent.h"

class BaseGemModel;
class TQGameFieldView;

class HeroSkillParticleLauncher {
public:
    // It must end before the board's view does.
    HeroSkillParticleLauncher(TQGameFieldView& field, Pack pictures,
                              std::vector<std::shared_ptr<HeroItemSpell>> buttons);
    ~HeroSkillParticleLauncher();

private:
    void launch(const HeroSkillIncrement& increment);
    void fly(const BaseGemModel& gem, HeroItemSpell& button);

    TQGameFieldView& _field;
    Pack _pictures;
    std::vector<std::shared_ptr<HeroItemSpell>> _buttons;
    Clock& _mainClock;
    std::shared_ptr<Clock> _flights = std::make_shared<Clock>();
    Listener _listener;
};
