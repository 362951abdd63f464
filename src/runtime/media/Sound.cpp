/*
 * Reads sound files from memory with libsndfile. loadSound() turns most of them into 16-bit stereo
 * samples at soundRate through SDL's converter; long ones that already have that rate and two
 * channels stay packed, to save memory. SoundStream decodes those piece by piece while they play.
 * Both ways go through SoundFile, which only views the bytes, so their owner must outlive it.
 */
#include "runtime/media/Sound.h"

#include "runtime/core/Json.h"

#include <SDL_audio.h>
#include <sndfile.h>

namespace zumo {

namespace {
// Counted in samples, two a frame, and therefore halved where frames are compared.
constexpr std::size_t longest = 2u * soundRate * 60 * 15;
constexpr int longSound = soundRate; ///< frames from which a sound stays packed

/// Lets the library read from memory.
struct Source {
    std::string_view bytes;
    sf_count_t position = 0;

    static SF_VIRTUAL_IO functions() {
        return {
            .get_filelen = [](void* data) { return static_cast<Source*>(data)->size(); },
            .seek = [](sf_count_t offset, int from,
                       void* data) { return static_cast<Source*>(data)->seek(offset, from); },
            .read = [](void* out, sf_count_t count,
                       void* data) { return static_cast<Source*>(data)->read(out, count); },
            .write = [](const void*, sf_count_t, void*) { return sf_count_t(0); },
            .tell = [](void* data) { return static_cast<Source*>(data)->position; },
        };
    }
    sf_count_t size() const { return static_cast<sf_count_t>(bytes.size()); }
    sf_count_t seek(sf_count_t offset, int from) {
        auto base = from == SEEK_SET ? 0 : from == SEEK_CUR ? position : size();
        return position = std::clamp<sf_count_t>(base + offset, 0, size());
    }
    sf_count_t read(void* out, sf_count_t count) {
        // Gives what is left at the end: 30 bytes wanted at 90 of 100 give 10.
        count = std::clamp<sf_count_t>(count, 0, size() - position);
        std::copy_n(bytes.data() + position, count, static_cast<char*>(out));
        position += count;
        return count;
    }
};
} // namespace

/// A file in memory, open for reading.
class SoundFile final {
public:
    SoundFile(std::string_view bytes, std::string_view name) : _source{bytes} {
        auto functions = Source::functions();
        // The library keeps the address of _source, so a SoundFile must stay where it was built.
        _file.reset(sf_open_virtual(&functions, SFM_READ, &info, &_source));
        if (!_file) throw DataError(fmt::format("{}: {}", name, sf_strerror(nullptr)));
        if (info.channels > 8 || info.samplerate < 4000 || info.samplerate > 192000)
            throw DataError(fmt::format("{}: {} channels at {} Hz", name, info.channels, info.samplerate));
    }
    /// The frames that came.
    std::size_t read(float* out, std::size_t frames) {
        return static_cast<std::size_t>(sf_readf_float(_file.get(), out, static_cast<sf_count_t>(frames)));
    }
    void seek(std::size_t frame) { sf_seek(_file.get(), static_cast<sf_count_t>(frame), SEEK_SET); }

    SF_INFO info{};

private:
    Source _source;
    // Declared after _source, so that the file is closed before its source goes.
    std::unique_ptr<SNDFILE, decltype(&sf_close)> _file{nullptr, sf_close};
};

namespace {
SoundSamples unpack(SoundFile& file, std::string_view name) {
    auto& info = file.info;
    std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> converter(
        SDL_NewAudioStream(AUDIO_F32SYS, static_cast<std::uint8_t>(info.channels), info.samplerate, AUDIO_S16SYS, 2,
                           soundRate),
        SDL_FreeAudioStream);
    if (!converter) throw DataError(fmt::format("{}: {}", name, SDL_GetError()));
    // The length in the head of the file may be a lie: read until nothing comes.
    SoundSamples samples;
    std::vector<float> part(4096u * static_cast<unsigned>(info.channels));
    auto take = [&] {
        auto old = samples.size();
        // Grows by what the converter has ready: 400 bytes are 200 samples, or 100 frames.
        samples.resize(old + static_cast<std::size_t>(SDL_AudioStreamAvailable(converter.get())) / sizeof samples[0]);
        auto bytesLeft = static_cast<int>((samples.size() - old) * sizeof samples[0]);
        if (bytesLeft > 0) SDL_AudioStreamGet(converter.get(), samples.data() + old, bytesLeft);
        // Checked after every part, so an overlong file is given up early instead of filling the
        // memory.
        if (samples.size() > longest) throw DataError(fmt::format("{}: longer than 15 minutes", name));
    };
    while (auto count = file.read(part.data(), 4096)) {
        SDL_AudioStreamPut(converter.get(), part.data(), static_cast<int>(count) * info.channels * 4);
        take();
    }
    // The converter may hold back the last samples while it waits for more; without the flush the
    // end of the sound would be missing.
    SDL_AudioStreamFlush(converter.get());
    take();
    if (samples.empty()) throw DataError(fmt::format("{}: no sound in it", name));
    samples.shrink_to_fit();
    return samples;
}
} // namespace

SoundData loadSound(std::string bytes, std::string_view name) {
    SoundFile file(bytes, name);
    auto& info = file.info;
    bool asPlayed = info.samplerate == soundRate && info.channels == 2 && info.seekable;
    // A stream is not converted while it plays and has to jump for repeats, so only a seekable
    // file in the right rate and channels may stay packed. A minute in mono is unpacked, a minute
    // in stereo at soundRate is not.
    if (!asPlayed || info.frames < longSound) return unpack(file, name);
    if (info.frames > sf_count_t(longest / 2)) throw DataError(fmt::format("{}: longer than 15 minutes", name));
    // The open file still views these bytes, so nothing may be read from it after the move; its
    // info is a copy.
    return {std::move(bytes), static_cast<std::size_t>(info.frames)};
}

SoundStream::SoundStream(std::shared_ptr<const SoundData> sound)
    : _sound(std::move(sound)), _file(std::make_unique<SoundFile>(_sound->packed, "a long sound")) {}
// Defined here because SoundFile is complete only in this place, and the unique_ptr needs that to
// delete it.
SoundStream::~SoundStream() = default;

const float* SoundStream::read(std::size_t frame, std::size_t count) {
    // Reads that follow each other decode straight on: after 512 frames from 0, a read at 512
    // needs no seek, but a repeat does.
    if (frame != _next) _file->seek(frame);
    // Zeros first, so if the file gives fewer frames than wanted, the rest is silence. The result
    // holds until the next read.
    _part.assign(count * 2, 0);
    _file->read(_part.data(), count);
    _next = frame + count;
    return _part.data();
}

} // namespace zumo
