// Saved progress, read into and written from live objects.
#include <random>

#include "support/engine_test.h"

namespace {

enum class Stage { Locked, Open, Done };
DESCRIBE_ENUM(Stage, Locked, Open, Done);

struct Item : Object {
    std::string id;
    int level = 0;
    bool dynamic = false;
    bool IsDefault() const { return level == 0; }
    std::string ID() const { return id; }
};
DESCRIBE(Item) {
    Field("id", &Item::id).Saved();
    Field("level", &Item::level).Saved("l");
    Field("dynamic", &Item::dynamic).Saved("d");
    OmittedWhile(&Item::IsDefault);
    MatchedBy("id", &Item::ID, "d");
}

struct Price : Object {
    int kind = 0;
    virtual int Amount() const = 0;
};
struct Cash : Price {
    int amount = 0;
    int Amount() const override { return amount; }
};
struct Gold : Cash {
    Gold() { kind = 1; }
};
DESCRIBE(Price) { Field("kind", &Price::kind).Saved("l").AlwaysSaved(); }
DESCRIBE(Cash) { Field("amount", &Cash::amount).Saved("a"); }
DESCRIBE(Gold) {}
[[maybe_unused]] const Kinds& prices = Kinds::Of<Price>().By({"l"}).Add<Cash>({0}).Add<Gold>({1});

struct Progress : Object {
    List<Ref<Item>> items;
    List<int> added, replaced;
    OrderedMap<Stage, float> best;
    Ref<Item> favourite;
    Ref<Price> price;
    float volume = 1;
    int notSaved = 7;
};
DESCRIBE(Progress) {
    Field("items", &Progress::items).Saved("it");
    Field("added", &Progress::added).Saved("ad");
    Field("replaced", &Progress::replaced).Saved("re").ReplaceOnRead();
    Field("best", &Progress::best).Saved("be");
    Field("favourite", &Progress::favourite).Saved("fa");
    Field("price", &Progress::price).Saved("pr");
    Field("volume", &Progress::volume).Saved("vo").Default(1);
    Field("notSaved", &Progress::notSaved);
}

Ref<Item> MakeItem(std::string id, int level = 0) {
    Ref<Item> item = New<Item>();
    item->id = std::move(id);
    item->level = level;
    return item;
}

Ref<Progress> Catalogue() {
    Ref<Progress> progress = New<Progress>();
    for (const char* id : {"a", "b", "c"}) progress->items.push_back(MakeItem(id));
    return progress;
}

void Load(Progress& progress, std::string_view text) { FromJson(progress, Json::Parse(text), Dialect::Save); }

TEST(Save, HoldsOnlyWhatDiffers) {
    Ref<Progress> progress = Catalogue();
    progress->items[1]->level = 2;
    progress->best[Stage::Done] = 0.1f;
    progress->price = New<Gold>();
    progress->favourite = progress->items[0];
    EXPECT_EQ(ToJson(*progress, Dialect::Save), R"({"it":[{"id":"b","l":2}],"ad":[],"re":[],"be":{"2":0.1},"pr":{"l":1}})");
}

TEST(Save, FillsTheObjectsThatAreThere) {
    Ref<Progress> progress = Catalogue();
    progress->added = {1};
    progress->replaced = {1};
    progress->best[Stage::Open] = 3;
    Ref<Item> second = progress->items[1];
    Load(*progress, R"({"it":[{"id":"b","l":5},{"id":"gone","l":1},{"id":"new","l":3,"d":true}],"ad":[2],"re":[2],)"
                    R"("be":{"Done":4,"0":5},"pr":{"l":1,"a":30},"unknown":[{}]})");
    EXPECT_EQ(second->level, 5);
    ASSERT_EQ(progress->items.Count(), 4);
    EXPECT_EQ(progress->items[3]->id, "new");
    EXPECT_EQ(progress->added, (List<int>{1, 2}));
    EXPECT_EQ(progress->replaced, (List<int>{2}));
    EXPECT_EQ(progress->best.Count(), 3);
    EXPECT_TRUE(progress->price.As<Gold>());
    EXPECT_EQ(progress->price->Amount(), 30);
    Load(*progress, R"({"":9})");
    EXPECT_EQ(progress->notSaved, 7);
}

TEST(Save, AKindThatIsLeftOutIsTheFirst) {
    Ref<Progress> progress = Catalogue();
    progress->price = nullptr;
    Load(*progress, R"({"pr":{}})");
    EXPECT_TRUE(progress->price.As<Cash>());
}

TEST(Save, AnUnknownKindFailsAndNamesItsPlace) {
    Ref<Progress> progress = Catalogue();
    for (auto [text, message] : {std::pair{R"({"pr":{"l":9}})", "\"price\": Price has no kind 9"},
                                 {R"({"vo":"loud"})", "\"volume\": a number was expected, not a text"}}) {
        try {
            Load(*progress, text);
            ADD_FAILURE() << text;
        } catch (const JsonError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}

TEST(Save, DamagedDocumentsLeaveTheObjectsUsable) {
    Ref<Progress> progress = Catalogue();
    for (Ref<Item>& item : progress->items) item->level = 3;
    progress->best[Stage::Open] = 1.5f;
    progress->price = New<Cash>();
    const std::string whole = ToJson(*progress, Dialect::Save);
    std::minstd_rand random(1);
    for (int i = 0; i < 10'000; ++i) {
        std::string text = whole;
        for (size_t cuts = random() % 4 + 1; cuts > 0 && !text.empty(); --cuts) {
            size_t at = random() % text.size();
            switch (random() % 4) {
                case 0: text[at] = static_cast<char>(random()); break;
                case 1: text.erase(at, random() % 8); break;
                case 2: text.insert(at, text.substr(random() % text.size(), random() % 12)); break;
                default: text[at] = "{}[]:,\"0-eld"[random() % 12];
            }
        }
        try {
            Load(*progress, text);
        } catch (const JsonError&) {
        }
        if (progress->added.size() > 100) progress->added.clear();
    }
    EXPECT_NO_THROW(ToJson(*progress, Dialect::Save));
    EXPECT_EQ(Clone(progress)->items.Count(), progress->items.Count());
}

TEST(Copies, OwnPlainThingsOnceAndAssetsNever) {
    Ref<Progress> progress = Catalogue();
    progress->favourite = progress->items[2];
    Ref<Progress> copy = Clone(progress);
    EXPECT_NE(copy->items[2], progress->items[2]);
    EXPECT_EQ(copy->favourite, copy->items[2]);
}

struct Link : Object {
    Ref<Link> next;
};
DESCRIBE(Link) { Field("next", &Link::next); }

TEST(Sweep, EndsCirclesThatNobodyHolds) {
    Lifetimes::SweepCycles();
    Ref<Link> held = New<Link>();
    held->next = New<Link>();
    held->next->next = held;
    Ref<Link> lost = New<Link>();
    lost->next = New<Link>();
    lost->next->next = lost;
    lost = nullptr;
    EXPECT_EQ(Lifetimes::SweepCycles(), 2u);
    EXPECT_TRUE(held->next->next == held);
}

TEST(Sweep, LeavesOutWhatWasEndedByHand) {
    Lifetimes::SweepCycles();
    Ref<Link> ended = New<Link>();
    Lifetimes::End(ended.Get());
    EXPECT_FALSE(ended);
    Lifetimes::ReturnMemory();
    EXPECT_EQ(Lifetimes::SweepCycles(), 0u);
}

}  // namespace
