/*
 * Keeps finished meshes in a cache folder, so that costly work is done once for each description.
 * MakeOnce tries to unpack the file; if that fails, it does the work and writes the result. Packed
 * and Unpack have to name the same rows in the same order, as the file holds only counts and raw
 * values.
 */
#include "models/kept_mesh.h"

#include <zlib.h>

#include "engine/storage/encoding.h"
#include "engine/storage/files.h"

DESCRIBE(KeptMesh) {}

namespace {

constexpr int kTextureChannels = 6;

uint32_t Checksum(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

template <class T>
void PackRow(std::string& to, const std::vector<T>& row) {
    const auto count = static_cast<uint32_t>(row.size());
    to.append(reinterpret_cast<const char*>(&count), sizeof count);
    to.append(reinterpret_cast<const char*>(row.data()), row.size() * sizeof(T));
}

template <class T>
std::vector<T> UnpackRow(std::string_view& from) {
    uint32_t count = 0;
    if (from.size() >= sizeof count) std::memcpy(&count, from.data(), sizeof count);
    // A row is a count and its values: three Vector3 of 12 bytes take 4 + 36 = 40. An empty text
    // fails here too, which is how a file not yet written ends up in MakeOnce's catch.
    if (from.size() < sizeof count + count * sizeof(T)) throw EncodingError("the mesh is cut off");
    std::vector<T> row(count);
    if (count > 0) std::memcpy(static_cast<void*>(row.data()), from.data() + sizeof count, count * sizeof(T));
    from.remove_prefix(sizeof count + count * sizeof(T));
    return row;
}

// SetPart gets only indices of corners that exist.
std::vector<uint32_t> CheckedIndices(std::vector<uint32_t> indices, size_t points) {
    if (std::ranges::any_of(indices, [&](uint32_t index) { return index >= points; }))
        throw EncodingError("the mesh has corners that it lacks");
    return indices;
}

}  // namespace

std::string KeptMesh::CacheFile() const {
    const std::string folder = Files::CacheFolder();
    if (folder.empty()) return {};
    // The class, its described fields and the digest make the name, so a change to one of them
    // leads to another file. A field that shapes the mesh but is not described would bring back a
    // wrong one.
    const std::string description = ClassTable::Of(*this).Name() + ToJson(*this, Dialect::Record) + MODELS_DIGEST;
    return folder + "/meshes/" + ToHex(Sha256(description));
}

void KeptMesh::MakeOnce(const Bounds& size, std::function<void()> work) {
    MakeWhenNeeded(size, [this, work = std::move(work)] {
        const std::string file = CacheFile();
        if (file.empty()) return work();
        try {
            if (Unpack(Files::Read(file).value_or(""))) return;
        } catch (const std::runtime_error&) {
        }
        // Unpack may have thrown halfway, with some rows already set.
        Clear();
        work();
        // A failed write is ignored: the mesh is ready, and the work is merely repeated next time.
        try {
            Files::Write(file, Packed());
        } catch (const std::runtime_error&) {
        }
    });
}

std::string KeptMesh::Packed() const {
    std::string bytes;
    PackRow(bytes, Positions());
    PackRow(bytes, Normals());
    PackRow(bytes, Tangents());
    PackRow(bytes, Colors());
    for (int channel = 0; channel < kTextureChannels; ++channel) PackRow(bytes, Uvs(channel));
    for (const Part& part : Parts()) PackRow(bytes, part.indices);
    std::string head;
    PackRow(head, std::vector{Checksum(bytes)});
    return head + bytes;
}

bool KeptMesh::Unpack(std::string_view bytes) {
    const std::vector<uint32_t> checksum = UnpackRow<uint32_t>(bytes);
    // Checked before Clear, so a damaged file leaves the mesh as it was.
    if (checksum != std::vector{Checksum(bytes)}) return false;
    Clear();
    SetPositions(UnpackRow<Vector3>(bytes));
    SetNormals(UnpackRow<Vector3>(bytes));
    SetTangents(UnpackRow<Vector4>(bytes));
    SetColors(UnpackRow<Color>(bytes));
    for (int channel = 0; channel < kTextureChannels; ++channel) SetUvs(channel, UnpackRow<Vector4>(bytes));
    // The number of parts is not stored; they go on until the bytes end. Empty parts have a row
    // too, so later ones keep their numbers.
    for (int part = 0; !bytes.empty(); ++part) SetPart(part, CheckedIndices(UnpackRow<uint32_t>(bytes), Positions().size()));
    return true;
}
