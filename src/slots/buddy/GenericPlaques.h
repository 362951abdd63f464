#pragma once

#include "slots/buddy/BSContainerMediator.h"

namespace zumo {

/// A message inside the popup.
class PlaquesVO final : public BuddyPopupParamVO {
public:
    enum class Action { close, buyCoins, switchToFacebook, connect };

    PlaquesVO(std::string header, std::string body, std::string button = "OKAY", Action action = Action::close)
        : BuddyPopupParamVO(GENERIC_POPUP),
          headerTxt(std::move(header)),
          bodyTxt(std::move(body)),
          okButtonLabel(std::move(button)),
          onOKButtonClicked(action) {}

    const std::string headerTxt, bodyTxt, okButtonLabel;
    const Action onOKButtonClicked;
    bool isAutoClose = false; ///< it has no buttons, and goes after a while
};

/// All that the screens for friends have to say. Most tell how something went.
namespace GenericPlaques {
Ref<PlaquesVO> friendRequsetFeedback(bool done, bool accepted);
Ref<PlaquesVO> coinsGiftRequsetFeedback(bool done);
Ref<PlaquesVO> inviteFriendRequsetFeedback(InviteOutcome outcome);
Ref<PlaquesVO> sendGiftSuccess(bool done, const SendGiftVO& gift);
Ref<PlaquesVO> addFriendSuccess(bool done, bool isFriend);
Ref<PlaquesVO> displayGiftSuccess(bool done);
Ref<PlaquesVO> inviteFriendSuccess(bool done);
Ref<PlaquesVO> buyGiftsSuccess();
Ref<PlaquesVO> buyGiftsFailed();
/// A gift costs more than he has.
Ref<PlaquesVO> buyCoins();
Ref<PlaquesVO> buyCoinsGiftBack();
Ref<PlaquesVO> switchToFaceBookForEditrPic();
Ref<PlaquesVO> connectToInvite();
} // namespace GenericPlaques

class BSPlaquesMediator final : public BSContainerMediator {
    void initView() override;
    void closePlaques();
};

} // namespace zumo
