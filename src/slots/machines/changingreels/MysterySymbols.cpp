/*
 * Turns mystery symbols over once the reels stand and joins neighbouring reels full of one symbol
 * into a wide picture. The action sends the spin's modified display to the mediator, which works
 * out the stacks from that board, puts the hidden symbols on the reels and merges after the
 * turning time. Its answer is timed so that the spin goes on when both have been seen. In classic
 * rooms the action also runs without a modified display, and the board is then read off the reels.
 */
#include "slots/machines/changingreels/MysterySymbols.h"

#include "slots/machines/changingreels/ClassicReels.h"
#include "slots/machines/changingreels/Sounds.h"

namespace zumo {

namespace {
constexpr std::string_view mysterySymbol = "209";
constexpr std::string_view stackSymbols[] = {"172", "173", "174"};
constexpr int widestStack = 5;

/// The symbol that fills a reel, or "".
std::string filling(const Value& rows) {
    auto symbol = text(rows[0]);
    return std::ranges::all_of(rows.items(), [&](auto& row) { return text(row) == symbol; }) ? symbol : "";
}
} // namespace

std::vector<SymbolStack> SymbolStack::winning(const Value& display, const std::vector<Ref<WinLineVO>>& wins) {
    // How far the lines of each symbol reach.
    std::map<std::string, std::size_t> reached;
    for (auto& win : wins) {
        if (win->triggersBonus()) return {};
        for (std::size_t reel = 0; reel < display.size(); ++reel)
            for (int row : win->mode == WinMode::line ? win->rowsOn(static_cast<int>(reel)) : std::vector<int>()) {
                // What counts is the symbol in the cell, not the one the win pays for: a line over
                // 172, 172 and a wild gives 172 a reach of reel 1.
                auto& last = reached[text(display[reel][row])];
                last = std::max(last, reel);
            }
    }
    std::vector<std::string> reels;
    for (auto& rows : display.items()) reels.push_back(filling(rows));
    std::vector<SymbolStack> stacks;
    // Wide runs are looked for first, so three full reels become one stack of 3 and not a pair
    // with a reel left over. For 172 on reels 0 to 2, width 3 is met at reel 2, and first is 2 + 1
    // - 3 = 0.
    for (int width = widestStack; width > 1; --width)
        for (auto symbol : stackSymbols) {
            int run = 0;
            for (std::size_t reel = 0; reel < reels.size(); ++reel) {
                run = reels[reel] == symbol ? run + 1 : 0;
                if (run < width) continue;
                auto first = reel + 1 - static_cast<std::size_t>(width);
                // Blanked whether the stack wins or not, so that no narrower width finds a part of
                // it again.
                std::fill_n(reels.begin() + static_cast<std::ptrdiff_t>(first), width, "");
                run = 0;
                // A stack counts if it begins no further right than its symbol's reach: with a
                // reach of 2, one that begins on reel 3 is dropped.
                if (auto end = reached.find(std::string(symbol)); end != reached.end() && first <= end->second)
                    stacks.push_back({std::string(symbol), first, width});
            }
        }
    return stacks;
}

void Ext_HFB_13_RoomModel::init() {
    RoomModel::init();
    // Whatever the base init put in must not stay beside these steps. The list may not end up
    // empty either, as the classic win takes its sounds from the first entry.
    gradedWinSounds.clear();
    for (double multiple : {2, 20, 40, 80, 120})
        gradedWinSounds.push_back({multiple, {std::begin(sound::TRAIN_WINS), std::end(sound::TRAIN_WINS)}});
}

ActionList Ext_HFB_13_RoomModel::getSpinResultActionList(const SpinVO& spin) const {
    return RoomModel::getSpinResultActionList(spin).addBefore<ActionShowSpaghetti, ActionProcessMystrySymbols>();
}

void ActionProcessMystrySymbols::execute() {
    // With no modified display there is nothing to turn over, and the step ends here. The classic
    // action goes round this test, which is why the mediator must cope with an empty display.
    if (spin().win.featureData["modified_display"].empty()) return actionCompleted();
    ActionChangeReels::execute();
}

void Ext_HFB_13_MachineMediator::onRegister() {
    ChangingMachineMediator::onRegister();
    listen(ActionProcessMystrySymbols::SET_MYSTRY_SYMBOLS, &Ext_HFB_13_MachineMediator::onMystrySymbols);
}

Value Ext_HFB_13_MachineMediator::seen() const {
    auto board = Value::list();
    for (auto& reel : view().vo().reels) {
        auto& rows = board.push(Value::list());
        for (int row = 0; row < reel->rows; ++row) rows.push(reel->shownIn(row).shown().id);
    }
    return board;
}

void Ext_HFB_13_MachineMediator::onMystrySymbols(ReelChangeEvent& event) {
    if (event.machineId != view().vo().id) return;
    const auto& told = event.data()["modified_display"];
    const auto display = told.empty() ? seen() : told;
    const auto stacks = SymbolStack::winning(display, event.wins);
    // Zero if nothing turned, so the merge need not wait. With a turning time of 1 and one stack,
    // the merge comes after 1 second and the answer after 1 + timeToLook.
    const double seen = reveal(display) ? turning() : 0;
    clock->after(seen, this, [this, stacks] { merge(stacks); });
    answer(ActionProcessMystrySymbols::MYSTRY_SYMBOLS_REVEALED, seen + (stacks.empty() ? 0 : timeToLook));
}

bool Ext_HFB_13_MachineMediator::reveal(const Value& display) {
    bool any = false;
    for (std::size_t reel = 0; reel < view().vo().reels.size(); ++reel)
        for (int row = 0; row < view().vo().reels[reel]->rows; ++row) {
            auto& shown = view().vo().reels[reel]->shownIn(row).shown();
            if (shown.id != mysterySymbol) continue;
            // Taken before put() gives the cell its new symbol, because shown refers to what the
            // cell holds now.
            const auto gate = shown.image;
            view().vo().reels[reel]->put(row, room->symbols().get(text(display[reel][row])));
            machine().reel(reel).rideThrough(row, gate);
            any = true;
        }
    if (any) playSound(sound::MYSTERY_TURNS, "Mystery_Reveal");
    return any;
}

void Ext_HFB_13_MachineMediator::merge(const std::vector<SymbolStack>& stacks) {
    for (auto& stack : stacks)
        if (auto looks = enlarged(stack.symbolId, fmt::format("{}x3_", stack.reels), stack.reels - 1))
            machine().cover({.reel = stack.reel, .reels = stack.reels, .looks = looks});
}

void installMysterySymbols(SlotRoomExtendedVersions& machines, Manners& manners) {
    installClassicMystery(manners);
    machines.add("ext_hfb_13", MachineExtension()
                                   .roomModel<Ext_HFB_13_RoomModel>()
                                   .music({.sound = "", .reelsAreHeard = true})
                                   .calmWins()
                                   .machineModel<ChangingMachineModel>()
                                   .mediator<ChangingMachineView, Ext_HFB_13_MachineMediator>());
}

} // namespace zumo
