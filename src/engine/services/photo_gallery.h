// Where the player's pictures go: into an album, or to another program.
#pragma once

#include "engine/routines/task.h"
#include "engine/services/service.h"

enum class GalleryPermission { Denied, Granted, ShouldAsk };
enum class ShareResult { Unknown, Shared, NotShared };

class PhotoGallery : public Service<PhotoGallery> {
public:
    virtual Task<GalleryPermission> RequestPermission() = 0;  // to write pictures
    // Answers with the file's path. A picture of the same name stays. Throws FileError.
    virtual std::string Save(const std::string& album, const std::string& name, std::string_view png) = 0;
};

class ShareSheet : public Service<ShareSheet> {
public:
    struct Outcome {
        ShareResult result = ShareResult::Unknown;
        std::string target;  // that has taken it
    };

    virtual Task<Outcome> Share(std::string path) = 0;
};
