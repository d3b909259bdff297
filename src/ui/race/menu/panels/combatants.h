// Who races whom: the player and his car against the race's named rival. The results show the same.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/garage_store/upgrade/car_info.h"
#include "ui/race/menu/race_category_ui_component.h"

class Boss_Driver_SO;
class Driver_SO;
class UserProfileAvatarUI;

class SpeechBubbleUI : public Component {
public:
    Ref<Label> messageText;

    void Show(const std::string& message);  // an empty one hides it
    void Hide() { object->SetActive(false); }
};

// One side. Everything but its car may be empty.
class RaceCombatantInfoUI : public ElementBase {
public:
    CarInfoBaseUI carInfo;
    Ref<UserProfileAvatarUI> avatarUI;
    Ref<Label> driverNameText;
    Ref<Graphic> backgroundImage;   // a boss has his chapter's colour
    Ref<SceneObject> checkImageGo;  // marks a boss
    Ref<SceneObject> teamLeaderGo;  // marks the chapter's last one
    Ref<SceneObject> eliminatedGo;
    Ref<SpeechBubbleUI> speechBubble;

    void InitAsPlayer(const Ref<CarDatabase_SO>& car, const Ref<Sprite>& avatarOverride);
    void Init(const Ref<Driver_SO>& driver, const Ref<CarDatabase_SO>& car, Color bossColor, bool isLeader);
    void SetDriverName(std::string name);
    void SetBossVisuals(std::optional<Color> bossColor, bool isLeader);  // no colour: he is no boss
    void SetEliminated(bool eliminated);
    void SetSpeech(const std::string& message);
    void SetCarImageOverride(const Ref<Sprite>& sprite) { carInfo.SetCarImageOverride(sprite); }

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Fill(std::string driverName, const Ref<CarDatabase_SO>& car, std::optional<Color> bossColor, bool isLeader);

    bool hasAvatar = false;  // only then may he speak
    std::optional<Color> authoredBgColor;
};

class BeforeRaceCombatantsUI : public RaceCategoryUIComponent {
public:
    Ref<RaceCombatantInfoUI> playerSide, opponentSide;
    Ref<SceneObject> vsGo, playerWinEffectGo;  // may be empty
    Ref<Sprite> tutorialFirstRacePlayerAvatar;

    Ref<CarDatabase_SO> PlayerCar, OpponentCar;  // as they are shown

    void Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    // For the results.
    void InitWithRace(const Ref<Race_SO_Base>& played);  // with the car that the rival really drove
    bool HasDefeatedOpponent() const;
    void SetPlayerWinEffect(bool won);
    void SetEliminated(bool player, bool opponent);
    void SetOpponentResultSpeech(bool playerWon);
    void SetOpponentCarImageOverride(const Ref<Sprite>& sprite);

private:
    void Refresh();
    void SetPlayerSide();
    void SetOpponentSide();
    Ref<CarDatabase_SO> ResolveRacingCar(int opponentIndex, const Ref<CarDatabase_SO>& authored) const;
    void OnActiveCarChangedForRace(Ref<CarDatabase_SO>);

    bool showSpawnedOpponent = false;
    Ref<Boss_Driver_SO> opponentBoss;
    Subscriptions subscriptions{this};
};
