/*
 * Shows puppets from a pack, building each when it is first asked for and keeping it by name.
 * initialize gives a factory the skeleton and its atlas, add hangs a puppet into the container or
 * view port and puts it on the shared clock, and play runs an animation and calls back at its end.
 * One puppet is the current one, and lookups by name change it just as add does. There is a single
 * callback for all puppets, so a later play replaces that of an earlier one. Before initialize and
 * after dispose there is no factory, and nothing new can be built.
 */
#include "framework/motion/SimpleAnimationComponentExt.h"

#include "platform/motion/Skeleton.h"

#include <algorithm>

// Each skeleton is read once for a holder of its pack, however many show it, and is forgotten after that.
static std::shared_ptr<const SkeletonData> findSkeleton(const Pack& pack, const std::string& name) {
    using Skeletons = std::map<std::string, std::shared_ptr<const SkeletonData>>;
    // Weak keys do not keep a pack alive. They are ordered by owner because that order stays the
    // same when a pack expires.
    static std::map<Pack::weak_type, Skeletons, std::owner_less<>> pool;
    std::erase_if(pool, [](const auto& entry) { return entry.first.expired(); });
    // A skeleton that was not found leaves an empty entry, so the next call looks for it again.
    std::shared_ptr<const SkeletonData>& skeleton = pool[pack][name];
    if (!skeleton)
        if (const Json* json = pack->getObject(name))
            skeleton = SkeletonData::fromJson(*json, name + ".json");
    return skeleton;
}

// Without an atlas name the skeleton's name serves for both, without the suffix. It is read from
// the member, as the parameter has been moved from by then, so _skeletonName must stay declared
// before _atlasName.
SimpleAnimationComponentExt::SimpleAnimationComponentExt(std::string skeletonName, std::string atlasName,
                                                         bool useContainer, std::string skeletonSuffix)
    : _skeletonName(std::move(skeletonName)),
      _atlasName(atlasName.empty() ? _skeletonName : std::move(atlasName)),
      _skeletonSuffix(std::move(skeletonSuffix)),
      _useContainer(useContainer) {}

SimpleAnimationComponentExt::~SimpleAnimationComponentExt() {
    dispose();
}

void SimpleAnimationComponentExt::initialize(const Pack& pack, std::shared_ptr<Container> viewPort) {
    // Lets the same object be initialized again, with another pack or view port.
    dispose();
    _factory = std::make_unique<SkeletonFactory>();
    _viewPort = std::move(viewPort);
    const auto skeleton = pack ? findSkeleton(pack, _skeletonName + _skeletonSuffix) : nullptr;
    const auto atlas = pack ? pack->getTextureAtlas(_atlasName) : nullptr;
    // With one of the two missing the factory is given neither, since a puppet needs both.
    if (skeleton && atlas) {
        _factory->addData(_skeletonName, skeleton);
        _factory->addAtlas(_skeletonName, atlas);
    }
    if (!_useContainer)
        return;
    _container = std::make_shared<Container>();
    // Without a view port the container hangs nowhere, and the caller can place it through
    // displayObject.
    if (_viewPort)
        _viewPort->add(_container);
}

void SimpleAnimationComponentExt::dispose() {
    // Each removal erases its entry, which ends the loop. The name is copied because the key dies
    // with the entry while removeByName still uses it.
    while (!_armatures.empty())
        removeByName(std::string(_armatures.begin()->first));
    if (_container)
        _container->removeFromParent(true);
    _container = _viewPort = nullptr;
    _armature = nullptr;
    _factory = nullptr;
    // A completion that comes late finds nobody to call.
    _onComplete = nullptr;
    _alive.reset();
}

std::shared_ptr<Armature> SimpleAnimationComponentExt::add(const std::string& name, const std::string& key) {
    // Read before the lookup below, which may change the current puppet. Without a container the
    // next puppet takes over the place of the last one; with one, the container holds the place.
    const Point place = _armature && !_container ? _armature->display()->position() : Point{};
    // A key of its own lets the same puppet be kept more than once.
    const std::string& stored = key.empty() ? name : key;
    std::shared_ptr<Armature> armature = getArmatureByName(stored);
    if (!armature) {
        armature = _factory ? _factory->build(name) : nullptr;
        if (!armature) {
            Log::error(LOG, this, "(add) no such puppet:", name, "in", _skeletonName + _skeletonSuffix);
            return nullptr;
        }
        armature->display()->setTouchable(false);
        _armatures[stored] = armature;
    }
    _armature = armature;
    if (Container* holder = _container ? _container.get() : _viewPort.get())
        holder->add(armature->display());
    if (!_container)
        armature->display()->setPosition(place);
    Armature::sharedClock().add(armature);
    return armature;
}

