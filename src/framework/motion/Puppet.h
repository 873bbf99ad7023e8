// Puppets that stand in a screen by themselves.
#pragma once

#include "platform/motion/Skeleton.h"
#include "resource/AssetManagerExt.h"

// Moves from now on, for as long as it is held. None where the pack lacks its data or its pictures.
std::shared_ptr<Armature> makePuppet(const AssetManagerExt& pack, const std::string& atlas,
                                     const std::string& name);
