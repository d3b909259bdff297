#include "bench/probes/capture_files.h"

#include "bench/camera_motion_blur_bench.h"
#include "engine/storage/files.h"

CaptureFiles::CaptureFiles(const std::string& runTag)
    : folder(Files::PersistentFolder() + "/capture/" + CameraMotionBlurBench::SafeName(runTag)) {}

void CaptureFiles::Write(const std::string& file, const std::vector<uint8_t>& bytes) const {
    try {
        Files::Write(PathOf(file), {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    } catch (const std::exception& error) {
        BenchLog("CAPTURE write failed {0}", error.what());
    }
}
