#pragma once

#include "engine/audio/audio_output.h"

// What an engine is built like, as far as one hears it. A file NAME.engine holds these members as JSON.
struct EngineModel {
    // A letter for each cylinder, in the order of firing: L or R is the pipe into which it blows. "LLLL" is a straight four,
    // "LRLRLR" sings, "LRLLRLRR" burbles. Empty: an electric motor, of which only the whine is heard.
    std::string firing = "LLLL";
    float idleRpm = 900, topRpm = 7000;
    float leftPipe = 1.1f, rightPipe = 1.3f;  // m; longer is deeper
    float muffler = 5000;                     // Hz above which it is dull at full load

    // Shares, 0 to 1
    float roughness = 0.3f;  // how unlike the cylinders are
    float rasp = 0.4f;       // rushing gas and a pipe that is driven hard
    float intake = 0.3f;     // the growl under load
    float turbo = 0;         // a whistle that builds up, and sighs when the throttle closes
    float whine = 0;         // of a supercharger or a motor
    float whineOrder = 14;   // its tone, in turns of the crankshaft
    float gearWhine = 0.1f;  // follows the road speed

    int seed = 1;  // another one gives another engine of the same build
    int channels = 1;
    int sampleRate = AudioOutput::kSampleRate;

    // Throws std::runtime_error, which says what is wrong with the text.
    static EngineModel Parse(std::string_view text);
};
