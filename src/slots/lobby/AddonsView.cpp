/*
 * Lays out the lobby's row of buttons and runs the sparks around the chosen tab. Children stand in
 * a fixed order: events, tabs, sale, more games. The insert positions are worked out from the
 * sizes of these groups, so children must not be added by another way. Changes to the row end in
 * align(), which spaces, shrinks and centres what is visible.
 */
#include "slots/lobby/AddonsView.h"

#include "slots/lobby/Layout.h"

namespace zumo {

namespace {
namespace G = SlotViewConfigGlobalKeys;
}

LobbyBtnStar::LobbyBtnStar(Ref<PDParticleSystem_2> sparks, Clock& clock, double width, double height)
    : _sparks(std::move(sparks)), _clock(&clock) {
    double scale = SlotViewConfig::value(G::SPRITER_SCALE);
    _sparks->setScale(scale);
    // The sparks are drawn scaled, so the border is divided by that scale: at 0.5, a button 200
    // wide needs a path 400 long.
    _width = width / scale;
    _height = height / scale;
}

void LobbyBtnStar::playPS() {
    // Choosing the same tab again must not add the sparks to the clock twice. `_path` is the only
    // sign of playing, and pausePS() clears it.
    if (isPlaying()) return;
    addChild(_sparks);
    _sparks->start();
    _clock->add(_sparks.get());
    _path = emitAlongBorder(this, *_sparks, _width, _height, *_clock);
}

void LobbyBtnStar::pausePS() {
    if (!isPlaying()) return;
    std::exchange(_path, nullptr)->stop();
    _clock->remove(_sparks.get());
    _sparks->stop(true);
    _sparks->removeFromParent();
}

AddonsClassicView::AddonsClassicView(Ref<Animation> button, Ref<LobbyBtnStar> star, Value lobbyTypeID)
    : lobbyTypeID(std::move(lobbyTypeID)), _button(std::move(button)), _star(std::move(star)) {}

void AddonsClassicView::postConstruct() {
    addChild(_star); // behind the button, whose name stays legible
    addChild(_button);
}

void AddonsClassicView::setEnabled(bool enabled) {
    _button->setEnabled(enabled);
    if (enabled)
        _star->pausePS();
    else
        _star->playPS();
}

void AddonsView::addTab(const Ref<AddonsClassicView>& tab) {
    _tabs.push_back(tab);
    // The new tab is already counted, hence the 1: with two events, the third tab goes to 2 + 3 -
    // 1 = 4. Hidden events count too.
    addChildAt(tab, _events.size() + _tabs.size() - 1);
    align();
}

void AddonsView::choose(const Value& lobbyTypeID) {
    for (auto& tab : _tabs) tab->setEnabled(!looselyEqual(tab->lobbyTypeID, lobbyTypeID));
}

void AddonsView::setOffer(Offer offer, const Ref<Animation>& button) {
    if (auto old = std::exchange(_offers[offer], button)) old->cleanUp();
    // Sale goes before more games whichever came first. The old button is cleaned up beforehand so
    // that it is out of the way when the children are counted.
    if (button) addChildAt(button, children().size() - (offer == sale && _offers[moreGames] ? 1 : 0));
    align();
}

void AddonsView::setOfferEnabled(Offer offer, bool enabled) {
    if (_offers[offer]) _offers[offer]->setTouchable(enabled);
}

// `name` must be new, as emplace() would keep the old entry while the button joined the row. The
// button stays hidden until its rig is ready, and for good if the rig has no animations.
Ref<VistrelInteractiveObject> AddonsView::addEvent(const std::string& name, const Ref<SpriterAnimation>& rig) {
    auto button = make<VistrelInteractiveObject>();
    button->addChild(rig);
    button->setVisible(false);
    addChildAt(button, 0);
    _events.emplace(name, button);
    rig->setLoop(true);
    rig->play();
    rig->whenReady([this, shown = button.get(), moves = rig.get()] {
        shown->setVisible(!moves->getAnimationNames().empty());
        align();
    });
    return button;
}

void AddonsView::removeEvent(const std::string& name) {
    auto event = _events.extract(name);
    if (!event) return;
    event.mapped()->cleanUp();
    align();
}

void AddonsView::align() {
    auto row = SlotViewConfig::row(G::LOBBY_ADDONS);
    if (row.size() < 5) return setVisible(false);
    const double middle = row[2], widest = row[3], narrowestGap = row[4];
    std::vector<DisplayObject*> shown;
    double buttons = 0;
    for (auto& child : children()) {
        if (!child->visible()) continue;
        shown.push_back(child.get());
        buttons += child->width();
    }
    // At least 1, so that a single button does not divide by zero. With 1000 for the widest row,
    // four buttons of 300 leave (1000 - 1200) / 3, below zero, so a narrowest gap of 10 is taken.
    // The clamp needs narrowestGap to be no larger than row[1].
    const auto gaps = double(std::max<std::size_t>(shown.size(), 2) - 1);
    // When there are many, they move together first, and then become smaller.
    const double gap = std::clamp((widest - buttons) / gaps, narrowestGap, row[1]);
    // In that example the row is 1200 + 30 = 1230 wide, which gives a scale of about 0.81. Rows
    // that fit are not enlarged.
    const double scale = std::min(1.0, widest / (buttons + gap * gaps));
    double end = 0;
    for (auto* child : shown) {
        child->setX(end);
        end += child->width() + gap;
    }
    setScale(scale);
    // `end` has run one gap past the last button, so that gap is taken off before the scaled width
    // is halved around the middle.
    setX(middle - (end - gap) * scale / 2);
}

} // namespace zumo
