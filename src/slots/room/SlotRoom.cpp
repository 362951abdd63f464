#include "slots/room/SlotRoom.h"

#include "slots/core/RoomEvents.h"
#include "slots/core/SoundEvents.h"
#include "slots/room/RoomModel.h"

namespace zumo {

SlotRoom::SlotRoom() = default;
SlotRoom::~SlotRoom() = default;

void SlotRoom::init(std::string id, const Value& entry, const Value& document) {
    if (isOpen()) close();
    if (!document["room_assets"]["room_params"].isRecord() || !document["room_assets"]["symbols"].isRecord())
        throw std::invalid_argument("the settings of room " + id + " cannot be used");
    _id = std::move(id);
    _entry = entry;
    _document = document;
    _params = assets()["room_params"];
    _symbols = make<RoomSymbols>(assets()["symbols"]);
    machineId = "85";

    auto* model = _extensions->install(roomExtensionsIdentifier()).roomModel;
    _model = cast<RoomModel>(injector().make(model ? *model : classOf<RoomModel>()));
    _model->init();
}

std::string SlotRoom::roomExtensionsIdentifier() const {
    return runningNewCode() ? text(_entry["room_identifier"]) : std::string();
}

void SlotRoom::createRoomMachines() {
    _machines = injector().make<RoomMachines>();
    _machines->add(_model->getMainMachineModelClass(), machineSettings());
}

SlotMachineModel::Room SlotRoom::machineSettings() const {
    double scale = SlotViewConfig::value(SlotViewConfigGlobalKeys::SPRITER_SCALE);
    return {_symbols, SpinSpeeds::read(getParam("spin_speed")), number(getParam("symbol_height_variation"), 0) * scale};
}

void SlotRoom::cleanUp() {
    dispatch<SlotRoomEvent>(SlotRoomEvent::STOP_LOGIC_MODULE);
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_ALL_SOUND, "", true);
    close();
    dispatch<SlotRoomEvent>(SlotRoomEvent::CLEAN_ROOM_COMPLETED);
}

void SlotRoom::close() {
    _clock->purge();
    _extensions->uninstall();
    _machines = nullptr;
    _model = nullptr;
    _id.clear();
    _entry = _document = _params = {};
    _symbols = make<RoomSymbols>();
}

} // namespace zumo
