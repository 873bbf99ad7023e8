// How long the things fly that boosters and skills send over the board. Distances are those of the stage.
#pragma once

#include "platform/basics/Geometry.h"

class DisplayObject;

// How far two places of a layer lie apart on the stage.
float distanceOnStage(const DisplayObject& layer, Point from, Point to);
// For something that is thrown in an arc: between a third of a second and four thirds.
double throwSeconds(float distance);
// For something that flies at an even speed, which is given for a screen of scale 1.
double flightSeconds(float distance, float speed);
