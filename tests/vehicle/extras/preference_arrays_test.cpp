/*
 * Checks how arrays and small values are laid out in the preferences, and that damaged entries are
 * refused. StoredFormOf writes through the class, reads back and returns the raw text;
 * ComplaintAbout goes the other way, planting raw text and returning the message it causes. Both
 * use the key k, so each call overwrites the last.
 */
#include "vehicle/extras/preference_arrays.h"

#include "engine/storage/encoding.h"
#include "engine/storage/preferences.h"
#include "support/engine_test.h"

namespace {

using Arrays = Torvex_PreferenceArrays;
using namespace std::string_literals;

template <class T>
std::string StoredFormOf(const std::vector<T>& values) {
    EXPECT_TRUE(Arrays::SetArray("k", values));
    EXPECT_EQ(Arrays::GetArray<T>("k"), values);
    return Preferences::GetText("k");
}

template <class T>
std::string ComplaintAbout(const std::string& stored) {
    LogCapture log;
    Preferences::SetText("k", stored);
    EXPECT_TRUE(Arrays::GetArray<T>("k").empty());
    // at throws if nothing was logged, so a silent refusal fails the test.
    return log.messages.at(0);
}

TEST(PreferenceArrays, HaveTheirStoredForms) {
    // A type byte comes first, then four bytes for each number, lowest first. The s suffix keeps
    // the zero bytes in the literal.
    EXPECT_EQ(StoredFormOf<int>({1, -2}), ToBase64("\1\1\0\0\0\xFE\xFF\xFF\xFF"s));
    EXPECT_EQ(StoredFormOf<int>({}), ToBase64("\1"));
    // After the count of 9 come the bits, lowest first: values 0 and 2 make 1 + 4 = 5, and the
    // ninth starts a new byte.
    EXPECT_EQ(StoredFormOf<bool>({1, 0, 1, 0, 0, 0, 0, 0, 1}), ToBase64("\2\x09\0\0\0\5\1"s));
    // Lengths count characters, not bytes, so a separator inside a text does no harm.
    EXPECT_EQ(StoredFormOf<std::string>({"ä|", ""}), ToBase64("\3\2\0"s) + "|ä|");
    EXPECT_EQ(FromBase64(StoredFormOf<Color>({Color::White()})).size(), 17u);

    Arrays::SetVector2("k", {1, 2});
    EXPECT_THAT(Arrays::GetFloatArray("k"), testing::ElementsAre(1, 2));
    EXPECT_THAT(Arrays::GetIntArray("absent", 7, 2), testing::ElementsAre(7, 7));
    // The default is for absent keys; two floats are too few for a colour and give Clear.
    EXPECT_EQ(Arrays::Get<Color>("k", Color::White()), Color::Clear());
    EXPECT_EQ(Arrays::Get("absent", Vector3::Up()), Vector3::Up());
    Arrays::SetLong("k", -2);
    EXPECT_EQ(Arrays::GetLong("k"), -2);
    // Without its upper half the number is read from the lower one, without a sign.
    Preferences::Delete("k_highBits");
    EXPECT_EQ(Arrays::GetLong("k"), 0xFFFFFFFE);
}

TEST(PreferenceArrays, RefuseWhatIsDamaged) {
    const std::string corrupt = "Corrupt preference file for k";
    EXPECT_EQ(ComplaintAbout<int>("no Base64!"), corrupt);
    EXPECT_EQ(ComplaintAbout<int>(ToBase64("\1abc")), corrupt);
    // The count promises over two thousand million bits, and none follow.
    EXPECT_EQ(ComplaintAbout<bool>(ToBase64("\2\xFF\xFF\xFF\x7F")), corrupt);
    EXPECT_EQ(ComplaintAbout<std::string>(ToBase64("\3\5") + "|abc"), corrupt);
    EXPECT_EQ(ComplaintAbout<float>(ToBase64("\1abcd")), "k is not a Float array");
    LogCapture log;
    // A length has to fit into one byte, so 255 is the longest.
    EXPECT_FALSE(Arrays::SetArray<std::string>("k", {std::string(256, 'x')}));
}

}  // namespace
