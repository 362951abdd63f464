#pragma once

#include "slots/buddy/BuddySpriteList.h"
#include "slots/settings/ConfigManager.h"
#include "slots/shell/Popup.h"

namespace zumo {

class MyStatsParamVO final : public PopupParamVO {};

/// All contests that the player was in, the latest first. Here he gets his prizes.
class MyStatsView final : public PopupOf<MyStatsParamVO> {
public:
    using PopupOf::PopupOf;
};

class MyStatsMediator final : public SlotsPopupMediator<MyStatsView> {
    void open() override;
    void onArt() override;
    void onRows(const Value& answer);
    void fill(BuddyRow& row, std::size_t index) const;
    void press(std::size_t index, const std::string& button);
    void showResult(const Value& entry);
    void play(std::size_t index);
    void collect(std::size_t index);
    /// Shows what has become of it.
    void change(std::size_t index, const char* key, const char* value);

    std::vector<Value> _rows; ///< as the server lists them
    Ref<BuddySpriteList> _list;
    Inject<ConfigManager> config;
    Inject<BuddyLoadAsset> pictures;
    Inject<Clock> clock;
};

} // namespace zumo
