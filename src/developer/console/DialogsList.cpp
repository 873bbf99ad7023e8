/*
 * Holds named actions and shows them as a column of links on a ground that drags the whole list.
 * Entries are kept in a map, so they appear sorted by name and outlast closing; the links are
 * rebuilt at each opening and whenever an entry changes while the list is open.
 */
#include "developer/console/DialogsList.h"

#include "developer/widgets/Dragging.h"
#include "developer/widgets/LabelButton.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"

void DialogsList::addDialogToList(std::string label, std::function<void()> function, std::string tooltip) {
    // The sign is taken as unsigned because isalnum doesn't accept negative values.
    std::erase_if(label, [](unsigned char sign) { return !std::isalnum(sign) && sign != '_'; });
    if (label.empty())
        return;
    if (function)
        _entries[label] = {std::move(function), std::move(tooltip)};
    else
        _entries.erase(label);
    if (stage())
        build();
}

void DialogsList::open(Stage& stage, Point position, float fontSize) {
    _fontSize = fontSize;
    // Must come before build, which reads the stage's height; placing comes last because it needs
    // the finished size.
    stage.add(shared_from_this());
    build();
    placeWithinStage(*this, position);
}

void DialogsList::close() {
    removeAll(true);
    removeFromParent();
}

// The letters get smaller where the rows would not fit on the stage.
void DialogsList::build() {
    constexpr float ROW_HEIGHT = 1.3F, SHARE_OF_STAGE = 0.9F;
    const auto rows = static_cast<float>(_entries.size() + 1);
    // With 40 entries, the close link makes 41 rows: on a stage 1000 high, 900 / 41 gives rows of
    // about 22, even if the font asked for 59.8.
    const float row = std::min(_fontSize * ROW_HEIGHT, SHARE_OF_STAGE * stage()->stageHeight() / rows);
    ButtonLook look{
        .color = 0x222222, .font = ButtonLook::BOLD, .fontSize = row / ROW_HEIGHT, .inset = 2, .height = row};

    removeAll(true);
    const auto addLink = [&](const std::string& label, const Entry& entry) {
        const auto link = std::make_shared<LabelButton>(label, look, entry.function);
        link->setTooltip(entry.tooltip);
        link->setY(static_cast<float>(count()) * row);
        add(link);
    };
    addLink("X", {[this] { close(); }, "Close"});
    look.font = ButtonLook::PLAIN;
    for (const auto& [key, entry] : _entries)
        addLink(key, entry);

    // Made after the links, since it takes their size and would upset the count that sets their
    // rows.
    const auto ground = std::make_shared<Quad>(width(), height(), look.color);
    insert(ground, 0);
    _drag = dragBy(*ground, *this);
}
