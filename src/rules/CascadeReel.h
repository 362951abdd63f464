#pragma once

#include <array>
#include <vector>

namespace zumo {

/// One reel of a machine whose winning symbols vanish and let others fall. Game and server each keep one; as both
/// follow the same rule, no answer has to tell what falls.
class CascadeReel {
public:
    static constexpr int mostRows = 4;

    /// `stop` is the place on the strip that the top row shows.
    CascadeReel(int stripLength, int stop, int rows = 3)
        : _gone(static_cast<std::size_t>(stripLength)), _shown(), _rows(rows) {
        for (int row = 0; row < rows; ++row) at(row) = (stop + row) % stripLength;
    }

    /// The place on the strip that a row shows.
    int position(int row) const { return _shown[static_cast<std::size_t>(row)]; }

    /// Takes away the rows whose bits are set. What lies above them falls; the strip moves on from its topmost symbol,
    /// without those that went before in this spin.
    void remove(unsigned rows) {
        int top = position(0), left = _rows;
        for (int row = _rows - 1; row >= 0; --row) {
            if (rows >> row & 1)
                _gone[static_cast<std::size_t>(position(row))] = true;
            else
                top = at(--left) = position(row);
        }
        while (left > 0) {
            top = above(top, left);
            at(--left) = top;
        }
    }

private:
    int& at(int row) { return _shown[static_cast<std::size_t>(row)]; }

    /// The next place up the strip that is neither gone nor in sight, from row `first` down.
    int above(int place, int first) {
        const int length = static_cast<int>(_gone.size());
        for (int step = 1; step <= length; ++step) {
            const int next = (place - step + length) % length;
            bool inSight = false;
            for (int row = first; row < _rows; ++row) inSight |= position(row) == next;
            if (!inSight && !_gone[static_cast<std::size_t>(next)]) return next;
        }
        _gone.assign(_gone.size(), false); // a spin that has used up its strip begins it anew
        return (place - 1 + length) % length;
    }

    std::vector<bool> _gone;
    std::array<int, mostRows> _shown;
    int _rows;
};

} // namespace zumo
