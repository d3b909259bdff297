"""Engines, tyres, wind, and what cars hit."""
from interface import clank, click, crackle, thud, whoosh
from synth import *


# --- engines: loops that hold whole turns of the crankshaft, each made at the speed at which it plays unchanged ---

SPEEDS = {'Idle': 1008, 'Low': 2000, 'Medium': 4000, 'High': 8731}  # turns a minute

# Each cylinder fires a little early or late, weaker or stronger: that is an engine's face.
SIX = ((0.000, 1.00), (0.004, 0.86), (-0.003, 0.95), (0.002, 0.82), (0.005, 1.04), (-0.004, 0.90))
FOUR = ((0.000, 1.00), (0.006, 0.88), (-0.004, 0.97), (0.003, 0.84))


def pipe(length, feedback, cutoff):
    """What a pipe of so many metres makes of a sound that runs to and fro in it."""

    def curve(f):
        turn = -feedback / np.sqrt(1 + (f / cutoff) ** 2) * np.exp(-2j * np.pi * f * 2 * length / 400)
        return 1 / (1 - turn)

    return curve


def engine(turns, cylinders, load, seconds=1.6, exhaust=1.1, seed=1):
    """Load from 0, rolling with a closed throttle, to 1."""
    rng = np.random.default_rng(seed)
    cycle = 120 / turns  # seconds in which all cylinders fire once
    cycles = round(seconds / cycle)
    length = round(cycles * cycle * RATE)
    fires, thrusts = np.zeros(length), np.zeros(length)
    uneven = 0.05 + 0.16 * (1 - load)  # without load the burning is ragged
    for i in range(cycles):
        for k, (late, strength) in enumerate(cylinders):
            at = (i + (k + late * 2 + rng.normal(0, 0.004 + 0.006 * (1 - load))) / len(cylinders)) / cycles * length
            level = strength * max(0.25, 1 + rng.normal(0, uneven))
            whole = int(at)
            for place, part in ((whole, 1 - at % 1), (whole + 1, at % 1)):
                fires[place % length] += level * part
                thrusts[place % length] += (0.6 + 0.4 * (k % 2)) * part

    def of(curve, source):
        return filtered(source, curve, loop=True)

    # The shape of one stroke: a quick rise and a slower fall; sharper the harder the engine works.
    fall = 0.0016 + 0.0011 * (1 - load) + 0.0012 * (turns < 1500)
    rise = fall / (9 + 9 * load)
    stroke = of(lambda f: 1 / (1 + 2j * np.pi * f * fall) / (1 + 2j * np.pi * f * rise), fires)
    stroke -= stroke.mean()
    stroke /= np.sqrt(np.mean(stroke**2))
    gas = stroke + 0.5 * of(band(1500, 3), noise(length, seed + 1)) * np.clip(stroke, 0, None) * (0.35 + 0.35 * load)

    out = of(both(pipe(exhaust, 0.62, 2200), pipe(exhaust * 0.37, 0.4, 3500), high_pass(38)), gas)
    out = np.tanh(
        out / np.sqrt(np.mean(out**2)) * (0.7 + 1.1 * load) + 0.25 * load
    )  # uneven: that gives the even overtones too
    air = of(both(pipe(0.42, 0.7, 3000), band(520, 2.6)), stroke + 0.25 * noise(length, seed + 2) * np.clip(stroke, 0, None))
    air /= np.sqrt(np.mean(air**2))
    ticking = of(band(3600, 1.6), thrusts * 1.0) + 0.02 * of(band(5200, 1.5), noise(length, seed + 3))
    ticking /= np.sqrt(np.mean(ticking**2))
    whole = out + air * (0.10 + 0.30 * load) + ticking * (0.035 if turns > 1500 else 0.05)
    air_borne = 0.8 + 1.7 * load  # what reaches the ears without passing the car's body
    presence = lambda f: 1 + air_borne / (1 + (1100 / np.maximum(f, 1)) ** 2)
    return of(both(high_pass(45), low_pass(4500 + 3500 * load, 1), presence), whole)


