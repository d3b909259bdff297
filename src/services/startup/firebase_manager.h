#pragma once

#include "engine/routines/task.h"
#include "foundation/events/subscriptions.h"
#include "foundation/save/variables.h"
#include "services/startup/third_party_manager.h"

struct PushMessage;

// Begins the cloud's side of the game, once. Nobody waits for that: who needs it asks the flag, or listens to the hub.
class FirebaseManager : public ThirdPartyManager {
public:
    Ref<BoolVariable> IsFirebaseInitialized;

    void InitAwake() override;
    void ClearState() { IsFirebaseInitialized->Value = false; }

private:
    Task<> InitFirebase();
    static Task<> FetchInstanceId();
};

// Hears of push messages, and of the token by which they find this device.
class FirebaseNotificationManager : public ThirdPartyManager {
public:
    static inline std::string Token;  // the last one; a secret
    Ref<BoolVariable> isFirebaseInitialized;

    static std::string TokenTail(const std::string& token);  // as much as the log may show

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnFirebaseInitialized();
    void OnTokenReceived(const std::string& token);
    void OnMessageReceived(const PushMessage& message);

    bool isListening = false;
    Subscriptions subscriptions{this};
};