void SimpleAnimationComponentExt::play(const std::string& name, std::string_view animation,
                                       std::function<void()> onComplete, int plays, double fadeIn,
                                       double seconds) {
    // Replaced before anything else, so whoever waited for an earlier animation is no longer
    // called, even if that was another puppet's.
    _onComplete = std::move(onComplete);
    std::shared_ptr<Armature> armature = getArmatureByName(name);
    if (!armature)
        armature = add(name);
    // If the puppet or the animation is missing, the callback still comes, but from the clock and
    // not from within this call.
    if (!armature || !armature->hasAnimation(animation)) {
        // Whoever waits for it goes on.
        Armature::sharedClock().call(0, _alive.guard([this] { onAnimationComplete(); }));
        return;
    }
    // Storing the listener under the name drops the one of an earlier play. It is erased at the
    // first completion, so one play calls back at most once.
    _completions[name] = armature->on(Armature::COMPLETE, [this, name] {
        _completions.erase(name);
        onAnimationComplete();
    });
    armature->play(animation, fadeIn, seconds, plays);
}

std::shared_ptr<DisplayObject>
SimpleAnimationComponentExt::getArmatureDisplayByName(const std::string& name) {
    const std::shared_ptr<Armature> armature = getArmatureByName(name);
    return armature ? armature->display() : nullptr;
}

Bone* SimpleAnimationComponentExt::getBone(const std::string& name, std::string_view bone) {
    const std::shared_ptr<Armature> armature = getArmatureByName(name);
    return armature ? armature->bone(bone) : nullptr;
}

// A copy is called, because the callback may replace or clear the member while it runs.
void SimpleAnimationComponentExt::onAnimationComplete() {
    // It may play the next one, or end this.
    if (const auto complete = _onComplete)
        complete();
}

void SimpleAnimationComponentExt::stop(const std::string& name, std::string_view animation) {
    // The current puppet may be one that was removed.
    const bool hasCurrent =
        std::ranges::any_of(_armatures, [this](const auto& kept) { return kept.second == _armature; });
    // If the current puppet is gone, add hangs the named one up again, so stop can also bring a
    // puppet on in a still pose.
    const std::shared_ptr<Armature> armature = hasCurrent ? getArmatureByName(name) : add(name);
    if (!armature)
        return;
    // Dropped first, so that a puppet that is stopped no longer reports its play as complete.
    _completions.erase(name);
    if (animation.empty())
        armature->stop();
    else
        armature->stopAt(animation);
}

void SimpleAnimationComponentExt::removeByName(const std::string& name) {
    const auto found = _armatures.find(name);
    if (found == _armatures.end())
        return;
    // Held here because erasing the entry gives up the map's share, and the puppet is still needed
    // to take it off the clock and the screen before it is disposed.
    const std::shared_ptr<Armature> armature = found->second;
    _armatures.erase(found);
    _completions.erase(name);
    Armature::sharedClock().remove(armature.get());
    armature->display()->removeFromParent();
    armature->dispose();
}

void SimpleAnimationComponentExt::removeCurrentAnimation() {
    if (_armature)
        removeByName(std::string(_armature->name()));
}

// A lookup also makes the puppet the current one, so getBone and getArmatureDisplayByName change
// what displayObject returns without a container. An unknown name leaves the current one as it is.
std::shared_ptr<Armature> SimpleAnimationComponentExt::getArmatureByName(const std::string& name) {
    const auto found = _armatures.find(name);
    if (found == _armatures.end())
        return nullptr;
    return _armature = found->second;
}

// The container stays the same for all puppets. Without one the answer changes with the current
// puppet and should not be kept.
std::shared_ptr<DisplayObject> SimpleAnimationComponentExt::displayObject() const {
    if (_container)
        return _container;
    return _armature ? _armature->display() : nullptr;
}
