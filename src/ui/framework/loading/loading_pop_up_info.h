// The picture and the message of a loading screen. Each one shows the next picture, which the one before it has loaded.
#pragma once

#include "ui/framework/core/element_base.h"

class AssetLoad;
class Label;
class Picture;

class LoadingPopupInfo : public ElementBase {
public:
    Ref<Picture> backgroundImage;  // stays off while its picture is not there
    Ref<Label> messageText;
    List<std::string> tipKeys;  // one of these is the message, in turn
    int activeImageIndex = -1;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void SetInfoValues(std::string message);

private:
    static void LoadNext();

    [[clang::no_destroy]] static inline Ref<AssetLoad> next;
    static inline int imageIndex = 0;  // of all that were taken
};
