// Where the pictures of a run are saved.
#pragma once

#include "engine/core.h"

class CaptureFiles {
public:
    explicit CaptureFiles(const std::string& runTag);
    const std::string& Folder() const { return folder; }
    std::string PathOf(const std::string& file) const { return folder + "/" + file; }
    void Write(const std::string& file, const std::vector<uint8_t>& bytes) const;  // a failure is one line in the log

private:
    std::string folder;
};
