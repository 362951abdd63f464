#pragma once

#include "server/core/Services.h"

namespace zumo::server {

/// What is written into the database and what is said to players belong together: keep() does both, and without it
/// nothing has happened.
class Change {
public:
    explicit Change(Services& services, Database::Keeping keeping = Database::usual)
        : _transaction(services.database, keeping), _words(services.online) {}
    void keep() {
        _transaction.commit();
        _words.release();
    }

private:
    Database::Transaction _transaction;
    Online::Hold _words;
};

} // namespace zumo::server
