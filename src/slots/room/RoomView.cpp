/*
 * Answers room events by changing what is displayed: components and machines are added,
 * backgrounds and consoles are stacked, clicks become sounds. Backgrounds are kept as
 * descriptions, from which show() builds the last one anew, while consoles stay in their container
 * as views with only the top one visible. In both stacks the first entry is the room's own, and a
 * removal that comes once too often leaves it there. Pictures that must be loaded arrive later, so
 * _changes tells whether they are still wanted.
 */
#include "slots/room/RoomView.h"

#include "runtime/motion/Tween.h"
#include "slots/core/ApplicationEvent.h"
#include "slots/core/Assets.h"
#include "slots/core/GameState.h"
#include "slots/core/SoundEvents.h"
#include "slots/room/Layout.h"
#include "slots/room/LeaveRoom.h"
#include "slots/room/RoomModel.h"
#include "slots/shell/Backdrop.h"

namespace zumo {

void RoomMediator::onRegister() {
    // The reels begin where the layout has them on the screen.
    view().setY(SlotViewConfig::screen().y + SlotViewConfig::point(SlotViewConfigRoomKeys::ROOM_INIT_DATA).y -
                SlotViewConfig::row(SlotViewConfigRoomKeys::MACHINE_PLACE)[2]);
    listen(RoomViewEvent::ADD_VIEWS, &RoomMediator::onAddViews);
    listen(RoomEvent::REMOVE, &RoomMediator::onRemoveRoom);
    listen(RoomEvent::PLAY_AMBIENT_BG_SOUND, &RoomMediator::onAmbientSound);
    listen(RoomEvent::SPIN_CLICK_SOUND, &RoomMediator::onSpinClickSound);
    listen(RoomEvent::PAYSHELP_CLICK_SOUND, &RoomMediator::onHelpSound);
    listen(ApplicationEvent::DEACTIVATED, &RoomMediator::onDeactivated);
    // Comes last, so that whatever this start sets off finds the listeners in place.
    dispatch<SlotRoomEvent>(SlotRoomEvent::START_LOGIC_MODULE);
}

void RoomMediator::onRemove() {
    SlotsMediator<RoomView>::onRemove();
    view().cleanUp();
}

void RoomMediator::onAddViews(RoomViewEvent& event) {
    for (auto& component : event.views) view().addChild(component);
}

void RoomMediator::onSpinClickSound() {
    if (auto sound = room->sound("spin_click_sound"); !sound.empty() && room->manner().clicks)
        dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, sound, SoundOptions{.key = "spin_click"});
    // Outside the condition, because a spin ends the silence of pause() even in a room without a
    // click sound.
    music->onSpinClick();
}

void RoomMediator::onHelpSound() {
    dispatch<SoundPlayEvent>(SoundPlayEvent::PLAY, room->model().paysBtnClickSoundID, SoundOptions{.key = "btn_click"});
}

void RoomMediator::onDeactivated() {
    if (!gameState->isEnteringRoom()) dispatch(SaveMachineStateCommand::SAVE_MACHINE_STATE);
}

void RoomBackgroundMediator::onRegister() {
    listen(RoomBackgroundEvent::CHANGE, &RoomBackgroundMediator::onChange);
    listen(RoomBackgroundEvent::REMOVE, &RoomBackgroundMediator::onBack);
    // One entry with the default names stands for the room's own background, so back() and front()
    // have something to return from here on.
    _backgrounds = {{}};
    show();
}

void RoomBackgroundMediator::onChange(RoomBackgroundEvent& event) {
    _backgrounds.push_back(event.bgVO);
    show();
}

void RoomBackgroundMediator::onBack() {
    if (_backgrounds.size() == 1) return;
    _backgrounds.pop_back();
    show();
}

// Counting up first makes a picture that is still loading outdated, whichever way this call goes
// on. A record is loaded; otherwise the four pieces are built from the entry's own list or the
// named parameter. When neither exists, the first entry is drawn instead, with its title.
void RoomBackgroundMediator::show() {
    ++_changes;
    auto& vo = _backgrounds.back();
    if (vo.picture.isRecord()) return load(vo);
    const bool isThere = !vo.picture.empty() || !room->getParam(vo.bgAssetIDs).empty();
    auto& shown = isThere ? vo : _backgrounds.front();
    put(createRoomBackGround(shown), shown.titleAssetID);
}

/// Until it has come, the room stays as it is.
void RoomBackgroundMediator::load(const RoomBackGroundVO& vo) {
    // The number is that of the show() that asked: if it was 3 and another change has made it 4,
    // the answer is dropped. The description is copied, since the reference points into
    // _backgrounds, which may grow or shrink meanwhile.
    auto loaded = [this, change = _changes, vo](const AssetContent& content) {
        auto texture = content.as<Texture>();
        if (change != _changes || !texture) return;
        auto frame = make<Backdrop>();
        auto picture = frame->add<Image>(texture);
        picture->setPosition(number(vo.picture["x"], 0), number(vo.picture["y"], 0));
        picture->setScale(number(vo.picture["scale"], 1));
        put(frame, vo.titleAssetID);
    };
    // An unchanged number means that the last entry is still the one that asked. Without its
    // picture, show() no longer loads and falls back on the parameter names, so a failure is not
    // tried over and over.
    auto failed = [this, change = _changes] {
        if (change != _changes) return;
        _backgrounds.back().picture = {};
        show();
    };
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, text(vo.picture["id"]), AssetLoaded(this, loaded),
                             Callback<>(this, failed));
}

