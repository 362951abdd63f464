/*
 * Builds the covers shown while a machine's room, the lobby or an answer is awaited, and drives
 * the later steps of the room's loading. Registering builds the room's screen, reports it as shown
 * and asks for the logo; a later event starts the fetch of the pay table, after which the room
 * view is built and, a moment later, the load is reported complete. The logo is optional, the pay
 * table is not. Both loading screens take their places from one layout row, while the waiting
 * screen is a popup that puts itself up once and then hides.
 */
#include "slots/shell/LoadingScreens.h"

#include "runtime/display/Bitmap.h"
#include "runtime/display/TextField.h"
#include "runtime/motion/Tween.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/shell/GameUI.h"
#include "slots/shell/Layout.h"
#include "slots/toolkit/Animation.h"

namespace zumo {

namespace {
/// What the row ROOM_LOADING_ICON holds; both screens share it.
struct LoadingLayout {
    // The braces in read() fill these by position, so a field added or moved here has to be added
    // or moved there too.
    double logoTop, animationX, animationY, center, barTop, statusWidth, statusHeight, statusSize, fillX, fillY,
        descriptionTop, descriptionWidth, descriptionHeight, descriptionSize;

    // Numbers 0 and 11 of the row are skipped. The highest index used is 15, hence the demand for
    // 16 numbers. With the row of the 1280 x 800 design, center is 640, barTop 708 and
    // descriptionTop 515.
    static LoadingLayout read() {
        auto row = SlotViewConfig::row(SlotViewConfigRoomKeys::ROOM_LOADING_ICON);
        if (row.size() < 16) throw std::logic_error("the layout has no row for the loading screens");
        return {row[1], row[2], row[3],  row[4],  row[5],  row[6],  row[7],
                row[8], row[9], row[10], row[12], row[13], row[14], row[15]};
    }
};

// The text box is centred by its own width: with center 640 and width 200 it starts at x = 540.
Ref<TextField> addStatus(Sprite& screen, const LoadingLayout& layout, double top) {
    auto status = screen.add<TextField>(layout.statusWidth, layout.statusHeight, "Loading...",
                                        TextStyle{.font = "Eurostile", .size = layout.statusSize, .color = 0xFFFFFF});
    status->setAlign(Align::center, Align::start);
    status->setPosition(layout.center - layout.statusWidth / 2, top);
    return status;
}

// Has to be called before anything else is added, or the black would cover it. It takes the
// position of the screen as well as the size, because the screen can begin at negative
// coordinates.
void addBackground(Sprite& screen) {
    const auto all = SlotViewConfig::screen();
    screen.add<Quad>(all.width, all.height, 0)->setPosition(all.x, all.y);
}
} // namespace

void RoomLoadingScreen::init(const ConfigManager& config) {
    auto layout = LoadingLayout::read();
    addBackground(*this);

    // Gives null when the settings have no such animation. The screen then goes without that
    // picture.
    auto picture = [&](std::string_view name) {
        auto animation = config.getAnimation(name);
        return animation ? animation->getTexture() : nullptr;
    };
    double barHeight = 0;
    if (auto texture = picture("room_loading_bar")) {
        auto bar = add<VistrelImage>(texture);
        bar->setPosition(layout.center - bar->width() / 2, layout.barTop);
        barHeight = bar->height();
        // Nested in the branch of the bar, because the fill is placed relative to the bar's
        // corner.
        if (auto fill = picture("room_loading_bar_fill")) {
            _fill = add<VistrelImage>(fill);
            _fill->setPosition(bar->x() + layout.fillX, bar->y() + layout.fillY);
        }
    }
    // The text stands one bar height and one text height above barTop. Without a bar barHeight
    // stays 0, so 708 - 0 - 30 puts it at 678.
    addStatus(*this, layout, layout.barTop - barHeight - layout.statusHeight);

    auto description = add<TextField>(
        layout.descriptionWidth, layout.descriptionHeight, config.getMessageByID(text(room["description_id"])),
        TextStyle{.font = "Eurostile", .size = layout.descriptionSize, .color = 0xFFFFFF});
    description->setAlign(Align::center, Align::center);
    description->setPosition(layout.center - layout.descriptionWidth / 2, layout.descriptionTop);
    // Shrinks the fill to nothing; until the first stage came it would otherwise show at full
    // width.
    setProgress(0);
}

void RoomLoadingScreen::setProgress(double percent) {
    // The highest value so far wins: 40 followed by 25 stays at 40, which is a scale of 0.4.
    _percent = std::max(_percent, percent);
    if (_fill) _fill->setScaleX(_percent / 100);
}

// Called when the logo has arrived, maybe long after init(). The layout is read again because
// init() keeps none, and the logo is centred by the width of its own texture.
void RoomLoadingScreen::showLogo(const Ref<Texture>& texture, Clock& clock) {
    auto layout = LoadingLayout::read();
    auto logo = add<VistrelImage>(texture);
    logo->setPosition(layout.center - logo->width() / 2, layout.logoTop);
    logo->setAlpha(0);
    animate(clock, this, logo, 0.5).alpha(1);
}

// The view is built first, since the handlers draw on it. Listening comes before the two
// dispatches, so that whatever they set off at once is heard.
void RoomLoadingScreenMediator::onRegister() {
    view().init(*config);
    listen(RoomLoadEvent::ROOM_LOADING_STAGE, &RoomLoadingScreenMediator::onStage);
    listen(SlotRoomEvent::ROOM_START_UI_INIT, &RoomLoadingScreenMediator::onStartUiInit);
    listen(SlotRoomEvent::ROOM_UI_INIT, &RoomLoadingScreenMediator::onRoomUiInit);
    dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::screenShown);
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, text(view().room["loader_icon_id"]),
                             AssetLoaded(this, &RoomLoadingScreenMediator::onLogo),
                             Callback<>(this, &RoomLoadingScreenMediator::logoArrived));
}

