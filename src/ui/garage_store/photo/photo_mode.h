// The player photographs his car in the garage.
#pragma once

#include "engine/routines/task.h"
#include "ui/garage_store/decals/decal_views.h"

class Camera;
class Label;
class Picture;
class Sprite;
class Texture;
struct Image;

// Takes what the main camera sees once more, large and with the game's name on it, and puts it into the gallery.
class CaptureScreenShot : public Component {
public:
    static constexpr int kLeastWidth = 1920;          // pixels
    static constexpr float kLogoShare = 0.18854167f;  // of the width

    Ref<Camera> photoModeCamera;  // template
    Ref<Picture> resultImage;
    Ref<Sprite> gameLogo;
    int xMargin = 0, yMargin = 0;  // pixels from the lower left corner to the logo
    Ref<Label> savedText;          // tells where the file is; may be empty

    static void AddWaterMark(Image& picture, const Image& logo, int x, int y);

    void TakePhoto();
    void ShareImage();
    void OnDisableInit();

private:
    Routine TakeScreenShot();
    Image RenderPicture() const;
    Image CreateReadableLogo(int width) const;
    Task<> SaveScreenshot(Image picture);
    Task<> Share();

    Ref<Texture> resultTexture;
    std::string path;  // of the file that was shared
};

class PhotoModeSubViewManager : public DecalSubViewManager {};

// Each time that it is shown, it takes a picture.
class PhotoModeResultSubViewManager : public DecalSubViewManager {
public:
    Ref<CaptureScreenShot> captureScreenShot;

    void Share() { captureScreenShot->ShareImage(); }

    void OnEnableInit() override;
    void OnDisableInit() override;
};
