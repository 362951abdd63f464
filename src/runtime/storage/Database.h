#pragma once

#include "runtime/core/Value.h"
#include "runtime/core/Worker.h"

#include <filesystem>

struct sqlite3;

namespace zumo {

/// An SQLite file, on a thread of its own. Statements run in the order in which they are given, and answer on the
/// loop's thread in that order.
class Database final : public Object {
public:
    /// Made when it is missing. When it cannot be opened, every statement fails and says why.
    explicit Database(const std::filesystem::path& file);

    /// The rows that a statement gives, as a list of records.
    using Done = std::function<void(Outcome<Value>&)>;

    /// One statement; its parameters are bound by name: "... WHERE key = @KEY" takes {{"KEY", "abc"}}.
    template<class Owner>
    void run(std::string sql, const Value& parameters, Owner* owner, Done done) {
        _worker->run(
            owner,
            [file = _file, sql = std::move(sql), parameters = parameters.clone()] {
                return execute(*file, sql, parameters);
            },
            std::move(done));
    }

private:
    struct File;
    static Value execute(File& file, const std::string& sql, const Value& parameters);

    std::shared_ptr<File> _file; ///< the worker's alone
    Ref<Worker> _worker = make<Worker>(Worker::AtEnd::finish);
};

} // namespace zumo
