/*
 * Checks the gifts and people of the settings once, then turns them into pictures, client settings
 * and data for the server. The constructor reads the file through `Outline`, which does the
 * refusing, and keeps a plain parse in `_settings` that the other methods read without testing
 * again. The methods share no list of names: each builds ids and paths with the same small
 * helpers, so these must stay the single source. A person's place in the list is also the number
 * of the picture, so the order counts.
 */
#include "content/packer/Friends.h"

#include "content/packer/Outline.h"
#include "content/packer/paint/Shapes.h"
#include "runtime/core/Json.h"

namespace zumo::packer {

using namespace paint;

namespace {
// Serves as asset id, as stem of the file names and as key of the message, so `draw` and `gifts`
// agree without passing anything on.
std::string giftAsset(const Value& gift) { return "gift_" + text(gift["id"]); }
// Counts from 0 while the files count from 1: number 0 is people/01.jpg.
std::string portrait(std::size_t number) { return fmt::format("people/{:02}.jpg", number + 1); }
/// Of players who are in the social network.
std::string face(std::size_t number) { return fmt::format("faces/{:02}.jpg", number + 1); }

/// A face before a light of its own colour.
Picture paintPortrait(const std::string& face, std::size_t number) {
    constexpr double size = 160, golden = 0.61803;
    // Steps by the golden ratio around a colour circle of 6 parts, so that neighbours in the list
    // get hues far apart: 0, 3.71 and 1.42 for the first three.
    const double hue = std::fmod(static_cast<double>(number) * golden, 1) * 6;
    // One channel of a pure hue, from a wave that is shifted for each channel. Hue 0 gives 1 for
    // red, as |0 - 3| - 1 = 2 is clamped, and 0 for green and blue, where |4 - 3| - 1 and |2 - 3|
    // - 1 are both 0.
    const auto part = [&](double shift) { return std::clamp(std::abs(std::fmod(hue + shift, 6) - 3) - 1, 0.0, 1.0); };
    const Colour light = Colour(part(0), part(4), part(2)).mix(white, 0.15);
    return drawn(size, size, 1, [&](Pen& pen) {
        pen.cover(radial(size / 2, size * 0.4, size * 0.85, {{0, light.lighter(0.4)}, {1, light.darker(0.5)}}));
        pen.drawCentred(rounded(emoji(face, 122, 1, 4), 14, 0.5), size / 2, size * 0.53);
    });
}

Picture paintGift(const std::string& art, double size) {
    return drawn(size, size, 1, [&](Pen& pen) {
        // All measures are shares of `size`, so the picture of 160 and the icon of 56 have the
        // same proportions.
        const auto thing = rounded(emoji(art, size * 0.84, 1, size * 0.08), size * 0.1, 0.5);
        pen.drawCentred(glow(thing, Colour(0, 0, 0, 0.6), size * 0.03), size / 2, size * 0.52);
        pen.drawCentred(thing, size / 2, size / 2);
    });
}
} // namespace

Society::Society(const fs::path& content) {
    constexpr auto name = "settings/friends.json";
    const auto text = readFile(content / name);
    const auto file = Outline::json(text, name);
    const auto& gifts = file.one("gifts");
    // Ids must differ, since files, assets and messages are named after them.
    gifts.refuseTwice("id");
    for (auto* gift : gifts.each()) {
        // The results are dropped on purpose: asking is the check that the field is there, and it
        // counts as reading for `refuseUnread` below.
        for (auto* word : {"id", "name", "art"}) gift->one(word);
        gift->one("coins").amount();
        // A gift is either sold for dollars or lasts for some minutes. Zero passes in both cases.
        if (auto* dollars = gift->find("dollars"))
            dollars->amountAt(0, 0); // only the regulars give what costs nothing
        else
            gift->one("minutes").amountAt(0, 0); // and what stays for ever has none
    }
    for (auto* person : file.one("people").each()) {
        for (auto* word : {"name", "face"}) person->one(word);
        person->one("level").amount();
        auto& mood = person->one("mood");
        mood.choice(mood.text(), {"cheerful", "generous", "keen", "shy"});
    }
    file.one("faces");
    // Has to follow all the reading above: a field that is asked for later would be refused as
    // unknown.
    file.refuseUnread();
    // Parsed again from the same text, now that it has passed, into the form that the other
    // methods use.
    _settings = parseJson(text);
}

void Society::draw(Product& product) const {
    for (auto& gift : _settings["gifts"].items()) {
        const auto id = giftAsset(gift), art = text(gift["art"]);
        product.asset(id, fmt::format("gifts/{}.webp", id), "image", Priority::onDemand, paintGift(art, 160).webp());
        product.asset(id + "_icon", fmt::format("gifts/{}_icon.webp", id), "image", Priority::onDemand,
                      paintGift(art, 56).webp());
    }
    auto& people = _settings["people"];
    for (std::size_t i = 0; i < people.size(); ++i)
        product.file(portrait(i), paintPortrait(text(people[i]["face"]), i).jpeg());
    auto& faces = _settings["faces"];
    for (std::size_t i = 0; i < faces.size(); ++i) product.file(face(i), paintPortrait(text(faces[i]), i).jpeg());
}

Value Society::gifts(Value& messages) const {
    auto list = Value::list();
    for (auto& gift : _settings["gifts"].items()) {
        const auto id = giftAsset(gift);
        messages.set(id, gift["name"]);
        const bool isForSale = gift.has("dollars");
        // `entry` refers to the record inside the list. The price is added through it before the
        // next gift is pushed.
        auto& entry = list.push(Value::record({{"id", gift["id"]},
                                               {"message_id", id},
                                               {"type", isForSale ? "coins" : "virtual"},
                                               {"expires_in_mins", text(gift["minutes"])},
                                               {"is_purchasable", isForSale ? "1" : "0"},
                                               {"image_asset_id", id},
                                               {"icon_asset_id", id + "_icon"}}));
        // The two kinds carry their price in different forms: a list with one record for those
        // with dollars, a plain `cost_coins` for the others. A price of 5 dollars gets the prefix
        // "gift_", one of 0 gets an empty prefix.
        if (isForSale)
            entry.set("cost", Value::list({Value::record({{"dollar", gift["dollars"]},
                                                          {"coins", gift["coins"]},
                                                          {"gift_coin_discount", 0},
                                                          // Only the regulars give what costs nothing.
                                                          {"prefix", whole(gift["dollars"]) > 0 ? "gift_" : ""},
                                                          {"id", gift["id"]}})}));
        else
            entry.set("cost_coins", gift["coins"]);
    }
    return list;
}

// Leaves out the emoji from which the portraits were painted and gives the paths of the finished
// pictures instead.
Value Society::forServer(const Value& gifts) const {
    auto people = Value::list();
    for (auto& person : _settings["people"].items())
        people.push(Value::record({{"name", person["name"]},
                                   {"level", person["level"]},
                                   {"mood", person["mood"]},
                                   {"picture", "assets/shared/" + portrait(people.size())}}));
    // The growing list is its own counter: with nothing in it the first path ends in faces/01.jpg,
    // and the loop stops when there are as many paths as faces in the settings.
    auto faces = Value::list();
    while (faces.size() < _settings["faces"].size()) faces.push("assets/shared/" + face(faces.size()));
    return Value::record({{"gifts", gifts}, {"people", people}, {"faces", faces}});
}

} // namespace zumo::packer
