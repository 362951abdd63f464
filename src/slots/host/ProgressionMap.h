#pragma once

#include "runtime/core/Fields.h"
#include "runtime/core/Object.h"
#include "slots/host/HostWords.h"

namespace zumo {

/// A resource as the host's services write it: its own data, links, and other resources within.
class HALResourceModel {
public:
    HALResourceModel() = default;
    explicit HALResourceModel(Value data) : data(std::move(data)) {}

    /// The address, or nothing.
    Value getLinkUrl(std::string_view name) const {
        return data[HostWords::of("NAME_REST_LINKS")][name][HostWords::of("NAME_REST_HREF")];
    }
    Value selfLink() const { return getLinkUrl(HostWords::of("NAME_REST_SELF")); }
    const Value& getEmbeddedResource(std::string_view name) const {
        static const Value none;
        auto& found = data[HostWords::of("NAME_REST_EMBEDDED")][name];
        return found.isRecord() ? found : none;
    }

    Value data = Value::record(); ///< whatever it was given, known here or not
};

enum class PMapStatusTypes { INACTIVE, LOCKED, UNLOCKED, COMPLETED };

/// What a player must do for a node of the map.
struct PMapRequirementModel {
    std::string type;
    std::int32_t target = 0, buyoutInventoryItemId = 0, inventoryItemTypeId = 0;
    std::string id;
    bool completed = false;
    std::int32_t currentBuyout = 0, current = 0;

    void fields(Fields& f) {
        f("type", type)("target", target)("buyoutInventoryItemId", buyoutInventoryItemId);
        f("inventoryItemTypeId", inventoryItemTypeId)("id", id)("completed", completed);
        f("currentBuyout", currentBuyout)("current", current);
    }
};

struct PMapNodeModel {
    std::string id, name, description;
    std::vector<PMapRequirementModel> requirements;
    Value url; ///< from its link to itself, or nothing
    bool marked = false;
    PMapStatusTypes status = PMapStatusTypes::INACTIVE;

    static PMapNodeModel factory(const Value& data);
    /// The player's own progress. What is required stays as it was configured.
    void setPlayerData(const PMapNodeModel& player);
    void fields(Fields& f) { f("id", id)("name", name)("description", description)("marked", marked); }
};

/// The host's map of what its players work towards.
class PMapModel final : public Object {
public:
    std::int32_t id = 0;
    std::string name, description;
    std::vector<PMapNodeModel> nodes;
    std::string playerDataUrl;

    static Ref<PMapModel> factory(const Value& data);
    /// Takes over how far the player is, from a document of the same form. Nodes that are not on this map don't count.
    void setPlayerData(const Value& data);
    /// The last of that id, or nothing.
    PMapNodeModel* getNode(std::string_view id);
    void fields(Fields& f) { f("id", id)("name", name)("description", description)("playerDataUrl", playerDataUrl); }
};

} // namespace zumo
