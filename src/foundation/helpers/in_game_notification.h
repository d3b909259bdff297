#pragma once

#include "engine/assets/asset.h"

class Sprite;

// A short notice over the menus. It is shown by EventManager::ShowInGameNotification.
class InGameNotification : public Object {
public:
    enum class Type { Info, Warning, Error };

    InGameNotification(Type type, std::string title, std::string message);  // with the usual icon of its type
    InGameNotification(Type type, Ref<Sprite> icon, std::string title, std::string message);

    Type type;
    Ref<Sprite> IconSprite;
    std::string Title, Message;
};

// How a notice about other players looks.
struct MultiplayerInGameNotification {
    enum class NotificationType {
        FriendRequestSent,
        FriendRequestAccepted,
        FriendRequestReceived,
        AlreadyFriends,
        AlreadySentFriendRequest,
        RaceRequestSent,
        RaceRequestAccepted,
        RaceRequestReceived,
        RaceRequestDeclined,
        FriendRemoved,
        RaceRequestDeclinedBySender,
        FriendIsOffline,
        AnErrorOccurred,
        RaceRequestWaitAMoment,
        RemoteRewardReceived,
        ClanInviteReceived,
        ClanJoinRequestReceived
    };
    Ref<Sprite> iconSprite;
    std::string titleLocalizeKey, descLocalizeKey;

    void Show(const List<std::pair<std::string, std::string>>& parameters) const;  // that its message names
};
