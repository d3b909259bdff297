/*
 * Photographs the garage each time the result screen opens, and shows, saves and shares the
 * picture. TakePhoto starts a routine that waits for the screen, renders the main camera's view
 * again at a larger size if needed, and stamps the logo on it. The finished pixels go to a texture
 * for display and sharing, and then to the gallery as a PNG. Closing the screen stops the routine
 * and drops the texture and the shared file.
 */
#include "ui/garage_store/photo/photo_mode.h"

#include "engine/render/camera.h"
#include "engine/render/drawing.h"
#include "engine/render/image.h"
#include "engine/render/texture.h"
#include "engine/routines/jobs.h"
#include "engine/services/photo_gallery.h"
#include "engine/storage/files.h"
#include "engine/text/format.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/views/view.h"
#include "foundation/events/common.h"
#include "foundation/helpers/in_game_notification.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/snapshot_helper.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_type.h"

DESCRIBE(CaptureScreenShot) {
    FIELD(photoModeCamera);
    FIELD(resultImage);
    FIELD(gameLogo);
    FIELD(xMargin);
    FIELD(yMargin);
    FIELD(savedText).MayBeEmpty();
}
DESCRIBE(PhotoModeSubViewManager) {}
DESCRIBE(PhotoModeResultSubViewManager) {
    FIELD(captureScreenShot);
    Operation("Share", &Self::Share);
}

namespace {

void Notify(InGameNotification::Type type, std::string_view key) {
    Quenbrel::Common::EventManager::ShowInGameNotification(
        New<InGameNotification>(type, LocalizationHelper::GetTranslation("ATTENTION"), LocalizationHelper::GetTranslation(key)));
}

void NotifyOfFailure(const std::exception& error) {
    LogWarning(std::string("The photo was not written: ") + error.what());
    Notify(InGameNotification::Type::Error, "PHOTO/NOT_SAVED");
}

}  // namespace

void PhotoModeResultSubViewManager::OnEnableInit() {
    DecalSubViewManager::OnEnableInit();
    captureScreenShot->TakePhoto();
}

void PhotoModeResultSubViewManager::OnDisableInit() {
    DecalSubViewManager::OnDisableInit();
    captureScreenShot->OnDisableInit();
}

void CaptureScreenShot::TakePhoto() {
    if (savedText) savedText->SetText(LocalizationHelper::GetTranslation("PHOTO/DEVELOPING"));
    // The picture stays hidden until the new one is ready.
    resultImage->SetEnabled(false);
    StartRoutine(TakeScreenShot());
}

void CaptureScreenShot::OnDisableInit() {
    // Comes first, or a shot that is still waiting could switch the picture on again after it has
    // been cleared.
    StopAllRoutines();
    resultTexture = nullptr;
    resultImage->SetEnabled(false);
    resultImage->SetSprite(nullptr);
    // The exchange empties the path, so closing twice deletes the file once.
    if (!path.empty()) Files::Delete(std::exchange(path, {}));
}

Routine CaptureScreenShot::TakeScreenShot() {
    // Drawing it takes a while, so its screen comes first.
    const Ref<View> screen = GetInParents<View>();
    while (screen && screen->GetVisibility() != Visibility::Visible) co_await NextFrame();
    co_await NextFrame();
    // Waits for at least one end of frame, and for more while there is no main camera, because
    // RenderPicture uses it without a check.
    do co_await EndOfFrame();
    while (!Camera::Main());  // that is off while the window is minimised
    Image picture = RenderPicture();
    // At a width of 1920 the logo becomes 362 pixels wide.
    AddWaterMark(picture, CreateReadableLogo(RoundToInt(static_cast<float>(picture.width) * kLogoShare)), xMargin, yMargin);
    resultTexture = New<Texture>(picture);
    resultImage->SetTexture(resultTexture);
    resultImage->SetEnabled(true);
    if (savedText) savedText->SetText("");
    // Moves the pixels away, so it has to follow the making of the texture. It is not awaited, and
    // the picture is already on screen while it is being saved.
    SaveScreenshot(std::move(picture));
}

