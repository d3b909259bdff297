"""The sounds of the interface: short, soft at the edges, and in one key, so that they agree with each other and the music."""
from synth import *

D, E, FS, A, B = 74, 76, 78, 81, 83  # the notes they are made of; an octave is 12


# --- what they are made of ---


def click(tone=2400, seconds=0.05, body=420, seed=1):
    """A key that is pressed: a crack, a short ring, and a little weight below."""
    n = round(seconds * 2 * RATE)
    crack = filtered(noise(n, seed), band(tone * 1.6, 1.5)) * decay(n, 0.012, 0.0005)
    return faded(
        crack * 2 + 0.7 * sine(tone, n) * decay(n, seconds * 0.6, 0.0005) + 0.8 * sine(body, n) * decay(n, seconds, 0.001)
    )


def mallet(note, seconds=0.5, hard=0.4):
    """A wooden bar with its few, quickly fading overtones."""
    n = round(seconds * RATE)
    f = midi(note)
    return (
        sine(f, n) * decay(n, seconds)
        + hard * sine(f * 3.93, n) * decay(n, seconds * 0.3)
        + hard * 0.4 * sine(f * 9.2, n) * decay(n, seconds * 0.1) * (f < 1500)
    )


def bell(note, seconds=1.2, bright=0.5):
    n = round(seconds * RATE)
    f = midi(note)
    parts = ((1, 1, 1), (2.0, 0.5, 0.7), (2.76, bright, 0.45), (5.4, bright * 0.6, 0.25), (8.93, bright * 0.25, 0.12))
    return sum(level * sine(f * ratio, n) * decay(n, seconds * lasts) for ratio, level, lasts in parts if f * ratio < 17000)


def coin(note, seconds=0.5, seed=1):
    """Thin metal: high tones that beat against each other."""
    n = round(seconds * RATE)
    f = midi(note)
    ring = sum(
        level * (sine(f * ratio, n) + sine(f * ratio * 1.004, n)) * decay(n, seconds * lasts, 0.0005)
        for ratio, level, lasts in ((1, 0.6, 1), (1.51, 0.4, 0.7), (2.31, 0.35, 0.5), (3.02, 0.2, 0.3))
    )
    return ring + filtered(noise(n, seed), high_pass(5000)) * decay(n, 0.015, 0.0005) * 0.5


def whoosh(seconds, low, high, seed=1, peak=0.5, width=1.6):
    """Air: a band of noise that moves from one tone to another."""
    n = round(seconds * RATE)
    air = swept(noise(n, seed), lambda f, t: band(low * (high / low) ** t, width)(f), block=512)
    return air * hump(n, peak) * 1.6


def thud(tone=90, seconds=0.25, drop=2.0, hard=0.4, seed=1):
    n = round(seconds * RATE)
    t = np.arange(n) / RATE
    skin = sine(tone * (1 + drop * np.exp(-t * 45)), n) * decay(n, seconds, 0.001)
    return skin + hard * filtered(noise(n, seed), low_pass(1800)) * decay(n, 0.04, 0.0005)


def clank(tone=1100, seconds=0.35, seed=1):
    """A steel part that is struck."""
    n = round(seconds * RATE)
    rng = np.random.default_rng(seed)
    ring = sum(
        rng.uniform(0.3, 1) * sine(tone * ratio * rng.uniform(0.99, 1.01), n) * decay(n, seconds / ratio**0.5, 0.0005)
        for ratio in (0.5, 1, 1.48, 2.09, 2.87, 4.1, 5.3)
    )
    return ring * 0.5 + filtered(noise(n, seed), band(3000, 3)) * decay(n, 0.02, 0.0005)


