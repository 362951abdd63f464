#pragma once

#include "runtime/core/Object.h"

#include <string>
#include <string_view>

namespace zumo {

/// The few texts that this device remembers between launches: accounts, switches, versions of files.
class LocalSettingsStore : public Object {
public:
    /// "" when there is none.
    virtual std::string getProperty(std::string_view key) const = 0;
    virtual void setProperty(std::string_view key, std::string_view value) = 0;
    virtual void unsetProperty(std::string_view key) = 0;

    /// The first launch of all, or the first of a newer build.
    virtual bool isNewInstall() const = 0;
    virtual bool isUpdate() const = 0;
    /// What only a new installation needs is done.
    virtual void forgetNewInstall() {}
};

} // namespace zumo
