/*
 * Turns one reel by sliding a column of symbol views and drawing them anew after each stretch. A
 * spin passes from startSpin() to turn(), which repeats itself until stopSpin(); runOut() then
 * finishes the row that has begun, bringStopRows() lays out a temporary strip, and travel(),
 * arrive() and settle() bring the reel to rest. Each step is started by the end of the motion
 * before it, and _motion holds the latest one, so that a new spin can break in.
 */
#include "slots/reels/ReelView.h"

#include "runtime/motion/Timeline.h"
#include "runtime/motion/Tween.h"

namespace zumo {

void ReelView::init(Ref<ReelVO> reel, Ref<MachineArt> art) {
    _vo = std::move(reel);
    _art = std::move(art);
    // Symbols may be wider than their cells, but not higher than the window.
    setClipRect(Rectangle{-_vo->symbolWidth / 2, 0, 2 * _vo->symbolWidth,
                          _vo->rows * rowHeight() - _vo->symbolHeightVariation});
    addChild(_column);
    for (int i = 0; i < _vo->symbolViews; ++i) {
        auto symbol = _vo->symbolViewClass ? cast<SymbolView>(_vo->symbolViewClass->create()) : make<SymbolView>();
        symbol->setCell(_vo->symbolWidth, rowHeight() - _vo->symbolHeightVariation);
        // With 3 rows and 9 views the first stands at row -6 and the last at row 2, so the spare
        // ones wait above the window.
        symbol->setY((i + _vo->rows - _vo->symbolViews) * rowHeight());
        _column->addChild(symbol);
        _symbols.push_back(symbol);
    }
    takeBoard();
    showStrip();
}

void ReelView::takeBoard() {
    _stopStrip.reset();
    _head = _boardHead = _vo->stopPosition;
    _board = _vo->board;
}

const Ref<SymbolVO>& ReelView::symbolAt(int place) const {
    if (_stopStrip) return (*_stopStrip)[place];
    // Above the board the difference is negative and becomes huge as an unsigned number, so one
    // comparison sends places on both sides of the board, and all places when it is empty, to the
    // strip.
    auto row = static_cast<std::size_t>(place - _boardHead);
    return row < _board.size() ? _board[row] : _vo->strip[place];
}

void ReelView::showStrip() {
    int first = _head + _vo->rows - _vo->symbolViews;
    for (int i = 0; i < _vo->symbolViews; ++i) _symbols[std::size_t(i)]->show(*symbolAt(first + i));
}

void ReelView::scroll(int rows) {
    _head -= rows;
    _column->setY(0);
    showStrip();
}

void ReelView::startSpin(const ReelSpinVO& spin) {
    // Views hidden under a win serve other rows once the reel turns, so they have to be visible
    // again first.
    stopWins();
    if (_motion) _motion->stop();
    // With a stop strip in use, _head counts on that one and means nothing on the reel's own, so
    // the spin sets out from the stop position. A reel still turning on its own strip keeps its
    // head.
    if (_state == State::idle || _stopStrip) takeBoard(); // it need not have come to rest
    _spin = spin;
    setOff(std::exchange(_state, State::spinning) == State::idle);
}

void ReelView::setOff(bool fromRest) {
    if (!fromRest) return turn();
    // Like a spring that is let go: a little up, then down.
    _motion = animate(*_art->clock, this, _column, 0.2, ease::cubicIn).y(-0.2 * rowHeight()).onEnd(&ReelView::turn);
}

void ReelView::turn() {
    for (auto& symbol : _symbols) symbol->setRushing(true);
    int rows = _spin.rowsPerTween;
    _motion = animate(*_art->clock, this, _column, rows * _spin.spinDelay(), _spin.pace().spinEase)
                  .y(rows * rowHeight())
                  .onEnd([this, rows] {
                      scroll(rows);
                      turn();
                  });
}

void ReelView::stopSpin() {
    if (_state != State::spinning) return;
    _state = State::waitingToStop;
    runOut();
}

void ReelView::runOut() {
    _motion->stop();
    // First the row that has begun.
    double y = _column->y() / rowHeight();
    // At 2.3 rows the column runs 0.7 of a row more and scrolls by 3. One still lifted by the
    // start has a negative y, gets 0 rows and just comes back down.
    int rows = static_cast<int>(std::ceil(std::max(0.0, y)));
    _motion = animate(*_art->clock, this, _column, (rows - y) * _spin.spinDelay(), ease::linear)
                  .y(rows * rowHeight())
                  .onEnd([this, rows] {
                      scroll(rows);
                      bringStopRows();
                  });
}

void ReelView::bringStopRows() {
    _state = State::stopping;
    // With 3 rows and 2 before the stop, 5 come in and the temporary strip has 8, the last 3 being
    // those in the window now. The head starts at 5, so nothing seems to change, and 5 rows later
    // it would be 0, the stop position.
    int incoming = _vo->rows + _spin.pace().rowsBeforeStop;
    std::vector<Ref<SymbolVO>> rows;
    for (int row = 0; row < incoming; ++row) rows.push_back(_vo->at(row));
    // Read before the stop strip is put in place, because symbolAt() looks there as soon as it
    // exists.
    for (int row = 0; row < _vo->rows; ++row) rows.push_back(symbolAt(_head + row));
    _stopStrip.emplace(std::move(rows));
    _head = incoming;
    showStrip();
    travel(incoming);
}

void ReelView::travel(int rowsLeft) {
    int rows = std::min(_spin.rowsPerTween, rowsLeft);
    // 14 rows at 6 a stretch go as 6, 6 and a last 2, which arrive() takes with the stopping
    // curve.
    if (rows == rowsLeft) return arrive(rows);
    _motion = animate(*_art->clock, this, _column, rows * _spin.spinDelay(), _spin.pace().spinEase)
                  .y(rows * rowHeight())
                  .onEnd([this, rows, rowsLeft] {
                      scroll(rows);
                      travel(rowsLeft - rows);
                  });
}

void ReelView::arrive(int rows) {
    auto ease = _spin.pace().stopEase;
    // Sampled at 0.7, backOut has already overshot 1, while sineOut is at about 0.89 and gets the
    // bounce instead.
    bool swings = ease(0.7) > 1; // beyond its place and back
    _motion = animate(*_art->clock, this, rows * _spin.stopDelay(), ease)
                  .number(0, rows + lowerBy(),
                          [this, rows](double travelled) {
                              // From here on the reel shows what truly lies above the row on top.
                              if (travelled >= rows) land();
                              // Once landed, the head is at the stop position and the rows
                              // travelled are no longer part of the column's offset: 2.1 of 2
                              // leaves it 0.1 of a row low.
                              _column->setY((_stopStrip ? travelled : travelled - rows) * rowHeight());
                          })
                  .onEnd([this, swings] { settle(!swings); });
}

void ReelView::land() {
    // Called for each step beyond the place and again from settle(), but the work is done once.
    if (!_stopStrip) return;
    takeBoard();
    for (auto& symbol : _symbols) symbol->setRushing(false);
    showStrip();
}

void ReelView::settle(bool bounces) {
    land();
    _column->setY(0);
    double time = 0.8 * _spin.spinDelay();
    auto bounce = make<Timeline>(this);
    // A stop that swung already tweens from 0 to 0, so either kind takes 1.6 spin delays here.
    bounce->then(tween(this, _column, time, ease::quadOut).y(bounces ? 0.3 * rowHeight() : 0));
    bounce->then(tween(this, _column, time, ease::linear).y(0));
    bounce->onEnd([this] { rest(); });
    bounce->start(*_art->clock);
    _motion = bounce;
}

void ReelView::rest() {
    _state = State::idle;
    dispatch(SPIN_ANIMATION_COMPLETE);
}

SymbolAnimation& ReelView::winAt(int row) {
    // Rows asked for out of order leave null entries between them, which stopWins() has to pass
    // over.
    _wins.resize(std::max(_wins.size(), std::size_t(row) + 1));
    auto& win = _wins[std::size_t(row)];
    if (!win) {
        win = _winLayer->add<SymbolAnimation>(_art, _vo->symbolWidth, rowHeight() - _vo->symbolHeightVariation);
        win->setY(row * rowHeight());
    }
    return *win;
}

void ReelView::showWin(const WinLineVO& win, Color color, double thickness, bool moving) {
    for (int row : win.rowsOn(_vo->id)) {
        if (row < 0 || row >= _vo->rows) continue;
        auto place = static_cast<std::size_t>(row);
        auto tile = place < _vo->tiles.size() ? _vo->tiles[place] : nullptr;
        auto show = moving ? &SymbolAnimation::play : &SymbolAnimation::hold;
        (winAt(row).*show)(_vo->shownIn(row), tile, color, thickness);
        if (win.mode == WinMode::scatter && !_art->scattersSparkle) winAt(row).calm();
        // The animation in the win layer stands in for the view until stopWins() shows it again.
        symbolIn(row).setVisible(false);
    }
}

void ReelView::stopWins() {
    for (auto& win : _wins)
        if (win) win->stop();
    for (auto& symbol : _symbols) symbol->setVisible(true);
}

} // namespace zumo
