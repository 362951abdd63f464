/*
 * Spoils one spot in a working theme and checks that the packer names the mistake. complaint
 * writes the changed copy to the temporary folder, takes it through reading, the reckoning of its
 * returns and the search for unread entries, and gives back the text of the first DataError.
 */
#include "content/packer/ServerMachine.h"

#include "tests/Paths.h"

#include <gtest/gtest.h>

#include <fstream>

namespace zumo::packer {
namespace {

std::filesystem::path machines() { return tests::root / "content/machines"; }

std::string complaint(const std::string& from, const std::string& to) {
    std::ifstream in(machines() / "neon-fruits.theme");
    std::string theme{std::istreambuf_iterator<char>(in), {}};
    const auto at = theme.find(from);
    EXPECT_NE(at, theme.npos) << from;
    const auto file = std::filesystem::path(testing::TempDir()) / "broken.theme";
    // The stream is a temporary and closes at the end of this line, so readMachine finds the whole
    // theme.
    std::ofstream(file) << theme.replace(at, from.size(), to);
    try {
        const auto machine = readMachine(file);
        returnsOf(machine, 1000);
        machine.theme->refuseUnread();
    } catch (const DataError& error) {
        return error.what();
    }
    // No complaint is an empty text, in which no case finds its words, so an accepted mistake
    // fails the test.
    return "";
}

TEST(Machine, MistakesInAThemeAreNamedWithFileAndLine) {
    const struct {
        const char *from, *to, *says;
    } cases[] = {
        {"description", "descripton", "machines/broken.theme: \"description\" is missing"},
        {"unlock 1", "unlock one", "machines/broken.theme:4: \"unlock\" wants a whole number"},
        {"type wild", "type wilt", "\"wilt\" is unknown; did you mean \"wild\"?"},
        {"strips\n    reel ", "strips\n    reel stra ", "there is no symbol \"stra\"; did you mean \"star\"?"},
        {"pays 50 ", "pays 500 ", "the machine returns"},
        {"unlock 1", "unlock 1\nbonus 9 coins\n    name B\n    description B\n    pays 5\n    chance 0",
         "machines/broken.theme:5: nobody can win this bonus game"},
    };
    for (auto& [from, to, says] : cases)
        EXPECT_NE(complaint(from, to).find(says), std::string::npos) << complaint(from, to);
}

} // namespace
} // namespace zumo::packer
