// The pop-ups that come of themselves when another part of the game tells of something: a video is wanted, rewards are due, a
// download runs, an error has happened.
#pragma once

class ServicePopUps {
public:
    static void Listen();
    static void StopListening();
};
