#include "content/packer/ServerMachine.h"

#include <random>

namespace zumo::packer {

namespace {
constexpr double wantedReturn = 0.95;

/// Only those that pay change places: wilds, bonus symbols, stacks and what rules collect stay as rare as they are.
bool isOrdinary(const Symbol& symbol) {
    return symbol.type == Symbol::Type::normal && symbol.pays[reelCount] > 0 && symbol.stack == 1;
}

/// How far a machine is from what it should be; 0 is perfect.
double fault(const server::Returns& returns, const Machine& machine) {
    auto fault = std::abs(returns.total - wantedReturn);
    if (!machine.bonuses.empty()) {
        // Anything well within the bounds is good enough, but a bonus that never comes is no machine at all.
        const auto spins = std::max(returns.spinsPerBonus, 1.0);
        const auto off =
            std::max(std::log(leastSpinsPerBonus(machine) * 1.15 / spins), std::log(spins * 1.05 / mostSpinsPerBonus));
        fault += returns.spinsPerBonus > 0 ? std::max(off, 0.0) * 0.2 : 1;
    }
    // On the first reel one can be the last of its kind, without which no line pays for it.
    for (auto& symbol : machine.symbols)
        if (isOrdinary(symbol) && machine.mostOf(symbol) < 3) fault += 0.05;
    return fault;
}

class Search {
public:
    explicit Search(Machine& machine) : _machine(machine) {}

    void begin() {
        // Where two symbols win bonus games, each has to be rarer.
        const auto rare = _machine.symbol(Symbol::Type::quickpay) ? 7u : 0u;
        for (std::size_t reel = 0; reel < reelCount; ++reel) {
            auto& strip = _machine.strips[reel];
            strip.assign(static_cast<std::size_t>(10 * _machine.rows) + rare + _chance() % 5, 0);
            for (std::size_t place = 0; place < strip.size(); ++place) setOrdinary(strip, place);
            std::size_t place = 2;
            for (std::size_t symbol = 0; symbol < _machine.symbols.size(); ++symbol) {
                const auto& it = _machine.symbols[symbol];
                if (it.stack > 1) {
                    strip.insert(strip.end(), static_cast<std::size_t>(it.stack), static_cast<int>(symbol));
                    continue;
                }
                const bool isHere = it.paysAnywhere() || (it.type == Symbol::Type::wild ? reel > 0 : reel == 2);
                if (!isOrdinary(it) && isHere) strip[place += 7] = static_cast<int>(symbol);
            }
        }
    }

    void improve(const std::function<void(const std::string&)>& tell) {
        auto now = measured();
        auto best = fault(now, _machine);
        for (int step = 0; step < mostSteps && best > 0.002; ++step) {
            if (step % 10 == 0)
                tell(fmt::format(
                    "try {} of at most {}: returns {:.2f} %{}", step, mostSteps, now.total * 100,
                    _machine.bonuses.empty() ? "" : fmt::format(", a bonus in {:.0f} spins", now.spinsPerBonus)));
            const auto before = _machine.strips;
            for (int changes = best > 0.1 ? 4 : best > 0.02 ? 2 : 1; changes > 0; --changes) {
                auto& strip = _machine.strips[_chance() % reelCount];
                const auto place = _chance() % strip.size();
                if (isOrdinary(_machine.symbols[static_cast<std::size_t>(strip[place])])) setOrdinary(strip, place);
            }
            const auto changed = measured();
            if (fault(changed, _machine) < best)
                best = fault(changed, _machine), now = changed;
            else
                _machine.strips = before;
        }
    }

private:
    static constexpr int mostSteps = 1500;

    server::Returns measured() const {
        constexpr int spins = 1'000'000;
        return server::measure(*server::readRules(serverMachine(_machine), _machine.key), spins);
    }

    /// Any one that does not stand beside itself.
    void setOrdinary(std::vector<int>& strip, std::size_t place) {
        const auto length = strip.size();
        int symbol;
        do symbol = static_cast<int>(_chance() % _machine.symbols.size());
        while (!isOrdinary(_machine.symbols[static_cast<std::size_t>(symbol)]) ||
               strip[(place + 1) % length] == symbol || strip[(place + length - 1) % length] == symbol);
        strip[place] = symbol;
    }

    Machine& _machine;
    std::mt19937 _chance{1};
};
} // namespace

std::string findStrips(Machine machine, const std::function<void(const std::string&)>& tell) {
    Search search(machine);
    if (machine.strips[0].empty()) search.begin();
    search.improve(tell);
    try {
        returnsOf(machine);
    } catch (const DataError& fault) {
        throw DataError(fmt::format("{}, with the best strips that were found", fault.what()));
    }
    std::string lines = "strips\n";
    for (auto& strip : machine.strips) {
        lines += "    reel";
        for (int symbol : strip) lines += " " + machine.symbols[static_cast<std::size_t>(symbol)].name;
        lines += "\n";
    }
    return lines;
}

} // namespace zumo::packer
