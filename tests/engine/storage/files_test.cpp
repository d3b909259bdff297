#include "engine/storage/files.h"

#include <filesystem>

#include "engine/storage/encoding.h"
#include "engine/storage/secrets.h"
#include "support/engine_test.h"

namespace {

TEST(Files, AreReplacedAsAWhole) {
    const std::string folder = Files::PersistentFolder() + "/pictures", path = folder + "/one.png";
    EXPECT_FALSE(Files::Read(path));
    Files::Write(path, "first");
    Files::Write(path, std::string("sec\0ond", 7));
    EXPECT_EQ(Files::Read(path), std::string("sec\0ond", 7));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1) << "nothing is left beside it";
    EXPECT_THROW(Files::Write(path + "/below a file", "x"), FileError);
    EXPECT_TRUE(Files::Delete(folder));
    EXPECT_FALSE(Files::Delete(folder));
}

TEST(Files, NamesFromOutsideStayInside) {
    EXPECT_EQ(Files::Inside("/data", "a/b.png"), "/data/a/b.png");
    for (std::string_view name : std::initializer_list<std::string_view>{"", "/etc/passwd", "..", "a/../../b", "./a", "a/",
                                                                         "a\\b", std::string_view("a\0b", 3)})
        EXPECT_FALSE(Files::Inside("/data", name)) << name;
}

TEST(Encoding, GzipHasACap) {
    for (const std::string& text : {std::string(), std::string("Größe"), std::string(300'000, 'x')})
        EXPECT_EQ(Gunzip(Gzip(text)), text);
    EXPECT_TRUE(Gzip("x").starts_with("\x1f\x8b\x08"));
    EXPECT_EQ(Gunzip(Gzip("one") + Gzip("two")), "onetwo");
    const std::string bomb = Gzip(std::string(10'000'000, '\0'));
    EXPECT_THROW(Gunzip(bomb, 1'000'000), EncodingError);
    EXPECT_THROW(Gunzip(std::string_view(bomb).substr(0, bomb.size() / 2)), EncodingError);
    EXPECT_THROW(Gunzip("no gzip at all"), EncodingError);
    EXPECT_THROW(Gunzip(""), EncodingError);
}

TEST(Encoding, Base64IsStrict) {
    for (auto [bytes, text] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xfb\xff", "+/8="}}) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    for (const char* text : {"Z", "Zg", "Zg=", "Zg==Zg==", "=Zg=", "Zm9v\n", " Zm9", "Zm-_", "===="})
        EXPECT_THROW(FromBase64(text), EncodingError) << text;
}

TEST(Encoding, DigestsAndIds) {
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(RandomId().size(), 32u);
    EXPECT_NE(RandomId(), RandomId());
}

TEST(Secrets, OpenOnlyForTheirPurposeAndUnchanged) {
    std::string sealed = Secrets::Seal("account", "token");
    EXPECT_NE(sealed, Secrets::Seal("account", "token"));
    EXPECT_EQ(Secrets::Open("account", sealed), "token");
    EXPECT_FALSE(Secrets::Open("other", sealed));
    EXPECT_FALSE(Secrets::Open("account", "token"));
    sealed[20] = sealed[20] == 'A' ? 'B' : 'A';
    EXPECT_FALSE(Secrets::Open("account", sealed));
    auto key = std::filesystem::status(Files::PersistentFolder() + "/secrets.key").permissions();
    EXPECT_EQ(key, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

}  // namespace
