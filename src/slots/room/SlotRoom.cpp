/*
 * Opens a room from its settings document, answers questions about its art and parameters, and
 * takes it down again. init() lets the manner and the extension choose the classes, creates the
 * model and then loads the sheets; dressSymbols() decides at the end whether ready or failed is
 * called. createRoomMachines() needs the model that init() made. Lookups prefer what the room
 * brings and fall back on the shared configuration and its pool. close() releases what belongs to
 * one room, so that another can be opened in the same object.
 */
#include "slots/room/SlotRoom.h"

#include "rules/MachineRows.h"
#include "slots/actions/Flows.h"
#include "slots/core/RoomEvents.h"
#include "slots/core/ScreenEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/reels/SpinDelays.h"
#include "slots/reels/SymbolView.h"
#include "slots/room/FreeSpins.h"
#include "slots/room/MachineCalls.h"
#include "slots/room/Manner.h"
#include "slots/room/RoomModel.h"
#include "slots/room/RoomPurse.h"
#include "slots/room/RoomView.h"
#include "slots/room/SlotRoomExtendedVersions.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Layout.h"
#include "slots/toolkit/AnimationsPool.h"
#include "slots/toolkit/PS_AssetInstances.h"
#include "spriter/SpriterMCFactory.h"

namespace zumo {

SlotRoom::SlotRoom() : _symbols(make<RoomSymbols>()), _manner(std::make_unique<const Manner>()) {}
// The rigs are kept by the factory itself and would outlast the room.
SlotRoom::~SlotRoom() { SpriterMCFactory::cleanUp(); }

void SlotRoom::init(std::string id, const Value& document, Callback<> ready, Callback<> failed) {
    if (isOpen()) close();
    // Stands before the first assignment, so that a document that is refused leaves no half-filled
    // room behind.
    if (!document["room_assets"]["room_params"].isRecord() || !document["room_assets"]["symbols"].isRecord())
        throw std::invalid_argument("the settings of room " + id + " cannot be used");
    _id = std::move(id);
    _document = document;
    _symbols = make<RoomSymbols>(assets()["symbols"]);
    machineId = SlotMachineModel::unnamed;

    // Needs the id and the document set above, and must precede the extension, whose identifier
    // may come from the manner's machineKey.
    chooseManner();
    auto& extension = _extensions->install(roomExtensionsIdentifier());
    injector().mapClass(classOf<RoomScreen>(),
                        extension.roomViewClass() ? *extension.roomViewClass() : classOf<RoomView>());
    auto& model = extension.roomModelClass() ? *extension.roomModelClass() : classOf<RoomModel>();
    _model = cast<RoomModel>(injector().has(model) ? injector().get(model) : injector().make(model));
    _machines = injector().make<RoomMachines>(); // none yet
    _model->init();

    // The room's assets have to be listed before getAsset() looks for its sheets below.
    _config->updateAssetsList(assets()["assets"], _id);
    _config->updateSoundsList(assets()["sounds"]);
    dispatch<ConfigManagerEvent>(ConfigManagerEvent::ROOM_CONFIG_FILE_LOAD, _id);

    std::vector<Ref<AssetVO>> sheets;
    for (auto& [sheetId, sheet] : assets()["spritesheet"].members())
        if (auto asset = _config->getAsset(text(sheet["asset_id"]))) sheets.push_back(asset);
    _pool = injector().make<AnimationsPool>();
    _art = make<MachineArt>();
    _art->clock = Ref<Clock>(_clock.get());
    // Holds the pool itself instead of reading _pool, which close() empties and the next init()
    // replaces.
    _art->texture = [pool = _pool](std::string_view name) { return pool->getTexture(name); };
    _art->bonusesGlow = extension.bonusesGlow();
    if (extension.winsSparkle())
        _art->sparkles = [particles = Ref(_particles.get())](auto& effect) {
            return particles->create(effect, "sparkle");
        };
    // Only a list of four numbers counts; with fewer or more, the art keeps its default area.
    if (auto area = splitList(getParam("playarea_rect")); area.size() == 4)
        _art->playArea = Rectangle{number(area[0], 0), number(area[1], 0), number(area[2], 0), number(area[3], 0)};
    _pool->progress = {this, [this](double part) {
                           dispatch<RoomLoadEvent>(RoomLoadEvent::ROOM_LOADING_STAGE, RoomLoadEvent::prefetching,
                                                   RoomLoadEvent::symbolsLoading, part);
                       }};
    // So failed has two causes: the pool could not load, or it did and a symbol still has no
    // picture.
    auto loaded = [this, ready, failed] { (dressSymbols() ? ready : failed)(); };
    _pool->init(assets(), std::move(sheets), false, Callback<>(_pool.get(), loaded), failed);
}

void SlotRoom::chooseManner() {
    // The manner has to stay until close(), which goes through the same swaps to unmap them.
    _manner = std::make_unique<const Manner>(_manners->of(*this));
    _flows->swaps = _manner->swaps;
    for (auto& [usual, other] : _manner->swaps) injector().mapClass(*usual, *other);
    // close() leaves these two mapped; the next room's manner puts its own classes over them.
    injector().mapClass(classOf<MachineCalls>(), *_manner->calls);
    injector().mapClass(classOf<RoomPurse>(), *_manner->purse);
    if (_manner->freeSpins) injector().mapClass(classOf<FreeSpins>(), **_manner->freeSpins);
}

bool SlotRoom::dressSymbols() {
    bool isComplete = true;
    for (auto& [id, entry] : _symbols->byId) {
        auto& symbol = entry;
        auto model = animation(symbol->imageId, symbol->isGlobal);
        if (!model || model->textures.empty()) {
            logError(fmt::format("room {} has no picture of symbol {}", _id, id));
            // Goes on with the other symbols, so that one attempt logs each picture that is
            // lacking.
            isComplete = false;
            continue;
        }
        symbol->image = model->textures[0];
        auto& pool = symbol->isGlobal ? *_config->animationsPool : *_pool;
        // Rigs and folders share the index, but the list of folders may be shorter. With three
        // rigs and one named folder, mode 0 takes its atlas from that folder, and modes 1 and 2
        // take theirs by the name of the symbol's first texture.
        for (std::size_t mode = 0; mode < symbol->rigs.size(); ++mode) {
            if (symbol->rigs[mode].empty()) continue;
            spriter::TexturePack pack;
            if (mode < symbol->rigFolders.size()) pack.folderName = symbol->rigFolders[mode];
            if (pack.folderName.empty()) pack.textureName = model->textureNames[0];
            pack.atlas = pool.getAtlasPool(pack.folderName.empty() ? pack.textureName : pack.folderName);
            // A symbol without its rig is shown by its picture.
            log::guarded("SlotRoom", [&] {
                SpriterMCFactory::loadRig(symbol->rigName(static_cast<int>(mode)), symbol->rigs[mode], pack);
            });
        }
    }
    return isComplete;
}

// Also chooses the rows in machineSettings(), so a manner with a machineKey changes both the
// extension and the rows.
std::string SlotRoom::roomExtensionsIdentifier() const {
    return _manner->machineKey ? _manner->machineKey(*this) : text(entry()["room_identifier"]);
}

const Value& SlotRoom::entry() const { return _config->getRoom(_id); }

std::string SlotRoom::getParam(std::string_view key) const {
    auto& own = assets()["room_params"][key];
    return present(own) ? text(own) : _config->getParam(key);
}

// A room can replace a shared animation by bringing one with the same id, except where the caller
// asks for the global one. Before the room's pool exists, the shared one answers alone.
Ref<AnimationModel> SlotRoom::animation(std::string_view id, bool global) const {
    auto model = global || !_pool ? nullptr : _pool->getAnimationModel(id);
    return model ? model : _config->animationsPool->getAnimationModel(id);
}

Ref<Texture> SlotRoom::picture(std::string_view animationId) const {
    auto model = animation(animationId, false);
    return model && !model->textures.empty() ? model->textures[0] : nullptr;
}

std::vector<Ref<Texture>> SlotRoom::pictures(std::string_view param) const {
    // A parameter without a value is taken as the id of the animation itself.
    const auto named = getParam(param);
    auto model = animation(named.empty() ? param : std::string_view(named), false);
    return model ? model->textures : std::vector<Ref<Texture>>();
}

Ref<Texture> SlotRoom::pictureOf(const SymbolSettings& symbol, std::string_view part, int rig) const {
    constexpr std::string_view firstFrame = "0001";
    auto still = animation(symbol.imageId, symbol.isGlobal);
    if (!still || still->textureNames.empty()) return nullptr;
    auto& name = still->textureNames[0];
    // The part goes in before the frame number: "cherry0001" with the part "_blur" gives
    // "cherry_blur0001". A name without that number gets both added at its end.
    if (auto own = _pool->getTexture(fmt::format("{}{}{}", name.substr(0, name.find(firstFrame)), part, firstFrame)))
        return own;
    // A negative rig turns into a huge index here, so the comparison with the size turns it away
    // as well.
    const auto at = static_cast<std::size_t>(rig);
    if (at >= symbol.rigFolders.size() || !symbol.rigFolders[at].ends_with('/')) return nullptr;
    auto& folder = symbol.rigFolders[at];
    // Looks for a texture named like its folder: "cherry/" gives "cherry/cherry".
    return _pool->getTexture(folder + folder.substr(0, folder.size() - 1));
}

Ref<SpriterAnimation> SlotRoom::rig(std::string_view param, const std::string& folder) const {
    auto file = _config->getAsset(getParam(param));
    if (!file) return nullptr;
    const auto scale = SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE);
    const std::string name(param);
    // Rigs are kept under the parameter's name, so from the second call on the folder has no
    // influence.
    if (SpriterMCFactory::has(name)) return SpriterMCFactory::generateInstance(name, scale);
    auto atlas = _pool->getAtlasPool(folder.empty() ? "circle" : folder);
    return SpriterMCFactory::createSpriterMC(name, file->remoteUrl, {atlas, folder}, scale);
}

