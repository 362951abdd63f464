/*
 * Checks how a server's replacements are merged into the game settings: records key by key, lists
 * element by element, with everything unnamed left as it was.
 */
#include "slots/settings/ConfigManager.h"

#include "runtime/core/Json.h"
#include "runtime/core/Loop.h"
#include "runtime/mvc/Context.h"
#include "slots/settings/Install.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

TEST(ConfigManagerTest, AServerChangesOnlyWhatItNames) {
    struct Case {
        const char *change, *result;
    };
    // The list [{"n": 3}] changes element 0 and keeps element 1. A record laid over a list uses
    // its keys as positions: "1" replaces n there and "2" appends. An empty list or null removes
    // nothing.
    for (auto& [change, result] : {
             Case{R"({"rooms": {"7": {"level": "1"}}, "new": [5]})",
                  R"({"rooms": {"7": {"level": "1", "name": "a"}}, "tabs": [{"n": 1}, {"n": 2}], "new": [5]})"},
             Case{R"({"tabs": [{"n": 3}]})",
                  R"({"rooms": {"7": {"level": "4", "name": "a"}}, "tabs": [{"n": 3}, {"n": 2}]})"},
             Case{R"({"tabs": {"1": {"n": 3}, "2": {"n": 4}}})",
                  R"({"rooms": {"7": {"level": "4", "name": "a"}}, "tabs": [{"n": 1}, {"n": 3}, {"n": 4}]})"},
             Case{R"({"rooms": [], "tabs": null})",
                  R"({"rooms": {"7": {"level": "4", "name": "a"}}, "tabs": [{"n": 1}, {"n": 2}]})"},
             Case{"[]", R"({"rooms": {"7": {"level": "4", "name": "a"}}, "tabs": [{"n": 1}, {"n": 2}]})"},
         }) {
        Loop loop;
        Turn turn;
        auto context = make<Context>();
        context->startup();
        installSettings(*context);
        auto settings = context->injector().get<ConfigManager>();
        auto replacements = Value::list();
        // The starting settings go in as the first replacement and the change as the second, so
        // both take the same path.
        for (auto* json : {R"({"rooms": {"7": {"level": "4", "name": "a"}}, "tabs": [{"n": 1}, {"n": 2}]})", change})
            replacements.push(Value::record({{"data_to_replace", parseJson(json)}}));
        settings->rewriteGameSettingsData(replacements, {}, {});
        EXPECT_EQ(toJson(settings->settings()), toJson(parseJson(result))) << change;
    }
}

} // namespace
} // namespace zumo
