/*
 * Gives a popup the steps that take more than one press, and works out from its record and buttons
 * which of them it needs. The factory at the end makes the screens, using a table that pairs
 * action types with screen classes and with the places where a button may stand. Each screen wires
 * up its clips in build, which has to run first because the later steps use what it finds. After
 * that the screens work through the popup's mediator: a press goes out through choose, the screen
 * may hold it back or answer it in its own way, and the server's coins come back through
 * showReward.
 */
#include "slots/operator/PopupScreens.h"

#include "runtime/motion/Tween.h"
#include "runtime/vector/Stage.h"
#include "runtime/vector/TextField.h"
#include "slots/core/Plaque.h"
#include "slots/operator/CloverScreen.h"
#include "slots/operator/Sounds.h"

#include <regex>

namespace zumo {

void PopupScreen::onPress(vec::Sprite& clip, std::function<void()> pressed) {
    // Without this a text or shape inside the clip would be the target of the click instead of the
    // clip itself.
    clip.setMouseChildren(false);
    clip.setButtonMode(true);
    clip.addListener(vec::MouseEvent::CLICK, this, [pressed = std::move(pressed)](Event&) { pressed(); });
}

void PopupScreen::refuse(vec::Clip& clip) {
    popup().playSound(sound::POPUP_REFUSES);
    // Set at once and then eased back to 1 over half a second, so a second refusal starts again
    // from the full jump.
    clip.setScale(1.1);
    animate(*clock, this, &clip, 0.5).scale(1);
}

namespace {

/// Asks for an e-mail address, and whether it is right. Who gives one is thanked.
class EmailScreen final : public PopupScreen {
public:
    using PopupScreen::PopupScreen;

    void build() override {
        for (auto* panel : {"confirm_email", "email_bonus"}) show(panel, false);
        popup().write("email_txt", text(record()["message"]));
        _send = popup().button("action_mc", [this] { popup().choose(record()["action"]); });
        if (auto* field = part<vec::TextField>("email_txt")) {
            field->addListener(vec::TextField::CHANGE, this, &EmailScreen::check);
            check();
        }
        // Taking the flag down while reading it lets one question send one answer; a second press
        // finds it false and does nothing. From then on goBack has nothing to undo either.
        bind("confirm_btn", [this] {
            if (std::exchange(_isAsking, false)) popup().answer(_value, Value::record({{"email", address()}}));
        });
        bind("cancel_btn", [this] { goBack(); });
        bind("okay_btn", [this] { popup().close(); });
    }
    // Holds the action back instead of sending it: its value is kept until the player confirms the
    // address. Any other type returns false and is carried out as usual.
    bool choose(const Value& action) override {
        if (text(action["type"]) != "GET_EMAIL") return false;
        _isAsking = true;
        _value = action["value"];
        popup().write("confirm_email_txt", address());
        show("confirm_email", true);
        show("cross_btn", false); // the question has its own way back
        return true;
    }
    // Uses up the back key only while the question is showing, and cancel_btn takes the same path.
    // The reopen call is needed because the press that led here already counts as the choice, and
    // the buttons would stay dead without it.
    bool goBack() override {
        if (!std::exchange(_isAsking, false)) return false;
        show("confirm_email", false);
        show("cross_btn", true);
        popup().reopen();
        return true;
    }
    // Shows the coins in the popup's own panel and returns true, so the popup stays for the player
    // to read it and okay_btn closes it.
    bool showReward(const ServerAnswer& answer) override {
        auto coins = whole(answer[0]["coins"]);
        popup().reward(answer, coins);
        show("confirm_email", false);
        show("email_bonus", true);
        popup().write("title_txt", text(answer[0]["title"]));
        popup().write("info_txt",
                      fmt::format("{} coins have been added to your account\n\nPlay More to Win More!", coins));
        return true;
    }

private:
    void bind(std::string_view name, std::function<void()> pressed) {
        if (auto* clip = part<vec::Sprite>(name)) onPress(*clip, std::move(pressed));
    }
    void show(std::string_view panel, bool visible) {
        if (auto* found = part(panel)) found->setVisible(visible);
    }
    std::string address() const {
        auto typed = part<vec::TextField>("email_txt") ? part<vec::TextField>("email_txt")->text() : "";
        std::erase_if(typed, [](char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; });
        return typed;
    }
    // Needs email_txt to exist, so build calls it only after finding the field. The pattern has to
    // match the whole text; the mark then stands on frame 2, otherwise on frame 3.
    void check() {
        static const std::regex valid(R"([a-z0-9_-]+(\.[a-z0-9_-]+)*@[a-z0-9-]+(\.[a-z0-9-]+)*\.[a-z]{2,3})");
        bool isValid = std::regex_match(part<vec::TextField>("email_txt")->text(), valid);
        if (auto* mark = part<vec::Clip>("mark_mc")) mark->gotoAndStop(isValid ? 2 : 3);
        if (_send) isValid ? _send->resetMode() : _send->selectedMode();
    }

