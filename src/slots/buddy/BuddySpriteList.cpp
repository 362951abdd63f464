/*
 * Shows a list of any length with five groups of rows that are bound to new pages as the player
 * moves. The public calls set the count, swipes and the slider pick the page through turnTo(), and
 * bindPages() decides which group carries which page. fillNext() fills the rows, at once for the
 * page in sight and a row a frame for its neighbours. Positions and indices are reckoned from
 * _count and _page, so these are set before pages are bound or the slider is drawn.
 */
#include "slots/buddy/BuddySpriteList.h"

#include "runtime/motion/Tween.h"
#include "runtime/vector/Shape.h"
#include "runtime/vector/Stage.h"
#include "slots/toolkit/MovieclipButton.h"

namespace zumo {

namespace {
constexpr std::size_t GROUPS = 5, AHEAD = 2; // pages on either side
constexpr double slideTime = 0.5, shortestHandle = 30;
constexpr Color gold = 0xFFD97A;
} // namespace

void BuddyRow::write(std::string_view name, const std::string& text) const { writeOn(art, name, text); }

void BuddyRow::enableBtn(std::string_view button, bool enabled) const { zumo::enableBtn(art, button, enabled); }

void BuddyRow::show(const std::string& holder, const std::string& picture) {
    auto& place = _holders[holder];
    if (!place) place = make<ImageHolderVO>(art.find<vec::Sprite>(holder));
    place->show(picture, *_pictures);
}

BuddySpriteList::BuddySpriteList(vec::Sprite& section, BuddyLoadAsset& pictures, Clock& clock, Rows rows)
    : _rows(std::move(rows)),
      _clock(&clock),
      _list(section.find<vec::Sprite>("list")),
      _slider(section.find<vec::Sprite>("slider")) {
    if (!_list || !_slider) throw std::logic_error("the art of a list has no list or no slider");
    for (std::size_t i = 0; i < GROUPS; ++i) {
        auto& group = _groups.emplace_back();
        group.art = Ref(_list->childNamed<vec::Sprite>(fmt::format("group{}", i)));
        if (!group.art) throw std::logic_error(fmt::format("the art of a list has no group{}", i));
        for (int k = 0; auto* art = group.art->childNamed<vec::Clip>(fmt::format("list{}", k)); ++k) {
            group.rows.push_back(make<BuddyRow>(*art, pictures));
            art->forEachBelow([&](vec::DisplayObject& part) {
                auto* sprite = dynamic_cast<vec::Sprite*>(&part);
                if (!sprite) return;
                if (!sprite->buttonMode()) return sprite->setMouseEnabled(false);
                // The listener keeps the group and the row, not the index of a thing, as the group
                // shows other pages later; onClick() works the index out from the page of that
                // moment.
                sprite->addListener(vec::MouseEvent::CLICK, this, [this, i, k, sprite](Event&) {
                    onClick(i, static_cast<std::size_t>(k), sprite->name());
                });
            });
        }
    }
    _list->addListener(vec::DisplayObject::ENTER_FRAME, this, &BuddySpriteList::onFrame);
    _rowsPerPage = _groups[0].rows.size();
    _top = _list->y();
    _pageHeight = _groups[1].art->y() - _groups[0].art->y();
    if (_rowsPerPage == 0 || _pageHeight <= 0) throw std::logic_error("the art of a list has no rows");

    auto* bar = _slider->childNamed("bar");
    _barHeight = bar ? bar->localBounds().height : _pageHeight;
    _handle = _slider->add<vec::Sprite>();
    _slider->setButtonMode(true);
    _slider->setMouseChildren(false);
    _slider->addListener(vec::MouseEvent::PRESS, this, &BuddySpriteList::onSliderPress);
    _slider->addListener(vec::MouseEvent::MOVE, this, &BuddySpriteList::onSliderMove);
    for (auto end : {vec::MouseEvent::RELEASE, vec::MouseEvent::OUT})
        _slider->addListener(end, this, [this](Event&) { _isHeld = false; });

    _swipe->direction = Gesture::Direction::vertical;
    _swipe->longest = 10'000; // slow fingers turn pages as well
    _swipe->setTarget(&section);
    _swipe->addListener(Gesture::STATE, this, &BuddySpriteList::onSwipe);
    section.addListener(vec::MouseEvent::PRESS, this, [this](Event&) { _isSwiped = false; });
    initSwipeList(0);
}

void BuddySpriteList::initSwipeList(std::size_t count) {
    _chosen.clear();
    _count = count;
    turnTo(0, false);
    bindPages(true);
    showSlider();
}

// Choices past the new end are dropped, and _count is set before pages() is asked. With 4 rows a
// page, going from 9 things to 8 on page 2 leaves pages 0 and 1, so the list goes back to page 1.
void BuddySpriteList::onDataEdited(std::size_t count) {
    _chosen.erase(_chosen.lower_bound(count), _chosen.end());
    _count = count;
    if (_page >= pages()) turnTo(pages() == 0 ? 0 : pages() - 1, false);
    bindPages(true);
    showSlider();
}

void BuddySpriteList::clearChoice() {
    _chosen.clear();
    bindPages(true);
}

/// Page p always has group p mod 5, and lies where a list of all pages would have it. So a page that comes into reach
/// takes the rows of one that is far out of sight.
void BuddySpriteList::bindPages(bool again) {
    // The start is cut at 0, since the numbers are unsigned. Five pages in a row never share a
    // group: going from page 4 to 5 moves the window from 2..6 to 3..7, and only page 7 is new,
    // which takes group 2 from page 2.
    for (auto page = _page - std::min(_page, AHEAD); page <= _page + AHEAD; ++page) {
        auto& group = groupOf(page);
        if (group.page == page && !again) continue;
        group.page = page;
        group.filled = 0;
        group.art->setY(static_cast<double>(page) * _pageHeight);
        group.art->setVisible(page < pages());
    }
    while (fillNext(groupOf(_page))) {
    }
}

/// The pages out of sight: a row a frame, since new texts take time to paint.
void BuddySpriteList::onFrame() {
    // Nearest pages first. On page 0, _page - 1 wraps round to a huge number, which the test
    // against pages() turns away.
    for (auto page : {_page + 1, _page - 1, _page + 2, _page - 2})
        if (page < pages() && fillNext(groupOf(page))) return;
}

bool BuddySpriteList::fillNext(Group& group) {
    if (!group.page || group.filled == group.rows.size()) return false;
    // With 4 rows a page, row 2 of page 3 is thing 14. The counter goes up before the row is
    // filled, so a row whose fill throws is not tried again on the next frame.
    const auto index = *group.page * _rowsPerPage + group.filled;
    auto& row = *group.rows[group.filled++];
    row.art.setVisible(index < _count);
    if (index >= _count) return true;
    if (auto* box = row.art.find<vec::Clip>("checkBox")) box->gotoAndStop(_chosen.contains(index) ? 2 : 1);
    log::guarded("BuddySpriteList", [&] { _rows.fill(row, index); });
    return true;
}

void BuddySpriteList::onSwipe() {
    if (_swipe->state() != Gesture::State::recognised) return;
    // Set even when no page turns, as at the end of the list: the release after such a stroke must
    // not count as a tap in onClick().
    _isSwiped = true;
    const bool isForward = _swipe->averageVelocity().y < 0;
    if (_isMoving || (isForward ? _page + 1 >= pages() : _page == 0)) return;
    turnTo(isForward ? _page + 1 : _page - 1, true);
}

void BuddySpriteList::onSliderPress(vec::MouseEvent& event) {
    event.stopPropagation(); // this is no swipe
    _isHeld = true;
    onSliderMove(event);
}

void BuddySpriteList::onSliderMove(vec::MouseEvent& event) {
    if (!_isHeld || _isMoving || pages() < 2) return;
    const auto y = _slider->toLocal(event.at).y;
    // handleY(1) is the way of the handle from one page to the next. With a bar of 300 and 5 pages
    // the handle is 60 high and the step is 60, so a press at 130 gives 2.17 and leads to page 2;
    // 300 gives 5 and is cut to 4.
    const auto page = static_cast<std::size_t>(std::clamp(y / handleY(1), 0.0, static_cast<double>(pages() - 1)));
    if (page != _page) turnTo(page, false);
}

void BuddySpriteList::turnTo(std::size_t page, bool slides) {
    _page = page;
    bindPages(false);
    // The list goes up by as much as the page lies down in it. With _top 100 and pages of 400,
    // page 3 lies at 1200 and the list goes to -1100, which puts the page at 100.
    const double y = _top - static_cast<double>(page) * _pageHeight;
    _isMoving = slides;
    animate(*_clock, this, _list, slides ? slideTime : 0).y(y).onEnd([this] { _isMoving = false; });
    if (!slides) _list->setY(y);
    if (pages() > 1) animate(*_clock, this, _handle, slides ? slideTime : 0).y(handleY(page));
}

void BuddySpriteList::onClick(std::size_t group, std::size_t row, const std::string& button) {
    if (_isMoving || _isSwiped || !_groups[group].page) return;
    const auto index = *_groups[group].page * _rowsPerPage + row;
    if (index >= _count) return;
    if (_rows.choice != Choice::none && button == "dummyBtn") {
        // Read before the set is cleared, so that with Choice::one a tap on the chosen row takes
        // the tick away instead of setting it again.
        const bool isChosen = _chosen.contains(index);
        if (_rows.choice == Choice::one) _chosen.clear();
        isChosen ? static_cast<void>(_chosen.erase(index)) : static_cast<void>(_chosen.insert(index));
        // Binding again repaints the ticks; pressed comes after it and finds the new choice in
        // chosen().
        bindPages(true);
    }
    if (_rows.pressed) _rows.pressed(index, button);
}

void BuddySpriteList::showSlider() {
    _slider->setVisible(pages() > 1);
    _handle->removeChildren();
    if (pages() < 2) return;
    _handleHeight = std::max(_barHeight / static_cast<double>(pages()), shortestHandle);
    _handle->add<vec::Shape>()->addRectangle({-9, 0, 18, _handleHeight}, gold, 1, 9);
    _handle->setY(handleY(_page));
}

// Needs two pages or more, as it divides by pages() - 1; the callers check that first.
double BuddySpriteList::handleY(std::size_t page) const {
    return static_cast<double>(page) * (_barHeight - _handleHeight) / static_cast<double>(pages() - 1);
}

} // namespace zumo