void SlotRoom::createRoomMachines() {
    // Starts from an empty set, so that the main machine is the first in it and a repeated call
    // leaves no earlier one.
    _machines = injector().make<RoomMachines>();
    _machines->add(_model->getMainMachineModelClass(), machineSettings());
}

SlotMachineModel::Room SlotRoom::machineSettings() const {
    auto told = getParam("spin_speed");
    const bool haveClocks = _manner->reelsHaveClocks;
    // getParam() has already asked the shared configuration for the same key; these defaults
    // differ because the two kinds of reels read different formats.
    if (told.empty()) told = _config->getParam(haveClocks ? "spin_speed_old_code" : "spin_speed_new_code");
    auto speeds = haveClocks ? SpinSpeeds::readClocks(told) : SpinSpeeds::read(told);
    // An extension's gaps replace those of the parameter, but not for reels with clocks.
    if (auto& own = _extensions->current().stopGaps(); own && !haveClocks) {
        speeds.gap = own->normal;
        speeds.forcedGap = own->forced;
    }
    // The order must match that of SPIN_DELAYS, which may have six entries at most. A delay that
    // has a value there overrides both parameter and extension; an empty one leaves the time as it
    // is.
    double* const timings[] = {&speeds.spin,       &speeds.stop,       &speeds.gap,
                               &speeds.forcedSpin, &speeds.forcedStop, &speeds.forcedGap};
    for (std::size_t i = 0; i < SPIN_DELAYS.size(); ++i) *timings[i] = SPIN_DELAYS[i].value_or(*timings[i]);
    // The variation is given in the measure of the rigs: 10 at a scale of 0.5 becomes 5 on the
    // screen.
    double scale = SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE);
    return {.symbols = _symbols,
            .speeds = speeds,
            .symbolHeightVariation = number(getParam("symbol_height_variation"), 0) * scale,
            .rows = rowsOfMachine(roomExtensionsIdentifier()),
            .dress = [model = _model](MachineVO& machine) { model->addTiles(machine); }};
}

