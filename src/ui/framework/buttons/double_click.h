// A double click buys once, also when its second half lands on another price: the next level, a pack in a window just opened.
#pragma once

class DoubleClick {
public:
    static constexpr double kSeconds = 0.3;
    static constexpr int kFrames = 2;  // that going down and up again takes at least, however long they are

    // For each button that is about to take a price. Notes the moment, unless it answers true.
    static bool IsSecondHalf();
    static void NoteFirstHalf();  // for a screen that has a price where the button was that opened it
};