def ratchet(seconds, per_second, tone=2600, seed=1, rise=1.0):
    """A wrench: a row of small clicks over the hum of its motor."""
    n = round(seconds * RATE)
    track = np.zeros(n)
    at, i = 0.0, 0
    while at < seconds - 0.03:
        add(track, click(tone * (1 + 0.08 * (i % 3)), 0.02, 700, seed + i), at, 0.5)
        at += 1 / (per_second * (1 + (rise - 1) * at / seconds))
        i += 1
    motor = wave('saw', np.linspace(per_second * 4, per_second * 4 * rise, n), n)
    return faded(track + 0.35 * filtered(motor, band(900, 3)) * adsr(n, 0.02, 0.1, 0.9, 0.06))


def spray(seconds, tone=5000, seed=1):
    n = round(seconds * RATE)
    flutter = 1 + 0.25 * filtered(noise(n, seed + 9), low_pass(30)) * 12
    return filtered(noise(n, seed), band(tone, 2)) * flutter * adsr(n, 0.03, 0.2, 0.8, seconds * 0.45)


def crackle(seconds, per_second, seed=1):
    """Sparks at uneven moments."""
    n = round(seconds * RATE)
    rng = np.random.default_rng(seed)
    track = np.zeros(n)
    for at in rng.uniform(0, seconds - 0.02, int(seconds * per_second)):
        m = round(rng.uniform(0.002, 0.012) * RATE)
        add(track, noise(m, rng.integers(1 << 30)) * decay(m, 0.01, 0.0002) * rng.uniform(0.2, 1), at)
    return filtered(track, both(high_pass(900), low_pass(9000)))


def shine(sound, seconds=0.7, level=0.22):
    """A little room around it, so that it does not sit in the speaker."""
    return trimmed(room(stereo(sound), seconds, level, bright=7000), -55)


def run(notes, step, of=mallet, **how):
    return sequence(*((i * step, of(note, **how), 0.75 + 0.25 * (i + 1) / len(notes)) for i, note in enumerate(notes)))


def hum(length, seed=1):
    """A transformer under load; whole turns of 50 Hz, so that it loops."""
    tone = sum(
        level * sine(50 * k, length)
        for k, level in ((1, 0.3), (2, 1), (4, 0.6), (6, 0.45), (8, 0.25), (12, 0.3), (18, 0.15), (26, 0.1))
    )
    fizz = filtered(noise(length, seed), band(4200, 1.5), loop=True) * (0.5 + 0.5 * sine(100, length)) ** 2
    return (tone * 0.4 + fizz * 0.5) * (1 + 0.15 * sine(RATE / length * 3, length))


def counter(length):
    """Money that is counted: sixteen light ticks a second."""
    track = np.zeros(length)
    for i in range(16):
        add(track, mallet(D + 24 + (0, 4, 7, 4)[i % 4], 0.07, 0.2), i / 16, 0.8 if i % 4 else 1)
        add(track, click(5200, 0.01, 1400, i), i / 16, 0.25)
    return track


# --- the table: how loud (0 is a plain button), and the sound ---

