#pragma once

class DragAndMove;
class SubLocationMap;

// Scrolls a plain location, as a whole map would show it, to the player's level or to the chest: after a
// login at once, else with the next reset() or resize. The lands and the events choose their own places.
void positioningScreen(const SubLocationMap& location, DragAndMove& drag, bool isAfterLogin = false,
                       bool isForChest = false);
