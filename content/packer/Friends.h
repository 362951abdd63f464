#pragma once

#include "content/packer/Pack.h"

namespace zumo::packer {

/// Gifts and people as `settings/friends.json` lists them.
class Society {
public:
    explicit Society(const fs::path& content);

    /// The pictures of all of them.
    void draw(Product& product) const;
    /// The gifts in the form of the client's settings. Their names go to the messages.
    Value gifts(Value& messages) const;
    /// What the server needs: the same gifts, and the people who play there.
    Value forServer(const Value& gifts) const;

private:
    Value _settings;
};

} // namespace zumo::packer
