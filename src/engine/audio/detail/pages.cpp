/*
 * Gives out samples by frame, whether they lie whole in memory or are decoded page by page. On the
 * main thread Keep marks the pages soon needed, drops stale ones and starts a Fetch if none is
 * running. Put publishes a page through an atomic pointer, which At reads on the mixing thread
 * without a lock.
 */
#include "engine/audio/detail/pages.h"

#include "engine/audio/detail/device.h"
#include "engine/routines/jobs.h"

namespace audio {

int64_t Samples::Frames() const { return pages ? pages->Frames() : static_cast<int64_t>(values.size()) / channels; }
Piece Samples::At(int64_t frame) const { return pages ? pages->At(frame) : Piece{values.data(), 0, Frames()}; }
bool Samples::Keep(int64_t frame, bool loop) const { return !pages || pages->Keep(frame, loop); }

Samples ReadOggInPages(const std::string& path) {
    auto pages = std::make_shared<Pages>(path);
    return {{}, pages->Channels(), pages->Frequency(), pages};
}

// Rounds up, so 100000 frames make two pages of 65536, the second one shorter.
Pages::Pages(const std::string& path) : file(path), pages(static_cast<size_t>((file.frames + kPage - 1) / kPage)) {
    constexpr size_t kAtOnce = 2;
    for (size_t page = 0; page < std::min(pages.size(), kAtOnce); ++page) Put(page, Decode(page));
}

Piece Pages::At(int64_t frame) const {
    const auto page = static_cast<size_t>(frame / kPage);
    const float* values = page < pages.size() ? pages[page].read.load(std::memory_order_acquire) : nullptr;
    return values ? Piece{values, Begin(page), End(page)} : Piece();
}

bool Pages::Keep(int64_t frame, bool loop) {
    if (frame >= Frames() || !Device::Get().IsHeard()) return true;
    const int64_t now = Mixer::Get().FramesMixed();
    const auto first = static_cast<size_t>(std::max<int64_t>(frame - 1, 0) / kPage);  // the mixer also looks one frame back
    std::optional<size_t> missing;
    for (size_t page = first; page <= first + kAhead && (loop || page < pages.size()); ++page) {
        // With a loop the page numbers wrap: of three pages, number 3 is the first again.
        Page& wanted = pages[page % pages.size()];
        wanted.keptAt = now;
        if (!missing && wanted.values.empty()) missing = page % pages.size();
    }
    // Comes after the marking, so the pages just wanted have an age of zero and stay.
    Forget(now);
    // One fetch at a time, since all of them share the file's decoder; the nearest missing page
    // goes first.
    if (missing && !fetching) Fetch(*missing);
    return At(frame).values;
}

int64_t Pages::Bytes() const {
    int64_t bytes = 0;
    for (const Page& page : pages) bytes += static_cast<int64_t>(page.values.size() * sizeof(float));
    return bytes;
}

std::vector<float> Pages::Decode(size_t page) {
    std::vector<float> values(static_cast<size_t>((End(page) - Begin(page)) * Channels()));
    file.Read(Begin(page), values);
    return values;
}

void Pages::Put(size_t page, std::vector<float> values) {
    pages[page].values = std::move(values);
    pages[page].read.store(pages[page].values.data(), std::memory_order_release);
}

Task<> Pages::Fetch(size_t page) {
    // Keeps the object alive while the page is decoded, even if its other owners let go.
    const std::shared_ptr<Pages> untilDone = shared_from_this();
    fetching = true;
    Put(page, co_await InBackground([this, page] { return Decode(page); }));
    fetching = false;
}

// The mixer may still be reading what it has just left, but not for long.
void Pages::Forget(int64_t now) {
    constexpr int64_t kLong = AudioOutput::kSampleRate;
    // Page 0 is never dropped, so a start or a loop finds its samples at once.
    for (size_t page = 1; page < pages.size(); ++page) {
        if (pages[page].values.empty() || now - pages[page].keptAt < kLong) continue;
        // The pointer goes before the memory, so that At no longer hands the page out.
        pages[page].read.store(nullptr, std::memory_order_release);
        pages[page].values = {};
    }
}

}  // namespace audio
