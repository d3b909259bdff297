#pragma once

#include "vehicle/core/singleton.h"

class Mesh;

// The marks on one kind of ground: chains of sections in a ring, of which the newest take the place of the oldest. A section's
// index is a running number. The mesh has a quad for each, and changes only where something is new.
class Torvex_Skidmarks : public Torvex_GenericComponent {
public:
    struct MarkSection {
        Vector3 pos, normal;
        Vector4 tangent;
        Vector3 posl, posr;  // its ends
        float intensity = 0;
        int lastIndex = 0;   // of the one before it; -1 begins a chain
        int nextIndex = -1;  // of the one that goes on from it
    };

    int maxMarks = 1024;
    float groundOffset = 0.02f;  // m
    float minDistance = 0.04f;   // m², between two sections of a chain

    // Answers the index to go on from: the new section's, lastIndex when that is too near, or -1.
    int AddSkidMark(Vector3 pos, Vector3 normal, float intensity, float width, int lastIndex);
    void Clean();

    void Awake();

private:
    MarkSection& Section(int index) { return skidmarks[static_cast<size_t>(index) % skidmarks.size()]; }
    void MakeQuads();
    void ShowQuads(int needed);
    void DrawQuad(int index);
    void HideQuad(int index);

    Ref<Mesh> mesh;
    std::vector<MarkSection> skidmarks;
    int numMarks = 0;  // that were ever added
};

// Draws what tyres leave on the ground. Nothing new while it is disabled.
class Torvex_SkidmarksManager : public Torvex_Singleton<Torvex_SkidmarksManager> {
public:
    // Lays a piece, joined to the one of lastIndex unless that is -1, and answers the new one's index, which also tells the
    // ground: on another one a new chain begins.
    int AddSkidMark(Vector3 position, Vector3 normal, float intensity, float width, int lastIndex, int groundIndex);
    void CleanSkidmarks();
    void CleanSkidmarks(int groundIndex);

    void Awake();

private:
    Torvex_Skidmarks* Of(int groundIndex) const;  // null for a ground that takes no marks

    List<Ref<Torvex_Skidmarks>> skidmarks;
};
