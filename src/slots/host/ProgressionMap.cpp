/*
 * Builds the progression map from the host's JSON and lays a player's progress over it. Both
 * documents go through the same factory(): the configured one becomes the map, the player's one a
 * passing second map, whose nodes and requirements are matched to the first by id and copied field
 * by field.
 */
#include "slots/host/ProgressionMap.h"

#include "slots/host/HostUtils.h"

#include <algorithm>

namespace zumo {

namespace {
/// Where ids come twice, the later one counts.
template<class T>
T* last(std::vector<T>& list, std::string_view id) {
    auto found = std::find_if(list.rbegin(), list.rend(), [&](auto& one) { return one.id == id; });
    return found == list.rend() ? nullptr : &*found;
}

PMapStatusTypes statusNamed(std::string_view name) {
    constexpr std::string_view names[] = {"INACTIVE", "LOCKED", "UNLOCKED", "COMPLETED"};
    auto found = std::ranges::find(names, name);
    // The place in the list is the enum's value, COMPLETED being 3 in both, so names and enum must
    // keep the same order.
    return found == std::end(names) ? PMapStatusTypes::INACTIVE : static_cast<PMapStatusTypes>(found - names);
}
} // namespace

PMapNodeModel PMapNodeModel::factory(const Value& data) {
    PMapNodeModel node;
    ObjectUtils::marshal(data, node);
    for (auto& requirement : data["requirements"].items())
        ObjectUtils::marshal(requirement, node.requirements.emplace_back());
    node.url = HALResourceModel(data).selfLink();
    node.status = statusNamed(text(data["status"]));
    return node;
}

void PMapNodeModel::setPlayerData(const PMapNodeModel& player) {
    // These three are overwritten unconditionally: a player's node without a known status name
    // sets INACTIVE here. Requirements change only where their id is known.
    marked = player.marked;
    status = player.status;
    url = player.url;
    for (auto& reached : player.requirements)
        if (auto* known = last(requirements, reached.id)) {
            known->completed = reached.completed;
            known->currentBuyout = reached.currentBuyout;
            known->current = reached.current;
        }
}

Ref<PMapModel> PMapModel::factory(const Value& data) {
    auto map = make<PMapModel>();
    ObjectUtils::marshal(data, *map);
    for (auto& node : data[HostWords::of("NAME_REST_EMBEDDED")]["node"].items())
        map->nodes.push_back(PMapNodeModel::factory(node));
    if (auto url = HALResourceModel(data).getLinkUrl("playerData"); present(url)) map->playerDataUrl = text(url);
    return map;
}

void PMapModel::setPlayerData(const Value& data) {
    const auto player = factory(data);
    for (auto& node : player->nodes)
        if (auto* known = getNode(node.id)) known->setPlayerData(node);
}

PMapNodeModel* PMapModel::getNode(std::string_view id) { return last(nodes, id); }

} // namespace zumo
