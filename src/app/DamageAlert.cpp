#include "app/DamageAlert.h"

#include "framework/texts/LanguageManager.h"
#include "platform/machine/Machine.h"

void showDamageAlert(const LanguageManager* texts, std::function<void()> closed) {
    const auto say = [&](const char* key, const char* english) {
        return texts && texts->hasTranslation(key) ? texts->get(key) : english;
    };
    Machine::current().phone.alert(
        {.title = say("damaged_files_title", "The game can't go on"),
         .text = say("damaged_files_message", "Some of its files are damaged. Please install it again."),
         .done = [closed = std::move(closed)](int) { closed(); }});
}
