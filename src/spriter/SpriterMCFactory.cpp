/*
 * Keeps the loaded rigs by name in one registry, shared by the whole program. A rig is registered
 * and handed out empty, and the loader's answer fills it later through read and setData, so clips
 * can be made from it meanwhile. setLoader has to come before the first loadRig, which throws
 * otherwise.
 */
#include "spriter/SpriterMCFactory.h"

#include "runtime/core/Json.h"
#include "runtime/core/Log.h"

namespace zumo {

namespace {
struct Registry {
    SpriterMCFactory::Loader load;
    std::map<std::string, Ref<SpriterRig>> rigs;
};
Registry& registry() {
    static Registry instance;
    return instance;
}

// Failure ends in an empty rig instead of none, so setData still runs, READY goes out and waiting
// clips can end their run.
Ref<spriter::ScmlData> read(const Value& document, const std::string& path) {
    try {
        if (document.isRecord() || document.isText()) return make<spriter::ScmlData>(document, path);
        log::error("SpriterMCFactory", "{} could not be loaded", path);
    } catch (const DataError& error) {
        log::error("SpriterMCFactory", "{}", error.what());
    }
    return make<spriter::ScmlData>();
}
} // namespace

void SpriterMCFactory::setLoader(Loader loader) { registry().load = std::move(loader); }

Ref<SpriterRig> SpriterMCFactory::loadRig(const std::string& name, const std::string& path, spriter::TexturePack pack) {
    auto& [load, rigs] = registry();
    if (!load) throw std::logic_error("SpriterMCFactory has no loader");
    auto rig = make<SpriterRig>(name, std::move(pack));
    rigs.insert_or_assign(name, rig);
    // The callback holds the rig itself, so one that is replaced or disposed of while loading
    // still reaches its clips.
    load(path, [rig, path](const Value& document) { rig->setData(read(document, path)); });
    return rig;
}

void SpriterMCFactory::duplicateSpriterData(const std::string& name, const std::string& newName,
                                            spriter::TexturePack pack) {
    auto original = rig(name);
    auto copy = make<SpriterRig>(newName, std::move(pack));
    registry().rigs.insert_or_assign(newName, copy);
    // Both names share one ScmlData and differ in their textures. When the original is still
    // loading, the copy is filled as soon as that is READY.
    if (original->data)
        copy->setData(original->data);
    else
        original->addListener(SpriterRig::READY, copy.get(), [original = original.get(), copy = copy.get()](Event&) {
            copy->setData(original->data);
        });
}

Ref<SpriterRig> SpriterMCFactory::rig(const std::string& name) {
    auto& rigs = registry().rigs;
    auto found = rigs.find(name);
    if (found == rigs.end()) throw std::logic_error(fmt::format("SCMLData {} did not exist.", name));
    return found->second;
}

bool SpriterMCFactory::has(const std::string& name) { return registry().rigs.contains(name); }

std::vector<std::string> SpriterMCFactory::getScmlDataNames() {
    std::vector<std::string> names;
    for (auto& [name, rig] : registry().rigs) names.push_back(name);
    return names;
}

void SpriterMCFactory::dispose(const std::string& name) { registry().rigs.erase(name); }
void SpriterMCFactory::cleanUp() { registry().rigs.clear(); }

} // namespace zumo
