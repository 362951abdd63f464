#pragma once

#include "runtime/core/Value.h"
#include "runtime/storage/Folder.h"

namespace zumo {

/// Small texts that must not lie about in the clear, such as access tokens. They are encrypted with a key made at the
/// first use; only the player's own account can read the two files.
class SecretStore {
public:
    explicit SecretStore(Folder folder) : _folder(std::move(folder)) {}

    /// "" when there is none.
    std::string get(std::string_view name) const;
    bool set(std::string_view name, std::string_view text);
    bool remove(std::string_view name);

private:
    Value read() const;
    bool write(const Value& secrets);

    Folder _folder;
};

} // namespace zumo
