/*
 * Follows a reminder from the device's waiting list to the moment it is shown. Texts from the
 * server are laid out before each login, a collected bonus adds a reminder of its own, and the
 * loop is then turned far ahead while the game is in the background.
 */
#include "tests/Paths.h"
#include "tests/slots/PlayedGame.h"

#include <gtest/gtest.h>

namespace zumo {
namespace {

class RemindersTest : public testing::Test, protected PlayedGame {
protected:
    RemindersTest() : PlayedGame(tests::pack) {
        // Keeps titles, whereas waiting() compares messages; the bonus reminder is checked by
        // both.
        device->notify = [this](const std::string& title, const std::string&) { shown.push_back(title); };
    }
    void tellTexts() {
        next(R"({"call": "User.notification", "answer": {"local_notify": {
                     "install_hour4": "new", "not_login_day2": "old", "not_login_day30": "both"}}})");
    }
    /// So many notifications wait that say this.
    std::size_t waiting(std::string_view message) const {
        return std::ranges::count_if(device->notifications().items(),
                                     [&](auto& one) { return text(one["message"]) == message; });
    }
    std::vector<std::string> shown;
};

TEST_F(RemindersTest, WhoLeavesHearsOfTheNextBonus) {
    tellTexts();
    logIn();
    until("texts", [this] { return waiting("both") == 1; });
    EXPECT_EQ(waiting("new"), 1u);
    EXPECT_EQ(waiting("old"), 0u);

    bus().dispatch<UserModelEvent>(UserModelEvent::COLLECT_BONUS);
    until("bonus", [this] { return waiting("Your Slots Zumo Bonus Is Ready! Collect Now!") == 1; });
    program.activate(false);
    // Nothing is shown at 7100, and by 7301 just the one reminder has been.
    program.loop().turn(7100);
    EXPECT_TRUE(shown.empty());
    program.loop().turn(200);
    program.loop().turn(1);
    EXPECT_EQ(shown, std::vector<std::string>{"Collect Bonus"});

    // Away for so long, he starts anew, and is no newcomer any more.
    tellTexts();
    program.activate(true);
    logInAgain();
    // The reverse of the first login, when the newcomer's text waited and the old one did not.
    until("other texts", [this] { return waiting("old") == 1; });
    EXPECT_EQ(waiting("new"), 0u);
}

} // namespace
} // namespace zumo
