#include "tests/fuzz/Readers.h"

#include "tests/Paths.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace zumo {
namespace {

namespace fs = std::filesystem;

/// What the fuzzer found worth keeping, in a folder for each form.
TEST(FromOutside, NothingInTheCorpusDoesHarm) {
    int files = 0;
    for (auto& file : fs::recursive_directory_iterator(tests::root / "tests/fuzz/corpus")) {
        if (!file.is_regular_file()) continue;
        SCOPED_TRACE(file.path());
        std::ifstream in(file.path(), std::ios::binary);
        std::string content((std::istreambuf_iterator<char>(in)), {});
        EXPECT_NO_THROW(readFromOutside(file.path().parent_path().filename().string(), bytesOf(content)));
        ++files;
    }
    EXPECT_GT(files, 0);
}

} // namespace
} // namespace zumo
