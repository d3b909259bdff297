#include "foundation/helpers/settings.h"

#include "engine/app/program.h"
#include "engine/assets/content.h"

const Json& Setting(std::string_view name) {
    static const Json settings = ReadContentJson(Program::ContentFolder() + "/settings.json");
    return settings[name];
}
