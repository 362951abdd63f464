/*
 * Builds the deployment record from deployment.json, with both server addresses laid over it.
 */
#include "slots/settings/Deployment.h"

#include "runtime/core/Json.h"
#include "runtime/core/Log.h"

namespace zumo {

Value deploymentOf(const Folder& application, const std::string& server, const std::string& backupServer) {
    constexpr auto file = "deployment.json";
    auto deployment = Value::record();
    log::guarded(file, [&] {
        auto content = application.read(file);
        if (!content) throw DataError("the pack does not have it");
        const auto document = parseJson(*content, file);
        for (auto& [key, value] : document.members()) {
            bool isOnServer = text(value).starts_with('/');
            deployment.set(key, isOnServer ? Value(server + text(value)) : value);
        }
    });
    // Set after the file is read, so that the arguments win over entries of the same name.
    deployment.set("api_url", server);
    deployment.set("api_url_backup", backupServer);
    return deployment;
}

} // namespace zumo