void RoomBackgroundMediator::put(const Ref<Sprite>& background, const std::string& titleParam) {
    view().removeChildren();
    view().addChild(background);
    if (!SlotViewConfig::enabled(SlotViewConfigRoomKeys::FLAG_ROOM_TITLE_ENABLED)) return;
    auto title = room->pictures(titleParam);
    if (title.empty()) return;
    // The title is a child of the view and not of the background, so it keeps its place when
    // createRoomBackGround() shifts the frame.
    auto place = SlotViewConfig::point(SlotViewConfigRoomKeys::ROOM_TITLE);
    view().add<Image>(title[0])->setPosition(place.x, place.y);
}

Ref<Sprite> RoomBackgroundMediator::createRoomBackGround(const RoomBackGroundVO& vo) const {
    auto frame = make<Backdrop>();
    auto ids = splitList(room->getParam(vo.bgAssetIDs));
    // Fills up a short list and cuts a long one, so that each of the four pieces has an entry to
    // read.
    ids.resize(4);
    enum { top, right, bottom, left };
    Ref<Image> pieces[4];
    for (std::size_t i = 0; i < 4; ++i) {
        auto& own = vo.picture[i];
        const auto id = own.isRecord() ? text(own["id"]) : ids[i];
        if (auto texture = room->picture(id)) {
            pieces[i] = frame->add<Image>(texture);
            // Only whole factors from 1 upwards are used: 2.7 becomes 2, and 0.5 becomes 1.
            pieces[i]->setScale(std::max(1.0, std::trunc(number(own["scale"], 1))));
        } else {
            log::error("RoomBackground", "room {} has no picture \"{}\"", room->id(), id);
        }
    }
    // The top piece ends where the machine begins; the sides lie on their side, and the bottom follows below them.
    double startY = SlotViewConfig::row(SlotViewConfigRoomKeys::MACHINE_PLACE)[2];
    double width = pieces[top] ? pieces[top]->width() : 0;
    // The sides are drawn lying and get a quarter turn below, so the width of the left one is how
    // far down it will reach.
    double height = pieces[left] ? pieces[left]->width() : 0;
    if (pieces[top]) pieces[top]->setPosition(0, startY - pieces[top]->height());
    // A quarter turn about the upper left corner puts a piece to the left of its x. With a top 760
    // wide and sides 60 high, the left piece stands at x 60 and covers 0 to 60, the right one
    // stands at 760 and covers 700 to 760.
    for (auto [piece, x] : {std::pair(pieces[right], width), {pieces[left], 0.0}}) {
        if (!piece) continue;
        if (piece == pieces[left]) x = piece->height();
        piece->setRotation(M_PI / 2);
        piece->setPosition(x, startY);
    }
    if (!pieces[bottom]) return frame;
    pieces[bottom]->setPosition(0, startY + height);
    // What sticks out below the board is shared between the upper and the lower edge: 41 beyond
    // gives 20.5, so the frame moves up by 20. A background that ends short of the board moves
    // down in the same way.
    double beyond = pieces[bottom]->y() + pieces[bottom]->height() - SlotViewConfig::board().y;
    frame->setY(-std::floor(std::trunc(beyond) / 2));
    return frame;
}

void MachineContainer::removeMachine(int machineId) {
    // Goes through a copy, because removeChild() changes the list of children during the loop.
    for (auto& child : std::vector(children())) {
        auto* machine = dynamic_cast<SlotMachineView*>(child.get());
        if (machine && machine->vo().id == machineId) removeChild(machine);
    }
}

void MachineContainerMediator::onRegister() {
    listen(RoomViewEvent::ADD_ROOM_MACHINE, &MachineContainerMediator::onAdd);
    listen(SlotMachineEvent::REMOVE_ROOM_MACHINE, &MachineContainerMediator::onRemoveMachine);
}

void MachineContainerMediator::onAdd(RoomViewEvent& event) {
    for (auto& machine : event.views) view().addChild(machine);
}

void ConsoleContainer::addConsole(const Ref<Sprite>& console) {
    // The ones below were hidden when they were covered, so hiding the top one before the new one
    // is added leaves a single visible console.
    if (!children().empty()) top().setVisible(false);
    addChild(console);
}

void ConsoleContainer::removeConsole() {
    // Keeps the room's own console, and with it top() valid, when a removal comes without a change
    // before it.
    if (children().size() < 2) return;
    removeChild(&top());
    top().setVisible(true);
}

// The parent's y is subtracted because the view's y counts from the parent, while the edge is
// measured on the screen.
void ConsoleContainerMediator::onRegister() {
    // At the lower edge, also of a screen that is higher than the board.
    view().setY(SlotViewConfig::screen().bottom() - SlotViewConfig::board().y - view().parent()->y());
    dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::consoleReady);
    listen(RoomEvent::ENABLE_INTERACTION, &ConsoleContainerMediator::onEnable);
    listen(ConsoleEvent::CHANGE, &ConsoleContainerMediator::onChange);
    listen(ConsoleEvent::REMOVE, &ConsoleContainerMediator::onBack);
    listen(ConsoleEvent::SLIDE, &ConsoleContainerMediator::onSlide);
}

void ConsoleContainerMediator::onSlide(ConsoleSlideEvent& event) {
    // The first child is the room's own console, which slides even while another one covers it.
    auto& own = view().children().front();
    const auto away = SlotViewConfig::value(SlotViewConfigRoomKeys::MACHINE_CONSOLE_Y) + own->height();
    // A slide back may come before the slide away has ended; two motions would pull at the same y.
    stopMotionsOf(own.get());
    animate(*clock, this, own, event.seconds).y(event.away ? away : 0);
}

void ConsoleContainerMediator::onEnable(RoomSwitchEvent& event) {
    // Reaches only the console on top, and passes over one that is no InteractiveComponent.
    if (auto* console = dynamic_cast<InteractiveComponent*>(&view().top())) console->activateListeners(event.on);
}

} // namespace zumo
