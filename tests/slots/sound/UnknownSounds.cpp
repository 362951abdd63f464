#include "runtime/core/Log.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

/// Whatever test asks for a sound that no settings know fails: a player would hear nothing, and nobody would notice.
[[maybe_unused]] const int sink = log::addSink([](const log::Entry& entry) {
    if (entry.level == log::Level::error && entry.source == "SoundManager") ADD_FAILURE() << entry.text;
});

} // namespace
} // namespace zumo
