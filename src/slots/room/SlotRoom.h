#pragma once

#include "runtime/core/Callback.h"
#include "runtime/core/Clock.h"
#include "slots/core/SlotsActor.h"
#include "slots/reels/SlotMachineModel.h"

namespace zumo {

class AnimationsPool;
class ConfigManager;
class Flows;
class Manners;
class PS_AssetInstances;
class RoomMachines;
class RoomModel;
class SlotRoomExtendedVersions;
class SpriterAnimation;
class Texture;
struct AnimationModel;
struct MachineArt;
struct Manner;
struct RoomSymbols;

/// The room that the player is in: its settings and art, its model and its machines. There is one for the whole
/// context; it serves every room in turn.
class SlotRoom final : public SlotsActor {
public:
    SlotRoom();
    ~SlotRoom() override;

    /// Opens a room with its own settings file. `ready` is called when all of its art is there, `failed` when some of
    /// it cannot be had. std::invalid_argument when the settings cannot be used; the room is then closed.
    void init(std::string id, const Value& document, Callback<> ready, Callback<> failed);
    /// Leaves the room: everything that it started ends, and nothing else. CLEAN_ROOM_COMPLETED follows within the
    /// call.
    void cleanUp() override;

    bool isOpen() const { return _model != nullptr; }
    const std::string& id() const { return _id; }
    /// What the machine's own classes are installed under; "" for none.
    std::string roomExtensionsIdentifier() const;

    /// Stays the same until the room is left.
    const Manner& manner() const { return *_manner; }
    RoomModel& model() const { return *_model; }
    RoomMachines& machines() const { return *_machines; }
    /// Makes the machines anew, beginning with the main one.
    void createRoomMachines();
    /// What further machines of the room are made with.
    SlotMachineModel::Room machineSettings() const;

    /// A text by its fixed name; mostly the id of art or sound, sometimes JSON. What the room does not say, the game's
    /// settings may. "" when nobody says it.
    std::string getParam(std::string_view key) const;
    /// The id of the room's sound of this name: "coin_loop", "reel_stop_1". "" when it has none.
    std::string sound(std::string_view name) const { return text(_document["room_sounds"][name]); }
    /// The pictures of the animation that a parameter names, or that has this name itself. Empty when there is none.
    std::vector<Ref<Texture>> pictures(std::string_view param) const;
    /// The first picture of an animation, or nothing.
    Ref<Texture> picture(std::string_view animationId) const;
    /// What a game has made of a symbol, if there is a picture of it. It bears the symbol's name and this part,
    /// "crab_wild_0001" beside "crab_0001", or that of the folder with the pictures of one of its rigs: "bar/bar".
    Ref<Texture> pictureOf(const SymbolSettings& symbol, std::string_view part, int rig) const;
    /// Another clip of the rig whose file a parameter names. Nothing when there is none. Its pictures are in a folder
    /// on one of the room's sheets, or with those that all effects share.
    Ref<SpriterAnimation> rig(std::string_view param, const std::string& folder = "") const;
    const Ref<MachineArt>& art() const { return _art; }
    /// The room's own sheets and animations.
    const AnimationsPool& animations() const { return *_pool; }

    RoomSymbols& symbols() const { return *_symbols; }
    /// The room's line in the game settings.
    const Value& entry() const;
    /// The whole settings file, for what only some rooms have: "paytable", "payline_templates", "bonus_games".
    const Value& document() const { return _document; }
    const Value& assets() const { return _document["room_assets"]; }

    std::string machineId = SlotMachineModel::unnamed; ///< what the classic engine calls the machine in its calls

private:
    /// False when a symbol has no picture.
    bool dressSymbols();
    void close();
    /// Takes the manner that the room is played in now.
    void chooseManner();
    Ref<AnimationModel> animation(std::string_view id, bool global) const;

    std::string _id;
    Value _document;
    Ref<RoomSymbols> _symbols;
    Ref<AnimationsPool> _pool;
    Ref<MachineArt> _art;
    std::unique_ptr<const Manner> _manner;
    Ref<RoomModel> _model;
    Ref<RoomMachines> _machines;
    Inject<Manners> _manners;
    Inject<Flows> _flows;
    Inject<ConfigManager> _config;
    Inject<SlotRoomExtendedVersions> _extensions;
    Inject<PS_AssetInstances> _particles;
    Inject<Clock> _clock{"room"};
};

} // namespace zumo
