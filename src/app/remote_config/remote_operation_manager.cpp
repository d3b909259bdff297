#include "app/remote_config/remote_operation_manager.h"

#include "foundation/events/managers.h"
#include "foundation/helpers/addressed_load.h"

DESCRIBE(RemoteOperationManager) {}

void RemoteOperationManager::OnEnableInit() {
    subscriptions.Add(AddressedLoadWrapper::OnRemoteOperation, Bind<&RemoteOperationManager::OnRemoteOperation>(this));
}
void RemoteOperationManager::OnDisableInit() { subscriptions.Clear(); }
void RemoteOperationManager::OnRemoteOperation(Ref<AssetLoad> load) {
    if (!load->IsDone()) Quenbrel::Managers::EventManager::ShowRemoteOperationProgress(load);
}
