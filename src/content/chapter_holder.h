#pragma once

#include "engine/assets/asset.h"

class ChapterHolder_SO : public DataAsset {};

class AllChaptersHolder : public DataAsset {
public:
    List<Ref<ChapterHolder_SO>> chapterHolderSos;
    int activeChapterIndex = 0;
    int ActiveChapterIndexClamped() const { return std::clamp(activeChapterIndex, 0, std::max(chapterHolderSos.Count() - 1, 0)); }
};
