#include "content/packer/Art.h"
#include "content/packer/Settings.h"
#include "content/packer/Tunes.h"

namespace zumo::packer {

namespace {
void leave(Product& product, const std::string& id, const std::string& folder, const Outline& tune) {
    const auto asset = "sound_" + id;
    product.asset(asset, folder + "/" + id + ".ogg", "mp3", Priority::background,
                  sound::encode(playTune(tune), isLoop(tune)));
    product.sound(id, asset);
    tune.refuseUnread();
}

// What a machine says when its symbols win: the same words in its own voice.
constexpr auto machineWords = R"(
win
    loudness 0.6
    rings 0.9
    room 0.3 0.6
    tempo 200
    play VOICE 0.8 C5 E5 G5 C6
wild
    loudness 0.7
    rings 1.2
    room 0.35 0.7
    tempo 210
    play VOICE 0.7 C5 G5 C6 E6 G6 C7
    play bell 0.25 . . . . . C6+G6
bonus
    loudness 0.75
    rings 1.4
    room 0.4 0.7
    tempo 170
    play VOICE 0.7 A5 C6 E6 A6 C7 E7
    play bell 0.4 A5+E6 . . . . A6
    play cymbal 0.25 C4
)";
} // namespace

void makeSounds(Product& product, const fs::path& content, const std::string& name) {
    product.packed(true);
    const auto file = "sounds/" + name;
    const auto sounds = Outline::load(content / file, file);
    for (auto sound : sounds.all("sound")) leave(product, sound->text(), "sounds", *sound);
    sounds.refuseUnread();
}

void makeMachineSounds(Product& product, const Machine& machine) {
    const auto folder = "rooms/" + machine.key;
    leave(product, roomSound(machine, 1), folder, machine.theme->one("music"));
    std::string words = machineWords;
    const auto& voice = machine.theme->one("voice").text();
    for (std::size_t at; (at = words.find("VOICE")) != words.npos;) words.replace(at, 5, voice);
    const auto said = Outline::parse(words, "machines/" + machine.key + ".theme: voice");
    int number = 4;
    for (auto word : {"win", "wild", "bonus"}) leave(product, roomSound(machine, number++), folder, said.one(word));
}

} // namespace zumo::packer
