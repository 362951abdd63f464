#pragma once

#include "runtime/vector/Clip.h"
#include "runtime/vector/TextField.h"
#include "slots/bonus/BonusBoard.h"

// TST: Wardrobe Monsters, and Market Day Monkeys after it
namespace zumo {

/// Tiles lie face down, and the player turns one after the other until three are alike. Each brings what is on it, and
/// from the third on every tile that does not end the game climbs a ladder as well.
///
/// The board is timeline art above this view: the tiles "tile0_mc" and so on, each with its face "monster_tile_mc", the
/// rungs "highlite0_mc" and so on, and the clips and texts that tell the sums.
class BonusGameTSTMonster final : public BonusBoard {
public:
    // On the own channel
    static constexpr EventType TILE_CLICKED{"BonusGameTSTMonster.tileClicked"};
    static constexpr EventType TILE_MATCHED{"BonusGameTSTMonster.tileMatched"};
    static constexpr EventType PLAY_COIN_SOUND{"BonusGameTSTMonster.playCoinSound"};
    static constexpr EventType BONUS_END{"BonusGameTSTMonster.bonusEnd"};

    void initMonsterGameView(Clock& clock);
    /// The tiles in the order in which they were turned.
    const std::vector<std::size_t>& symUserPickTileList() const { return _picks; }

    void cleanUp() override;

private:
    /// A number that counts up to what it has become.
    struct Total {
        vec::TextField* field = nullptr;
        double worth = 0, shown = 0;
        Ref<Motion> counting;
    };
    void turn(std::size_t tile);
    void climb();
    void add(Total& total, double worth, const std::function<void()>& ended = {});
    void celebrate(std::size_t symbol);
    vec::Clip* face(std::size_t tile) const { return _tiles[tile]->find<vec::Clip>("monster_tile_mc"); }

    Ref<Clock> _clock;
    std::vector<vec::Clip*> _tiles;
    std::vector<std::size_t> _picks;
    std::map<std::size_t, int> _seen; ///< tiles turned of each symbol
    std::size_t _turning = 0;         ///< tiles that still move
    bool _matched = false;
    Total _bonus, _ladder;
};

class BonusGameTSTMonsterMediator final : public BonusBoardMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;

    BonusGameTSTMonster& screen() const { return static_cast<BonusGameTSTMonster&>(view()); }
    void onBonusEnd();
};

void installTileMatch(BonusGames& games);

} // namespace zumo
