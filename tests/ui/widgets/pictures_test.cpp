// Pictures that change or come from the web, and links in texts.
#include "engine/app/program.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/text/words.h"
#include "engine/ui/interface.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/sprite.h"
#include "foundation/helpers/remote_image_loader.h"
#include "support/local_server.h"
#include "ui/framework/pictures/sprite_flipbook.h"
#include "ui/framework/pictures/sprite_ui_from_url.h"
#include "ui/framework/texts/text_click_controller.h"

namespace {

// Sixty frames with the time scale at 0 still bring about eight turns, one in every seven or eight
// frames, so the book does not run on scaled time. With the canvas off it must stand still.
TEST_F(InterfaceTest, AFlipBookTurnsInAPauseButNotUnseen) {
    const auto picture = Place<Picture>({0, 0, 50, 50});
    const auto book = picture->object->Add<UISpriteFlipbook>();
    book->image = picture;
    book->frames = {New<Sprite>(), New<Sprite>(), New<Sprite>()};
    // Finds the sprite by identity and gives its index. One that is not among the frames would
    // give 3, one past the last index.
    const auto shown = [&] { return std::ranges::find(book->frames, picture->GetSprite()) - book->frames.begin(); };
    Time::SetScale(0);
    RunFrames();
    int turns = 0;
    for (int frame = 0; frame < 60; ++frame) {
        const auto before = shown();
        RunFrames();
        // Frames without a change are passed over, so that a turn is counted once and must lead to
        // the very next sprite, with 2 going on to 0.
        if (shown() == before) continue;
        EXPECT_EQ(shown(), (before + 1) % 3);
        ++turns;
    }
    // The scale goes back to 1 before the canvas is switched off, so that a still picture below
    // can't be put down to the pause.
    Time::SetScale(1);
    EXPECT_NEAR(turns, 8, 1);

    canvas->SetEnabled(false);
    const auto last = shown();
    RunFrames(10);
    EXPECT_EQ(shown(), last);
}

TEST_F(InterfaceTest, OfPicturesFromTheWebOnlyTheLastOneAskedForIsShown) {
    const LocalWebServer server([](const std::string& request) {
        // The width tells the pictures apart: 8 for a path with /wide, 2 for another.
        const std::vector<uint8_t> png = Image(Contains(request, "/wide") ? 8 : 2, 2).ToPng();
        return "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + std::string(png.begin(), png.end());
    });
    const auto picture = Place<Picture>({0, 0, 50, 50});
    const auto loader = picture->object->Add<SpriteUIFromURL>();
    loader->image = picture;
    const auto fetch = [&](const std::string& path, const std::function<void()>& meanwhile) {
        const std::string file = RemoteImageLoader::GetCacheFilePath(server.Address(path));
        // Without its cached file the picture has to come from the server, which leaves time for
        // what happens in between.
        Files::Delete(file);
        loader->Init(server.Address(path));
        meanwhile();
        // Waits until the file has been readable in 100 rounds, so that the loader has frames left
        // to show it; 5000 rounds are the limit if it doesn't come.
        for (int i = 0, after = 0; after < 100 && i < 5000; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            RunFrames();
            after += Files::Read(file).has_value();
        }
    };

    fetch("/wide.png", [&] { EXPECT_FALSE(picture->IsShown()); });
    ASSERT_TRUE(picture->IsShown());
    EXPECT_EQ(picture->GetTexture()->Width(), 8);

    // The wide picture lies in the cache since the first fetch and is shown while the narrow one
    // is still on its way. The late arrival must not replace it.
    fetch("/narrow.png", [&] { loader->Init(server.Address("/wide.png")); });
    ASSERT_TRUE(picture->IsShown());
    EXPECT_EQ(picture->GetTexture()->Width(), 8) << "the one from the cache came first, and stays";

    fetch("/narrow.png", [&] { loader->Release(); });
    EXPECT_FALSE(picture->IsShown());
    // The loader goes while its download is running; the rounds that follow would show a callback
    // that still reaches for it.
    fetch("/narrow.png", [&] { DestroyNow(picture->object); });
}

TEST_F(InterfaceTest, AClickOnALinkOpensItsAddress) {
    const auto label = Place<Label>({100, 100, 600, 40});
    label->SetText(R"(Read <link="terms">the terms</link> or <link="other">this</link>)");
    label->raycastTarget = true;
    const auto links = label->object->Add<TextClickController>();
    links->targetText = label;
    links->urlById["terms"] = "https://example.com/terms";
    RunFrames();
    const Rect area = label->Place().GetRect();
    // A new entry with the address adds one piece to the split log, so the difference before and
    // after a tap counts the openings.
    const auto opened = [] { return Split(Files::Read(Program::DataFolder() + "/services.log").value_or(""), "/terms").size(); };
    // Letters count without the tags: 1 lies in "Read", 10 in "the terms" and 19 in "this", whose
    // id has no address.
    for (const auto [letter, opens] : {std::pair{1, 0u}, {10, 1u}, {19, 0u}}) {
        const size_t before = opened();
        Tap(Vector2{102 - area.x, 100 - area.y} + label->PlaceOf(letter));
        EXPECT_EQ(opened() - before, opens) << letter;
    }
}

}  // namespace
