#pragma once

#include "engine/assets/asset.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

// Lets the player see how far an asset is that comes from afar.
class RemoteOperationManager : public SubManager {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnRemoteOperation(Ref<AssetLoad> load);

    Subscriptions subscriptions{this};
};
