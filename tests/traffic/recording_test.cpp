#include "engine/storage/encoding.h"
#include "engine/storage/files.h"
#include "traffic/recording/traffic_recorder.h"
#include "traffic/traffic_test.h"

namespace {
std::string RecordingPath() { return Files::TemporaryFolder() + "/new folder/run.trrec"; }
}  // namespace

TEST_F(TrafficTest, ARunIsRecordedWithItsCrashAndReadBackAsItWas) {
    AddHighway();
    AddPlayer({3.5f, 0, 0}, 50);
    StartEmptyRoad();
    Spawn(1, WaypointAt(24));
    const Ref<TrafficRecorder> recorder = traffic->object->Add<TrafficRecorder>();
    RunSeconds(3);
    TrafficReplayData run = recorder->Run();
    run.raceName = std::string(100, 'x') + "ışığın ötesi, şüphesiz çığır";
    run.Write(RecordingPath());
    EXPECT_EQ(TrafficReplayData::Read(RecordingPath()), run);

    EXPECT_NEAR(run.Duration(), 2.9, 0.15);
    EXPECT_FALSE(run.lanes[3].playerSide);
    ASSERT_EQ(run.events.Count(), 1);
    EXPECT_TRUE(run.frames[run.FrameIndexAt(run.events[0].time)].agents[0].crashed);
    EXPECT_FALSE(run.frames[run.FrameIndexAt(run.events[0].time - 0.01f)].agents[0].crashed);
    EXPECT_EQ(run.FrameIndexAt(-5), 0);
    EXPECT_EQ(run.FrameIndexAt(1e6f), run.frames.Count() - 1);
}

TEST(TrafficReplayData, ItsLayoutIsFixedAndWhatIsDamagedIsRefused) {
    using namespace std::string_literals;
    TrafficReplayData run{.playerHalfLength = 2};
    run.lanes.push_back({"A", TrafficLaneSlot::Right, true});
    run.Write(RecordingPath());
    const std::string none(4, 0), file = *Files::Read(RecordingPath());
    EXPECT_EQ(file,
              "\5TRREC\1\0\0\0"s
              "\0\0\0"
              "\0\0\0\x40"
              "\0\0\x80\x3F"
              "\1\0\0\0"
              "\1A\2\1" +
                  none + none + none + none);

    const std::string damaged[] = {file.substr(0, file.size() - 1), "\5TRREC\2" + file.substr(7), "\5TRACK" + file.substr(6),
                                   file.substr(0, file.size() - 4) + "\xFF\xFF\xFF\x7F", ""};
    for (const std::string& bytes : damaged) {
        Files::Write(RecordingPath(), bytes);
        EXPECT_THROW(TrafficReplayData::Read(RecordingPath()), EncodingError);
    }
    Files::Write(RecordingPath(), damaged[1]);
    EXPECT_THAT([] { TrafficReplayData::Read(RecordingPath()); },
                testing::ThrowsMessage<EncodingError>(testing::HasSubstr("Yarış kaydı biçimi tanınmadı: " + RecordingPath())));
    Files::Delete(RecordingPath());
    EXPECT_THROW(TrafficReplayData::Read(RecordingPath()), FileError);
}
