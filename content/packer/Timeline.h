#pragma once

#include "content/packer/Pack.h"

namespace zumo::packer {

/// Finishes a timeline art file of content/timeline: what the packer can paint is only named there, and is put in as a
/// picture. All places are the middles of what is drawn. Besides SVG, the files may hold:
///
///     <paint what="board 700 480 #4a1a86" x="0" y="0"/>
///     <button name="btn_1" x="0" y="160" width="260" height="84" fill="#2fb344">OK</button>
///
/// `what` is one of
///     scene NAME                     a file of content/scenes, as large as the stage
///     board WIDTH HEIGHT [COLOUR]
///     plate WIDTH HEIGHT
///     banner WIDTH HEIGHT COLOUR TEXT...
///     title SIZE TEXT...             golden letters
///     button WIDTH HEIGHT COLOUR up|down [TEXT...]
///     burst SIZE COLOUR
///     emoji SIZE EMOJI
///     gem SIZE KIND COLOUR
///     coin SIZE [TURN]
///     heap SIZE RICHES               of gold, from 1 to 6
///     logo WIDTH
///     picture NAME                   one of `pictures`
/// A button with `icon` bears a sign instead of a label. One with `frames` shows 1 up, 2 pressed, for code that sets
/// them itself; others follow the pointer.
using Pictures = std::map<std::string, paint::Picture>;
std::string finishTimeline(const std::string& svg, const std::string& source, const fs::path& content, double scale,
                           const Pictures& pictures = {});
/// One of the pictures, with the attributes of its own.
std::string painted(std::string_view picture, std::string_view attributes = "");
/// A text around a point.
std::string words(std::string_view attributes, double x, double y, double size, std::string_view colour,
                  std::string_view text);
/// All files of a folder as one drawing, so that they share what they define.
std::string joinTimeline(const fs::path& folder);
/// For screens of another size, where the client shows the art as it is: every part of the top level grows.
std::string resized(const std::string& svg, double factor);

} // namespace zumo::packer
