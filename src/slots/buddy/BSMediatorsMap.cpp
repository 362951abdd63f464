/*
 * Holds one table that ties the type string a screen is pushed by to its group in the drawing and
 * to two functions that know its mediator's class. BuddyPopup looks a row up by type and builds
 * the view through it; mapBSMediators walks the same table, so a new screen needs one row here and
 * nothing else in this table's functions.
 */
#include "slots/buddy/BSMediatorsMap.h"

#include "slots/buddy/BSInboxMediator.h"
#include "slots/buddy/BSOthersMediator.h"
#include "slots/buddy/BSSendGiftsMediator.h"
#include "slots/buddy/BSUserMediator.h"
#include "slots/buddy/FindingFriends.h"
#include "slots/buddy/GenericPlaques.h"

namespace zumo {

namespace {
template<class M>
BSContainer screen(std::string_view type, std::string_view art, bool isDialog = false) {
    // The lambdas capture nothing, which lets them turn into the plain function pointers of
    // BSContainer.
    return {.type = type,
            .art = art,
            .isDialog = isDialog,
            .create = [](BuddyPopup& popup, const BSContainer& kind, Ref<BuddyPopupParamVO> data, Ref<vec::Clip> art)
                -> Ref<BSContainerView> { return make<BSViewOf<M>>(popup, kind, std::move(data), std::move(art)); },
            .map = [](MediatorMap& mediators) { mediators.map<BSViewOf<M>, M>(); }};
}

using Type = BuddyPopupParamVO;
const BSContainer containers[] = {
    screen<BSUserMediator>(Type::USER_PROFILE, "userProfile"),
    screen<BSOthersMediator>(Type::OTHERS_PROFILE, "othersProfile"),
    screen<BSInboxMediator>(Type::USER_INBOX, "userInbox"),
    screen<BSSendGiftsMediator>(Type::SEND_GIFTS, "sendGifts"),
    screen<BSInviteFriendsMediator>(Type::INVITE_FRIENDS, "inviteFriends"),
    screen<BSAddBuddiesMediator>(Type::ADD_BUDDIES, "addBuddies", true),
    screen<BSAddFriendMediator>(Type::ADD_FRIEND, "addFriend", true),
    screen<BSPlaquesMediator>(Type::GENERIC_POPUP, "generic", true),
};
} // namespace

const BSContainer* bsContainerOf(std::string_view type) {
    auto found = std::ranges::find(containers, type, &BSContainer::type);
    // The pointer leads into a static table, so it stays good for as long as the program runs.
    return found == std::end(containers) ? nullptr : found;
}

void mapBSMediators(MediatorMap& mediators) {
    for (auto& container : containers)
        if (container.map) container.map(mediators);
}

} // namespace zumo
