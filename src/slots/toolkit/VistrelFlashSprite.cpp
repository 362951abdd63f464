/*
 * Keeps a sprite and its counterpart _flashContent in step: what is set here goes to the base
 * first and then, unchanged, to the counterpart, which must exist by then.
 */
#include "slots/toolkit/VistrelFlashSprite.h"

namespace zumo {

void VistrelFlashSprite::setX(double x) {
    VistrelSprite::setX(x);
    _flashContent->setX(x);
}
void VistrelFlashSprite::setY(double y) {
    VistrelSprite::setY(y);
    _flashContent->setY(y);
}
void VistrelFlashSprite::setScaleX(double scale) {
    VistrelSprite::setScaleX(scale);
    _flashContent->setScaleX(scale);
}
void VistrelFlashSprite::setScaleY(double scale) {
    VistrelSprite::setScaleY(scale);
    _flashContent->setScaleY(scale);
}
void VistrelFlashSprite::setAlpha(double alpha) {
    VistrelSprite::setAlpha(alpha);
    _flashContent->setAlpha(alpha);
}
void VistrelFlashSprite::setVisible(bool visible) {
    VistrelSprite::setVisible(visible);
    _flashContent->setVisible(visible);
}

void VistrelFlashSprite::addChild(const Ref<DisplayObject>& child) {
    // Only a child of this class brings a counterpart, which is hung into ours so that both trees
    // have the same shape. Other children go into this sprite alone.
    if (auto both = cast<VistrelFlashSprite>(child)) _flashContent->addChild(both->_flashContent);
    VistrelSprite::addChild(child);
}

void VistrelFlashSprite::cleanUp() {
    _flashContent->cleanUp();
    VistrelSprite::cleanUp();
}

} // namespace zumo
