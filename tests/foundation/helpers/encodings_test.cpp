#include "foundation/helpers/compression_helper.h"
#include "foundation/helpers/json_converters.h"
#include "support/engine_test.h"

namespace {

TEST(CompressionHelper, GivesBackWhatWentIn) {
    for (const char* text : {"", "plain", "Größe ✓"}) {
        EXPECT_EQ(CompressionHelper::DeCompress(CompressionHelper::Compress(text)), text);
        EXPECT_EQ(BaseEncodeDecode::Base64Decode(BaseEncodeDecode::Base64Encode(text)), text);
    }
    EXPECT_THROW(CompressionHelper::DeCompressToBytes("no base64!"), EncodingError);
    EXPECT_THROW(CompressionHelper::DeCompressFromBytes("no gzip"), EncodingError);
    EXPECT_EQ(BitHelper::SingleBitsToInt32(1), 1065353216);

    Ref<CompressedTextAsset> asset = New<CompressedTextAsset>();
    EXPECT_FALSE(asset->GetBytes());
    asset->SetText(CompressionHelper::Compress("ghost"));
    EXPECT_EQ(asset->GetBytes(), "ghost");
    std::istringstream from(std::string(10'000, 'x'));
    std::ostringstream to;
    CompressionHelper::CopyTo(from, to);
    EXPECT_EQ(to.str().size(), 10'000u);
}

TEST(JsonConverters, KeepCurvesToTheLastBit) {
    const float infinity = std::numeric_limits<float>::infinity();
    Curve curve({{-0.f, 1, infinity, -infinity, 0.25f, 0.75f, CurveKey::Both}, {2, 3, 0.1f, 0.2f}});
    curve.before = Curve::Wrap::Loop;
    curve.after = Curve::Wrap::PingPong;
    const Json json = AnimationCurveJsonConverter::Write(curve);
    EXPECT_TRUE(json.Text().starts_with(R"({"ps":4,"pr":2,"k":[")")) << json.Text();
    EXPECT_EQ(json["k"].Items()[0].AsText().size(), 40u);
    const Curve read = AnimationCurveJsonConverter::Read(json);
    EXPECT_EQ(read, curve);
    EXPECT_TRUE(std::signbit(read.Keys()[0].time));
    EXPECT_EQ(AnimationCurveJsonConverter::Write({}).Text(), R"({"ps":0,"pr":0,"k":[]})");
    for (const char* broken : {R"({"ps":0})", R"({"k":[1]})", R"({"k":["AAAA"]})", R"({"k":["?"]})"})
        EXPECT_THROW(AnimationCurveJsonConverter::Read(Json::Parse(broken)), JsonError) << broken;
}

TEST(JsonConverters, KeepNetworkPlaces) {
    const IpEndPoint place{*IpAddress::Parse("::1"), 123};
    EXPECT_EQ(IPEndPointConverter::Write(place).Text(), R"({"Address":"::1","Port":123})");
    EXPECT_EQ(IPEndPointConverter::Read(Json::Parse(R"({"Port":123,"Address":"::1"})")), place);
    EXPECT_THROW(IPEndPointConverter::Read(Json::Parse(R"({"Port":123,"Address":"here"})")), JsonError);
    EXPECT_THROW(IPEndPointConverter::Read(Json::Parse(R"({"Port":70000,"Address":"::1"})")), JsonError);
}

}  // namespace
