// Tells the player that files of the game are damaged: in English where `texts` has no words for it. Another
// start is enough where it can fetch them again.
#pragma once

#include <functional>

class LanguageManager;

// The game can't go on without them.
void showDamageAlert(const LanguageManager* texts, bool canBeFetched, std::function<void()> closed);
// It goes on, with pictures, sounds or words missing.
void showDamageWarning(const LanguageManager& texts, bool canBeFetched);