    Ref<MovieclipButton> _send;
    // True from the press of the send button until the player confirms or goes back.
    bool _isAsking = false;
    Value _value; ///< of the action that wants the address
};

/// A question with several answers.
class SurveyScreen final : public PopupScreen {
public:
    using PopupScreen::PopupScreen;

    void build() override {
        _send = popup().button("action_mc", [this] { popup().choose(record()["action"]); });
        if (_send) _send->selectedMode();
        // Numbers run from 1 and stop at the first clip that is missing, so a gap in the art hides
        // all that follow.
        for (int i = 1; auto* option = part<vec::Clip>(fmt::format("btn_{}", i)); ++i) {
            auto* words = part<vec::TextField>(fmt::format("answer{}_tf", i));
            // An answer without words is hidden but still goes into the list, which keeps button
            // number and list position one apart.
            option->setVisible(!words || !words->text().empty());
            option->gotoAndStop(1);
            onPress(*option, [this, i] { pick(i); });
            _options.push_back(option);
        }
    }
    bool choose(const Value& action) override {
        if (text(action["type"]) != "SURVEY") return false;
        popup().art().setVisible(false); // he is done with it
        popup().answer(_picked, Value::record({{"survey", _picked}}));
        return true;
    }
    // The coins are credited here, but the thanks come in a separate dialog, so this popup has
    // nothing to show and returns false.
    bool showReward(const ServerAnswer& answer) override {
        popup().reward(answer, whole(answer[0]["coins"]));
        popup().thank(text(answer[0]["title"]), text(answer[0]["message"]));
        return false;
    }

private:
    // Numbers count from 1 and the list from 0: picking 2 puts _options[1] on frame 2 and the rest
    // on frame 1. The first pick also frees the send button.
    void pick(int number) {
        _picked = number;
        for (std::size_t i = 0; i < _options.size(); ++i)
            _options[i]->gotoAndStop(static_cast<int>(i) + 1 == number ? 2 : 1);
        if (_send) _send->resetMode();
    }
    std::vector<vec::Clip*> _options;
    int _picked = 0;
    Ref<MovieclipButton> _send;
};

/// Closed presents. Whichever the player picks has the prize that the server drew; the others show what he missed.
class PackageScreen final : public PopupScreen {
public:
    using PopupScreen::PopupScreen;

