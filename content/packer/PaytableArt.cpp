/*
 * Builds the paytable as one SVG text and leaves it as timeline art. makePaytable gathers a page
 * for the special symbols, one for the normal ones and, unless the machine pays by ways, one for
 * the lines, and sets them side by side in a strip behind a fixed window. The page functions only
 * return markup; symbols appear in it as `paint` elements that name a picture, and the pictures
 * themselves are painted at the end. Coordinates are those of the 1280 x 800 design until the
 * finished text goes through resized().
 */
#include "content/packer/Art.h"
#include "content/packer/Settings.h"
#include "content/packer/SymbolArt.h"
#include "content/packer/Timeline.h"

namespace zumo::packer {

namespace {
// The step from page to page in the strip. It has to equal the width of the viewBox, so that one
// page fills the view.
constexpr int pageWidth = 1280;

std::string words(double x, double y, double size, std::string_view colour, std::string_view text,
                  std::string_view more = "") {
    return fmt::format(
        R"(<text x="{}" y="{}" text-anchor="middle" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="{}" fill="{}" {}>{}</text>)",
        x, y, size, colour, more, text);
}

/// What the symbol pays, best first, as far as the reels can bring it; the client writes the numbers anew from the
/// room's settings.
std::string pays(const Machine& machine, const Symbol& symbol, double x, double y, double size) {
    std::string svg;
    // Runs down to two of a kind. `pays` is indexed by the count itself, so it must reach as far
    // as mostOf(). A count that pays nothing is skipped without moving y and leaves no gap. A
    // symbol without pays gives an empty string, by which specialPage knows to centre its picture.
    for (int count = machine.mostOf(symbol); count > 1; --count) {
        const int value = symbol.pays[static_cast<std::size_t>(count)];
        if (!value) continue;
        svg += fmt::format(
            R"(<text x="{}" y="{}" text-anchor="end" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="{}" fill="#ffb8f0">{}</text>)",
            x, y, size, count);
        svg += fmt::format(
            R"(<text data-name="txt_sym_{}_{}" x="{}" y="{}" text-anchor="start" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="{}" fill="#ffe9a0">{}</text>)",
            symbol.id, count, x + size * 0.5, y, size, value);
        y += size * 1.16;
    }
    return svg;
}

/// What rules do with a symbol that pays nothing.
std::string deed(const Machine& machine, const Symbol& symbol, double x, double y) {
    // symbolPage asks this for each normal symbol, and only the one that the rules name under
    // `collects` gets a text. Whether it pays is not looked at here.
    if (machine.rules["collects"].asText() != symbol.name) return "";
    const bool isShield = machine.rules["name"].asText() == "shields";
    return words(x, y - 18, 24, "#ffe9a0", isShield ? "Collect five to play" : "Each adds") +
           words(x, y + 12, 24, "#ffe9a0", isShield ? "for the jackpot" : "a free spin");
}

std::string picture(const Symbol& symbol, double x, double y) {
    return fmt::format(R"(<paint what="picture {}" x="{}" y="{}"/>)", symbol.name, x, y);
}

/// How falling symbols win.
std::string fallsPanel(const std::vector<std::string>& spins) {
    // The right-hand place of two panels in specialPage, 640 - 260 + 520, so the panel fits beside
    // a single special symbol.
    constexpr double x = 900;
    auto svg = fmt::format(R"(<paint what="plate 470 440" x="{}" y="415"/>)", x) +
               words(x, 238, 42, "#ffd84a", "FREE SPINS") +
               words(x, 284, 24, "#ffffff", "Winning symbols vanish, and others fall") +
               words(x, 314, 24, "#ffffff", "into their place. The more drops in") +
               words(x, 344, 24, "#ffffff", "a row, the more free spins!");
    for (std::size_t i = 0; i < spins.size(); ++i) {
        const double y = 396 + 42 * static_cast<double>(i);
        // The rows count from 4, and the last stands for higher counts too: three entries are
        // labelled 4, 5 and 6+.
        svg += words(x - 70, y, 34, "#ffb8f0", fmt::format("{}{}", i + 4, i + 1 == spins.size() ? "+" : ""));
        svg += words(x + 70, y, 34, "#ffe9a0", spins[i]);
    }
    return svg;
}

/// Besides wild and bonus symbols some machines have scatters: then there is less room for each.
bool isCrowded(const Machine& machine) {
    // specialPage takes its narrow panels from this, and makePaytable the smaller pictures for
    // them, so the two stay in step.
    return (machine.symbol(Symbol::Type::scatter) || machine.symbol(Symbol::Type::quickpay)) &&
           machine.symbol(Symbol::Type::bonus);
}

std::string specialPage(const Machine& machine) {
    std::string svg;
    const bool isPrize = machine.bonuses.empty(); // it pays, and no game follows
    const bool three = isCrowded(machine);
    // The order of this table is the order of the panels from left to right. Entries whose symbol
    // the machine lacks are passed over and take no room.
    const struct {
        Symbol::Type type;
        const char *title, *first, *second;
    } specials[] = {{Symbol::Type::wild, "WILD", "Stands in for any symbol",
                     !machine.symbol(Symbol::Type::bonus) ? "on the reels."
                     : three                              ? "except those shown here."
                     : isPrize                            ? "except the prize."
                                                          : "except the bonus."},
                    {Symbol::Type::bonus, isPrize ? "PRIZE" : "BONUS",
                     isPrize ? "Pays anywhere on the reels," : "Three or more start the bonus",
                     isPrize ? "times your total bet." : "and pay this many times your bet."},
                    {Symbol::Type::scatter, "SCATTER", "Pays anywhere on the reels,", "times your total bet."},
                    {Symbol::Type::quickpay, "QUICK PAY", "Three or more anywhere", "pay instantly: tap one!"}};
    const double apart = three ? 352 : 520, width = three ? 336 : 470;
    // The middle of the first panel: three panels stand at 288, 640 and 992, two at 380 and 900.
    double x = 640 - (three ? apart : apart / 2);
    for (auto& [type, title, first, second] : specials) {
        const auto symbol = machine.symbol(type);
        if (!symbol) continue;
        svg += fmt::format(R"(<paint what="plate {} 440" x="{}" y="415"/>)", width, x);
        svg += words(x, 238, 42, "#ffd84a", title);
        const auto numbers = pays(machine, *symbol, x + (three ? 34 : 62), 322, three ? 34 : 38);
        svg += picture(*symbol, numbers.empty() ? x : x - (three ? 80 : 96), 376) + numbers;
        svg += words(x, 520, 25, "#ffffff", first) + words(x, 554, 25, "#ffffff", second);
        x += apart;
    }
    if (const auto spins = cascadeSpins(machine); !spins.empty()) svg += fallsPanel(spins);
    return svg + words(640, 170, 27, "#ffe9a0", machine.theme->textOf("tip", " "));
}

std::string symbolPage(const Machine& machine) {
    std::vector<const Symbol*> normal;
    for (auto& symbol : machine.symbols)
        if (symbol.type == Symbol::Type::normal) normal.push_back(&symbol);
    std::stable_sort(normal.begin(), normal.end(), [](auto a, auto b) { return a->pays[5] > b->pays[5]; });
    // A third of the symbols, rounded up, so there are at most three rows: eight symbols give rows
    // of 3, 3 and 2. With no symbols this is 0, but then the loop that divides by it does not run.
    const auto perRow = (normal.size() + 2) / 3;
    std::string svg;
    for (std::size_t i = 0; i < normal.size(); ++i) {
        // The last row may be shorter and is centred by its own count: of eight symbols, those
        // with i = 6 and 7 stand half a width to the left and right of 640, near 467 and 813.
        const auto row = i / perRow, inRow = std::min(perRow, normal.size() - row * perRow);
        const double width = 1040.0 / static_cast<double>(perRow),
                     x = 640 + (static_cast<double>(i % perRow) - static_cast<double>(inRow - 1) / 2) * width;
        const double y = 250 + static_cast<double>(row) * 146;
        svg += picture(*normal[i], x - 52, y) + pays(machine, *normal[i], x + 46, y - 34, 28) +
               deed(machine, *normal[i], x + 96, y);
    }
    return svg +
           words(640, 634, 22, "#e8d8ff",
                 machine.ways
                     ? "Matching symbols on adjacent reels pay from left to right, in any row, times your bet per line."
                     : "Wins pay from left to right, times your bet per line. Only the best win on each line is paid.");
}

std::string linePage() {
    std::string svg;
    for (std::size_t n = 0; n < paylines().size(); ++n) {
        const double x = 170 + static_cast<double>(n % 5) * 196, y = 214 + static_cast<double>(n / 5) * 106;
        svg += fmt::format(
            R"(<text x="{}" y="{}" text-anchor="end" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="26" fill="#ffd84a">{}</text>)",
            x - 8, y + 33, n + 1);
        for (int reel = 0; reel < reelCount; ++reel)
            for (int row = 0; row < 3; ++row)
                svg += fmt::format(R"(<rect x="{}" y="{}" width="22" height="20" rx="4" fill="{}"/>)", x + reel * 26,
                                   y + row * 23,
                                   paylines()[n][static_cast<std::size_t>(reel)] == row ? "#ffb81e" : "#2a0f50");
    }
    // The 20 is fixed text and does not follow the size of paylines().
    return svg + words(640, 640, 22, "#e8d8ff", "All 20 lines are always in play.");
}
} // namespace

void makePaytable(Product& product, const Machine& machine, const fs::path& content) {
    std::string pages;
    // Counts up while the pages are placed. Afterwards it holds their number, from which the strip
    // gets its width and the page display its total.
    int page = 0;
    std::vector<std::string> parts{specialPage(machine), symbolPage(machine)};
    if (!machine.ways) parts.push_back(linePage());
    for (auto& svg : parts)
        pages += fmt::format(R"svg(<g transform="translate({} 0)">{}</g>)svg", page++ * pageWidth, svg);
    // The clip belongs to the window and not to scroll_mc, so it stays in place when the strip
    // inside is moved. The transparent rectangle gives the strip its full width, 3840 for three
    // pages, whatever the pages draw. The placeholders are filled in the order width, pages, name,
    // number of pages.
    const auto svg = fmt::format(R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 800">
  <paint what="board 1220 740" x="640" y="400"/>
  <defs><clipPath id="inside"><rect x="82" y="82" width="1116" height="636"/></clipPath></defs>
  <g data-name="window" clip-path="url(#inside)">
    <g data-name="scroll_mc"><rect width="{}" height="700" fill="#000" fill-opacity="0"/>{}</g>
  </g>
  <paint what="banner 620 108 #d8264f {}" x="640" y="92"/>
  <button name="leftBtn" x="92" y="400" width="78" height="92" fill="#8a3fd0" icon="back"/>
  <button name="rightBtn" x="1188" y="400" width="78" height="92" fill="#8a3fd0" icon="play"/>
  <button name="backBtn" x="640" y="714" width="280" height="78" fill="#2fb344">BACK TO THE REELS</button>
  <text data-name="page_tf" x="1110" y="712" text-anchor="middle" dominant-baseline="middle" font-family="FuturaCondensedExtraBold" font-size="26" fill="#e8d8ff">1/{}</text>
</svg>)svg",
                                 pageWidth * page, pages, machine.name, page);

    // Each symbol is entered under the name that picture() writes into the markup; the two must
    // agree.
    Pictures pictures;
    for (auto& symbol : machine.symbols)
        pictures[symbol.name] = paintSymbol(symbol,
                                            symbol.type == Symbol::Type::normal ? 124
                                            : isCrowded(machine)                ? 150
                                                                                : 200,
                                            product.scale());
    // The pictures go in first and the whole is resized after that, though the symbols have
    // already been painted at the layout's scale.
    product.asset(
        machine.id + "_paytable", "rooms/" + machine.key + "/paytable.svg", "swf", Priority::onDemand,
        bytesOf(resized(finishTimeline(svg, "the paytable of " + machine.name, content, product.scale(), pictures),
                        product.scale())));
}

} // namespace zumo::packer
