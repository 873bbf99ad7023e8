/*
 * Builds one puppet from the skeleton data and the picture atlas of a pack, and sets it moving on
 * the clock that armatures share.
 */
#include "framework/motion/Puppet.h"

#include "platform/display/Texture.h"

#include <nlohmann/json.hpp>

std::shared_ptr<Armature> makePuppet(const AssetManagerExt& pack, const std::string& atlas,
                                     const std::string& name) {
    const Json* data = pack.getObject(name + "_skeleton");
    SkeletonFactory puppets;
    puppets.addData(name, data ? SkeletonData::fromJson(*data, name + "_skeleton.json") : nullptr);
    puppets.addAtlas(name, pack.getTextureAtlas(atlas));
    std::shared_ptr<Armature> puppet = puppets.build(name);
    // A failed build goes back to the caller as none and never reaches the clock.
    if (puppet)
        Armature::sharedClock().add(puppet);
    return puppet;
}
