/*
 * Puts a panel of seven text fields into a room and turns what is typed there into forced reel
 * stops. On GET_DATA the mediator reads the fields as a wish, describes the machine's strips and
 * lines, lets compose find the stops and writes them into the event's request. The fields are the
 * only memory of the wish, so it applies to every later request until somebody empties them.
 * initView has to run before addButton and toggleVisibility, because it creates the containers and
 * the place of the next button.
 */
#include "slots/debug/DebugTool.h"

#include "slots/debug/DebugControls.h"
#include "slots/debug/Layout.h"
#include "slots/room/Layout.h"
#include "slots/room/RoomView.h"

namespace zumo {

namespace {
// In the order of DebugTool::Field, since initView puts label i beside field i.
constexpr std::array labels{"Line Num", "Sym Num", "Occurs", "Wilds", "Wild Index", "noscatterReel", "Stop Pos"};

// Indexes into DEBUG_MENU_TF, in the order of its eleven numbers. A name moved here without its
// number there misplaces the panel with no error.
enum Row {
    panelX,
    panelY,
    inputSize,
    inputWidth,
    inputHeight,
    pitch,
    labelSize,
    labelWidth,
    labelHeight,
    inputX,
    inputY
};
} // namespace

void DebugTool::initView(const Ref<vec::Sprite>& overlay) {
    const double unit = SlotViewConfig::unit();
    auto row = SlotViewConfig::row(SlotViewConfigRoomKeys::DEBUG_MENU_TF);
    _toolContainer = overlay->add<vec::Sprite>();
    _container = _toolContainer->add<vec::Sprite>();
    _container->setPosition(row[panelX], row[panelY]);
    _container->setScale(0.9);
    for (std::size_t i = 0; i < fieldCount; ++i) {
        const double y = static_cast<double>(i) * row[pitch];
        _fields[i] = debug::addInput(*_container, {row[inputX], row[inputY] + y, row[inputWidth], row[inputHeight]},
                                     row[inputSize]);
        debug::addLabel(*_container, {0, y, row[labelWidth], row[labelHeight]}, row[labelSize], labels[i],
                        Align::start);
    }
    // In the table's own numbers, with a unit of 1: 0 + 7 * 32 + 10 = 234, just below the last
    // field.
    _nextButton = row[inputY] + static_cast<double>(fieldCount) * row[pitch] + 10 * unit;
    const auto corner = SlotViewConfig::point(SlotViewConfigRoomKeys::BOTTOM_CONTROLS_BGS);
    // This button hangs on the outer container, not on the one it hides, so it can still be
    // pressed to bring the panel back.
    debug::addButton(*_toolContainer, {corner.x, corner.y, 80 * unit, 25 * unit}, "", this, [this] {
        toggleVisibility();
    })->setAlpha(0.3);
}

void DebugTool::addButton(const std::string& text, Object* owner, std::function<void()> pressed) {
    const double x = SlotViewConfig::row(SlotViewConfigRoomKeys::DEBUG_MENU_TF)[inputX];
    const double unit = SlotViewConfig::unit();
    debug::addButton(*_container, {x, _nextButton, 90 * unit, 25 * unit}, text, owner, std::move(pressed));
    // A button is 25 high and the step is 30, which leaves a gap of 5.
    _nextButton += 30 * unit;
}

void DebugTool::toggleVisibility() {
    _container->setVisible(!_container->visible());
    // Visibility has been flipped above, so this happens on showing only, and not while the
    // container has no parent.
    if (auto* parent = _toolContainer->parent(); parent && _container->visible()) parent->addChild(_toolContainer);
}

OutcomeWish DebugTool::wish() const {
    // OutcomeWish is filled by position, so this order must follow its members, not the labels on
    // the screen.
    return {typed(lineNum),   typed(symNum),       typed(numOccur), typed(numWilds),
            typed(wildIndex), typed(scatterIndex), typed(stopPos)};
}

void DebugTool::wishFor(const std::string& symbol, std::size_t occurs) {
    // All are emptied first: stop positions left from before would win over the symbol in compose.
    for (auto& field : _fields) field->setText("");
    _fields[lineNum]->setText("0");
    _fields[symNum]->setText(symbol);
    _fields[numOccur]->setText(fmt::to_string(occurs));
}

void DebugTool::cleanUp() {
    // The panel hangs in the overlay and not under this view, so it needs its own cleanup. It is
    // null when initView never ran.
    if (_toolContainer) _toolContainer->cleanUp();
    VistrelSprite::cleanUp();
}

void DebugToolMediator::onRegister() {
    view().initView(viewPort->flashDisplaysContainer);
    view().addButton("TriggerBonus", this, [this] { triggerBonus(); });
    // Decided once, at registration: a tournament that starts later adds no button.
    if (tournament->isTournamentActive()) view().addButton("Tourn--Stop", this, [this] { stopTournament(); });
    listen(DebugToolEvent::GET_DATA, &DebugToolMediator::onSpin);
    listen(DebugToolEvent::TOGGLE_VIEW_VISIBILITY, &DebugToolMediator::onToggle);
}

void DebugToolMediator::onSpin(DebugToolEvent& event) {
    auto machine = room->machines().get(event.machineId);
    // Without a machine or a complete wish the request stays as it came.
    if (!machine || !view().wish().isGiven()) return;
    const auto outcome = compose(view().wish(), reelsOf(*machine), _random);
    event.request->stops = Value::list();
    for (int stop : outcome.stops) event.request->stops.push(stop);
    // Stays 0 when the stops were typed in directly, as compose then returns before it chooses a
    // line.
    setFieldNamed(*event.request, "filter_line_number", outcome.line);
}

// Copies the machine into plain ids and row numbers, so that compose needs to know nothing of
// rooms or models.
OutcomeReels DebugToolMediator::reelsOf(const SlotMachineModel& machine) const {
    OutcomeReels reels;
    auto& vo = *machine.getVO();
    for (auto& reel : vo.reels) {
        auto& strip = reels.strips.emplace_back();
        for (auto& symbol : reel->strip) strip.push_back(symbol->original->id);
        reels.rows = static_cast<std::size_t>(reel->rows);
    }
    // Newer rooms name their lines, classic ones have but one set of them.
    auto& templates = room->document()["payline_templates"];
    auto& lines = templates.empty() ? room->assets()["paylines"] : templates.members().front().second;
    for (auto& [number, line] : lines.members()) {
        auto& rows = reels.lines.emplace_back();
        for (std::size_t reel = 0; reel < vo.reels.size(); ++reel)
            rows.push_back(static_cast<int>(whole(line["reelwise_positions"][reel])));
    }
    if (auto& wild = room->symbols().wild) reels.wild = wild->id;
    for (auto& [id, symbol] : room->symbols().byId)
        if (symbol->type == "SCATTER" || symbol->type == "BONUS") reels.scatters.insert(id);
    return reels;
}

// Takes the first bonus symbol it meets and fills in the fields; with five reels it asks for five.
// The next request then picks the wish up. In a room without such a symbol the fields stay as they
// are.
void DebugToolMediator::triggerBonus() {
    // Some reels may be without it: as many as there are.
    for (auto& [id, symbol] : room->symbols().byId)
        if (symbol->type == "BONUS") return view().wishFor(id, room->machines().main()->getVO()->reels.size());
}

void DebugToolMediator::stopTournament() {
    _http->send(HttpRequest::json(text(environment->deployment["api_url"]) + "/test/next",
                                  Value::record({{"tournament", room->id()}, {"left", 0}})),
                this, [](HttpResponse&) {});
}

void ActionAddDebugTool::execute() {
    // ADD_VIEWS takes a list, hence the vector of one. The action completes right after the
    // dispatch.
    dispatch<RoomViewEvent>(RoomViewEvent::ADD_VIEWS, std::vector<Ref<Sprite>>{make<DebugTool>()});
    actionCompleted();
}

} // namespace zumo
