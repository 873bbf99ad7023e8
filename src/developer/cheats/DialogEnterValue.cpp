/*
 * Builds a box with a title, a text field and two buttons, and hands the confirmed text to its
 * owner. The field starts with what is stored under the given key, or with "0". Confirming stores
 * the text and then calls `ok`; cancelling stores nothing. The dialog doesn't take itself away,
 * which is left to the two callbacks.
 */
#include "developer/cheats/DialogEnterValue.h"

#include "core/utils/ObjectUtil.h"
#include "developer/widgets/FlatShape.h"
#include "developer/widgets/LabelButton.h"
#include "platform/machine/Machine.h"
#include "platform/text/TextInput.h"

#include <nlohmann/json.hpp>

namespace {

using Stroke = std::pair<Point, Point>; // in parts of the button's width and height

std::shared_ptr<LabelButton> signButton(const char* name, Color ground, Color ink,
                                        std::initializer_list<Stroke> sign, std::function<void()> clicked) {
    const ButtonLook look{.color = ground, .width = 120, .height = 50};
    auto button = std::make_shared<LabelButton>("", look, std::move(clicked));
    button->setName(name);
    // On a button of 120 by 50 the point {0.25, 0.5} lies at 30, 25.
    for (const auto& [from, to] : sign)
        button->add(FlatShape::line({from.x * look.width, from.y * look.height},
                                    {to.x * look.width, to.y * look.height}, 2, ink));
    return button;
}

}

DialogEnterValue::DialogEnterValue(const std::string& title, std::string storeKey, Done ok,
                                   std::function<void()> cancel) {
    add(std::make_shared<Quad>(WIDTH, HEIGHT, 0));
    const TextStyle style{.font = ButtonLook::PLAIN, .size = 12, .color = 0xffffff};
    add(std::make_shared<Text>(WIDTH, 28, title, style));

    auto paper = std::make_shared<Quad>(280, 40, 0xffffff);
    paper->setPosition({10, 30});
    // Mere background for the field, which is added after it.
    paper->setTouchable(false);
    add(paper);
    TextStyle ink = style;
    ink.size = 14;
    ink.color = 0;
    ink.alignX = AlignX::LEFT;
    _input = std::make_shared<TextInput>(270, 40, ink);
    _input->setPosition({15, 30});
    // The confirm button keeps this reference, so the group must live as long as the dialog.
    ValueGroup& store = Machine::current().store.group("debug");
    _input->setText(store.has(storeKey) ? ObjectUtil::toText(store.get(storeKey)) : "0");
    add(_input);

    auto confirm = [this, &store, storeKey = std::move(storeKey), ok = std::move(ok)] {
        // Copied out of the field first, since `ok` may remove the dialog and the field with it.
        const std::string text = _input->text();
        store.set(storeKey, text);
        ok(text);
    };
    const auto tick = signButton("OK", 0x00b712, 0x00ff00,
                                 {{{0.25, 0.5}, {0.5, 0.9}}, {{0.5, 0.9}, {0.75, 0.1}}}, std::move(confirm));
    const auto cross =
        signButton("Cancel", 0xdb0000, 0xff7777, {{{0.25, 0.1}, {0.75, 0.9}}, {{0.75, 0.1}, {0.25, 0.9}}},
                   std::move(cancel));
    tick->setPosition({15, 90});
    cross->setPosition({165, 90});
    add(tick);
    add(cross);
}
