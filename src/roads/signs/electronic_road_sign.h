#pragma once

#include "roads/signs/sign_face.h"

// A board of three lines of eight letters. A longer message is shown screen after screen; "|" ends a line.
class ElectronicRoadSignScript : public ElectronicSign {
public:
    static constexpr int kRows = 3, kColumns = 8;

    float screenDisplayTime = 5;       // s
    float delayBetweenScreens = 0.5f;  // s of darkness
    std::string bakedMessage;

    const std::string& MessageText() const { return messageText; }
    void SetMessageText(const std::string& text);
    bool IsAnimated() const { return lines.Count() > kRows; }

    // Capitals, in lines that are filled up with spaces so that their words stand in the middle.
    static List<std::string> ParseText(std::string_view text);
    static SignKind& Shared();
    static void ResetSharedCaches() { Shared().ResetSharedCaches(); }

    void Update();

private:
    SignKind& Kind() const override { return Shared(); }
    void Apply() override;
    std::string LettersOfScreen() const;

    std::string messageText = "WARNING ZOMBIES AHEAD!";
    List<std::string> lines;
    int screen = 0;
    float timer = 0;
    bool blanked = false;
};
