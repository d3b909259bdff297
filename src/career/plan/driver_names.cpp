/*
 * Makes one driver for each name, in the order of the names, and gives him an avatar and a frame
 * by his position in the list.
 */
#include "career/progression/driver_constants.h"
#include "cars/catalogue/profile_avatars.h"
#include "engine/assets/recipe.h"

// Names for rivals. They get the avatars and frames in turn, but none of a boss.
class DriverNames : public Recipe {
public:
    List<std::string> names;

protected:
    Ref<Object> Make() override {
        // A copy, because the bosses' avatars are erased from it and the shared list must keep
        // them. The frames are only read, so a reference is enough.
        auto avatars = AllUserProfileAvatars_SO::Instance()->items;
        std::erase_if(avatars, [](const auto& avatar) { return avatar->category == AvatarCategories::Boss; });
        const auto& frames = AllUserProfileAvatarFrames_SO::Instance()->items;
        auto drivers = New<DriverConstants_SO>();
        for (int i = 0; i < names.Count(); ++i) drivers->list.push_back({names[i], InTurn(avatars, i), InTurn(frames, i)});
        return drivers;
    }

private:
    template <class Part>
    static Ref<Part> InTurn(const List<Ref<Part>>& parts, int turn) {
        // Starts again when the parts run out: of five parts, turn 7 gets number 2. Without any
        // parts the driver gets null.
        return parts.empty() ? nullptr : parts[turn % parts.Count()];
    }
};
DESCRIBE(DriverNames) { FIELD(names); }
