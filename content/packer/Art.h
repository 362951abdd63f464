#pragma once

#include "content/packer/Machine.h"
#include "content/packer/Pack.h"
#include "content/packer/paint/Effects.h"

namespace zumo::packer {

// What the packer draws and plays, a job each. Names and sizes are those that the client's views ask for.

void makeMachine(Product& product, const Machine& machine, const fs::path& content); ///< all that its room shows
void makeLobby(Product& product, const fs::path& content);   ///< background, tiles, tabs, friends ladder
void makeTopBar(Product& product);                           ///< the bar over lobby and machines, and loading bars
void makeFreeCoins(Product& product);                        ///< the windows of bonus and videos
void makeConsole(Product& product);                          ///< the buttons under the reels
void makeGamble(Product& product, const fs::path& content);  ///< the table of the card gamble
void makeEvents(Product& product);                           ///< offers in the lobby, challenges in rooms
void makeWins(Product& product);                             ///< big and mega win, coins, sparkles
void makeBuiltin(Product& product, const fs::path& content); ///< splash picture, preloader, generic dialog, particles
void makeDialogs(Product& product, const fs::path& content);
void makeBuddyScreens(Product& product, const fs::path& content);
void makeFeed(Product& product); ///< what players show to their friends in the social network
void makeRigs(Product& product);
void makeSounds(Product& product, const fs::path& content, const std::string& file);
void makePaytable(Product& product, const Machine& machine, const fs::path& content);
void makeMachineSounds(Product& product, const Machine& machine);

/// What bonus games add to it. `stage` is the machine's scene with the reels in it.
void makeBonusArt(Product& product, const Machine& machine, const fs::path& content, const paint::Picture& scene,
                  const paint::Picture& stage);
/// The ladder and the effects of machines whose symbols fall; nothing for others.
void makeCascades(Product& product, const Machine& machine);
/// Symbols that grow over whole reels; nothing for machines that have none.
void makeLargeSymbols(Product& product, const Machine& machine);
/// The horse that a theme names with `horse EMOJI`, in brown and in white: standing, and galloping past.
void makeHorses(Product& product, const Machine& machine);
/// The free spins that their fourth fall wins, the fifth and so on.
std::vector<std::string> cascadeSpins(const Machine& machine);
/// The panels of a race that all players of the room run together; nothing for machines without one.
void makeRounds(Product& product, const Machine& machine);
/// The clams that all players of the classic room fill together; nothing for other machines.
void makeClams(Product& product, const Machine& machine);
paint::Picture paintClam(const paint::Colour& colour, double scale, bool isOpen);
/// What machines need whose symbols are tapped; nothing for others.
void makeTapped(Product& product, const Machine& machine);
/// Where the pictures of a symbol's rig lie when it brings its own; "" for the others, which share theirs.
std::string rigFolder(const Symbol& symbol);
/// A board of tiles, of which three are alike: timeline art that the client asks for by `bonus_game_asset_id`.
void makeTiles(Product& product, const Machine& machine, const Bonus& bonus, const fs::path& content);
/// A wheel that may take all that it has brought, and the `place` where it stands.
void makeRiskWheel(Product& product, const Machine& machine, const Bonus& bonus);
/// What a theme wants painted like a symbol.
paint::Picture paintFace(const Outline& look, double size, double scale);
/// What the theme calls its `thing`.
paint::Picture paintThing(const Bonus& bonus, double size, double scale);
/// Games in which the player guesses. They leave the art's names and places in the notes `bonuses`.
void makeHiLo(Product& product, const Machine& machine, const Bonus& bonus);
void makeRace(Product& product, const Machine& machine, const Bonus& bonus);
void makeHouses(Product& product, const Machine& machine, const Bonus& bonus);
/// Things of which the player picks one, and the place where they lie.
void makePicks(Product& product, const Machine& machine, const Bonus& bonus);
/// A map full of places to tap.
void makeMap(Product& product, const Machine& machine, const Bonus& bonus);
/// Stones to turn in pairs.
void makeStones(Product& product, const Machine& machine, const Bonus& bonus);
/// What flies about where something was found, as the rig `stars` has it.
void addStars(Sheet& sheet, double scale);
/// The column and the jackpot of machines that collect shields; nothing for others.
void makeShields(Product& product, const Machine& machine);
/// A board on which a die takes the player round a road: timeline art, too.
void makeDiceBoard(Product& product, const Machine& machine, const Bonus& bonus, const fs::path& content);
/// Cards or pockets with pictures in them, two of each.
void makePairs(Product& product, const Machine& machine, const Bonus& bonus);
/// Nine little reels in a box, and what shows that wins are multiplied.
void makeLunchBox(Product& product, const Machine& machine, const Bonus& bonus);
void makeRespins(Product& product, const Machine& machine, const Bonus& bonus);
/// The shooting gallery, and the light that its machine puts on scattered wins.
void makeGallery(Product& product, const Machine& machine, const Bonus& bonus);
void makeSpotlight(Product& product, const Machine& machine);
/// Where its gun stands and its rows of ships fly, and how long the picture of its beam is.
constexpr double galleryGunY = 640, galleryBeam = 160;
constexpr double galleryRowY(int row) { return 182 + 168.0 * row; }
/// Places are told to the client in the units of its layout.
Value place(const Product& product, std::initializer_list<double> numbers);
/// 1 to 9, 0, the sign between thousands, and x, in the order in which the client wants them.
std::vector<paint::Picture> paintDigits(double size, double scale, const paint::Material& face);
/// The big wheel with what its places pay, and the `place` where it stands.
void makeWheel(Product& product, const Machine& machine, const Bonus& bonus);
/// The client's SPRITER_SCALE: positions in rigs are multiplied by it, pictures are not.
constexpr double rigScale = 0.589;
/// So far to the left the hostess of hi-lo carries her card; it is there in this frame of her rig.
constexpr double hostessWalks = 460;
constexpr int hostessArrives = 19;

/// The pieces that the client puts together: its sides lie on their side, each half a screen wide.
void leaveBackground(Sheet& sheet, const std::string& name, const paint::Picture& stage);

} // namespace zumo::packer
