#include "content/packer/Art.h"
#include "content/packer/paint/Icons.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
std::vector<Picture> offer(double width, double scale, const Colour& colour, std::string_view text) {
    return button(width, 62, scale, colour, label(text, 23, scale, width - 26), 17);
}

constexpr double side = 46;
Picture fill(double scale, const Colour& colour) {
    return drawn(side - 8, side - 8, scale, [&](Pen& pen) {
        roundRect(pen, 1, 1, side - 10, side - 10, 8);
        pen.fill(linear(0, 0, 0, side, {{0, colour.lighter(0.25)}, {1, colour.darker(0.2)}}));
    });
}
} // namespace

/// The buttons of the lobby that the operator shows and hides, and the challenges' bar beside the machines.
void makeEvents(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet lobby("offers", Priority::lobbySheet);
    lobby.animation("sale_btn", offer(150, s, Colour(0xE02848), "SALE!"), true);
    lobby.animation("event_btn", offer(190, s, Colour(0x22B04A), "CHALLENGES"), true);
    lobby.leaveIn(product, "common");

    Sheet room("events", Priority::roomSheet);
    room.animation("ce_message_box", {drawn(176, 98, s, [&](Pen& pen) {
                       plate(pen, 2, 2, 172, 92, {Colour(0x2A5AA8), Colour(0x0E1E4A), 14, 4}, s);
                   })});
    room.animation("ce_red_box", {drawn(176, 98, s, [&](Pen& pen) {
                       plate(pen, 2, 2, 172, 92, {Colour(0xA82A3A), Colour(0x4A0E1A), 14, 4}, s);
                       pen.drawCentred(label("CHALLENGES", 17, s, 150), 88, 25);
                   })});
    room.animation("ce_fill_default", {drawn(side, side, s, [&](Pen& pen) {
                       plate(pen, 1, 1, side - 2, side - 3, {Colour(0x3A1030), Colour(0x14041A), 10, 3}, s);
                   })});
    room.animation("ce_fill_blue", {fill(s, Colour(0x2F6FE0))});
    room.animation("ce_fill_green", {fill(s, Colour(0x1F7A3A))});
    room.animation("ce_ingame_fill_green", {fill(s, Colour(0x35C95A))});
    room.animation("ce_ingame_active_challenge", {emoji("🎯", 28, s, 1.4)});
    room.animation("ce_ingame_fill_blue", {fill(s, Colour(0xE0A020))});
    room.animation("ce_ingame_completed", {emoji("🏆", 28, s, 1.4)});
    room.leaveIn(product, "common");
}

} // namespace zumo::packer
