/*
 * Makes a player's picture and two text lines once and refills them later; build has to come
 * before show, which uses the parts that it made.
 */
#include "slots/friends/PlayerTile.h"

namespace zumo {

void PlayerTile::build(Point face, double size, const TextLine& name, const TextLine& score) {
    _face = add<PictureHolder>(size, size, _standIn);
    _face->setPosition(face.x, face.y);
    _name = addLine(*this, name);
    _score = addLine(*this, score);
}

void PlayerTile::show(const std::string& face, const std::string& name, const std::string& score) {
    _face->show(face, *_pictures);
    _name->setText(name);
    _score->setText(score);
}

} // namespace zumo
