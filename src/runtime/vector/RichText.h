#pragma once

#include "runtime/display/Geometry.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace zumo::vec {

/// A text in which some letters look different, or lead somewhere.
struct RichText {
    struct Span {
        std::size_t from = 0, to = 0; ///< in bytes
        bool bold = false, italic = false, underline = false;
        std::optional<Color> color;
        std::optional<double> size;
        std::string link;
        bool operator==(const Span&) const = default;
    };
    std::string text;
    std::vector<Span> spans;

    /// Reads the simple tags that operators write: b, i, u, br, p, font (color, size), a (href). Others are left out,
    /// what stands between them is not.
    static RichText fromHtml(std::string_view html);
};

} // namespace zumo::vec
