/*
 * Keeps the settings in _values and writes them to the file as a whole. The constructor reads them
 * and writes its own changes at once; later ones go through save(), which sets a timer, and
 * write(), which hands the work to _worker. The keys in secrets are read from and written to
 * _secrets instead.
 */
#include "slots/settings/LocalSettingsFile.h"

#include "runtime/core/Json.h"
#include "runtime/storage/StartRecord.h"

namespace zumo {

namespace {
constexpr std::string_view secrets[] = {"fb_access_token", "fb_expiry_date"};
bool isSecret(std::string_view key) { return std::ranges::find(secrets, key) != std::end(secrets); }
} // namespace

LocalSettingsFile::LocalSettingsFile(const Folder& documents, const ZumoGameEnvironment& environment)
    : _documents(documents), _secrets(documents), _name(environment.appStateJsonFileName) {
    const StartRecord kept(documents, _name);
    _values = kept.values;
    _isNewInstall = kept.isNew;
    // Earlier builds kept them here, for all to read.
    bool isChanged = false;
    // A token is erased here only after _secrets has taken it; otherwise it stays and is tried
    // again at the next start.
    for (auto key : secrets)
        if (auto token = text(_values[key]); !token.empty() && _secrets.set(key, token)) isChanged = _values.erase(key);
    auto build = getProperty("build_version");
    // A stored 12 under version 13 is an update; a stored 13 is not, and neither is text that does
    // not begin with a digit.
    _isUpdate = !build.empty() && std::isdigit(static_cast<unsigned char>(build[0])) &&
                whole(build) < whole(environment.versionMajor);
    if (build.empty() || _isUpdate) {
        _values.set("build_version", environment.versionMajor);
        isChanged = true;
    }
    if (isChanged) _documents.write(_name, toJson(_values));
}

LocalSettingsFile::~LocalSettingsFile() {
    // A set timer means unwritten changes, which would be lost with this object.
    if (_saving) write();
}

void LocalSettingsFile::save() {
    // A running timer is not set back: changes at 0 and 0.4 seconds are both written at 0.5.
    if (!_saving) _saving = Loop::current().realClock().after(0.5, this, &LocalSettingsFile::write);
}

void LocalSettingsFile::write() {
    _saving = nullptr;
    // The job owns copies of all it needs, so _values may change while the other thread writes.
    auto job = [documents = _documents, name = _name, content = toJson(_values)] {
        return documents.write(name, content);
    };
    _worker->run(_worker.get(), std::move(job), [](auto&) {});
}

std::string LocalSettingsFile::getProperty(std::string_view key) const {
    return isSecret(key) ? _secrets.get(key) : text(_values[key]);
}

void LocalSettingsFile::setProperty(std::string_view key, std::string_view value) {
    if (isSecret(key)) {
        _secrets.set(key, value);
    } else if (!_values.has(key) || text(_values[key]) != value) {
        _values.set(key, value);
        save();
    }
}

void LocalSettingsFile::unsetProperty(std::string_view key) {
    if (isSecret(key)) _secrets.remove(key);
    // Erases secret keys too, since a token that could not be moved may still be here.
    if (_values.erase(key)) save();
}

} // namespace zumo
