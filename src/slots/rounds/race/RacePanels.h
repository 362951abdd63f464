#pragma once

#include "runtime/core/Clock.h"
#include "runtime/display/TextField.h"
#include "slots/rounds/RoundArt.h"
#include "slots/rounds/race/RaceEvents.h"

namespace zumo {

/// The race: three climbers, one for each team, and how much time and treasure there is. The leader climbs with the
/// time, so that he comes to the top when it is over; the others follow him as their scores do.
class SocialRoundLeftUIView final : public VistrelSprite {
public:
    void init(const RoundArt& art, Clock& clock);

    void setDuration(std::int64_t seconds) { _totalTime = std::max<std::int64_t>(seconds, 1); }
    void setTime(std::int64_t seconds);
    /// Nothing changes for a pot of 0.
    void setPrizePot(std::int64_t coins);
    /// True when another team leads than before.
    bool changeStatus(const RaceScores& told);

    void show();
    /// Leaves, and is ready for the next race.
    void hide();

private:
    enum Team : std::size_t { red, green, blue, teams };
    void climb(Team team, double y);
    void reset();

    Clock* _clock = nullptr;
    Ref<VistrelSprite> _container;
    std::array<Ref<VistrelSprite>, teams> _racers;
    Ref<TextField> _time, _pot;
    std::int64_t _totalTime = 60, _timeLeft = 0;
    std::optional<Team> _leader;
};

/// One of the best, with his face. Hidden while there is nobody.
class SocialRoundTopPlayer final : public PlayerTile {
public:
    explicit SocialRoundTopPlayer(const RoundArt& art) : PlayerTile(art.faces, art.defaultFace) {}
    void postConstruct() override;
    void update(const TopPlayer& player);

private:
    Ref<TextField> _rank;
};

/// The player's team and its best five.
class SocialRoundRightUIView final : public VistrelSprite {
public:
    static constexpr std::size_t MAX_PLAYERS = 5;

    void init(const RoundArt& art, Clock& clock);
    /// Rows beyond the list keep what they show.
    void updateList(const std::vector<TopPlayer>& players);
    /// In the colours of this team: "red", "green" or "blue".
    void show(const RoundArt& art, const std::string& team);
    void hide();

private:
    void reset();

    Clock* _clock = nullptr;
    Ref<VistrelSprite> _container;
    Ref<VistrelSprite> _colours; ///< of the team, over the ground
    std::vector<Ref<SocialRoundTopPlayer>> _rows;
    double _shownX = 0, _width = 0;
};

} // namespace zumo
