// Covers the screen while a video is fetched and shown. Whether it was watched is not its business: the service calls back.
#pragma once

#include "foundation/currency/analytic_item.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class RewardedLoadingPopUpData : public Object {
public:
    RewardedLoadingPopUpData(AnalyticItemRecord record, Handler<> watched)
        : analyticItemRecord(std::move(record)), onSuccessCallback(std::move(watched)) {}

    AnalyticItemRecord analyticItemRecord;
    Handler<> onSuccessCallback;
};

class RewardedLoadingPopUp : public PopUpOf<RewardedLoadingPopUpData> {
public:
    static constexpr double TimeoutSeconds = 15;  // of real time

    Ref<SceneObject> loadingAnimation;
    Ref<SceneObject> infoText, closeButton;  // appear when there is no video

    void FirstInit() override;
    void OnDestroyInit() override;

private:
    void OnRewardedReady();
    void OnRewardedLoadFailed(std::string) { ShowUnavailable("failed"); }
    void OnRewardedDismiss() { StartRoutine(CloseSoon()); }
    Routine TimeoutRoutine();
    Routine CloseSoon();
    void ShowUnavailable(const std::string& reason);

    bool isRewardedVideoReady = false;
    double requestedAt = 0;  // s of real time
    Subscriptions subscriptions{this};
};
