/*
 * Builds the tile of a friend and the panel that tells of a gift, both from one flat row of
 * numbers each. FriendProfile makes its parts once and is then filled by update as often as
 * needed; SocialBar_Gift is built whole from its message. The rows are read by fixed index without
 * a check of their length, so their order and size must match the code.
 */
#include "slots/socialbar/FriendProfile.h"

#include "slots/core/Formats.h"
#include "slots/socialbar/Layout.h"
#include "slots/toolkit/TextLine.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;

constexpr Color lemon = 0xFFFF55, white = 0xFFFFFF;

bool isWide() { return SlotViewConfig::enabled(SlotViewConfigRoomKeys::SOCIAL_BAR_TAB_LAYOUT); }

/// `layout` begins with how much narrower than `width` the line is; its height, size, x and y follow.
TextLine lineOf(std::span<const double> layout, double width, const char* font, Color color) {
    return {{layout[3], layout[4], width - layout[0], layout[1]},
            {.font = font, .size = layout[2], .color = color, .bold = true}};
}

/// Thousands where there is no room for all digits.
std::string winOf(const Value& wins) {
    const std::size_t most = isWide() ? 12 : 8;
    auto digits = std::to_string(std::max<std::int64_t>(whole(wins), 0));
    // Cuts the last three digits without rounding: where 8 are allowed, 123456789 becomes 123456K.
    if (digits.size() > most) digits.replace(digits.size() - 3, 3, "K");
    return digits;
}
} // namespace

Ref<Animation> SocialBarSources::art(const char* name) const {
    auto art = config.getAnimation(name);
    // Throws, so callers can use the art without testing it for null.
    if (!art) throw std::runtime_error(fmt::format("there is no \"{}\" for the social bar", name));
    return art;
}

void FriendProfile::postConstruct() {
    VistrelInteractiveObject::postConstruct();
    setTouchGroup(true);
    // Places 0 to 4 are the name's line, 5 to 9 that of the wins, 10 to 13 the positions of
    // picture and gift, 14 to 17 the sizes of gift and picture.
    auto row = SlotViewConfig::row(G::FRIEND_PROFILE);
    auto frame = _sources.art("friend_profile_frame");
    addChild(frame);
    _picture = add<PictureHolder>(row[16], row[17], _sources.guest());
    _picture->setPosition(row[10], row[11]);
    _name = addLine(*this, lineOf(row, frame->width(), "Helvetica", lemon));
    _wins = addLine(*this, lineOf(row.subspan(5), frame->width(), "Helvetica", white));
    // Replaces the y that lineOf has set: for the wins, place 9 counts up from the frame's lower
    // edge. With a frame 120 high, 30 gives 90.
    _wins->setY(frame->height() - row[9]);
    _gift = add<PictureHolder>(row[14], row[15]);
    _gift->setPosition(row[12], row[13]);
}

void FriendProfile::update(const Value& player) {
    _id = text(player["ID"]);
    _name->setText(restrictNameLength(text(player["Name"]), isWide() ? 10 : 6));
    _wins->setText(winOf(player["Wins"]));
    _picture->show(text(player["Pic"]), _sources.pictures);
    if (!player.has("giftID")) return; // it is still the same
    auto gift = text(player["giftID"]);
    _gift->show(gift == "-1" ? "" : _sources.gifts.getGiftIconURLByID(gift), _sources.pictures);
}

bool FriendProfile::isPhoto() const {
    auto service = _sources.config.getAppData("photo_service");
    // An empty service must be ruled out first, because find would report it in any source and
    // each picture would pass for a photo.
    return !service.empty() && _picture->source().find(service) != std::string::npos;
}

void SocialBar_Gift::postConstruct() {
    constexpr std::size_t letters = 10;
    auto row = SlotViewConfig::row(G::SOCIAL_BAR_GIFT);
    auto ground = _sources.art("SentGift");
    ground->setPosition(row[37], row[38]);
    addChild(ground);
    const auto receiver = text(_message["Receiver"]["Name"]);
    const bool isForEverybody = receiver == "Everyone";
    // Each entry is the y of a frame and the name on it. The receiver is matched with the player
    // by name.
    const std::pair<double, std::string> people[] = {{0, text(_message["Sender"]["Name"])},
                                                     {row[0], receiver == _me ? "You!" : receiver}};
    for (std::size_t i = 0; i < std::size(people); ++i) {
        auto frame = _sources.art("friend_profile_frame");
        frame->setY(people[i].first);
        addChild(frame);
        // Sender's line at places 1 to 5, receiver's at 6 to 10. Lines belong to the panel and not
        // to the frame, so the second y must include the frame's offset.
        addLine(*this, lineOf(row.subspan(1 + 5 * i), frame->width(), "Futura", lemon))
            ->setText(restrictNameLength(people[i].second, letters));
    }
    addPicture(21, text(_message["Sender"]["Pic"]));
    // A gift to everybody has no single receiver to picture, so group art fills that spot, its
    // size and position at places 29 to 32.
    if (isForEverybody) {
        auto group = _sources.art("group_img");
        group->setPosition(row[31], row[32]);
        group->setWidth(row[29]);
        group->setHeight(row[30]);
        addChild(group);
    } else {
        addPicture(25, text(_message["Receiver"]["Pic"]));
    }
    addPicture(33, text(_message["Gift"]["Pic"]));
}

/// From this place of the layout on: width, height, x, y.
void SocialBar_Gift::addPicture(std::size_t place, const std::string& source) {
    auto row = SlotViewConfig::row(G::SOCIAL_BAR_GIFT).subspan(place);
    auto picture = add<PictureHolder>(row[0], row[1], _sources.guest());
    picture->setPosition(row[2], row[3]);
    picture->show(source, _sources.pictures);
}

} // namespace zumo
