/*
 * Plays tunes written as outlines, encodes them and registers them in a Product, either from a
 * file of shared sounds or from the theme of one machine. Both ways end in leave(), which handles
 * one tune. A machine's own sounds go by number: 1 is its music, 4 to 6 are the win words and 7
 * onwards is the song of a symbol, if the theme has one. The notes then tie events to these ids.
 */
#include "content/packer/Art.h"
#include "content/packer/Settings.h"
#include "content/packer/Tunes.h"
#include "runtime/core/Json.h"

namespace zumo::packer {

namespace {
// The check for unread words has to come last, because playing the tune and asking whether it
// loops are what read the outline.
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

/// The machine's words in its own voice.
Outline spoken(const Machine& machine, std::string words) {
    const auto& voice = machine.theme->one("voice").text();
    // The search starts again from the front after each replacement, so the text of a voice must
    // not itself contain VOICE.
    for (std::size_t at; (at = words.find("VOICE")) != words.npos;) words.replace(at, 5, voice);
    return Outline::parse(words, "machines/" + machine.key + ".theme: voice");
}

/// A symbol that sings while the reels stop: a note for each of them, and one for further lines.
void makeSong(Product& product, const Machine& machine, const std::string& folder) {
    const auto* singer = machine.theme->find("sings");
    if (!singer) return;
    const auto symbol = std::ranges::find(machine.symbols, singer->text(), &Symbol::name);
    if (symbol == machine.symbols.end()) singer->fail("there is no such symbol");
    // Follows the last number that makeMachineSounds gives to its words; another word there has to
    // move this too.
    constexpr int first = 7; // of the machine's sounds
    int number = first;
    // There must be reelCount + 1 chords, as the notes below refer to the numbers from first to
    // first + reelCount. Six chords fill 7 to 12.
    for (auto* chord : {"C5+G5", "D5+A5", "E5+C6", "G5+D6", "C6+E6+G6", "G6"}) {
        const auto note = spoken(machine, fmt::format(R"(
note
    loudness 0.75
    rings 0.9
    room 0.35 0.6
    tempo 150
    play VOICE 0.8 {0} - - -
    play celesta 0.4 {0} - - -
)",
                                                      chord));
        leave(product, roomSound(machine, number++), folder, note.one("note"));
    }
    for (int reel = 0; reel < reelCount; ++reel)
        product.notes.edit("room_sounds").set(fmt::format("bonus_{}", reel + 1), roomSound(machine, first + reel));
    product.notes.edit("params").set("win_line_anim_sound", roomSound(machine, first + reelCount));
    product.notes.edit("params").set(
        "escalating_symbols", toJson(Value::record({{"symbols", Value::list({Value::record({{"id", symbol->id}})})}})));
}
} // namespace

void makeSounds(Product& product, const fs::path& content, const std::string& name) {
    product.packed(true);
    const auto file = "sounds/" + name;
    const auto sounds = Outline::load(content / file, file);
    for (auto sound : sounds.all("sound")) leave(product, sound->text(), "sounds", *sound);
    // leave() checks inside a sound; this covers what stands beside the sounds.
    sounds.refuseUnread();
}

void makeMachineSounds(Product& product, const Machine& machine) {
    const auto folder = "rooms/" + machine.key;
    leave(product, roomSound(machine, 1), folder, machine.theme->one("music"));
    const auto said = spoken(machine, machineWords);
    int number = 4;
    for (auto word : {"win", "wild", "bonus"}) leave(product, roomSound(machine, number++), folder, said.one(word));
    makeSong(product, machine, folder);
    for (auto* sound : machine.theme->all("sound")) {
        // The first word is the id, and an optional second one is the event that plays it: with
        // "chime spin", room_sounds gets spin = chime.
        const auto& words = sound->words();
        if (words.empty()) sound->fail("a sound needs an id");
        leave(product, words[0], folder, *sound);
        if (words.size() > 1) product.notes.edit("room_sounds").set(words[1], words[0]);
    }
}

} // namespace zumo::packer
