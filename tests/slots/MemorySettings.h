/*
 * Keeps settings in a map, so that code which wants a LocalSettingsStore can run in a test and
 * what it stores ends with the object.
 */
#pragma once

#include "slots/core/LocalSettingsStore.h"

#include <map>

namespace zumo {

/// Local settings that no disk ever sees.
struct MemorySettings final : LocalSettingsStore {
    std::map<std::string, std::string, std::less<>> values;
    std::string getProperty(std::string_view key) const override {
        // An unset key reads as "", just like one that was set to "".
        auto found = values.find(key);
        return found == values.end() ? "" : found->second;
    }
    void setProperty(std::string_view key, std::string_view value) override { values[std::string(key)] = value; }
    void unsetProperty(std::string_view key) override { values.erase(std::string(key)); }
    bool isNewInstall() const override { return false; }
    bool isUpdate() const override { return false; }
};

} // namespace zumo