def starter():
    n = round(1.5 * RATE)
    t = np.arange(n) / RATE
    cranks = np.maximum(0, sine(10.5, n)) ** 2
    motor = filtered(wave('saw', 210 - 45 * cranks, n) + 0.5 * wave('saw', 633 - 100 * cranks, n), band(900, 3))
    motor *= (1 - 0.6 * cranks) * np.clip((0.75 - t) * 20, 0, 1) * np.minimum(t / 0.02, 1)
    turns = 700 + 1900 * np.exp(-(((t - 1.0) / 0.16) ** 2)) + 300 * (t > 1)
    fired = wave('saw', turns / 20, n, 0, 0.97) + 0.4 * wave('saw', turns / 40, n, 0.3)
    fired = np.tanh(fired * 2 + 0.3 * noise(n, 5) * (fired > 0))
    fired = filtered(fired, both(pipe(1.1, 0.6, 2000), low_pass(2600))) * np.clip((t - 0.68) * 12, 0, 1)
    return faded(motor * 0.7 + fired * 0.8 * np.clip((1.5 - t) / 0.5, 0, 1), 0.01, 0.1)


def gear(seed):
    return sequence(
        (0, thud(130 + 12 * seed, 0.12, 1, 0.6, seed), 0.9),
        (0.004, clank(780 + 90 * seed, 0.12, seed), 0.5),
        (0.055, click(1300 + 80 * seed, 0.03, 330, seed + 5), 0.6),
    )


def pop(seed):
    """Fuel that burns in the exhaust."""
    n = round(0.28 * RATE)
    bang = filtered(noise(n, seed), both(low_pass(1700), pipe(0.9, 0.6, 1800))) * decay(n, 0.09, 0.0006)
    return faded(np.tanh(3 * (bang + 0.9 * thud(105 + 9 * seed, 0.28, 2.2, 0)[:n])), 0, 0.03)


def blow_off(seed):
    n = round(0.55 * RATE)
    flutter = 1 - 0.55 * np.clip(sine(27 + 3 * seed, n), 0, 1)
    return swept(noise(n, seed), lambda f, t: band(4300 - 2600 * t, 1.3)(f)) * decay(n, 0.6, 0.012) * flutter


def loop_noise(seconds, curve, seed, gusts=0.0, per_second=1):
    n = round(seconds * RATE)
    swell = filtered(noise(n, seed + 1), low_pass(per_second), loop=True)
    return filtered(noise(n, seed), curve, loop=True) * (1 + gusts * swell / np.max(np.abs(swell)))


def wide_noise(seconds, curve, seed, gusts=0.0, per_second=1):
    """The same for two sides, which have a part in common."""
    middle, *sides = (loop_noise(seconds, curve, seed + 60 * i, gusts, per_second) for i in range(3))
    return np.stack(sides) * 0.85 + middle * 0.5


def rushing(seconds=4):
    """Wind: a roar below, and the hiss at the mirrors, which an engine leaves room for."""
    return wide_noise(seconds, band(380, 2.6), 21, 0.35, 1.5) + 0.8 * wide_noise(seconds, band(3000, 2.0), 421, 0.5, 2.5)


def nitrous():
    """A jet: it roars, hisses and rumbles."""
    roar = wide_noise(2, both(band(900, 3.6), lambda f: 1 + 2 * np.exp(-(((f - 140) / 60) ** 2))), 20, 0.25, 14)
    return roar + 0.7 * wide_noise(2, band(5200, 1.6), 520, 0.3, 20)


def turbo():
    """The whistle of its wheel."""
    n = 2 * RATE
    tone = 1 + 0.004 * sine(3, n)
    return 0.5 * sine(3400 * tone, n) + 0.2 * sine(5100 * tone, n) + loop_noise(2, band(3800, 0.8), 4) * 0.9


def squeal(tone, seed):
    """Rubber that sticks and slips: two wavering tones with many overtones, over the rushing of the road."""
    n = 2 * RATE
    waver = filtered(noise(n, seed), band(7, 2.5), loop=True)
    waver /= np.max(np.abs(waver))
    bend = 1 + 0.06 * waver
    cry = harmonics(whole_turns(tone * bend), n, (1, 0.55, 0.4, 0.16, 0.1))
    cry += 0.55 * harmonics(whole_turns(tone * 1.19 * bend[::-1]), n, (1, 0.4, 0.2))
    grip = 0.75 + 0.25 * np.roll(waver, 4000)
    return cry * grip * 0.5 + loop_noise(2, band(1300, 2.2), seed + 3, 0.4, 9) * 0.8


def gravel():
    track = np.zeros(2 * RATE)
    rng = np.random.default_rng(8)
    for at in rng.uniform(0, 2, 420):
        add(track, click(rng.uniform(700, 2600), 0.012, 300, rng.integers(1 << 30)), at, rng.uniform(0.05, 0.5) ** 1.5)
    return track + loop_noise(2, band(600, 3), 9, 0.3, 6) * 0.7


