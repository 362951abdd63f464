#pragma once

#include "runtime/core/Object.h"
#include "runtime/storage/Folder.h"

namespace zumo {

/// Where the game keeps its files, for everything that the injector makes: `Inject<GameFolders> folders;`.
struct GameFolders final : Object, Folders {
    explicit GameFolders(Folders folders) : Folders(std::move(folders)) {}
};

} // namespace zumo
