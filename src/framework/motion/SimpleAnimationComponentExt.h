// Puppets of one skeleton, built by their names when they are first asked for, in a container of their own:
//
//     SimpleAnimationComponentExt cat("AnimCat");
//     cat.initialize(pack, viewPort);
//     cat.displayObject()->setPosition(place);
//     cat.play("cat", "idle", [this] { attack(); });
#pragma once

#include "resource/AssetManagerExt.h"

class Armature;
class Bone;
class Container;
class DisplayObject;
class SkeletonFactory;

class SimpleAnimationComponentExt {
public:
    static constexpr const char* LOG = "SimpleAnimationComponentExt";

    // The pack has the skeleton as an object of its name with the suffix, and the pictures in an atlas, of
    // the same name unless told. Without a container, a new puppet takes the place of the one before it.
    explicit SimpleAnimationComponentExt(std::string skeletonName, std::string atlasName = {},
                                         bool useContainer = true, std::string skeletonSuffix = "_skeleton");
    virtual ~SimpleAnimationComponentExt();

    void initialize(const Pack& pack, std::shared_ptr<Container> viewPort = nullptr);
    void dispose();

    // None where the pack does not have it, with a line in the log.
    // Under a key of its own, which then stands for its name, a puppet can be there more than once.
    std::shared_ptr<Armature> add(const std::string& name, const std::string& key = {});
    // What is below 0 is left to the skeleton; 0 plays go on for ever. Calls back when it has been played,
    // soon where there is nothing to play; each `play` replaces the callback of the one before.
    void play(const std::string& name, std::string_view animation, std::function<void()> onComplete = nullptr,
              int plays = -1, double fadeIn = -1, double seconds = -1);
    // Where it is, or at the start of an animation.
    void stop(const std::string& name, std::string_view animation = {});
    void removeByName(const std::string& name);
    void removeCurrentAnimation();

    // It becomes the current one; none where it was not added.
    std::shared_ptr<Armature> getArmatureByName(const std::string& name);
    std::shared_ptr<DisplayObject> getArmatureDisplayByName(const std::string& name);
    Bone* getBone(const std::string& name, std::string_view bone);
    // The one that was last added, played, stopped or looked up.
    const std::shared_ptr<Armature>& armature() const { return _armature; }
    // What places and styles the puppets: their container, or else the current one. None where there is
    // neither.
    std::shared_ptr<DisplayObject> displayObject() const;

protected:
    virtual void onAnimationComplete();

private:
    std::string _skeletonName, _atlasName, _skeletonSuffix;
    bool _useContainer;
    std::unique_ptr<SkeletonFactory> _factory;
    std::shared_ptr<Container> _viewPort, _container;
    std::map<std::string, std::shared_ptr<Armature>> _armatures;
    std::map<std::string, Listener> _completions;
    std::shared_ptr<Armature> _armature;
    std::function<void()> _onComplete;
    Alive _alive;
};