def scrape(tone, seed):
    """Metal that is dragged along."""
    n = 2 * RATE
    drag = loop_noise(2, band(tone, 2.4), seed, 0.7, 22)
    ring = sum(
        filtered(drag * noise(n, seed + i), band(tone * ratio, 0.06), loop=True) * 5
        for i, ratio in enumerate((0.61, 1, 1.43, 2.2, 3.1))
    )
    return drag + ring


def grind():
    """Sheet metal on concrete: grit that tears, and a wall that does not ring."""
    rng = np.random.default_rng(29)
    track = loop_noise(2, band(420, 2.2), 29, 0.6, 14) + 0.8 * loop_noise(2, band(1900, 2.6), 30, 0.9, 45)
    track /= np.std(track)
    for at in rng.uniform(0, 2, 700):
        n = round(0.012 * RATE)
        add(
            track,
            filtered(noise(n, rng.integers(1 << 30)), band(rng.uniform(900, 3800), 1.2)) * decay(n, 0.008, 0.0003),
            at,
            rng.uniform(2, 9),
        )
    return track


def crash(weight, seed):
    """Weight 0 is a touch, 1 a wreck: the blow, the bending sheet, parts that fall, and glass."""
    rng = np.random.default_rng(seed)
    n = round((0.35 + 1.2 * weight) * RATE)
    sheet = swept(noise(n, seed), lambda f, t: band(1700 - 900 * t, 2.4)(f)) * decay(n, 0.14 + 0.5 * weight, 0.001)
    buckle = 1 + 0.8 * weight * np.sign(sine(rng.uniform(28, 45), n)) * decay(n, 0.4)
    parts = [
        (0, thud(95 - 40 * weight, 0.22 + 0.4 * weight, 2.2, 0.9, seed), 1 + 0.6 * weight),
        (0, sheet * buckle, 0.9),
        (0.003, clank(rng.uniform(420, 640), 0.3 + 0.4 * weight, seed), 0.5),
    ]
    for _ in range(int(9 * weight)):
        parts.append(
            (
                0.08 + rng.uniform(0, 0.8) * weight,
                clank(rng.uniform(900, 2600), 0.18, rng.integers(1 << 30)),
                rng.uniform(0.05, 0.2),
            )
        )
    if weight > 0.6:
        for _ in range(60):
            m = round(0.12 * RATE)
            parts.append(
                (
                    0.03 + rng.exponential(0.16),
                    sine(rng.uniform(3500, 9500), m) * decay(m, rng.uniform(0.03, 0.12), 0.0005),
                    rng.uniform(0.02, 0.12),
                )
            )
    return trimmed(np.tanh(sequence(*parts) * 1.2), -50)


def heart(tone, seconds, seed):
    """A beat with the knock of its valve: small speakers play nothing below that."""
    n = round(seconds * RATE)
    knock = sine(tone * 4.1, n) + 0.6 * sine(tone * 6.3, n) + 3 * filtered(noise(n, seed), band(420, 1.6))
    return np.tanh(3 * thud(tone, seconds, 1.2, 0.1, seed)) + knock * decay(n, 0.16, 0.004)


def horn():
    n = round(0.6 * RATE)
    tone = wave('saw', 415, n, 0, 0.95) + wave('saw', 523, n, 0.4, 0.95)
    return filtered(np.tanh(tone * 1.5), band(1500, 4)) * adsr(n, 0.015, 0.1, 0.9, 0.06)


def siren(low, high, seconds, shape):
    """One turn of a rising and falling tone; what it passes goes on at its beginning."""
    n = round(seconds * RATE)
    t = np.arange(n) / n
    cry = np.tanh(1.8 * wave('square', whole_turns(low * (high / low) ** shape(t)), n, 0, 0.96))
    dry = filtered(cry, both(band(1300, 3), pipe(0.16, 0.4, 4000)), loop=True)
    return room(dry, 0.9, 0.25, bright=3500, loop=True)


def pass_by(low, seed):
    """A car beside the window, loudest after 0.45 s."""
    return sequence(
        (0, whoosh(1.1, low * 3, low, seed, 0.41, 2.6), 1), (0.25, whoosh(0.4, low * 9, low * 4, seed + 1, 0.5, 1.6), 0.35)
    )


