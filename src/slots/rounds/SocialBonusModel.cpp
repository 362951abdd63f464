#include "slots/rounds/SocialBonusModel.h"

#include "runtime/core/Json.h"
#include "slots/rounds/SocialRoundSplashDance.h"
#include "slots/rounds/SocialRoundTOTView.h"
#include "slots/settings/RoomEntry.h"

namespace zumo {

SocialBonusDataVO::SocialBonusDataVO(const Value& entry)
    : id(text(entry["id"])), className(text(entry["social_class_name"])) {
    log::guarded("SocialBonusDataVO", [&] {
        if (auto art = text(entry["assets_json"]); !art.empty()) assetsConfig = parseJson(art, "assets_json");
    });
}

const Class* SocialBonusDataVO::viewClass() const {
    const std::pair<std::string_view, const Class*> views[] = {
        {".tot.SocialRoundTOTView", &classOf<SocialRoundTOTView>()},
        {".splashdance.SocialRoundSplashDance", &classOf<SocialRoundSplashDance>()}};
    auto found = std::ranges::find(views, className, [](auto& row) { return row.first; });
    return found == std::end(views) ? nullptr : found->second;
}

void SocialBonusModel::onRoom() {
    isUserInSocialRound = false;
    data.reset();
    if (holdsContests(_room->entry())) return; // a tournament is a race already
    auto games = entriesOf(_room->document()["social_games"]);
    if (games.empty()) return;
    data.emplace(games.front());
    if (data->viewClass()) return;
    logError(fmt::format("there is no round \"{}\"", data->className));
    data.reset();
}

} // namespace zumo
