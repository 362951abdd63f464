#pragma once

#include "runtime/core/Clock.h"
#include "runtime/input/Gesture.h"
#include "runtime/vector/Clip.h"
#include "slots/friends/BuddyPictures.h"

#include <map>
#include <set>

namespace zumo {

/// One row of a list, as it is drawn. Shows one thing after the other.
class BuddyRow final : public Object {
public:
    BuddyRow(vec::Clip& art, BuddyLoadAsset& pictures) : art(art), _pictures(&pictures) {}

    void write(std::string_view name, const std::string& text) const;
    /// A picture into its holder, instead of the one before.
    void show(const std::string& holder, const std::string& picture);
    void enableBtn(std::string_view button, bool enabled) const;

    vec::Clip& art;

private:
    std::map<std::string, Ref<ImageHolderVO>> _holders;
    Ref<BuddyLoadAsset> _pictures;
};

/// A list of any length in a section of a screen, one page at a time. A swipe turns the page, the slider leads far
/// away. It has five pages of rows, which it fills again and again: the one in sight and two on either side, so
/// that their pictures are there before they are seen.
///
///     _list = makeList(section(1), {.fill = [this](BuddyRow& row, std::size_t i) { row.write("name",
///     _friends[i]->vo().name); },
///                                   .pressed = [this](std::size_t i, const std::string&) { open(_friends[i]); }});
///     _list->initSwipeList(_friends.size());
///
/// The art of the section: "list" with five equal pages "group0" to "group4", one below the other, each with its rows
/// "list0", "list1" ...; and a "slider" with a "bar". Buttons in a row are those with `data-button`; "dummyBtn" is the
/// row itself.
class BuddySpriteList final : public Object {
public:
    /// How many rows the player may choose. A tap on a row ticks its "checkBox", which has frames 1 and 2.
    enum class Choice { none, one, many };
    struct Rows {
        std::function<void(BuddyRow& row, std::size_t index)> fill;
        /// A button in a row, by its name. With a choice, the row itself as well, when it has been made.
        std::function<void(std::size_t index, const std::string& button)> pressed = {};
        Choice choice = Choice::none;
    };
    BuddySpriteList(vec::Sprite& section, BuddyLoadAsset& pictures, Clock& clock, Rows rows);

    /// Shows so many things, from the first on. None of them is chosen.
    void initSwipeList(std::size_t count);
    /// Some have come, gone or changed: shows them as they are now, on the same page if there still is one.
    void onDataEdited(std::size_t count);

    const std::set<std::size_t>& chosen() const { return _chosen; }
    void clearChoice();

    std::size_t page() const { return _page; }
    std::size_t pages() const { return (_count + _rowsPerPage - 1) / _rowsPerPage; }

private:
    struct Group {
        Ref<vec::Sprite> art;
        std::vector<Ref<BuddyRow>> rows;
        std::optional<std::size_t> page; ///< that it shows
        std::size_t filled = 0;          ///< so many of its rows do already
    };
    Group& groupOf(std::size_t page) { return _groups[page % _groups.size()]; }
    void bindPages(bool again);
    bool fillNext(Group& group);
    void onFrame();
    void onSwipe();
    void onSliderPress(vec::MouseEvent& event);
    void onSliderMove(vec::MouseEvent& event);
    void onClick(std::size_t group, std::size_t row, const std::string& button);
    void turnTo(std::size_t page, bool slides);
    void showSlider();
    double handleY(std::size_t page) const;

    Rows _rows;
    Ref<Clock> _clock;
    Ref<vec::Sprite> _list, _slider, _handle;
    std::vector<Group> _groups;
    std::size_t _rowsPerPage = 1, _count = 0, _page = 0;
    double _top = 0, _pageHeight = 0, _barHeight = 0, _handleHeight = 0;
    std::set<std::size_t> _chosen;
    Ref<SwipeGesture> _swipe = make<SwipeGesture>();
    bool _isMoving = false; ///< a page is on its way
    bool _isHeld = false;   ///< the slider is
    bool _isSwiped = false; ///< since the last press: what is released now was not tapped
};

} // namespace zumo
