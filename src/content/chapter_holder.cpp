#include "content/chapter_holder.h"

DESCRIBE(ChapterHolder_SO) {}
DESCRIBE(AllChaptersHolder) { Field("chapterHolderSos", &AllChaptersHolder::chapterHolderSos); }