    void build() override {
        for (int i = 1; auto* present = part<vec::Clip>(fmt::format("anim{}_mc", i)); ++i) {
            present->gotoAndStop(1);
            onPress(*present, [this, present] { pick(*present); });
            _presents.push_back(present);
        }
        // The player can't leave by cross or action button until a present is picked.
        showWaysOut(false);
    }

private:
    // Gives the picked present the drawn prize and deals the other options out in order, skipping
    // that one. With prize 1 and the third of three presents picked, the first shows option 0, the
    // second skips to option 2, and the third shows option 1.
    void pick(vec::Clip& chosen) {
        if (std::exchange(_isPicked, true)) return;
        auto& options = record()["options"];
        // A negative index is raised to 0 before the cast, which would otherwise turn it into a
        // huge position.
        auto prize = static_cast<std::size_t>(std::max<std::int64_t>(whole(record()["disc_index"]), 0));
        std::size_t next = 0;
        for (auto* present : _presents) {
            bool isChosen = present == &chosen;
            if (!isChosen && next == prize) ++next;
            present->setButtonMode(false);
            present->setMouseEnabled(false);
            present->gotoAndStop(isChosen ? "win" : "lose");
            if (auto* field = present->find<vec::TextField>("txt_tf"))
                field->setText(text(options[isChosen ? prize : next++]));
            if (auto* reveal = present->find<vec::Clip>("anim_mc")) {
                reveal->setLooping(false);
                reveal->gotoAndPlay(2);
            }
        }
        popup().playSound(sound::REWARD);
        // Reported rather than chosen, so the popup stays open with the presents revealed.
        popup().report("surprise_package", Value::record({{"surprise_package", 1}}));
        showWaysOut(true);
    }
    void showWaysOut(bool visible) {
        for (auto& child : popup().art().children())
            if (child->name() == "cross_btn" || child->name().starts_with("action")) child->setVisible(visible);
    }
    std::vector<vec::Clip*> _presents;
    bool _isPicked = false;
};

// One plain function per screen class, so that the table can hold it and its address can stand for
// the class.
template<class Screen>
Ref<PopupScreen> create(PopupSalesAndMessagesMediator& popup) {
    return popup.makeScreen<Screen>();
}

} // namespace

namespace {
// Ties an action type to the screen that handles it, and to the places where it does so.
struct Kind {
    std::string_view action;
    Ref<PopupScreen> (*create)(PopupSalesAndMessagesMediator&);
    bool isMain, isBesideMain; ///< where it stands when a screen sees to it
};
constexpr Kind kinds[] = {{"GET_EMAIL", create<EmailScreen>, true, false},
                          {"SURVEY", create<SurveyScreen>, true, false},
                          {"CHALLENGE", create<ChallengesScreen>, true, true},
                          {"PUZZLE", create<PuzzleScreen>, true, true},
                          {"PUZZLE_BUTTON", create<PuzzleScreen>, false, true}};

// Null when the type isn't in the table, or when it is but the button stands where that screen
// doesn't take it. PUZZLE_BUTTON counts beside the main button but not as the main one, and a
// button that stands alone never has a screen.
const Kind* kindOf(const PopupButton& button) {
    auto* kind = std::ranges::find(kinds, text(button.action["type"]), &Kind::action);
    if (kind == std::end(kinds)) return nullptr;
    const bool hasScreen = button.place == PopupButton::main         ? kind->isMain
                           : button.place == PopupButton::besideMain ? kind->isBesideMain
                                                                     : false;
    return hasScreen ? kind : nullptr;
}
} // namespace

bool PopupScreen::binds(const PopupButton& button) { return kindOf(button) != nullptr; }

// Keeps the order in which the mediator lists them, the main button first.
std::vector<PopupButton> PopupScreen::buttonsFor(std::string_view actionType) const {
    auto found = popup().buttons();
    std::erase_if(found, [&](auto& button) { return text(button.action["type"]) != actionType || !binds(button); });
    return found;
}

// Screens from the record come first, then those the buttons call for, in button order.
std::vector<Ref<PopupScreen>> PopupScreen::of(PopupSalesAndMessagesMediator& popup) {
    std::vector<Ref<PopupScreen>> screens;
    if (!popup.record()["options"].empty()) screens.push_back(create<PackageScreen>(popup));
    if (text(popup.record()["type"]) == "stpatricks_data") screens.push_back(create<StPatricksScreen>(popup));
    // Compared by factory, not by action type, so a main PUZZLE button with a PUZZLE_BUTTON beside
    // it yields a single PuzzleScreen, and several CHALLENGE buttons share one ChallengesScreen.
    std::vector<decltype(Kind::create)> wanted;
    for (auto& button : popup.buttons())
        if (auto* kind = kindOf(button); kind && std::ranges::count(wanted, kind->create) == 0)
            wanted.push_back(kind->create);
    for (auto* screen : wanted) screens.push_back(screen(popup));
    return screens;
}

} // namespace zumo
