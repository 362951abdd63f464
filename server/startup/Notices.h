#pragma once

#include "runtime/core/Value.h"
#include "runtime/storage/Folder.h"

namespace zumo::server {

/// What whoever runs the server tells the players, in JSON files beside the database, where nobody else may write.
class Notices {
public:
    /// Throws when there are start-up parameters that cannot be understood.
    explicit Notices(const std::filesystem::path& folder) : _folder(folder), _parameters(readParameters()) {}

    /// The start-up parameters that he has changed, as `startup.json` tells now. While that cannot be understood, what
    /// it said before holds.
    const Value& parameters();

    /// A message from the administrator to all who play, which `word.json` is for. It is taken away; mostly there is
    /// none.
    Value takeWord();

private:
    Value readParameters() const;

    Folder _folder;
    Value _parameters;
};

} // namespace zumo::server
