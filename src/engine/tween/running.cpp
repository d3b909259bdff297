#include "engine/tween/running.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "engine/time/clock.h"

namespace {

// Never destroyed: tweens in static variables end after everything else.
struct Lists {
    std::vector<Tween*> all;
    std::vector<Ref<Tween>> moving;
    std::vector<Ref<Tween>> over, released;  // kept for their memory
};
Lists& The() {
    static auto& lists = *new Lists;
    return lists;
}

const Loop::Part normalStep(Phase::Animation, [] { Tweens::Step(false); });
const Loop::Part lateStep(Phase::Cameras, [] { Tweens::Step(true); }, -1000);

}  // namespace

void Tweens::Register(Tween& tween) {
    tween.slot = The().all.size();
    The().all.push_back(&tween);
}

void Tweens::Unregister(Tween& tween) {
    auto& all = The().all;
    all.back()->slot = tween.slot;
    all[tween.slot] = all.back();
    all.pop_back();
}

void Tweens::List(Tween& tween) { The().moving.push_back(&tween); }
int Tweens::Count() { return static_cast<int>(The().moving.size()); }

void Tweens::ReleaseSoon(Tween& tween) { The().released.push_back(&tween); }

void Tweens::Step(bool late) {
    Lists& lists = The();
    double scaled = Time::Delta(), unscaled = Time::UnscaledDelta();
    // Those that join during the step begin in the next frame.
    for (size_t i = 0, count = lists.moving.size(); i < count; ++i) {
        Ref<Tween> tween = lists.moving[i];
        if (tween->playing && tween->late == late) StepOne(*tween, tween->unscaled ? unscaled : scaled);
    }

    size_t kept = 0;
    for (Ref<Tween>& tween : lists.moving) {
        if (tween->playing) std::swap(lists.moving[kept++], tween);
        else tween->listed = false;
    }
    auto firstOver = lists.moving.begin() + static_cast<ptrdiff_t>(kept);
    lists.over.assign(std::move_iterator(firstOver), std::move_iterator(lists.moving.end()));
    lists.moving.erase(firstOver, lists.moving.end());
    lists.over.clear();
    for (size_t i = 0; i < lists.released.size(); ++i) {
        Ref<Tween> tween = lists.released[i];
        tween->Release();
        tween->OnComplete.Clear(), tween->OnRewind.Clear(), tween->OnKill.Clear();
    }
    lists.released.clear();
}

void Tweens::StepOne(Tween& tween, double delta) {
    if (tween.IsOrphaned()) return tween.Kill();
    if (delta == 0 && (tween.FullDuration() > 0 || tween.delayLeft > 0)) return;
    try {
        tween.Step(delta);
    } catch (const std::exception& error) {
        LogError("A tween" + (tween.target ? " of " + tween.target->DisplayName() : std::string()) + " failed and ends: " + error.what());
        tween.ended = true, tween.playing = false;
        ReleaseSoon(tween);
    }
}

template <class Fits>
std::vector<Ref<Tween>> Tweens::Where(Fits fits) {
    std::vector<Ref<Tween>> found;
    for (Tween* tween : The().all)
        if (!tween->ended && !tween->parent && fits(*tween)) found.push_back(tween);
    std::sort(found.begin(), found.end());  // in the order in which they were made
    return found;
}

std::vector<Ref<Tween>> Tweens::Of(const Ref<Object>& target) {
    if (!target) return {};
    return Where([&](const Tween& tween) {
        auto* component = dynamic_cast<Component*>(tween.target.Get());
        return tween.target == target || (component && component->object == target.Get());
    });
}

std::vector<Ref<Tween>> Tweens::Named(std::string_view id) {
    return Where([&](const Tween& tween) { return !tween.id.empty() && tween.id == id; });
}
