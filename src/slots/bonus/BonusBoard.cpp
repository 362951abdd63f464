/*
 * Loads a game's board and backdrop, fades the board in and clears it away. Call loadBoard before
 * the game begins, so that begin() waits for the art; showBoard needs a board that has arrived.
 */
#include "slots/bonus/BonusBoard.h"

#include "runtime/motion/Tween.h"
#include "slots/shell/Backdrop.h"

namespace zumo {

void BonusBoard::cleanUp() {
    // The board hangs in the view port, not under this screen, so it is cleaned up separately, and
    // once only.
    if (auto board = std::exchange(_board, nullptr)) board->cleanUp();
    BonusGame::cleanUp();
}

void BonusBoardMediator::loadBoard() {
    loadClip(vo().asset("bonus_game_asset_id"), [this](auto& board) { screen()._board = board; });
    if (auto place = vo().asset("bg_asset_id"); !place.empty())
        loadPicture(place, [this](auto& picture) { _place = picture; });
}

void BonusBoardMediator::showBoard(const std::function<void()>& shown) {
    if (_place) screen().addChildAt(make<Backdrop>(_place), 0);
    auto& board = screen()._board;
    viewPort->flashDisplaysContainer->addChildAt(board, 0); // below a contest's time
    board->setAlpha(0);
    animate(*clock, this, board, 0.3, ease::linear).alpha(1).onEnd([this, shown] {
        if (shown) guard(shown);
    });
}

} // namespace zumo
