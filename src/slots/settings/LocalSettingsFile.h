#pragma once

#include "runtime/core/Worker.h"
#include "runtime/storage/SecretStore.h"
#include "slots/core/LocalSettingsStore.h"
#include "slots/core/ZumoGameEnvironment.h"

namespace zumo {

/// Keeps the local settings in one JSON file of the documents folder, and the social network's token encrypted beside
/// it. There is one for the whole process. What changes within half a second is written together, on another thread.
///
/// When the file is damaged, the game goes on with what held at the last start, so that a guest keeps his account.
class LocalSettingsFile final : public LocalSettingsStore {
public:
    LocalSettingsFile(const Folder& documents, const ZumoGameEnvironment& environment);
    ~LocalSettingsFile() override;

    std::string getProperty(std::string_view key) const override;
    void setProperty(std::string_view key, std::string_view value) override;
    void unsetProperty(std::string_view key) override;

    bool isNewInstall() const override { return _isNewInstall; }
    bool isUpdate() const override { return _isUpdate; }
    void forgetNewInstall() override { _isNewInstall = false; }

private:
    void save();
    void write();

    Folder _documents;
    SecretStore _secrets;
    std::string _name;
    bool _isNewInstall = false;
    bool _isUpdate = false;
    Value _values;
    Ref<Timer> _saving; ///< runs while there is something to write
    Ref<Worker> _worker = make<Worker>(Worker::AtEnd::finish);
};

} // namespace zumo
