// The program as a whole: its scenes, its clock, the player's consent. The numbers stand in saves and content.
#pragma once

enum class SceneNames {
    Main_Menu = 0,
    Map_3D = 1,
    Store = 2,
    LasVegas_Day = 3,
    FirstScene = 7,
    Garage = 8,
    Map_3D_Additive = 9,
    CarShowRoom = 12,
    Racing_Base = 13,
    CarUnlockScene = 14,
    StoreCarListScene = 15,
    EmptyPlaneScene = 500,
    Dummy = 1000,
    SplashScreen = 10000
};

enum class ConsentState { Unknown, Approved, NotApproved };
enum class ConsentEUState { Unknown, EU, NonEU };

enum class UnbiasedTimerStatus { NOT_STARTED, IN_PROG, COMPLETED_NOT_SHOWN, USER_HAS_SEEN };
enum class TimeUnit { Milliseconds, Seconds, Minutes, Hours, Days };
enum class WeekDays { MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY, SUNDAY };

enum class OrvanEventFunction { Disable };  // moments of a component at which others can have something done
