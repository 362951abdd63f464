#pragma once

#include "runtime/core/Clock.h"
#include "slots/core/SlotsActor.h"
#include "slots/machine/SlotMachineModel.h"
#include "slots/room/SlotRoomExtendedVersions.h"

namespace zumo {

class RoomModel;

/// The room that the player is in: what its settings say, its model and its machines. There is one for the whole
/// context; it serves every room in turn.
class SlotRoom final : public SlotsActor {
public:
    SlotRoom();
    ~SlotRoom() override;

    /// Opens a room. `entry` is its line in the game settings, `document` its own settings file.
    /// std::invalid_argument when the document cannot be used; the room is then closed again.
    void init(std::string id, const Value& entry, const Value& document);
    /// Leaves the room: everything that it started ends, and nothing else. CLEAN_ROOM_COMPLETED follows within the
    /// call.
    void cleanUp() override;

    bool isOpen() const { return _model != nullptr; }
    const std::string& id() const { return _id; }
    /// Rooms run one of two machine engines.
    bool runningNewCode() const { return looselyEqual(_entry["is_new_code"], 1); }
    /// What the machine's own classes are installed under; "" for none.
    std::string roomExtensionsIdentifier() const;

    RoomModel& model() const { return *_model; }
    RoomMachines& machines() const { return *_machines; }
    /// Makes the machines anew, beginning with the main one.
    void createRoomMachines();
    /// What further machines of the room are made with.
    SlotMachineModel::Room machineSettings() const;

    /// A text of the settings by its fixed name; mostly the id of art or sound, sometimes JSON. "" when missing.
    std::string getParam(std::string_view key) const { return text(_params[key]); }
    /// The id of the room's sound of this name: "coin_loop", "reel_stop_1". "" when it has none.
    std::string sound(std::string_view name) const { return text(_document["room_sounds"][name]); }
    RoomSymbols& symbols() const { return *_symbols; }
    const Value& entry() const { return _entry; }
    /// The whole settings file, for what only some rooms have: "paytable", "payline_templates", "bonus_games".
    const Value& document() const { return _document; }
    const Value& assets() const { return _document["room_assets"]; }

    std::string machineId = "85"; ///< what the classic engine calls the machine in its calls

private:
    void close();

    std::string _id;
    Value _entry;
    Value _document;
    Value _params;
    Ref<RoomSymbols> _symbols = make<RoomSymbols>();
    Ref<RoomModel> _model;
    Ref<RoomMachines> _machines;
    Inject<SlotRoomExtendedVersions> _extensions;
    Inject<Clock> _clock{"room"};
};

} // namespace zumo
