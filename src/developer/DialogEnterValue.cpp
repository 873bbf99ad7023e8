/*
 * Lays out a question with a title, a white field and two buttons, and remembers the answer. The
 * field starts with what the "debug" group of the store holds under the given key. OK writes the
 * text back there and hands it to the caller unchecked, while Cancel only runs the caller's
 * function.
 */
#include "developer/DialogEnterValue.h"

#include "core/ObjectUtil.h"
#include "developer/LabelButton.h"
#include "platform/machine/Machine.h"
#include "platform/text/TextInput.h"

#include <nlohmann/json.hpp>

DialogEnterValue::DialogEnterValue(const std::string& title, std::string storeKey, Done ok,
                                   std::function<void()> cancel) {
    add(std::make_shared<Quad>(WIDTH, HEIGHT, 0));
    const TextStyle style{.font = LabelButton::FONT, .size = 14, .color = 0xffffff};
    add(std::make_shared<Text>(WIDTH, 28, title, style));

    auto paper = std::make_shared<Quad>(280, 40, 0xffffff);
    paper->setPosition({10, 30});
    paper->setTouchable(false);
    add(paper);
    TextStyle ink = style;
    ink.size = 20;
    ink.color = 0;
    ink.alignX = AlignX::LEFT;
    _input = std::make_shared<TextInput>(270, 40, ink);
    _input->setPosition({15, 30});
    ValueGroup& store = Machine::current().store.group("debug");
    // A key that was never written starts with "0".
    _input->setText(store.has(storeKey) ? ObjectUtil::toText(store.get(storeKey)) : "0");
    add(_input);

    auto place = [this](const char* label, float x, Color color, std::function<void()> click) {
        auto button = std::make_shared<LabelButton>(label, 50, color, std::move(click), 120);
        button->setPosition({x, 90});
        add(button);
    };
    place("OK", 15, 0x00b712, [this, &store, storeKey = std::move(storeKey), ok = std::move(ok)] {
        const std::string text = _input->text();
        // Stored before ok runs, so the new value is already there if ok asks for the same key
        // again.
        store.set(storeKey, text);
        ok(text);
    });
    place("Cancel", 165, 0xdb0000, std::move(cancel));
}
