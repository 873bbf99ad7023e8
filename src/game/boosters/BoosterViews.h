// The boosters as the player sees them, in front of the board and below the dialogs: the bow or the mirror
// under the finger, the lamp over its button, and the lamp's shots.
#pragma once

#include "framework/motion/MotionPaths.h"
#include "platform/motion/Skeleton.h"
#include "resource/AssetManagerExt.h"

class BoosterAnimationView : public Container {
public:
    // Stays empty where the packs lack the puppet.
    BoosterAnimationView(Pack pictures, const char* puppet);

    void showAt(Point global, float scale = 1);
    void moveTo(Point global);
    void play(const char* animation);
    void fadeOut(Ease ease); // and then it releases itself
    void release() { removeFromParent(true); }
    void dispose() override;

protected:
    void setUpArmature(const char* puppet);
    // The view releases itself at the end of this one.
    void playLast(const char* animation, std::function<void()> onComplete = nullptr);

    const Pack _pictures;
    std::shared_ptr<Armature> _armature;

private:
    Listener _completion;
};

class BoosterBowView : public BoosterAnimationView {
public:
    static constexpr Event<> BOOSTER_BOW_ANIM_USE_COMPLETE{"booster_bow_anim_use_complete"};

    explicit BoosterBowView(Pack pictures);

    void idle();
    void action();
};

class BoosterMirrorView : public BoosterAnimationView {
public:
    explicit BoosterMirrorView(Pack pictures);

    void hover(int gemType); // shows what it would draw in
    void out();
    void click();

private:
    static constexpr int NO_TYPE = -1;

    void showType();
    Bone* swirl() const; // a puppet may have one, which takes the colour of the gem

    int _type = NO_TYPE;
};

class BoosterLampFireView : public BoosterAnimationView {
public:
    explicit BoosterLampFireView(Pack pictures) : BoosterAnimationView(std::move(pictures), "AnimFire") {}

    // Flies on `clock` from where it is shown, explodes on the gem, and calls back shortly afterwards.
    void action(Clock& clock, std::shared_ptr<DisplayObject> gem, std::function<void()> arrived);
    void resize(); // aims anew

private:
    std::shared_ptr<DisplayObject> _targetView;
    std::shared_ptr<CannonBallPath> _path = std::make_shared<CannonBallPath>();
};

class BoosterLampView : public BoosterAnimationView {
public:
    explicit BoosterLampView(Pack pictures);

    // Sends a shot from its top to the gem.
    void action(Clock& clock, std::shared_ptr<DisplayObject> gem, std::function<void()> arrived);
    void resize(); // the shots in flight aim anew
    void stop();   // it fades and then releases itself
    void dispose() override;

private:
    std::vector<std::shared_ptr<BoosterLampFireView>> _fireList;
};
