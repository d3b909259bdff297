// What swings about its place and comes to rest there: punches and shakes.
#include "engine/tween/shorthands.h"

namespace {

class SwingTween : public Tween {
public:
    using Get = std::function<Vector3()>;
    using Set = std::function<void(const Vector3&)>;
    SwingTween(Get get, Set set, Vector3 strength, float seconds, Swing swing, bool shakes)
        : Tween(seconds), get(std::move(get)), set(std::move(set)), strength(strength), swing(swing), shakes(shakes) {
        static uint32_t made = 0;
        seed = ++made;
        ease = Ease::Linear;
        count = std::max(2, static_cast<int>(static_cast<float>(swing.vibrato) * seconds));
    }

protected:
    void Capture() override { place = get(); }
    void Place(Movement&, double, double point, bool) override {
        float at = Eased(PartAt(point)) * static_cast<float>(count), turn = std::floor(at), part = at - turn;
        part = part * part * (3 - 2 * part);
        int from = static_cast<int>(turn);
        set(place + LerpUnclamped(TurningPoint(from), TurningPoint(from + 1), part));
    }
    void Release() override { get = nullptr, set = nullptr; }

private:
    Vector3 TurningPoint(int number) const {
        if (number <= 0 || number >= count) return {};
        float left = 1 - static_cast<float>(number - 1) / static_cast<float>(count);
        bool back = number % 2 == 0;
        if (!shakes) return strength * (back ? -left * swing.elasticity : left);
        float angle = ((back ? 180 : 0) + swing.randomness * Random(number)) * kToRadians;
        return Vector3{std::cos(angle), std::sin(angle), Random(-number)} * strength * (swing.fadeOut ? left : 1);
    }
    float Random(int number) const {  // -1 to 1, the same whenever it is asked
        uint32_t bits = (seed * 0x9E3779B9u) ^ (static_cast<uint32_t>(number) * 0x85EBCA6Bu);
        bits = (bits ^ (bits >> 15)) * 0x2C1B3C6Du;
        bits = (bits ^ (bits >> 12)) * 0x297A2D39u;
        return static_cast<float>(bits ^ (bits >> 15)) / 2147483648.f - 1;
    }

    Get get;
    Set set;
    Vector3 strength, place;
    Swing swing;
    bool shakes;
    int count;  // of half swings
    uint32_t seed;
};

}  // namespace

Ref<Tween> TweenPunch(std::function<Vector3()> get, std::function<void(const Vector3&)> set, Vector3 punch, float seconds, Swing swing) {
    return StartTween<SwingTween>(std::move(get), std::move(set), punch, seconds, swing, false);
}
Ref<Tween> TweenShake(std::function<Vector3()> get, std::function<void(const Vector3&)> set, Vector3 strength, float seconds, Swing swing) {
    return StartTween<SwingTween>(std::move(get), std::move(set), strength, seconds, swing, true);
}
