#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <string_view>

namespace zumo {

/// The line of a table that bears this name in one of its columns. There must be one: else the settings name something
/// that the game does not know, and whoever asked fails with it.
template<class Line, std::size_t size, class Column>
const Line& lineOf(const Line (&table)[size], Column Line::*column, std::string_view name) {
    auto* line = std::ranges::find(table, name, column);
    if (line == std::end(table)) throw std::logic_error(fmt::format("no table tells of \"{}\"", name));
    return *line;
}

} // namespace zumo
