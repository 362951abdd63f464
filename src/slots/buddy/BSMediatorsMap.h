#pragma once

#include "slots/buddy/BuddyPopup.h"

namespace zumo {

/// A kind of screen.
struct BSContainer {
    std::string_view type{}; ///< what it is pushed by
    std::string_view art{};  ///< its group in the drawing
    bool isDialog = false;   ///< smaller than the popup: what lies below stays in sight
    Ref<BSContainerView> (*create)(BuddyPopup&, const BSContainer&, Ref<BuddyPopupParamVO>, Ref<vec::Clip>) = nullptr;
    void (*map)(MediatorMap&) = nullptr;
};

/// Mediators are found by the class of their view: this is the view that belongs to M.
template<class M>
class BSViewOf final : public BSContainerView {
public:
    using BSContainerView::BSContainerView;
};

/// Nothing when there is no such screen.
const BSContainer* bsContainerOf(std::string_view type);
void mapBSMediators(MediatorMap& mediators);

} // namespace zumo
