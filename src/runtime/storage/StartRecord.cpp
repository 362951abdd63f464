/*
 * Loads a record at the start: a readable file renews its ".last" copy, a damaged one is set aside
 * and the copy is tried instead.
 */
#include "runtime/storage/StartRecord.h"

#include "runtime/core/Json.h"
#include "runtime/core/Log.h"

namespace zumo {

StartRecord::StartRecord(const Folder& folder, const std::string& name) {
    const auto lastStart = name + ".last";
    auto read = [&](const std::string& content) {
        return log::guarded("StartRecord", [&] {
            auto record = parseJson(content, name);
            if (!record.isRecord()) throw DataError(name + " holds no record");
            // Reached only with a whole record, so a failed attempt leaves `values` as it was.
            values = record;
        });
    };
    auto content = folder.read(name);
    isNew = !content;
    if (isNew) return;
    if (read(*content)) {
        folder.write(lastStart, *content);
        return;
    }
    folder.write(name + ".broken", *content);
    isLost = !read(folder.read(lastStart).value_or(""));
}

} // namespace zumo
