#include "engine/json/json.h"

#include <gmock/gmock.h>

namespace {

TEST(Json, ReadsAndWritesEveryKind) {
    const char* text = R"({"a":[1,-2.5,1e+20,true,null],"b":{"c":"x\"\\\n\u0001é"},"d":[],"e":{}})";
    EXPECT_EQ(Json::Parse(text).Text(), text);
    EXPECT_EQ(Json::Parse(R"("\ud83d\ude00 \ud83d")").AsText(), "\xF0\x9F\x98\x80 \xEF\xBF\xBD");
}

TEST(Json, FloatsAreShortestAndNeverWhole) {
    JsonWriter writer;
    writer.BeginArray();
    for (float value : {0.1f, 10.f, 1e-7f, 16777216.f, -0.f}) writer.Number(value);
    writer.EndArray();
    EXPECT_EQ(writer.text, "[0.1,10.0,1e-07,16777216.0,-0.0]");
}

TEST(Json, ErrorsTellTheLine) {
    struct Case {
        const char* text;
        int line;
    };
    for (Case c : {Case{"{\n\"a\": 1,\n}", 3}, {"[1,2", 1}, {"[01]", 1}, {"\"\t\"", 1}, {"{} x", 1}, {"[1.]", 1}, {"tru", 1}, {"// no", 1}, {"", 1}}) {
        try {
            Json::Parse(c.text);
            ADD_FAILURE() << c.text;
        } catch (const JsonError& error) {
            EXPECT_EQ(error.line, c.line) << c.text;
        }
    }
    EXPECT_THROW(Json::Parse(std::string(100'000, '[')), JsonError);
    EXPECT_EQ(Json::Parse("/* a */ [1, // b\n 2]", {.comments = true}).Items().size(), 2u);
}

}  // namespace
