// Files of the program's own: saved pictures, recordings, caches.
#pragma once

#include "engine/standard.h"

// Names the file and what the system said.
class FileError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class Files {
public:
    static const std::string& PersistentFolder();
    // For what can be made again; it exists, and may be emptied between two runs.
    static std::string TemporaryFolder();
    static std::string CacheFolder();  // the user's, for all runs; it may not exist yet. Empty when he has none

    // The whole file; nothing when there is none.
    static std::optional<std::string> Read(const std::string& path);
    // Replaces the file as a whole, and makes its folder: whoever reads it sees the old content or the new, also after an end
    // half way. Throws FileError.
    static void Write(const std::string& path, std::string_view content);
    static bool Delete(const std::string& path);  // also a folder with all that is in it; whether there was one

    // A place inside the folder for a name that comes from outside; nothing when the name would lead out of it.
    static std::optional<std::string> Inside(const std::string& folder, std::string_view name);
};
