#pragma once

#include "slots/friends/BuddyPictures.h"
#include "slots/toolkit/TextLine.h"

namespace zumo {

/// One of several players, side by side: his face, and two lines that tell who he is and how he does.
class PlayerTile : public VistrelSprite {
public:
    /// Faces are square. `standIn` is that of who has none.
    PlayerTile(BuddyLoadAsset& pictures, Ref<Texture> standIn) : _pictures(&pictures), _standIn(std::move(standIn)) {}

protected:
    /// Above what is there already.
    void build(Point face, double size, const TextLine& name, const TextLine& score);
    void show(const std::string& face, const std::string& name, const std::string& score);

private:
    Ref<BuddyLoadAsset> _pictures;
    Ref<Texture> _standIn;
    Ref<PictureHolder> _face;
    Ref<TextField> _name, _score;
};

} // namespace zumo
