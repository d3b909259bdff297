#include "foundation/helpers/settings.h"

#include "engine/app/program.h"
#include "engine/assets/content.h"

namespace {
Json& Settings() {
    static auto& settings = *new Json;
    return settings;
}
}  // namespace

const Json& Setting(std::string_view name) {
    if (Settings().IsNull()) Settings() = ReadContentJson(Program::ContentFolder() + "/settings.json");
    return std::as_const(Settings())[name];
}
void UseSettings(Json settings) { Settings() = std::move(settings); }