SOUNDS = {
    'UiButtonClick01': (0, lambda: click(1900, 0.06, 480)),
    'UiButtonClick02': (0, lambda: click(1500, 0.07, 390, 2)),
    'UiButtonClose': (0, lambda: sequence((0, click(1500, 0.05, 420, 3), 1), (0.055, click(1050, 0.06, 300, 4), 0.9))),
    'UiButtonWhite': (1, lambda: sequence((0, click(2100, 0.05, 520, 5), 0.8), (0.01, mallet(A, 0.3), 0.6))),
    'UiTabSelect': (-1, lambda: sequence((0, click(2500, 0.03, 600, 6), 0.8), (0, mallet(D + 12, 0.16, 0.2), 0.5))),
    'UiSettingsSelector': (-2, lambda: click(2900, 0.03, 750, 7)),
    'UiSliderSnap': (-5, lambda: click(3400, 0.016, 1100, 8)),
    'UiToggleOn': (-1, lambda: sequence((0, click(1900, 0.03, 500, 9), 0.7), (0.05, mallet(D + 12, 0.2, 0.3), 0.8))),
    'UiToggleOff': (-1, lambda: sequence((0, click(1700, 0.03, 450, 10), 0.7), (0.05, mallet(A, 0.2, 0.3), 0.8))),
    'UiOpenPopup': (
        0,
        lambda: shine(sequence((0, whoosh(0.28, 500, 2600, 11, 0.7), 0.7), (0.12, run((A, D + 12), 0.06, seconds=0.45), 0.7))),
    ),
    'UiClosePopup': (
        -1,
        lambda: shine(sequence((0, whoosh(0.25, 2400, 450, 12, 0.25), 0.7), (0.0, run((D + 12, A), 0.06, seconds=0.35), 0.5))),
    ),
    'UiOpenPanel': (-1, lambda: whoosh(0.32, 350, 1900, 13, 0.6)),
    'UiClosePanel': (-2, lambda: whoosh(0.28, 1700, 320, 14, 0.3)),
    'UiAlertPopup': (2, lambda: shine(run((FS, FS, D), 0.13, mallet, seconds=0.4, hard=0.7))),
    'UiCashOut': (
        3,
        lambda: shine(sequence((0, clank(2300, 0.12, 15), 0.5), (0.07, run((93, 98, 102), 0.055, coin, seconds=0.7), 0.8))),
    ),
    'UiMoneyCounterEnd': (1, lambda: shine(sequence((0, coin(98, 0.8, 16), 0.7), (0, bell(D + 12, 0.9, 0.3), 0.6)))),
    'UiGold': (3, lambda: shine(run((D + 12, FS + 12, A + 12, D + 24), 0.06, bell, seconds=1.0, bright=0.6), 1.0, 0.3)),
    'UiWrench': (1, lambda: ratchet(0.45, 34, 2400, 17, 1.4)),
    'UiInstallPerformancePart': (
        3,
        lambda: shine(
            sequence(
                (0, ratchet(0.4, 30, 2200, 18, 1.6), 0.7),
                (0.42, clank(900, 0.4, 19), 0.8),
                (0.42, thud(80, 0.3), 0.8),
                (0.5, bell(D, 0.8, 0.3), 0.5),
            )
        ),
    ),
    'UiStarUp': (3, lambda: shine(run((D, FS, A, D + 12), 0.075, bell, seconds=0.9, bright=0.35), 0.9, 0.3)),
    'UiUpgradeCategory': (0, lambda: sequence((0, clank(1500, 0.14, 20), 0.6), (0.02, mallet(E, 0.25), 0.6))),
    'UiUpgradeBuy': (
        3,
        lambda: shine(sequence((0, clank(1200, 0.2, 21), 0.6), (0.06, run((A, D + 12), 0.09, bell, seconds=0.7), 0.7))),
    ),
    'UiPaint': (1, lambda: spray(0.7, 5200, 22)),
    'UiWindow': (0, lambda: sequence((0, whoosh(0.35, 700, 1300, 23, 0.6, 1), 0.6), (0.33, thud(170, 0.12, 1, 0.5, 24), 0.7))),
    'UiStickerRemove': (
        0,
        lambda: swept(noise(round(0.3 * RATE), 25), lambda f, t: band(1400 * 4**t, 0.9)(f), block=256)
        * hump(round(0.3 * RATE), 0.8, 1)
        * (1 + 0.6 * wave('saw', np.linspace(70, 150, round(0.3 * RATE)), round(0.3 * RATE))),
    ),
    'UiPackOpen': (
        4,
        lambda: shine(
            sequence(
                (0, whoosh(0.8, 250, 4200, 26, 0.92), 0.8),
                (0.72, thud(60, 0.6, 3, 0.6, 27), 1),
                (0.74, run((D, A, D + 12, FS + 12, A + 12), 0.045, bell, seconds=1.3, bright=0.5), 0.45),
            ),
            1.3,
            0.35,
        ),
    ),
    'UiPackRewardsPopup': (
        3,
        lambda: shine(
            sequence((0, whoosh(0.3, 600, 3000, 31, 0.8), 0.6), (0.2, run((D, FS, A), 0.0, bell, seconds=1.2), 0.45)), 1.0, 0.3
        ),
    ),
    'UiRewardCardOdd': (1, lambda: shine(sequence((0, whoosh(0.16, 900, 3000, 32, 0.7), 0.7), (0.1, mallet(A, 0.5), 0.7)))),
    'UiRewardCardEven': (1, lambda: shine(sequence((0, whoosh(0.16, 900, 3000, 33, 0.7), 0.7), (0.1, mallet(D + 12, 0.5), 0.7)))),
    'UiNotification': (2, lambda: shine(run((A, E + 12), 0.11, bell, seconds=0.8, bright=0.2))),
    'UiCoskuEkran': (
        3,
        lambda: shine(
            sequence(
                (0, thud(70, 0.5, 2, 0.5, 34), 0.9),
                (0.02, run((D - 12, A - 12, D, FS, A), 0.05, bell, seconds=1.4, bright=0.4), 0.4),
            ),
            1.2,
            0.35,
        ),
    ),
    'UiUnlockRaceCategory': (
        3,
        lambda: shine(
            sequence(
                (0, clank(700, 0.4, 35), 0.6),
                (0.1, clank(950, 0.3, 36), 0.5),
                (0.25, run((D, A, D + 12, FS + 12), 0.08, bell, seconds=1.1), 0.55),
            ),
            1.0,
            0.3,
        ),
    ),
    'UiStartRace': (
        4,
        lambda: shine(
            sequence((0, whoosh(0.7, 180, 2600, 37, 0.85), 0.9), (0, revving(0.9), 0.8), (0.6, thud(55, 0.5, 3, 0.5, 38), 0.9)),
            0.8,
            0.25,
        ),
    ),
    'UiRaceButton': (
        3,
        lambda: shine(
            sequence(
                (0, thud(75, 0.3, 2.5, 0.5, 39), 0.9),
                (0, click(1700, 0.06, 430, 40), 0.8),
                (0.04, whoosh(0.4, 400, 2200, 41, 0.3), 0.6),
            )
        ),
    ),
    'UiMyCarsButton': (1, lambda: sequence((0, thud(110, 0.2, 1.5, 0.6, 42), 0.8), (0.07, clank(1300, 0.12, 43), 0.4))),
    'UiVinyl': (0, lambda: sequence((0, whoosh(0.25, 1800, 3800, 44, 0.7, 0.9), 0.7), (0.22, click(1600, 0.04, 350, 45), 0.7))),
    'UiSpoiler': (1, lambda: sequence((0, clank(800, 0.25, 46), 0.7), (0.12, ratchet(0.18, 40, 2600, 47), 0.5))),
    'UiPlate': (0, lambda: sequence((0, clank(1900, 0.2, 48), 0.7), (0.09, clank(2100, 0.12, 49), 0.4))),
    'UiPlateBackground': (-1, lambda: sequence((0, whoosh(0.15, 1500, 3000, 50), 0.6), (0.1, clank(2300, 0.12, 51), 0.5))),
    'UiPlateText': (-1, lambda: sequence(*((i * 0.055, click(2300 + 200 * (i % 2), 0.03, 600, 52 + i), 0.8) for i in range(3)))),
    'UiTires': (1, lambda: sequence((0, thud(120, 0.25, 0.6, 0.7, 56), 1), (0.14, thud(140, 0.18, 0.5, 0.6, 57), 0.5))),
    'UiRims': (1, lambda: sequence((0, clank(1000, 0.45, 58), 0.7), (0.1, ratchet(0.25, 38, 2300, 59), 0.5))),
    'UiCamber': (0, lambda: sequence((0, ratchet(0.28, 18, 1800, 60), 0.7), (0.28, thud(150, 0.12, 0.8, 0.4, 61), 0.6))),
    'UiRiskScoreFlame': (-2, lambda: sequence((0, whoosh(0.6, 160, 900, 62, 0.3, 2.5), 1), (0.05, crackle(0.5, 50, 63), 0.7))),
    'UiRiskScoreMultiplier': (-1, lambda: shine(run((A, D + 12, E + 12), 0.05, mallet, seconds=0.35, hard=0.6))),
    # Without a third it fits the music of any race, in major and minor.
    'UiRaceOverWin': (5, lambda: shine(fanfare((D - 12, A - 12, D), (A - 12, D, A)), 1.6, 0.35)),
    'UiSpeedTrapPassed': (
        2,
        lambda: shine(
            sequence(
                (0, crackle(0.03, 300, 64), 0.8),
                (0.0, click(4200, 0.05, 900, 65), 0.8),
                (0.05, whoosh(0.35, 3500, 700, 66, 0.1), 0.6),
            )
        ),
    ),
    'UiRaceOverLose': (3, lambda: shine(fanfare((D - 12, 65, A - 12), (D - 24, 58, 65)), 1.6, 0.35)),
    'UiPoliceCatchStinger': (4, lambda: stinger(8.229)),
    'UiRaceContinuePopup': (
        2,
        lambda: shine(
            sequence((0, whoosh(0.35, 400, 2400, 67, 0.75), 0.7), (0.25, run((D, E, A), 0.07, mallet, seconds=0.6), 0.6))
        ),
    ),
}

