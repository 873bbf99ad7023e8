/*
 * Adds visual extras to the field: a turning gem, lights over the gems of a colour, and a picture
 * used as the pointer. The lights share one container, so removing that takes them all away. The
 * cursor picture joins its container at the first move, and from then on its visibility and that
 * of the system pointer are kept opposite.
 */
#include "attic/play/Skills.h"

#include "core/SystemManager.h"
#include "platform/display/Image.h"
#include "platform/display/Stage.h"
#include "platform/motion/Tween.h"
#include "resource/ConstantsAsset.h"

#include <numbers>

using namespace laterSkills;

void laterSkills::spin(const std::shared_ptr<GemView>& gem, Clock& clock, bool isSpinning) {
    // Clearing the old tween and the angle first keeps a second call from adding a second turn.
    clock.removeWithTarget(gem.get());
    gem->setRotation(0);
    if (isSpinning)
        tween(clock, gem, 1).to(ROTATION, 2 * std::numbers::pi_v<float>).repeat(0);
}

ColourLights::ColourLights(const Pack& pictures, TQGameFieldView& field, int color) {
    static constexpr const char* LIGHTS[] = {"AnimRedLight",   "AnimOrangeLight", "AnimYellowLight",
                                             "AnimGreenLight", "AnimBlueLight",   "AnimPurpleLight"};
    const SkillEffect::Source source{pictures, "AnimSkillPigsOne",
                                     ConstantsAsset::HEROES_AND_SKILLS_ANIMATIONS[ConstantsAsset::PIGS]};
    field.middleCellsEntitiesLayer().add(_lights);
    // The colour is used as an index into LIGHTS, so the check must come first; for other types
    // the container stays empty.
    if (GemTypes::isTrueColorType(color))
        for (const CellModel* cell : field.board().fieldUtils().getCellsByTypeSubtype(color))
            source.addTo(*_lights, LIGHTS[color], field.getCellCenterPoint(cell->position()))->play();
}

CursorHelper::CursorHelper(const Pack& pictures, Container& container, const std::string& cursorTextureName)
    : _container(container),
      _image(pictures->getImage(cursorTextureName.empty() ? "Cursor" : cursorTextureName)) {}

CursorHelper::~CursorHelper() {
    // This has to come before the removal: setVisible does nothing for a picture without a parent,
    // and the system pointer would stay hidden.
    setVisible(false);
    if (_image)
        _image->removeFromParent(true);
}

void CursorHelper::moveCursor(Point global) {
    if (!_image)
        return;
    if (!_image->parent()) {
        _container.add(_image);
        setVisible(true);
    }
    _image->setPosition(_container.toLocal(global));
}

void CursorHelper::setVisible(bool isVisible) {
    if (!_image || !_image->parent())
        return;
    _image->setVisible(isVisible);
    SystemManager::getInstance()->stage()->showPointer(!isVisible);
}
