#pragma once

#include "runtime/display/TextField.h"
#include "slots/bonus/BonusGame.h"
#include "spriter/SpriterMC.h"

namespace zumo {

/// Two teams race down a hill for the money bags on their way. The player backs one of them, and gets what it takes.
///
/// Rooms have rigs of the race, one for each path, or the course of a painted hill, on which the teams' pictures drive.
class BonusGameJam final : public BonusGame {
public:
    enum Team : std::size_t { PAYDOLLS, BOMBSHELLS }; ///< red and orange

    // On the own channel
    static constexpr EventType TEAM_CHOSEN{"BonusGameJam.teamChosen"}; ///< data: the Team
    static constexpr EventType COUNTED{"BonusGameJam.counted"};        ///< another second before the start
    static constexpr EventType START_RACE{"start_race"};
    static constexpr EventType BAG_TAKEN{"BonusGameJam.bagTaken"};
    static constexpr EventType RACE_OVER{"BonusGameJam.raceOver"};

    void initView(const Ref<Texture>& course, const SlotRoom& room, Ref<Clock> clock);
    /// Counts down and lets them go. What is in the bags: {red_bags, orange_bags}, each team's in their order.
    void startTimer(const Value& moneyBags);

private:
    struct Bag {
        Ref<Image> picture; ///< nothing where the rig has them
        Point place;
        Team team;
        double time; ///< when it is taken, as a share of the race
        std::int64_t value = 0;
    };

    /// One that a parameter of the room names; nothing when it has none.
    Ref<SpriterAnimation> addRig(const SlotRoom& room, const std::string& param);
    void addBags(const SlotRoom& room, const std::string& path);
    void addCart(Team team, const Ref<Texture>& picture);
    Ref<TextField> addText(Point size, double letters, const std::string& text);
    /// As the settings describe it.
    Ref<TextField> addText(const Value& box);
    void addTeams(const SlotRoom& room);
    void choose(Team team);
    void count(int seconds);
    void race();
    void drive(double time);
    /// How far along the course a team is when this bag is taken; the other one is a little behind.
    double placeAt(std::size_t bag, Team team) const;
    void put(Team team, double place, double time);
    void take(Bag& bag);

    Ref<Clock> _clock;
    std::vector<Point> _course; ///< the same distance between all of them
    std::vector<Bag> _bags;
    std::size_t _next = 0; ///< bag
    std::array<Ref<Image>, 2> _carts;
    std::array<Ref<TextField>, 2> _scores;
    std::array<std::int64_t, 2> _totals{};
    Team _backed = PAYDOLLS;
    Ref<Sprite> _choice; ///< what the player sees until he has chosen
    Ref<TextField> _raceTimeStart, _yours;
    Ref<TextField> _raceStarts; ///< some rooms say something above the seconds
    Ref<SpriterAnimation> _jammer, _moneyBags;
    std::array<std::array<Ref<SpriterAnimation>, 2>, 2> _flips; ///< of each team: backed, and not
};

class BonusGameJamMediator final : public BonusGameMediator {
    void init() override;
    void showIntro() override;
    void onIntroComplete() override;
    void gameStartCallListener(const Value& answer) override;
    void gameEndCallListener(const Value& answer) override;
    void tidyUp() override;

    BonusGameJam& screen() const { return static_cast<BonusGameJam&>(view()); }
    void onTeam(GameEvent& event);
    void onRaceOver();

    Ref<Texture> _course;
};

void installTeamRace(BonusGames& games);

} // namespace zumo