void SlotRoom::cleanUp() {
    dispatch<SlotRoomEvent>(SlotRoomEvent::STOP_LOGIC_MODULE);
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_ALL_SOUND, "", true);
    // Those that only this machine has; the others are heard again in the next.
    std::vector<std::string> own;
    // Collected before close(), which empties the document that lists them.
    for (auto& sound : entriesOf(assets()["sounds"])) own.push_back(text(sound["id"]));
    dispatch<SoundClearChannelsEvent>(SoundClearChannelsEvent::CLEAR_SOUND_CHANNELS, std::move(own));
    close();
    dispatch<SlotRoomEvent>(SlotRoomEvent::CLEAN_ROOM_COMPLETED);
}

void SlotRoom::close() {
    // Timers go first, so that none of them fires into a room that is half taken down.
    _clock->purge();
    _extensions->uninstall();
    for (auto& [usual, other] : _manner->swaps) injector().unmap(*usual);
    if (_pool) _pool->cleanUp();
    // The shared pool outlives the room and gives up only the sheets of room priority.
    _config->animationsPool->cleanSpriteSheetByPriority(AssetVO::PRIO_ROOM_SHEET);
    // The next room may use the same parameter names, and rig() would hand it the rigs of this
    // one.
    SpriterMCFactory::cleanUp();
    _pool = nullptr;
    _art = nullptr;
    _machines = nullptr;
    _model = nullptr;
    _id.clear();
    _document = {};
    // A new object instead of a cleared one, because machines may still hold the old symbols
    // through their settings.
    _symbols = make<RoomSymbols>();
}

} // namespace zumo
