#include "engine/storage/files.h"

#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/app/program.h"

namespace fs = std::filesystem;

const std::string& Files::PersistentFolder() { return Program::DataFolder(); }

std::string Files::TemporaryFolder() {
    std::string folder = Program::DataFolder() + "/temporary";
    fs::create_directories(folder);
    return folder;
}

std::string Files::CacheFolder() {
    if (const char* xdg = std::getenv("XDG_CACHE_HOME"); xdg && *xdg == '/') return std::string(xdg) + "/skarvolt";
    const char* home = std::getenv("HOME");
    return home && *home ? std::string(home) + "/.cache/skarvolt" : "";
}

std::optional<std::string> Files::Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file || fs::is_directory(path)) return std::nullopt;
    std::string content;
    for (char block[1 << 16]; file.read(block, sizeof block) || file.gcount() > 0;) content.append(block, static_cast<size_t>(file.gcount()));
    if (file.bad()) throw FileError(path + " cannot be read");
    return content;
}

void Files::Write(const std::string& path, std::string_view content) {
    auto failed = [&path] { return FileError(path + " cannot be written: " + std::strerror(errno)); };
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    std::string aside = path + ".XXXXXX";
    int file = mkstemp(aside.data());
    if (file < 0) throw failed();
    bool written = fchmod(file, 0644) == 0;
    for (size_t done = 0; written && done < content.size();) {
        ssize_t count = write(file, content.data() + done, content.size() - done);
        if (count > 0) done += static_cast<size_t>(count);
        else written = errno == EINTR;
    }
    written = written && fdatasync(file) == 0;
    written = close(file) == 0 && written;
    if (written && std::rename(aside.c_str(), path.c_str()) == 0) return;
    FileError problem = failed();
    unlink(aside.c_str());
    throw problem;
}

bool Files::Delete(const std::string& path) {
    std::error_code error;
    auto count = fs::remove_all(path, error);
    if (error) throw FileError(path + " cannot be deleted: " + error.message());
    return count > 0;
}

std::optional<std::string> Files::Inside(const std::string& folder, std::string_view name) {
    if (name.empty() || name.find('\0') != name.npos || name.find('\\') != name.npos) return std::nullopt;
    fs::path path(name);
    if (path.is_absolute()) return std::nullopt;
    for (const fs::path& part : path)
        if (part.empty() || part == "." || part == ".." || part.native().size() > 255) return std::nullopt;
    return folder + "/" + std::string(name);
}
