#pragma once

#include "runtime/core/Object.h"

namespace zumo {

/// Where the player is and what keeps him busy, for all who must know before they act. New with each context.
class GameState final : public Object {
public:
    /// In this order; from a room he comes back to the lobby.
    enum class Screen { none, title, loading, lobby, entering, room };

    Screen screen() const { return _screen; }
    bool isStarting() const { return _screen == Screen::title || _screen == Screen::loading; }
    bool isInLobby() const { return _screen == Screen::lobby; }
    bool isEnteringRoom() const { return _screen == Screen::entering; }
    void show(Screen screen) {
        _screen = screen;
        if (screen != Screen::room) _isAutoSpin = false;
    }

    // Each of these has one who says so.
    bool isAutoSpin() const { return _isAutoSpin; }
    void setAutoSpin(bool on) { _isAutoSpin = on; }
    bool isBonusGameRunning() const { return _isBonusGameRunning; }
    void setBonusGameRunning(bool on) { _isBonusGameRunning = on; }
    /// The window in which free coins are collected, or earned with a video.
    bool isAdPopupOpen() const { return _isAdPopupOpen; }
    void setAdPopupOpen(bool on) { _isAdPopupOpen = on; }

private:
    Screen _screen = Screen::none;
    bool _isAutoSpin = false, _isBonusGameRunning = false, _isAdPopupOpen = false;
};

} // namespace zumo
