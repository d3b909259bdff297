#include "engine/audio/synth/engine_model.h"

#include "engine/audio/synth/dsp.h"
#include "engine/audio/synth/engine_synthesiser.h"
#include "engine/members/describe.h"

DESCRIBE(EngineModel) {
    FIELD(firing);
    FIELD(idleRpm);
    FIELD(topRpm);
    FIELD(leftPipe);
    FIELD(rightPipe);
    FIELD(muffler);
    FIELD(roughness);
    FIELD(rasp);
    FIELD(intake);
    FIELD(turbo);
    FIELD(whine);
    FIELD(whineOrder);
    FIELD(gearWhine);
    FIELD(seed);
    FIELD(channels);
    FIELD(sampleRate);
}

EngineModel EngineModel::Parse(std::string_view text) {
    EngineModel model;
    Reading reading{.dialect = Dialect::Content};
    TypeOf<EngineModel>().Read(&model, Json::Parse(text, {.comments = true}), reading);

    const auto demand = [](const char* name, float value, float least, float most) {
        if (!(value >= least && value <= most)) throw std::runtime_error(std::string(name) + " is out of range");
    };
    if (model.firing.find_first_not_of("LR") != std::string::npos) throw std::runtime_error("firing takes only L and R");
    demand("the number of cylinders", static_cast<float>(model.firing.size()), 0, EngineSynthesiser::kMostCylinders);
    demand("topRpm", model.topRpm, 1000, 20000);
    demand("idleRpm", model.idleRpm, 0, model.topRpm);
    for (const float pipe : {model.leftPipe, model.rightPipe}) demand("a pipe", pipe, 0.1f, dsp::Pipe::kLongest);
    for (const float share : {model.roughness, model.rasp, model.intake, model.turbo, model.whine, model.gearWhine})
        demand("a share", share, 0, 1);
    demand("channels", static_cast<float>(model.channels), 1, 2);
    demand("sampleRate", static_cast<float>(model.sampleRate), 8000, 96000);
    return model;
}
