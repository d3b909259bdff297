/*
 * Checks two reports on graphics states: the log lines about shader programs made while running,
 * and the listing of a recorded set of states into a file. The first needs frames to run, the
 * second only files.
 */
#include "bench/probes/graphics_state_probes.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"

namespace {

using ShadersThatAreBuilt = EngineTest;

TEST_F(ShadersThatAreBuilt, AreToldOncePerFrameWithTheSlowestOnes) {
    LogCapture log;
    GraphicsBenchVariantUploads::Install();
    // All ten fall into one frame, 55 ms together. The line lists the eight slowest, from 10 ms
    // down to 3, with their keywords sorted.
    for (int ms = 1; ms <= 10; ++ms)
        ShaderProgram::OnMade({.shader = "Lit", .pass = "Main", .keywords = {"_EMISSION", "_BONES"}}, ms);
    RunFrames(2);
    EXPECT_TRUE(log.Has(" count=10 ms=55.0 stage="));
    EXPECT_TRUE(log.Has(" u0=Lit|0.0|_BONES,_EMISSION|3:10.00 u1="));
    EXPECT_TRUE(log.Has(" u7=Lit|0.0|_BONES,_EMISSION|3:3.00 t="));
    // Destroying the object is what writes the summary.
    DestroyNow(Scenes::FindFirst<GraphicsBenchVariantUploads>()->object);
    EXPECT_TRUE(log.Has("VUPSUM frames=2 uploadFrames=1 uploads=10 ms=55.0 maxFrameMs=55.0 maxItemMs=10.0 hitch50=0"));
}

TEST(RecordedStates, AreListedByShader) {
    const std::string recording = Files::PersistentFolder() + "/recorded", output = Files::PersistentFolder() + "/listed";
    Files::Write(recording,
                 "api OpenGL\nlevel High\n"
                 "Sky | Main | | Position:3 | Rgba16F Depth | 4\n"
                 "Lit | Main | _EMISSION _BONES | Uv0:4 / Position:3 | Rgba16F Depth | 4\n"
                 "Lit | Shadow | | Position:3 | Depth | 1\n");
    // Part of a shader's name is enough, so "Li" picks both Lit states and leaves out Sky. Vertex
    // sizes and sample counts are dropped from the listing.
    EXPECT_EQ(GraphicsBenchPsoNew::DumpStates(recording, output, "Li|Water"), 2);
    EXPECT_EQ(Files::Read(output),
              "Lit 0.0 | _BONES _EMISSION | Uv0,Position | Rgba16F,Depth\n"
              "Lit 0.1 |  | Position | Depth\n");
    // A recording that does not exist gives -1, which sets it apart from one without matches.
    EXPECT_EQ(GraphicsBenchPsoNew::DumpStates(recording + "2", output, "Lit"), -1);
}

}  // namespace
