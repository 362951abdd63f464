#pragma once

#include "slots/operator/PopupSalesAndMessages.h"

namespace zumo {

/// What a player does in a popup beyond pressing a button: types an address, picks a present, plays a puzzle.
class PopupScreen : public Object {
public:
    explicit PopupScreen(PopupSalesAndMessagesMediator& popup) : _popup(&popup) {}
    /// Those that a record asks for.
    static std::vector<Ref<PopupScreen>> of(PopupSalesAndMessagesMediator& popup);
    /// Whether a screen sees to this button.
    static bool binds(const PopupButton& button);

    /// The art is there, and its buttons are bound.
    virtual void build() = 0;
    /// A button was pressed. False when its action is to be carried out as always.
    virtual bool choose(const Value&) { return false; }
    /// The server gives coins for an answer. False when there is nothing to show of it.
    virtual bool showReward(const ServerAnswer&) { return false; }
    /// The back key. False when it shall close the popup.
    virtual bool goBack() { return false; }

protected:
    PopupSalesAndMessagesMediator& popup() const { return *_popup; }
    const Value& record() const { return _popup->record(); }
    template<class T = vec::DisplayObject>
    T* part(std::string_view name) const {
        return _popup->art().template find<T>(name);
    }
    /// The buttons with actions of this type, where screens see to them.
    std::vector<PopupButton> buttonsFor(std::string_view actionType) const;
    /// Presses of a clip that shows its looks itself.
    void onPress(vec::Sprite& clip, std::function<void()> pressed);
    /// A part that cannot be had now: it jumps at the player.
    void refuse(vec::Clip& clip);

    Inject<Clock> clock;

private:
    PopupSalesAndMessagesMediator* _popup; ///< which holds this
};

/// Three tasks, or more, of which one is chosen.
class ChallengesScreen final : public PopupScreen {
public:
    using PopupScreen::PopupScreen;
    void build() override;

private:
    enum Status { locked, unlocked, active, inProgress, completed };
    struct Card : PopupButton {
        Status status() const { return static_cast<Status>(whole(action["status"])); }
    };
    void show(const Card& card, bool gently);
    void press(std::size_t index);
    void describe(const Card& card);
    void announceUnlocked();
    void play();

    std::vector<Card> _cards;
    std::optional<std::size_t> _active;
    Value _chosen;
    Ref<MovieclipButton> _play;
};

/// A picture below tiles that hearts lift.
class PuzzleScreen final : public PopupScreen {
public:
    using PopupScreen::PopupScreen;
    void build() override;

private:
    void addButton(vec::Clip& clip, const Value& action);
    void press(vec::Clip& clip, const Value& piece);
    void tell(const std::string& message);
    void finish(const std::string& last);
    void leave();
    Value other(std::string_view type) const;

    std::int64_t _hearts = 0;
    std::size_t _left = 0; ///< tiles on the picture
    bool _isFinished = false;
    Ref<Timer> _message;
};

} // namespace zumo
