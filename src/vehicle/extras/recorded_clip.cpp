/*
 * Checks recorded drives and keeps each as a JSON file in one folder. Save derives the path from
 * the clip's name, and LoadAll reads the folder back, letting through what IsPlayable accepts.
 * Both use the Record dialect and have to agree on it. A failed write is logged, and a file that
 * cannot be understood is left out.
 */
#include "vehicle/extras/recorded_clip.h"

#include <filesystem>

#include "engine/storage/files.h"

DESCRIBE(VehicleInput) {
    FIELD(throttleInput);
    FIELD(brakeInput);
    FIELD(steerInput);
    FIELD(handbrakeInput);
    FIELD(clutchInput);
    FIELD(nosInput);
    FIELD(direction);
    FIELD(currentGear);
    FIELD(gearInput);
    FIELD(gearState);
    FIELD(NGear);
    FIELD(lowBeamHeadLightsOn);
    FIELD(highBeamHeadLightsOn);
    FIELD(indicatorsLeft);
    FIELD(indicatorsRight);
    FIELD(indicatorsAll);
}
DESCRIBE(VehicleTransform) {
    FIELD(position);
    FIELD(rotation);
}
DESCRIBE(VehicleVelocity) {
    FIELD(velocity);
    FIELD(angularVelocity);
}
DESCRIBE(RecordedClip) {
    FIELD(recordName);
    FIELD(inputs);
    FIELD(transforms);
    FIELD(rigids);
}

bool RecordedClip::IsPlayable() const {
    const auto isInput = [](const VehicleInput& step) {
        // The comparison is negated so that NaN, for which it is false, is refused too.
        for (float value : {step.throttleInput, step.brakeInput, step.steerInput, step.handbrakeInput, step.clutchInput,
                            step.nosInput, step.gearInput})
            if (!(std::abs(value) <= 1.01f)) return false;
        return step.currentGear >= 0 && step.gearState >= GearState::Park && step.gearState <= GearState::InForwardGear;
    };
    // A rotation must have nearly unit length: four zeros give |0 - 1| = 1 and are refused.
    const auto isPose = [](const VehicleTransform& step) {
        return std::isfinite(step.position.LengthSquared()) && std::abs(Dot(step.rotation, step.rotation) - 1) < 0.01f;
    };
    const auto isMotion = [](const VehicleVelocity& step) {
        return std::isfinite(step.velocity.LengthSquared() + step.angularVelocity.LengthSquared());
    };
    // The recorder walks the three lists with one index, so their lengths must agree. A clip
    // without samples passes.
    return inputs.size() == transforms.size() && inputs.size() == rigids.size() && std::ranges::all_of(inputs, isInput) &&
           std::ranges::all_of(transforms, isPose) && std::ranges::all_of(rigids, isMotion);
}

std::string Torvex_RecordIO::Dir() { return Files::PersistentFolder() + "/Replays"; }
std::string Torvex_RecordIO::FileOf(const std::string& recordName) {
    return Dir() + "/" + MakeSafeFileName(recordName) + ".json";
}

// A slash would lead into another folder, so "0_Car/Red" becomes "0_Car_Red". Different names can
// end as the same file; whether one is taken is therefore a question to FileOf's path, not to the
// name.
std::string Torvex_RecordIO::MakeSafeFileName(std::string name) {
    std::ranges::replace_if(
        name, [](char letter) { return letter == '/' || letter == '\0'; }, '_');
    return name.empty() ? "record" : name;
}

void Torvex_RecordIO::Save(const Ref<RecordedClip>& clip) try {
    if (clip) Files::Write(FileOf(clip->recordName), ToJson(*clip, Dialect::Record));
} catch (const FileError& error) {
    LogError("Torvex_RecordIO: failed to save replay '" + clip->recordName + "': " + error.what());
}

List<Ref<RecordedClip>> Torvex_RecordIO::LoadAll() {
    // A file that throws a runtime_error, or whose JSON is not an object, gives an empty Ref, so
    // that one bad file does not cost the others.
    const auto read = [](const std::string& path) -> Ref<RecordedClip> {
        try {
            const Json json = Json::Parse(Files::Read(path).value_or(""));
            if (!json.IsObject()) return {};
            const Ref<RecordedClip> clip = New<RecordedClip>();
            FromJson(*clip, json, Dialect::Record);
            return clip;
        } catch (const std::runtime_error&) {
            return {};
        }
    };
    List<Ref<RecordedClip>> clips;
    try {
        // Before the first save there may be no folder, which is no error.
        if (!std::filesystem::exists(Dir())) return {};
        // A directory_iterator promises no order, so neither does the list. When it fails midway,
        // the clips read so far are still returned.
        for (const auto& file : std::filesystem::directory_iterator(Dir()))
            if (file.path().extension() == ".json")
                if (const Ref<RecordedClip> clip = read(file.path()); clip && clip->IsPlayable()) clips.push_back(clip);
    } catch (const std::filesystem::filesystem_error& error) {
        LogError(std::string("Torvex_RecordIO: failed to load replays: ") + error.what());
    }
    return clips;
}
