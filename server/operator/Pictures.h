#pragma once

#include "server/operator/Popups.h"

namespace zumo::server {

/// Pictures below tiles that hearts lift, one after the other. The next turn of their season covers them again.
class Pictures {
public:
    explicit Pictures(const Call& call);

    std::size_t size() const { return _pictures.size(); }
    const Value& popup(std::size_t index) const { return *_pictures[index].popup; }
    bool isWhole(std::size_t index) const;
    /// The one before it is whole.
    bool isOpen(std::size_t index) const { return index == 0 || isWhole(index - 1); }
    /// The same of a popup, which may be none of them.
    bool isOpen(const Value& popup) const;
    /// The one that he can go on with, or the last.
    std::size_t present() const;
    /// Nothing is left to do until the next turn.
    bool isAllWhole() const { return _pictures.empty() || isWhole(_pictures.size() - 1); }
    /// Hearts for the cheapest tile that still lies on the present one; 0 when there is none.
    std::int64_t cheapestTile() const;

private:
    struct Picture {
        const Value* popup;
        Value state; ///< of his history in this turn; `taken` has the numbers of the tiles that he has lifted
    };
    std::vector<Picture> _pictures;
};

/// The coins for a whole picture that he hasn't collected and can't any more: its season is over, its popup gone, or he
/// `leaves` this account.
std::int64_t takeLostJackpot(const Call& call, std::string_view popup, PopupHistory& history, bool leaves);

} // namespace zumo::server
