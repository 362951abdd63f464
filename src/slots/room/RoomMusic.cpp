#include "slots/room/RoomMusic.h"

#include "slots/core/SoundEvents.h"
#include "slots/room/RoomModel.h"
#include "slots/room/SlotRoom.h"

namespace zumo {

void RoomMusic::play(bool on) {
    auto room = injector().get<SlotRoom>();
    auto loop = room->isOpen() && room->model().isPlayAmbientSound ? room->sound("bg_loop") : "";
    if (loop.empty()) return;
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_ALL_SOUND, "", true);
    dispatch<SoundChangeEvent>(SoundChangeEvent::STOP_SOUND, std::string(CHANNEL));
    _paused = false;
    if (on)
        dispatch<SoundPlayEvent>(
            SoundPlayEvent::PLAY, loop,
            SoundOptions{.key = std::string(CHANNEL), .loops = -1, .volume = maxVolume, .isBackground = true});
}

void RoomMusic::pause() {
    _paused = true;
    dispatch<SoundChangeEvent>(SoundChangeEvent::CHANGE_VOLUME, std::string(CHANNEL), true, 0);
}

void RoomMusic::comeBack(double volume) {
    if (!std::exchange(_paused, false)) return;
    dispatch<SoundChangeEvent>(SoundChangeEvent::CHANGE_VOLUME, std::string(CHANNEL), true, volume);
}

} // namespace zumo
