#pragma once

#include "runtime/vector/Clip.h"

namespace zumo::vec {

struct ArtDocument;

/// A timeline art file: an SVG whose groups are clips and whose texts are alive. content/TIMELINE-ART.md describes it.
///
/// It is read once. Every clip made of it is a tree of its own; their pictures are painted once for all.
class Art final : public Object {
public:
    /// Throws std::runtime_error that begins with `name` when the file is broken or far too large.
    Art(std::string_view svg, std::string_view name);
    ~Art() override;
    /// The same, but a bad file is logged and gives a board that is plain to see.
    static Ref<Art> read(std::string_view svg, std::string_view name);

    /// The root clip, which holds what the file holds.
    Ref<Clip> create() const;
    /// One of the clips in it, or nothing when none has this name.
    Ref<Clip> create(std::string_view child) const;

    /// Of the drawing board.
    double width() const;
    double height() const;

private:
    std::unique_ptr<ArtDocument> _document;
};

} // namespace zumo::vec
