/*
 * Decodes an Ogg Vorbis file into 16-bit samples in a thread of its own. The constructor checks
 * the format and sets the length, then the thread fills the samples from front to back and
 * publishes through `ready` how far it has come. `needed` tells it up to where it must not rest.
 */
#include "front/sound_file.h"

#include "platform/report.h"

#include <algorithm>
#include <chrono>
#include <memory>

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

sound_file::sound_file(const std::filesystem::path& file) {
    const auto close = [](OggVorbis_File* opened) {
        ov_clear(opened);
        delete opened;
    };
    // The zeroed struct lets ov_clear run even when opening failed.
    std::unique_ptr<OggVorbis_File, decltype(close)> source(new OggVorbis_File(), close);
    const bool isOpen = ov_fopen(file.c_str(), source.get()) == 0;
    const vorbis_info* format = isOpen ? ov_info(source.get(), -1) : nullptr;
    if (!format || format->rate != rate || format->channels != sides) {
        report_Once("the sound " + file.string() + " cannot be played");
        // The length is still 0 here, which marks the sound as unplayable.
        return;
    }
    length = static_cast<std::size_t>(std::max<ogg_int64_t>(0, ov_pcm_total(source.get(), -1))) * sides;
    samples = std::make_unique_for_overwrite<std::int16_t[]>(length);
    reader = std::jthread([this, opened = std::move(source)](const std::stop_token& stopped) {
        std::size_t at = 0;
        while (at < length && !stopped.stop_requested()) {
            const auto room = static_cast<int>(std::min<std::size_t>((length - at) * sizeof(std::int16_t), 1 << 16));
            int part = 0;
            const long count = ov_read(opened.get(), reinterpret_cast<char*>(samples.get() + at), room, 0,
                                       sizeof(std::int16_t), 1, &part);
            if (count == 0)
                break;
            // A negative count is an error in the data: nothing is added and the next read goes on
            // behind it.
            if (count > 0)
                at += static_cast<std::size_t>(count) / sizeof(std::int16_t);
            // Stored after the samples are written, so whoever sees the new count sees them too.
            ready.store(at, std::memory_order_release);
            if (at > needed)
                std::this_thread::sleep_for(std::chrono::milliseconds(15));
        }
        // After a broken end there is silence.
        if (!stopped.stop_requested()) {
            std::fill(samples.get() + at, samples.get() + length, std::int16_t{0});
            ready.store(length, std::memory_order_release);
        }
    });
}
