/*
 * Checks catalogue items one by one as they are written, remembering the ids seen so far.
 */
#include "foundation/save/id_converters.h"

#include "engine/core/log.h"
#include "engine/text/format.h"

void IdChecker::Check(const SaveableDataAsset* item, size_t place) {
    if (!item) {
        const std::string message = Format("Item not found in list [{0}]", place);
        LogError(message);
        throw std::logic_error(message);
    }
    // The empty id is tested first and never enters known; insert reports false for a repeat.
    const char* problem = item->id.empty() ? "BOŞ" : known.insert(item->id).second ? nullptr : "DUPLICATE";
    if (problem) LogError(Format("<b><color=red>{0} IDSI {1}!</color></b>", item->DisplayName(), problem));
}
