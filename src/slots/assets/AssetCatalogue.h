#pragma once

#include "slots/core/Assets.h"

namespace zumo {

/// Everything that can be loaded, as the settings of the game and of its rooms list it.
class AssetCatalogue final : public Object {
public:
    /// A known id keeps its record.
    void add(const Ref<AssetVO>& asset) {
        if (_byId.try_emplace(asset->id, asset).second) _assets.push_back(asset);
    }
    /// Nothing when nobody lists it.
    Ref<AssetVO> find(const std::string& id) const {
        auto found = _byId.find(id);
        return found == _byId.end() ? nullptr : found->second;
    }
    const std::vector<Ref<AssetVO>>& all() const { return _assets; }

private:
    std::vector<Ref<AssetVO>> _assets;
    std::unordered_map<std::string, Ref<AssetVO>> _byId;
};

} // namespace zumo
