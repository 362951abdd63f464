#pragma once

#include "runtime/core/ClassOf.h"
#include "runtime/display/Sprite.h"
#include "slots/core/SlotsActor.h"

#include <map>

namespace zumo {

/// A game that a whole room can play together. It understands its server's words: some it tells its view, and some lead
/// the round on (SocialRound). One is there for each visit to a room.
class RoundGame : public SlotsActor {
public:
    /// What it brings. Each game adds its own to SocialBonusModel when it is installed.
    struct Entry {
        std::string_view className; ///< by which the settings of rooms know it
        ClassOf<Sprite> view;
        ClassOf<RoundGame> translator;
        std::string_view lastWord; ///< tells the player his share, also when he has left
    };

    void hear(std::string_view command, const Value& told) {
        if (auto word = _words.find(command); word != _words.end()) word->second(told);
    }
    /// Adds to what the server is told of a spin what only this game counts. Returns the command that it goes by.
    virtual std::string_view report(const Value& spin, Value& told) const = 0;

protected:
    template<class Game>
    void on(std::string command, void (Game::*hear)(const Value&)) {
        _words[std::move(command)] = [self = static_cast<Game*>(this), hear](const Value& told) {
            (self->*hear)(told);
        };
    }

private:
    std::map<std::string, std::function<void(const Value&)>, std::less<>> _words;
};

} // namespace zumo