def engine_loops():
    for name, turns in SPEEDS.items():
        for state, load in (('On', 1), ('Off', 0)):
            level = {'Idle': -2, 'Low': 0, 'Medium': 0, 'High': 0}[name] - (0 if load else 4)
            yield f'Engine{name}{state}', (
                level,
                lambda turns=turns, load=load: engine(turns, SIX, load * (0.6 if turns < 1500 else 1), seed=turns),
            )
    for name, turns, load in (('Idle', 900, 0.3), ('Low', 1900, 0.5), ('Medium', 3200, 0.6), ('High', 5200, 0.7)):
        yield f'TrafficEngine{name}', (-2, lambda turns=turns, load=load: engine(turns, FOUR, load, 1.2, 1.5, seed=turns))


LOOPS = {
    **dict(engine_loops()),
    'Turbo': (-6, turbo),
    'Nitro': (2, nitrous),
    'Wind': (0, rushing),
    'ReverseGear': (
        -4,
        lambda: harmonics(620 * (1 + 0.01 * sine(9, 2 * RATE)), 2 * RATE, (1, 0.5, 0.3, 0.1))
        + loop_noise(2, band(900, 1), 23) * 0.3,
    ),
    'Brakes': (3, lambda: squeal(1850, 24) * 0.3 + loop_noise(2, band(2600, 1), 25, 0.3, 8)),
    'TyreSqueal': (9, lambda: squeal(1130, 26)),
    'TyreGravel': (0, gravel),
    'TyreFlat': (-6, lambda: flat_tyre()),
    'ScrapeMetal': (2, lambda: scrape(1900, 28)),
    'ScrapeConcrete': (-1, grind),
    'SirenWail': (3, lambda: siren(560, 1380, 4, lambda t: np.sin(np.pi * t) ** 1.2)),
    'SirenYelp': (3, lambda: siren(620, 1450, 1.0, lambda t: np.abs(1 - 2 * t) ** 0.8)),
}


def flat_tyre():
    track = np.zeros(RATE)
    for i in range(8):
        add(track, thud(85, 0.12, 0.6, 1.0, 40 + i), i / 8, 1 - 0.15 * (i % 2))
    return track


SOUNDS = {
    'EngineStart': (1, starter),
    **{f'GearShift{i}': (-1, lambda i=i: gear(i)) for i in (1, 2, 3)},
    **{f'ExhaustPop{i}': (3, lambda i=i: pop(i)) for i in (1, 2, 3, 4)},
    **{f'BlowOff{i}': (-1, lambda i=i: blow_off(i)) for i in (1, 2)},
    **{f'CrashLight{i}': (2, lambda i=i: crash(0.05 + 0.05 * i, 50 + i)) for i in (1, 2, 3)},
    **{f'CrashMedium{i}': (6, lambda i=i: crash(0.4 + 0.05 * i, 60 + i)) for i in (1, 2, 3)},
    **{f'CrashHeavy{i}': (9, lambda i=i: crash(0.85 + 0.05 * i, 70 + i)) for i in (1, 2, 3)},
    **{
        f'PropHit{i}': (1, lambda i=i: sequence((0, thud(150, 0.2, 1, 0.8, i), 0.8), (0, clank(500 + 150 * i, 0.5, 80 + i), 0.6)))
        for i in (1, 2, 3)
    },
    **{f'PassBy{i}': (5, lambda i=i: pass_by(170 + 40 * i, 90 + 2 * i)) for i in (1, 2, 3)},
    'Horn': (2, horn),
    'HeartLub': (2, lambda: heart(62, 0.3, 11)),
    'HeartDub': (-1, lambda: heart(78, 0.2, 12)),
    'HeartFlatline': (-5, lambda: sine(988, RATE * 5 // 4) * adsr(RATE * 5 // 4, 0.004, 0.05, 1, 0.3)),
    'Indicator1': (-6, lambda: click(1500, 0.02, 500, 5)),
    'Indicator2': (-6, lambda: click(1150, 0.02, 400, 6)),
    'TyreBurst': (4, lambda: sequence((0, pop(7), 1), (0.02, blow_off(3), 0.5))),
    'TyreInflate': (-2, lambda: blow_off(4)[::-1].copy()),
    'Countdown': (
        -4,
        lambda: sine(523.25, RATE // 4) * adsr(RATE // 4, 0.004, 0.1, 0.8, 0.08)
        + 0.3 * sine(1046.5, RATE // 4) * decay(RATE // 4, 0.1),
    ),
    'CountdownGo': (
        -2,
        lambda: sine(1046.5, RATE * 6 // 10) * adsr(RATE * 6 // 10, 0.004, 0.2, 0.7, 0.3)
        + 0.3 * sine(2093, RATE * 6 // 10) * decay(RATE * 6 // 10, 0.3),
    ),
}
