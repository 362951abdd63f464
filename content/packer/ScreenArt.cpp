#include "content/packer/Art.h"
#include "content/packer/Timeline.h"
#include "content/packer/paint/Widgets.h"

namespace zumo::packer {

using namespace paint;

namespace {
std::vector<Picture> textButton(double w, double h, double scale, std::uint32_t colour, std::string_view text) {
    return button(w, h, scale, Colour(colour), label(text, h * 0.34, scale, w - 24));
}
Picture field(double w, double h, double scale) {
    return drawn(w, h, scale, [&](Pen& pen) { plate(pen, 3, 2, w - 6, h - 6, {}, scale); });
}
} // namespace

void makeLobby(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet sheet("lobby", Priority::lobbySheet);
    sheet.animation(
        "lobby_bg", {drawn(1280, 800, s, [&](Pen& pen) {
            pen.cover(linear(0, 0, 0, 800, {{0, Colour(0x1B0B45)}, {0.6, Colour(0x7A2A8C)}, {1, Colour(0x2A0B3C)}}));
        })});
    sheet.animation("room_locked", {field(287, 56, s)});
    sheet.animation("btn_play", textButton(121, 58, s, 0x2FB344, "PLAY"), true);
    sheet.texture("room_icon_default_0001", field(301, 340, s));
    sheet.texture("lobby_icon_lock_0001", emoji("🔒", 70, s, 4));
    sheet.animation("slotsZumoLogo", {sign(lettering("Slots Zumo", fonts::script.sized(44), s, 10), {})});
    sheet.animation("fbloginBtn", textButton(180, 60, s, 0x2F6FD0, "CONNECT"), true);
    sheet.animation("lobby_fl_btn", textButton(140, 60, s, 0x8A3FD0, "FRIENDS"), true, Value::record({{"x", 1120}}));
    sheet.animation("free_play_close", textButton(60, 60, s, 0xD03F4F, "X"), true,
                    Value::record({{"x", 1200}, {"y", 20}}));
    sheet.animation("moreGamesBtn", textButton(160, 70, s, 0x2F8FD0, "MORE"), true);
    sheet.animation("sale_btn", textButton(160, 70, s, 0xD03F4F, "SALE"), true);
    for (auto name : {"fl_heading_bg", "fl_tile_bg", "fl_2_bg"}) sheet.animation(name, {field(200, 40, s)});
    for (auto name : {"frnd_online", "frnd_playing", "friends_stranger", "frnd_offline"})
        sheet.animation(name, {field(107, 130, s), field(107, 130, s)}, true);
    sheet.leaveIn(product, "common");
}

void makeTopBar(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet sheet("topbar", Priority::preloader);
    sheet.animation("hud_top_bg", {drawn(1280, 104, s, [&](Pen& pen) { plate(pen, -20, -20, 1320, 118, {}, s); })});
    sheet.animation("hud_lobby", textButton(84, 84, s, 0x8A3FD0, "LOBBY"), true);
    sheet.animation("hud_profile", {field(86, 86, s)});
    sheet.animation("hud_level_bg", {field(250, 36, s)});
    sheet.animation("hud_level_fill", {drawn(244, 30, s, [&](Pen& pen) {
                        roundRect(pen, 4, 3, 234, 22, 11), pen.fill(Colour(0x35D0FF));
                    })});
    sheet.animation("hud_notification", textButton(70, 70, s, 0x2F8FD0, "MAIL"), true);
    sheet.animation("hud_settings", textButton(82, 82, s, 0x8A3FD0, "SET"), true);
    sheet.animation("hud_buy", textButton(86, 82, s, 0x2FB344, "BUY"), true);
    sheet.animation("hud_cash", {field(320, 82, s)});
    sheet.animation("sale_end_btn", textButton(120, 80, s, 0xD03F4F, "SALE"), true);
    sheet.animation("hud_bonus_bg", {field(264, 82, s)});
    sheet.animation("hud_bonus_fill", {drawn(240, 20, s, [&](Pen& pen) {
                        roundRect(pen, 0, 0, 240, 20, 10), pen.fill(Colour(0xFFC931));
                    })});
    sheet.animation("hud_bonus_glow", {field(264, 82, s)});
    sheet.animation("hud_collect_bonus", textButton(264, 82, s, 0x2FB344, "COLLECT"), true);
    sheet.animation("hud_free_game", textButton(90, 80, s, 0x2F8FD0, "FREE"), true);
    for (auto name : {"hud_free_game_counter", "hud_free_game_glow", "free_play_tip", "free_play_tip_afterpurchase"})
        sheet.animation(name, {field(120, 80, s)});
    sheet.animation("room_loading_bar", {field(420, 28, s)});
    sheet.animation("room_loading_bar_fill", {drawn(414, 22, s, [&](Pen& pen) {
                        roundRect(pen, 3, 3, 408, 16, 8), pen.fill(Colour(0xFFC931));
                    })});
    std::vector<Picture> turning;
    for (int i = 0; i < 12; ++i) turning.push_back(coin(112, s, i / 12.0));
    sheet.animation("loader_anim", turning);
    sheet.texture("profile_default_icon_0001", emoji("🙂", 80, s, 3));
    sheet.texture("profile_default_icon_0002", field(86, 86, s));
    sheet.leaveIn(product, "common");
}

void makeConsole(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet sheet("console", Priority::roomSheet);
    sheet.animation("room_btns_bet", {drawn(1280, 134, s, [&](Pen& pen) { plate(pen, -20, 6, 1320, 160, {}, s); })});
    for (auto name : {"room_btns_lines", "room_btns_totalBet", "room_btns_reward"})
        sheet.animation(name, {field(180, 60, s)});
    sheet.animation("room_btns_minus", textButton(120, 76, s, 0x8A3FD0, "-"), true);
    sheet.animation("room_btns_plus", textButton(120, 76, s, 0x8A3FD0, "+"), true);
    sheet.animation("room_btns_betMax", textButton(132, 124, s, 0xD0733F, "MAX BET"), true);
    sheet.animation("room_btns_gamble", textButton(132, 124, s, 0x2F8FD0, "GAMBLE"), true);
    sheet.animation("room_btns_help", textButton(138, 126, s, 0x8A3FD0, "PAYS"), true);
    auto spin = textButton(134, 124, s, 0x2FB344, "SPIN");
    for (auto& frame : textButton(134, 124, s, 0xD0A02F, "AUTO")) spin.push_back(frame);
    sheet.animation("room_btns_spin", spin, true);
    sheet.animation("room_btns_spinStop", textButton(134, 124, s, 0xD03F4F, "STOP"), true);
    sheet.leaveIn(product, "common");
}

void makeWins(Product& product) {
    const double s = product.scale();
    product.packed(true);
    Sheet sheet("effects", Priority::preloader);
    std::vector<Picture> turning, digits, glints;
    for (int i = 0; i < 12; ++i) turning.push_back(coin(80, s, i / 12.0));
    for (auto text : {"1", "2", "3", "4", "5", "6", "7", "8", "9", "0", ","})
        digits.push_back(sign(lettering(text, fonts::heavy.sized(90), s, 14), {}));
    for (int i = 0; i < 14; ++i)
        glints.push_back(
            drawn(60, 60, s, [&](Pen& pen) { glint(pen, 30, 30, 28 * std::sin(i * 0.224)), pen.fill(white); }));
    sheet.animation("megawin_coin_1", turning);
    sheet.texture("coin_0001", turning[0]);
    sheet.animation("megawin_counter_num", digits);
    sheet.animation("megawin_counter_bg", {field(760, 130, s)});
    sheet.animation("megawin_txt_glow", glints);
    sheet.animation("bigwin_bigTxt", {sign(lettering("BIG WIN!", fonts::heavy.sized(80), s, 16), {})});
    sheet.animation("megawin_bigTxt", {sign(lettering("MEGA WIN!", fonts::heavy.sized(80), s, 16), {})});
    sheet.animation("megawin_bigCircle", {drawn(300, 300, s, [&](Pen& pen) {
                        star(pen, 150, 150, 150, 40, 16),
                            pen.fill(radial(150, 150, 150, {{0, Colour(0xFFE9A0)}, {1, Colour(1, 0.8, 0.2, 0)}}));
                    })});
    sheet.texture("circle", drawn(40, 40, s, [&](Pen& pen) {
                      circle(pen, 20, 20, 20), pen.fill(radial(20, 20, 20, {{0, white}, {1, Colour(1, 1, 1, 0)}}));
                  }));
    sheet.texture("message_bar_0001", field(860, 40, s));
    sheet.texture("black_patch_square", drawn(16, 16, s, [&](Pen& pen) { pen.cover(black); }));
    sheet.leaveIn(product, "common");
}

void makeDialogs(Product& product, const fs::path& content) {
    product.packed(true);
    const auto art = [&](const std::string& name) {
        const auto file = "timeline/" + name + ".svg";
        return bytesOf(finishTimeline(readFile(content / file), file, content, product.scale()));
    };
    product.asset("dialogs", "common/dialogs.svg", "swf", Priority::preloader, art("dialogs"));
    product.asset("waiting", "common/waiting.svg", "swf", Priority::preloader, art("waiting"));
    product.notes.edit("params").set("waiting_anim_swf", "waiting");
}

} // namespace zumo::packer
