// For whoever works on the picture: steps of the scripted player.
//
//     { "tier": 4 }               chooses that preset
//     { "watch": true }           from now on each frame is drawn, and races are warmed up, as in a window;
//                                 the warm-ups write into the log. "every": 10 draws only one of so many
//     { "trace": "begin" }        records the graphics states that are drawn with ...
//     { "trace": "Race.txt" }     ... and writes them into the data folder
//     { "made": "Intro" }         logs how many shader programs, textures and meshes lie in the graphics memory
#include "engine/render/gl.h"
#include "engine/render/screen.h"
#include "engine/scripted_player/script.h"
#include "engine/storage/files.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "graphics/adaptation/mip_streaming_budget.h"
#include "graphics/quality/graphics_settings_resolver.h"
#include "graphics/warmup/first_race_draw_warmup.h"
#include "graphics/warmup/pso_warmup.h"

namespace {

Routine ChooseTier(ScriptStep& step) {
    const Ref<GlobalVariablesHolder_SO> game = GlobalVariablesHolder_SO::Instance();
    while (!game->InitCompleted) co_await NextFrame();
    const int tier = RoundToInt(step.Number());
    game->settingsVariablesHolder_SO->isGraphicsCustom = false;
    GraphicsSettingsMigration::SyncToLevel(*game->settingsVariablesHolder_SO, GraphicsTierMatrix_SO::Load(), tier);
    CommonHub::SettingsChanged(tier);
    CommonHub::GraphicsSettingChanged();
}

Routine Watch(ScriptStep& step) {
    Screen::SetInterval(RoundToInt(step.json.Get("every", 1.f)));
    PsoWarmup::Sink = FirstRaceDrawWarmup::Sink = MipStreamingBudget::Sink = WriteGraphicsLog;
    co_return Screen::SetWatched(step.Value().AsBool());
}

Routine Trace(ScriptStep& step) {
    if (step.Text() == "begin") co_return GraphicsStateCollection::BeginRecording();
    Files::Write(Files::Inside(Files::PersistentFolder(), step.Text()).value(), GraphicsStateCollection::EndRecording().ToText());
}

Routine TellMade(ScriptStep& step) {
    co_return LogInfo(Format("{0}: {1} programs, {2} textures, {3} meshes", step.Text(), GraphicsMemory::programs,
                             GraphicsMemory::textures, GraphicsMemory::meshes));
}

const ScriptStep::Kind pictureSteps[] = {{"tier", ChooseTier}, {"watch", Watch, {"every"}}, {"trace", Trace}, {"made", TellMade}};

}  // namespace