Image CaptureScreenShot::RenderPicture() const {
    const Camera& main = *Camera::Main();
    // Works on a copy, so the pose, field of view and effects set here never reach the template.
    const Ref<Camera> camera = Clone(photoModeCamera, nullptr);
    camera->transform->SetPose(main.transform->Position(), main.transform->Rotation());
    camera->fieldOfView = main.fieldOfView;
    camera->postEffects = GlobalVariablesHolder_SO::Instance()->ActiveSettingsType()->usePostProcessingVolume;
    const Vector2 screen = main.TargetSize();
    const int width = std::max(static_cast<int>(screen.x), kLeastWidth);
    // Multiplies before it divides, as 720 / 1280 alone would be 0 in whole numbers. A view of
    // 1280 by 720 becomes 1920 by 1080, and one of 2560 by 1440 keeps its size.
    const int height = width * static_cast<int>(screen.y) / static_cast<int>(screen.x);
    const auto target = New<RenderTarget>(width, height, RenderTarget::Options{.samples = SnapshotHelper::MSAACount()});
    camera->Render(*target);
    Destroy(camera->object);
    target->Resolve();
    Image picture = target->Read();
    // Every fourth byte is alpha. It is made opaque so that nothing the camera left transparent
    // shows through in the picture or the PNG.
    for (size_t alpha = 3; alpha < picture.pixels.size(); alpha += 4) picture.pixels[alpha] = 255;
    return picture;
}

Image CaptureScreenShot::CreateReadableLogo(int width) const {
    Texture& logo = *gameLogo->texture;
    // Keeps the logo's proportions: 724 by 200 at a width of 362 gives a height of 100. A very
    // flat logo still gets one row.
    const int height = std::max(RoundToInt(static_cast<double>(width) * logo.Height() / logo.Width()), 1);
    const auto scaled = New<RenderTarget>(width, height, RenderTarget::Options{.depth = false});
    Drawing::Copy(logo, *scaled);
    return scaled->Read();
}

void CaptureScreenShot::AddWaterMark(Image& picture, const Image& logo, int x, int y) {
    // The bounds cut off whatever lies outside the picture. With x at -10 the columns start at 10,
    // and with x at 1800 in a width of 1920 they end before 120.
    for (int row = std::max(-y, 0); row < std::min(logo.height, picture.height - y); ++row)
        for (int column = std::max(-x, 0); column < std::min(logo.width, picture.width - x); ++column) {
            const Color ink = logo.ColorAt(column, row);
            // The logo's alpha is only the weight of the blend. Its colour goes in as opaque, so
            // an opaque picture stays opaque under a half transparent edge.
            picture.SetColor(x + column, y + row, Lerp(picture.ColorAt(x + column, y + row), ink.WithAlpha(1), ink.a));
        }
}

Task<> CaptureScreenShot::SaveScreenshot(Image picture) {
    // The encoding is slow, so it runs in the background on pixels that it owns.
    const std::vector<uint8_t> png = co_await InBackground([picture = std::move(picture)] { return picture.ToPng(); });
    try {
        const GalleryPermission permission = co_await PhotoGallery::Get().RequestPermission();
        LogInfo(Format("Permission result: {0}", permission));
        LogInfo(Format("SaveScreenshot => permission: {0}", permission));
        // Without permission only the gallery copy is given up. The picture stays on screen and
        // can still be shared.
        if (permission != GalleryPermission::Granted) {
            Notify(InGameNotification::Type::Warning, "PHOTO/NOT_SAVED");
            co_return;
        }
        const std::string file = PhotoGallery::Get().Save("Skarvolt", "Skarvolt_ScrSht.png", std::string(png.begin(), png.end()));
        if (savedText) savedText->SetText(file);
        Notify(InGameNotification::Type::Info, "SAVED_TO_PHOTOS");
    } catch (const std::runtime_error& error) {
        NotifyOfFailure(error);
    }
}

// There is no texture before the photo is finished or after the screen has closed, and the tap
// then does nothing.
void CaptureScreenShot::ShareImage() {
    if (resultTexture) Share();
}

Task<> CaptureScreenShot::Share() {
    try {
        // Set before the file is written, so that OnDisableInit also removes one whose writing or
        // sharing failed.
        path = Files::TemporaryFolder() + "/shared_image.png";
        SnapshotHelper::SaveTextureToFile(*resultTexture, path);
        const ShareSheet::Outcome outcome = co_await ShareSheet::Get().Share(path);
        LogInfo(Format("Share result: {0}, selected app: {1}", outcome.result, outcome.target));
        if (outcome.result == ShareResult::Shared) Notify(InGameNotification::Type::Info, "PHOTO/SHARED");
    } catch (const std::runtime_error& error) {
        NotifyOfFailure(error);
    }
}
