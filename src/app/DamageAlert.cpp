/*
 * Puts together one alert from a title and one of two messages, and hands it to the phone. The two
 * public functions share this and differ in their title, and in that only the one for a game that
 * can't go on reports back when it is closed.
 */
#include "app/DamageAlert.h"

#include "framework/texts/LanguageManager.h"
#include "platform/machine/Machine.h"

static Alert damageAlert(const LanguageManager* texts, bool canBeFetched, const char* titleKey,
                         const char* englishTitle) {
    // Each text falls back by itself, so a translated title can stand above an English message.
    // Without `texts` everything is English.
    const auto say = [&](const char* key, const char* english) {
        return texts && texts->hasTranslation(key) ? texts->get(key) : english;
    };
    return {.title = say(titleKey, englishTitle),
            .text = canBeFetched
                        ? say("damaged_files_restart", "Some of its files are damaged. With an internet "
                                                       "connection, its next start fetches them again.")
                        : say("damaged_files_message",
                              "Some of its files are damaged. Please install it again.")};
}

void showDamageAlert(const LanguageManager* texts, bool canBeFetched, std::function<void()> closed) {
    Alert alert = damageAlert(texts, canBeFetched, "damaged_files_title", "The game can’t go on");
    // The number that the alert passes is ignored, so every way of closing it leads to `closed`.
    // That must not be empty, as calling an empty function throws.
    alert.done = [closed = std::move(closed)](int) { closed(); };
    Machine::current().phone.alert(std::move(alert));
}

void showDamageWarning(const LanguageManager& texts, bool canBeFetched) {
    Machine::current().phone.alert(
        damageAlert(&texts, canBeFetched, "damaged_files_warning", "The game is incomplete"));
}