void RoomLoadingScreenMediator::onStage(RoomLoadEvent& event) { view().setProgress(event.progress()); }

void RoomLoadingScreenMediator::onLogo(const AssetContent& content) {
    if (auto picture = content.as<Texture>()) view().showLogo(picture, *clock);
    // Reported even when the content is no texture, and a failed load ends in the same report.
    // Whoever waits for the logo is thus not held up by a missing picture.
    logoArrived();
}

void RoomLoadingScreenMediator::logoArrived() {
    dispatch<SlotRoomEvent>(SlotRoomEvent::ROOM_LOADING_LOGO_LOAD_COMPLETE);
}

void RoomLoadingScreenMediator::onStartUiInit() {
    // Heard once only: a second event would fetch the pay table again and build the room twice.
    unlisten(SlotRoomEvent::ROOM_START_UI_INIT, &RoomLoadingScreenMediator::onStartUiInit);
    dispatch<LoadAssetEvent>(LoadAssetEvent::LOAD, text(view().room["paytable"]),
                             AssetLoaded(this, &RoomLoadingScreenMediator::onPaytable),
                             Callback<>(this, &RoomLoadingScreenMediator::onNoPaytable));
}

// Without a pay table the room view is not built, and the loading ends here as failed.
void RoomLoadingScreenMediator::onNoPaytable() { dispatch<SlotRoomEvent>(SlotRoomEvent::ROOM_LOADING_FAILED); }

void RoomLoadingScreenMediator::onPaytable(const AssetContent& content) {
    gameUI->setPaytable(cast<vec::Art>(content.art));
    buildRoomView();
}

void RoomLoadingScreenMediator::buildRoomView() {
    // The old display is cleared before the new view is made, and INIT_ROOM_VIEW is sent only when
    // there is a view to initialise.
    gameUI->cleanDisplay();
    gameUI->createRoomView();
    dispatch<GameUIEvent>(GameUIEvent::INIT_ROOM_VIEW);
}

void RoomLoadingScreenMediator::onRoomUiInit() {
    // A moment for the full bar to be seen, and for the room's first frame.
    clock->after(0.1, this, [this] { dispatch<ConfigManagerEvent>(ConfigManagerEvent::ROOM_LOAD_COMPLETE); });
}

void LobbyLoadingScreen::init(const ConfigManager& config) {
    auto layout = LoadingLayout::read();
    addBackground(*this);
    if (auto animation = config.getAnimation("loader_anim")) {
        animation->setPosition(layout.animationX, layout.animationY);
        addChild(animation);
    }
    // There is no bar on this screen, so the text takes the bar's place.
    addStatus(*this, layout, layout.barTop);
}

void WaitingScreen::onAddedToStage() {
    // By now the mediator listens and will put the art on the screen.
    if (!_art || _art->parent()) return;
    // Must precede addView(), which marks the art as ready and calls show(). In the other order
    // show() would find no container and return, and nothing here would call it again.
    setContainerReady();
    addView(_art);
    // The art may be the spinner itself or may hold it as a part.
    if (auto* spinner = _art->name() == "loading_anim" ? _art.get() : _art->find<vec::Clip>("loading_anim")) {
        auto size = SlotViewConfig::board();
        double scale = SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE);
        // Multiplies the scale that the art came with, so 1 becomes 0.589 in the 1280 x 800
        // design. The check of the parent above keeps this from being applied again each time the
        // screen is added.
        spinner->setScaleX(spinner->scaleX() * scale);
        spinner->setScaleY(spinner->scaleY() * scale);
        spinner->setPosition(std::floor(size.x / 2), std::floor(size.y / 2));
        spinner->play();
    }
    // Set up but hidden: it waits to be made visible when there is something to wait for.
    setVisible(false);
}

} // namespace zumo
