#pragma once

#include "slots/core/SlotsPlayer.h"
#include "slots/core/SocialBonusEvent.h"
#include "slots/friends/BuddyPictures.h"
#include "slots/room/SlotRoom.h"
#include "slots/rounds/SocialBonusModel.h"
#include "slots/shell/BuiltinArt.h"
#include "slots/shell/Popup.h"

namespace zumo {

/// A step of a round, in art of the room's or the game's. The round itself closes it: the back key does not.
class PopupSocialBonus : public SlotsPopup {
public:
    explicit PopupSocialBonus(Ref<PopupParamVO> param = {}) : SlotsPopup(std::move(param)) { isInterruptable = false; }
    const Value& data() const { return param()->data(); }
};

/// Somebody's spin has begun a round. Data: {name, pic}.
class PopupSocialBonusTriggered final : public PopupSocialBonus {
public:
    using PopupSocialBonus::PopupSocialBonus;
};
/// It begins in a moment, and this is his team. Data: {team, time}.
class PopupSocialBonus3SecCounter final : public PopupSocialBonus {
public:
    using PopupSocialBonus::PopupSocialBonus;
};
/// The teams, and his share. Data: {rank1, rank2, rank3 (each {color, total}), mine, id}; of clams only {myShare}.
class PopupSocialBonusResults final : public PopupSocialBonus {
public:
    using PopupSocialBonus::PopupSocialBonus;
};
/// Does he really want to leave? The back key means that he stays.
class PopupSocialBonusLobbyWarn final : public SlotsPopup {
public:
    static constexpr std::string_view LEAVE = "leave";
    using SlotsPopup::SlotsPopup;
};

template<class Popup>
class RoundPopupMediator : public SlotsPopupMediator<Popup> {
protected:
    void closeOn(EventType type) {
        this->listen(type, [this](Event&) { this->view().close(); });
    }
    void playSound(const char* name, double volume);
    /// Before the play: what comes with the program is there at once.
    void loadStartArt(std::string_view builtin, const char* param, const char* part);

    Inject<SlotRoom> room;
    Inject<SocialBonusModel> model;

private:
    Inject<BuiltinArt> _builtinArt;
};

class PopupSocialBonusTriggeredMediator final : public RoundPopupMediator<PopupSocialBonusTriggered> {
    void open() override;
    void onArt() override;

    Ref<ImageHolderVO> _picture;
    Inject<BuddyLoadAsset> pictures;
};

class PopupSocialBonus3SecCounterMediator final : public RoundPopupMediator<PopupSocialBonus3SecCounter> {
    void open() override;
    void onArt() override;
    void onSeconds(SocialBonusEvent& event);

    std::int64_t _seconds = 0;
    bool _hasArt = false;
};

class PopupSocialBonusResultsMediator final : public RoundPopupMediator<PopupSocialBonusResults> {
    void open() override;
    void onArt() override;
    void share();

    Inject<SlotsPlayer> player;
};

class PopupSocialBonusLobbyWarnMediator final : public RoundPopupMediator<PopupSocialBonusLobbyWarn> {
    void open() override;
    void onArt() override;
};

} // namespace zumo
