/*
 * Draws the two panels of a race and slides them in from the sides of the screen and out again.
 * init must come first, as it builds the parts and sets each panel outside the screen; when the
 * motion of hide ends, the panel is cleared for the next race. The left panel derives the
 * climbers' heights from the time left and the scores, so setDuration and setTime have to precede
 * changeStatus. The right one fills its rows from a list.
 */
#include "slots/rounds/race/RacePanels.h"

#include "runtime/motion/Tween.h"
#include "slots/core/Formats.h"
#include "slots/rounds/race/Layout.h"

namespace zumo {

namespace {
namespace R = SlotViewConfigRoomKeys;
constexpr double comeTime = 2.5, leaveTime = 0.5, climbTime = 0.5;
constexpr Color white = 0xFFFFFF, yellow = 0xFFFF00;

/// How far the screen goes on beside the board. Panels that wait must not be seen there.
double besideBoard() { return -SlotViewConfig::screen().x; }

TextLine lineOf(const Rectangle& box, double size, Color color, Align align) {
    return {box, {.font = "Helvetica", .size = size, .color = color, .bold = true, .align = align}};
}
} // namespace

void SocialRoundLeftUIView::init(const RoundArt& art, Clock& clock) {
    _clock = &clock;
    auto row = SlotViewConfig::row(R::SOCIAL_ROUND_LEFT_UI_VIEW);
    _container = add<VistrelSprite>();
    _container->addChild(art("leftUI"));
    constexpr std::pair<Team, const char*> climbers[] = {{red, "red"}, {green, "green"}, {blue, "blue"}};
    // Indexed by Team, red first, while the row lists blue first.
    const double places[] = {row[4], row[3], row[2]};
    for (auto& [team, name] : climbers) {
        _racers[team] = art(name);
        _racers[team]->setX(places[team]);
        _container->addChild(_racers[team]);
    }
    _time = addLine(*_container, lineOf({row[8], row[9], row[5], row[6]}, row[7], white, Align::center));
    _pot = addLine(*_container, lineOf({row[13], row[14], row[10], row[11]}, row[12], white, Align::center));
    // It waits to the left by its own width and 10 more, so the art and the lines must already be
    // inside.
    _container->setPosition(-besideBoard() - _container->width() - row[16], row[15]);
    // Comes last, since it writes to the racers and to both text lines.
    reset();
}

void SocialRoundLeftUIView::setTime(std::int64_t seconds) {
    // Kept for changeStatus, and not below 0. The text is made from milliseconds, hence the 1000.
    _timeLeft = std::max<std::int64_t>(seconds, 0);
    _time->setText(getTimeString(_timeLeft * 1000));
}

void SocialRoundLeftUIView::setPrizePot(std::int64_t coins) {
    if (coins > 0) _pot->setText(formatUint(coins));
}

bool SocialRoundLeftUIView::changeStatus(const RaceScores& told) {
    std::array<double, teams> scores;
    for (auto [team, score] : {std::pair{red, told.red}, {green, told.green}, {blue, told.blue}})
        scores[team] = static_cast<double>(std::max<std::int64_t>(score, 0));
    // With equal scores blue goes before red, and red before green.
    auto leader = scores[red] >= scores[green] ? red : green;
    if (scores[blue] >= scores[leader]) leader = blue;
    // Without a score nobody moves, and the leader stays who he was. It also keeps the division
    // below from a 0.
    if (scores[leader] == 0) return false;

    auto row = SlotViewConfig::row(R::SOCIAL_ROUND_LEFT_UI_VIEW);
    const double way = row[0], start = row[1];
    // At most 1, so that more time than the whole does not put the leader below the start.
    // setDuration keeps the divisor at 1 or more.
    const double left = std::min(1.0, static_cast<double>(_timeLeft) / static_cast<double>(_totalTime));
    // A smaller y is higher. With 30 of 60 seconds left the leader aims at 387 - 265 * 0.5 =
    // 254.5; scores of 100, 50 and 0 then give 254.5, 320.75 and 387.
    const double top = start - way * (1 - left);
    for (auto team : {red, green, blue})
        climb(team, top + (start - top) * (scores[leader] - scores[team]) / scores[leader]);
    // The very first leader counts as new too, since _leader is empty until then.
    return std::exchange(_leader, leader) != leader;
}

/// Nobody falls back, but for who has nothing: he begins anew.
void SocialRoundLeftUIView::climb(Team team, double y) {
    auto& racer = _racers[team];
    if (y == SlotViewConfig::row(R::SOCIAL_ROUND_LEFT_UI_VIEW)[1] || racer->y() > y)
        animate(*_clock, this, racer, climbTime).y(y);
}

void SocialRoundLeftUIView::show() {
    animate(*_clock, this, _container, comeTime).x(SlotViewConfig::row(R::SOCIAL_ROUND_LEFT_UI_VIEW)[17]);
}

void SocialRoundLeftUIView::hide() {
    auto row = SlotViewConfig::row(R::SOCIAL_ROUND_LEFT_UI_VIEW);
    // Cleared only when the motion is over, or the racers would be seen dropping to the start.
    animate(*_clock, this, _container, leaveTime)
        .x(row[18] - besideBoard() - _container->width() - row[19])
        .onEnd(&SocialRoundLeftUIView::reset);
}

void SocialRoundLeftUIView::reset() {
    for (auto& racer : _racers) {
        // A climb still under way would move the racer off the start again.
        stopMotionsOf(racer.get());
        racer->setY(SlotViewConfig::row(R::SOCIAL_ROUND_LEFT_UI_VIEW)[1]);
    }
    _time->setText("");
    _pot->setText("");
}

void SocialRoundTopPlayer::postConstruct() {
    auto panel = SlotViewConfig::row(R::SOCIAL_ROUND_RIGHT_UI_VIEW), row = SlotViewConfig::row(R::SOCIAL_TOP_PLAYER);
    const double width = panel[2], height = panel[3], size = panel[4], picture = panel[5];
    add<Quad>(picture, picture, 0)->setAlpha(0.6);
    const double scoreY = height - row[2];
    build({}, picture, lineOf({picture + row[0], 0, width, height}, size, white, Align::start),
          lineOf({picture + row[1], scoreY, width, height}, size, yellow, Align::start));
    _rank = addLine(*this, lineOf({picture + row[5], scoreY + height - row[6], 0.4 * width, height + row[3]},
                                  size + row[4], yellow, Align::center));
    setVisible(false);
}

void SocialRoundTopPlayer::update(const TopPlayer& player) {
    constexpr std::size_t letters = 7;
    // A score below 0 marks an empty place: it gets no number, and the row is hidden.
    show(player.picture, restrictNameLength(player.name, letters), player.score >= 0 ? formatUint(player.score) : "");
    _rank->setText(player.rank > 0 ? fmt::to_string(player.rank) : "");
    setVisible(player.score >= 0);
}

void SocialRoundRightUIView::init(const RoundArt& art, Clock& clock) {
    _clock = &clock;
    auto row = SlotViewConfig::row(R::SOCIAL_ROUND_RIGHT_UI_VIEW);
    _container = add<VistrelSprite>();
    auto ground = art("rightUI");
    _container->addChild(ground);
    // Taken from the ground alone, before rows and colours can widen the container.
    _width = ground->width();
    // Added before the rows, so that the colours lie beneath them.
    _colours = _container->add<VistrelSprite>();
    for (std::size_t i = 0; i < MAX_PLAYERS; ++i) {
        _rows.push_back(_container->add<SocialRoundTopPlayer>(art));
        _rows.back()->setPosition(row[6], row[7] + static_cast<double>(i) * row[8]);
    }
    // A ground 300 wide would stand at 1280 - 300 + 5 = 985.
    _shownX = std::floor(row[0] - _width + row[9]);
    _container->setPosition(row[0] + besideBoard() + row[11], row[10]);
}

void SocialRoundRightUIView::updateList(const std::vector<TopPlayer>& players) {
    // A sixth entry, which Race can send, is dropped here.
    for (std::size_t i = 0; i < std::min(players.size(), _rows.size()); ++i) _rows[i]->update(players[i]);
}

void SocialRoundRightUIView::show(const RoundArt& art, const std::string& team) {
    // Takes away the last team's colours, which would otherwise pile up, and hides the rows until
    // updateList fills them.
    reset();
    auto row = SlotViewConfig::row(R::SOCIAL_ROUND_TOT_VIEW_MEDIATOR);
    if (team != "green") { // whose colour the panel has
        auto ground = art("socialRnd_right_ui_" + team);
        ground->setPosition(row[2], row[3]);
        _colours->addChild(ground);
    }
    auto emblem = art(team);
    emblem->setPosition(row[0], row[1]);
    _colours->addChild(emblem);
    animate(*_clock, this, _container, comeTime).x(_shownX);
}

void SocialRoundRightUIView::hide() {
    animate(*_clock, this, _container, leaveTime)
        .x(_shownX + _width + besideBoard() + SlotViewConfig::row(R::SOCIAL_ROUND_RIGHT_UI_VIEW)[12])
        .onEnd(&SocialRoundRightUIView::reset);
}

void SocialRoundRightUIView::reset() {
    _colours->removeChildren();
    for (auto& row : _rows) row->setVisible(false);
}

} // namespace zumo
