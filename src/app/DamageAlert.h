// Tells the player that the game can't go on, because files that came with it are damaged.
#pragma once

#include <functional>

class LanguageManager;

// In English where there are no texts.
void showDamageAlert(const LanguageManager* texts, std::function<void()> closed);
