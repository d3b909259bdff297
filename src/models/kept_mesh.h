// A mesh that takes long to work out. It is kept in the user's cache folder, under a digest of its described members and of
// the code in this folder. A cache that is damaged or cannot be written only costs time.
#pragma once

#include "engine/render/mesh.h"

class KeptMesh : public Mesh {
public:
    std::string CacheFile() const;  // empty when the user has no such folder

protected:
    // As MakeWhenNeeded. The work may read only described members, and fill only the mesh.
    void MakeOnce(const Bounds& size, std::function<void()> work);

private:
    std::string Packed() const;
    bool Unpack(std::string_view bytes);
};
