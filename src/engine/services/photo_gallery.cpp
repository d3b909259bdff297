/*
 * Stores pictures as files in album folders, and shares a file by putting its path on the device's
 * clipboard. Permission and sharing go through Answer first, whereas Save writes at once and
 * doesn't look at the permission.
 */
#include "engine/services/photo_gallery.h"

#include "engine/members/describe.h"
#include "engine/services/device.h"
#include "engine/services/stand_in.h"
#include "engine/storage/files.h"

#include <filesystem>

DESCRIBE_ENUM(GalleryPermission, Denied, Granted, ShouldAsk);
DESCRIBE_ENUM(ShareResult, Unknown, Shared, NotShared);

namespace {

// Its albums are folders of "Photos" in the data folder. "gallery": { "answer": "Denied" } tells what the player answers.
class LocalPhotoGallery : public PhotoGallery, StandIn {
public:
    LocalPhotoGallery() : StandIn("gallery", Reached::OnTheDevice) {}

    Task<GalleryPermission> RequestPermission() override {
        co_await Answer("RequestPermission");
        co_return Fact("answer", GalleryPermission::Granted);
    }

    std::string Save(const std::string& album, const std::string& name, std::string_view png) override {
        const std::filesystem::path wanted = std::filesystem::path(Files::PersistentFolder()) / "Photos" / album / name;
        std::filesystem::path free = wanted;
        std::error_code unreadable;
        // With "cat.png" and "cat 2.png" taken, this ends at "cat 3.png". The name is built from
        // wanted each time; built from free it would grow to "cat 2 3.png". If a path can't be
        // examined, exists gives false instead of throwing, and the write that follows meets the
        // problem.
        for (int number = 2; std::filesystem::exists(free, unreadable); ++number)
            free.replace_filename(wanted.stem().string() + " " + std::to_string(number) + wanted.extension().string());
        Files::Write(free.string(), png);
        return free.string();
    }
};
const PhotoGallery::Default<LocalPhotoGallery> localPhotoGallery;

// A desktop hands files over by their path, which goes to the clipboard.
class LocalShareSheet : public ShareSheet, StandIn {
public:
    LocalShareSheet() : StandIn("shareSheet", Reached::OnTheDevice) {}

    // The path is taken by value, since the coroutine still needs it after waiting, when the
    // caller's string may be gone.
    Task<Outcome> Share(std::string path) override {
        co_await Answer("Share");
        Device::Get().SetClipboard(path);
        co_return Outcome{ShareResult::Shared, "clipboard"};
    }
};
const ShareSheet::Default<LocalShareSheet> localShareSheet;

}  // namespace