LOOPS = {
    'UiMoneyCounterLoop': (-3, lambda: counter(RATE)),
    'UiElectricPack': (-3, lambda: hum(2 * RATE, 28)),
}


def revving(seconds):
    n = round(seconds * RATE)
    t = np.linspace(0, 1, n)
    tone = wave('saw', 55 + 110 * t**0.6, n) + 0.6 * wave('saw', (55 + 110 * t**0.6) * 1.5, n)
    return filtered(np.tanh(tone * 2), both(low_pass(1400), high_pass(70))) * hump(n, 0.7, 1)


def brass(note, seconds):
    """A horn: it opens as it swells."""
    n = round(seconds * RATE)
    f = midi(note) * (1 + 0.004 * sine(5.2, n) * np.clip(np.arange(n) / RATE - 0.3, 0, 1))
    open_ = np.exp(-np.arange(n) / RATE * 2.5)
    return (
        (wave('saw', f, n, 0.1, 0.9) + wave('saw', f * 1.005, n, 0.6, 0.9)) * open_
        + 1.4 * wave('saw', f, n, 0.1, 0.6) * (1 - open_)
    ) * adsr(n, 0.025, 0.3, 0.7, seconds * 0.4)


def fanfare(first, second):
    """Two chords, the first short."""
    return sequence(
        *((0, brass(note, 0.28), 0.4) for note in first),
        *((0.26, brass(note, 1.5), 0.4) for note in second),
        (0, thud(65, 0.4), 0.7),
        (0.26, thud(55, 0.8), 1)
    )


def stinger(seconds):
    """The net closes: a pulse and a tone that rise until the moment of the catch, which is the sound's end."""
    n = round(seconds * RATE)
    t = np.linspace(0, 1, n)
    tension = (
        filtered(
            sum(wave('saw', midi(note) * 2 ** (t * 7 / 12), n, i * 0.3, 0.8) for i, note in enumerate((50, 50.08, 57, 57.07))),
            low_pass(2200),
        )
        * t**1.5
        * 0.35
    )
    air = swept(noise(n, 70), lambda f, p: band(300 * 12**p, 1.5)(f)) * t**3 * 0.6
    whole = stereo(tension + air)
    at = 0.0
    while at < seconds - 0.12:  # a heart that beats faster and faster
        part = at / seconds
        for late, level in ((0, 1), (0.13, 0.6)):
            if at + late < seconds - 0.1:
                m = thud(52, 0.25, 1.5, 0.2)[: n - round((at + late) * RATE)]
                whole[:, round((at + late) * RATE) :][:, : len(m)] += m * level * (0.5 + 0.5 * part)
        at += 0.85 - 0.5 * part
    return faded(whole, 0.01, 0.02)
