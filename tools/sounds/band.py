"""The band: drums, and instruments that play a pitch (60 is middle C) for so many seconds.

`glide` tells how many semitones away the tone begins; instruments without one leave it out.
"""
from synth import *


def opening(sound, low, high, peak=1.0):
    """A low-pass of each instrument's own, which `high` opens to and `low` falls back to: arrays or numbers, in Hz."""
    return swept(sound, lambda f, t: resonant(low + (high - low) * np.exp(-t * 5), peak)(f), block=512)


def sung(pitch, n, glide=0.0, depth=0.004, rate=5.4, after=0.18):
    """The frequency of each sample: it slides in, and vibrates after a while."""
    t = np.arange(n) / RATE
    return midi(pitch + glide * np.exp(-t * 30)) * (1 + depth * np.clip((t - after) * 5, 0, 1) * np.sin(2 * np.pi * rate * t))


# --- drums ---


def kick(tone=48, drop=3.2, seconds=0.34, hard=0.25, drive=1.6):
    """`drop` tells how far above its tone it begins, `hard` how much of the beater is heard."""
    n = round(seconds * RATE)
    t = np.arange(n) / RATE
    skin = np.tanh(drive * sine(tone * (1 + drop * np.exp(-t * 42)), n) * decay(n, seconds * 1.1, 0.001))
    return faded(skin + hard * filtered(noise(n, 1), band(3500, 2.5)) * decay(n, 0.012, 0.0003) * 3, 0, 0.01)


def snare(tone=185, seconds=0.22, wires=0.9, center=3200, seed=2):
    n = round(seconds * 1.3 * RATE)
    return (
        0.6 * sine(tone * (1 + 0.25 * np.exp(-np.arange(n) / RATE * 90)), n) * decay(n, 0.13, 0.001)
        + 0.35 * sine(tone * 1.62, n) * decay(n, 0.08, 0.001)
        + wires * filtered(noise(n, seed), band(center, 3.2)) * decay(n, seconds, 0.001)
    )


def gated_snare():
    """In a large hall whose answer is cut off."""
    n = round(0.3 * RATE)
    hall = filtered(noise(n, 5), band(2000, 4)) * np.minimum(np.arange(n) / 300, 1) * np.where(np.arange(n) < 0.2 * RATE, 0.5, 0)
    return faded(sequence((0, snare(176, 0.2), 1), (0.006, filtered(hall, low_pass(7000)), 0.8)), 0, 0.02)


def clap():
    n = round(0.3 * RATE)
    hands = sum(np.roll(decay(n, 0.025, 0.001), round(at * RATE)) for at in (0, 0.011, 0.023)) + 0.7 * np.roll(
        decay(n, 0.2, 0.001), round(0.03 * RATE)
    )
    return filtered(noise(n, 3), band(1500, 1.8)) * hands


def tom(tone, seconds=0.4):
    n = round(seconds * RATE)
    t = np.arange(n) / RATE
    skin = sine(tone * (1 + 0.5 * np.exp(-t * 30)), n) * decay(n, seconds, 0.001) + 0.3 * sine(tone * 1.58, n) * decay(
        n, 0.12, 0.001
    )
    return faded(skin + 0.35 * filtered(noise(n, round(tone)), band(1400, 3)) * decay(n, 0.05, 0.0005), 0, 0.02)


def metal(seconds, low=3000, seed=4, grain=0.5):
    """A cymbal: many tones that agree in nothing, and noise."""
    n = round(seconds * 1.2 * RATE)
    rng = np.random.default_rng(seed)
    tones = sum(sine(f, n, rng.uniform()) for f in rng.uniform(low, 12500, 24)) / 5
    return filtered(tones * (1 - grain) + noise(n, seed) * grain, both(high_pass(low, 3), low_pass(13000))) * decay(
        n, seconds, 0.0007
    )


def hat(seconds=0.04, seed=4):
    return metal(seconds, 6800, seed, 0.75)


def crash(seconds=2.2):
    return metal(seconds, 1800, 9, 0.6) * (0.4 + 0.6 * decay(round(seconds * 1.2 * RATE), 0.5))


def ride(seconds=0.7):
    n = round(seconds * 1.2 * RATE)
    return metal(seconds, 3600, 12, 0.25) * 0.7 + 0.3 * sine(4120, n) * decay(n, 0.3, 0.0005)


def shaker(seconds=0.07, seed=6):
    n = round(seconds * 1.5 * RATE)
    return filtered(noise(n, seed), band(6500, 1.6)) * hump(n, 0.35, 1.5)


def conga(tone, slap=0.3):
    n = round(0.3 * RATE)
    return (
        sine(tone * (1 + 0.12 * np.exp(-np.arange(n) / RATE * 60)), n) * decay(n, 0.26, 0.001)
        + 0.3 * sine(tone * 2.3, n) * decay(n, 0.07, 0.0007)
        + slap * filtered(noise(n, 8), band(2200, 1.8)) * decay(n, 0.03, 0.0005)
    )


def rim():
    n = round(0.08 * RATE)
    return sine(1720, n) * decay(n, 0.04, 0.0004) + 0.6 * sine(540, n) * decay(n, 0.05, 0.0004)


# --- what leads from one part to the next ---


def riser(seconds, low=250, high=7000):
    """Air that rises until it breaks off."""
    n = round(seconds * RATE)
    t = np.linspace(0, 1, n)
    air = swept(noise(n, 70), lambda f, p: band(low * (high / low) ** p, 1.4)(f))
    return stereo(air * t**2, 0) * np.stack([0.75 + 0.25 * np.sin(14 * t), 0.75 - 0.25 * np.sin(14 * t)])


def boom(seconds=2.4):
    n = round(seconds * RATE)
    t = np.arange(n) / RATE
    return np.tanh(2 * sine(36 + 50 * np.exp(-t * 9), n) * decay(n, seconds, 0.002)) + 0.3 * filtered(
        noise(n, 7), low_pass(700)
    ) * decay(n, 0.7, 0.002)


# --- strings that are plucked ---


def string(f, seconds, ring=2.0, dull=3500, pick=0.18, soft=7000, seed=1):
    """It rings for so many seconds; high tones die sooner, above `dull` much sooner. Picked at a part of its length."""
    n = round(seconds * RATE)
    whole = 1 << int(np.ceil(np.log2(n + min(ring, 3) * RATE)))
    burst = np.zeros(whole)
    period = RATE / f
    burst[: round(period)] = noise(round(period), seed)
    frequencies = np.fft.rfftfreq(whole, 1 / RATE)
    kept = 10 ** (-3 / (f * ring) * (1 + (frequencies / dull) ** 2))
    turn = np.exp(-2j * np.pi * frequencies / f)
    spectrum = np.fft.rfft(burst) * (1 - 0.9 * turn**pick) * low_pass(soft)(frequencies) / (1 - kept * turn)
    sound = np.fft.irfft(spectrum, whole)[:n]
    return sound / np.sqrt(np.mean(sound[: round(0.1 * RATE)] ** 2) + 1e-12) * 0.25


def released(sound, seconds=0.06):
    return faded(sound, 0, seconds)


def nylon(pitch, seconds):
    """A guitar with its wooden body."""
    tone = string(midi(pitch), seconds + 0.35, 2.4, 2600, 0.22, 4200, pitch)
    return released(filtered(tone, lambda f: 1 + 1.2 * band(110, 1)(f) + 0.8 * band(220, 1)(f)), 0.3)


def steel(pitch, seconds):
    """An electric guitar without distortion."""
    return released(string(midi(pitch), seconds + 0.3, 3.5, 5000, 0.12, 8500, pitch), 0.25)


def finger_bass(pitch, seconds):
    tone = string(midi(pitch), seconds + 0.05, 2.5, 1500, 0.25, 1800, pitch)
    n = len(tone)
    return released(np.tanh(2.2 * (tone + 0.22 * sine(midi(pitch), n) * decay(n, 2.5, 0.004))), 0.05)


def slap_bass(pitch, seconds):
    """The string hits the frets."""
    tone = string(midi(pitch), seconds + 0.04, 2.0, 3800, 0.1, 7500, pitch)
    n = len(tone)
    snap = filtered(noise(n, pitch), band(2600, 1.5)) * decay(n, 0.02, 0.0005)
    return released(np.tanh(2.4 * (tone + 0.2 * sine(midi(pitch), n) * decay(n, 1.6, 0.003))) + 0.35 * snap, 0.04)


def clavinet(pitch, seconds):
    """Short, with a vowel in it."""
    tone = string(midi(pitch), seconds * 0.8 + 0.03, 1.2, 6000, 0.06, 9000, pitch)
    return released(np.tanh(1.8 * filtered(tone, lambda f: high_pass(180)(f) * (0.5 + 2 * band(1300, 1.2)(f)))), 0.02)


def amplifier(sound, drive):
    """Overdriven, behind a loudspeaker. Worked out at four times the rate, so that nothing folds back."""
    n = sound.shape[-1]
    fine = np.fft.irfft(
        np.pad(
            np.fft.rfft(sound) * both(high_pass(110, 1), low_pass(2600, 1))(np.fft.rfftfreq(n, 1 / RATE)),
            (0, n // 2 * 4 + 1 - n // 2 - 1),
        ),
        4 * n,
    )
    shaped = np.tanh(drive * 4 * fine + 0.15) - np.tanh(0.15)
    return filtered(
        np.fft.irfft(np.fft.rfft(shaped)[: n // 2 + 1], n) / 4,
        lambda f: high_pass(75, 2)(f) * low_pass(3200, 3)(f) * (1 + 0.8 * band(550, 1.6)(f) + 0.4 * band(115, 1)(f)),
    )


def even(n):
    return n + n % 2


def power_chord(pitch, seconds, muted=False):
    """Root, fifth and octave, played twice: once on each side."""
    sides = []
    for side in (0, 1):
        n = even(round((seconds + 0.04) * RATE))
        whole = np.zeros(n)
        for i, up in enumerate((0, 7, 12)):
            late = round((0.002 + 0.004 * i + 0.003 * side) * RATE)
            one = string(
                midi(pitch + up + (0.05 if side else -0.03)),
                n / RATE,
                0.35 if muted else 5,
                900 if muted else 4200,
                0.13,
                2500 if muted else 5000,
                pitch + 40 * side + i,
            )
            whole[late:] += one[: n - late] * (1, 0.8, 0.55)[i]
        sides.append(released(amplifier(whole, 2 if muted else 3), 0.03))
    left, right = sides
    return np.stack([left + 0.12 * right, right + 0.12 * left])


def muted_chord(pitch, seconds):
    return power_chord(pitch, min(seconds, 0.22), True)


def lead_guitar(pitch, seconds, glide=0.0):
    n = even(round((seconds + 0.07) * RATE))
    tone = string(midi(pitch), (n + 2000) / RATE * 1.15, 9, 5200, 0.15, 6000, pitch)
    path = sung(pitch, n, glide, 0.008, 5.6, 0.22) / midi(pitch)
    bent = np.interp(np.cumsum(path), np.arange(len(tone)), tone)
    level = np.maximum(np.sqrt(filtered(bent**2, low_pass(8)).clip(1e-6)), 0.02)
    return released(amplifier(filtered(bent / level, low_pass(1500, 1)) * 0.25, 4), 0.06)


# --- keys and mallets ---


def electric_piano(pitch, seconds):
    n = round((seconds + 0.5) * RATE)
    f = midi(pitch)
    tine = sine(f * 14, n) * decay(n, 0.12) * 0.1 if f * 14 < 16000 else 0
    body = np.sin(2 * np.pi * f * np.arange(n) / RATE + 1.5 * sine(f, n) * (0.25 + 0.75 * decay(n, 2.2)))
    swing = 0.12 * np.sin(2 * np.pi * 4.6 * np.arange(n) / RATE)
    sound = (body + tine) * decay(n, 5, 0.004) * adsr(n, 0.004, 1.2, 0.5, 0.3)
    return np.stack([sound * (1 + swing), sound * (1 - swing)])


def bar_of(ratios, lasts, soft):
    """A struck bar: its tones, how long each rings, and the softness of the mallet."""

    def play(pitch, seconds):
        f = midi(pitch)
        n = round(max(seconds, 0.3) * RATE) + round(lasts[0] * 0.6 * RATE)
        tones = sum(
            0.5**i * sine(f * ratio, n) * decay(n, last, 0.002)
            for i, (ratio, last) in enumerate(zip(ratios, lasts))
            if f * ratio < 15000
        )
        return released(tones + soft * filtered(noise(n, pitch), band(900, 1.5)) * decay(n, 0.015, 0.0005), 0.1)

    return play


marimba = bar_of((1, 3.93, 9.2), (0.7, 0.14, 0.05), 0.35)
glockenspiel = bar_of((1, 2.76, 5.4), (1.3, 0.5, 0.2), 0.1)


def vibraphone(pitch, seconds):
    tone = bar_of((1, 3.98, 9.9), (2.6, 0.6, 0.1), 0.12)(pitch, seconds + 0.4)
    return tone * (1 - 0.22 * (1 + np.sin(2 * np.pi * 5.1 * np.arange(len(tone)) / RATE)))


def organ(pitch, seconds):
    """Drawbars before a horn that turns."""
    n = round((seconds + 0.03) * RATE)
    t = np.arange(n) / RATE
    tone = sum(
        level * sine(midi(pitch) * ratio, n)
        for ratio, level in ((0.5, 0.6), (1, 1), (1.5, 0.5), (2, 0.6), (3, 0.25), (4, 0.3))
        if midi(pitch) * ratio < 9000
    )
    tone = np.tanh(0.7 * tone) * adsr(n, 0.006, 1, 0.95, 0.03)
    turn = 0.25 * np.sin(2 * np.pi * 6.3 * t)
    return np.stack([tone * (1 + turn), tone * (1 - turn)])


def piano(pitch, seconds):
    """Two strings for each key, a hammer, and a soundboard."""
    f = midi(pitch)
    pair = [
        string(f * (1 + cents), seconds + 0.35, 5 * (60 / pitch) ** 1.5, 4200, 0.12, 5200, pitch + i)
        for i, cents in enumerate((-0.0004, 0.0005))
    ]
    n = len(pair[0])
    return released(np.stack([pair[0] + 0.5 * pair[1], pair[1] + 0.5 * pair[0]]) + 0.03 * thump(n, pitch), 0.25)


def thump(n, seed):
    return filtered(noise(n, seed), low_pass(500)) * decay(n, 0.05, 0.001)


# --- synthesisers ---


def saws(pitch, n, cents, glide=0.0, phase=1, bright=0.97):
    """Many that are not quite in tune, from left to right."""
    rng = np.random.default_rng(phase + round(pitch * 8))
    wide = np.zeros((2, n))
    for i, off in enumerate(cents):
        wide += stereo(
            wave('saw', sung(pitch + off / 100, n, glide, 0), n, rng.uniform(), bright), (2 * (i % 2) - 1) * 0.8 * (off != 0)
        )
    return wide / len(cents)


def both_sides(sound, change):
    return np.stack([change(side) for side in sound])


def pad(pitch, seconds):
    n = round((seconds + 0.7) * RATE)
    return filtered(saws(pitch, n, (-9, 8, -4, 3), bright=0.93), both(low_pass(1700, 1), high_pass(160))) * adsr(
        n, 0.3, 1, 0.9, 0.7
    )


def pluck(pitch, seconds):
    """An arpeggiator's: bright for a moment."""
    n = round((seconds + 0.22) * RATE)
    tone = wave('saw', midi(pitch), n, 0.2, 0.97) + 0.6 * wave('square', midi(pitch + 0.07), n, 0.5, 0.9)
    return opening(tone, 500, 5200, 1.6) * decay(n, seconds + 0.4) * np.clip((n - np.arange(n)) / 2000, 0, 1)


def pulse_bass(pitch, seconds):
    n = round((seconds + 0.02) * RATE)
    tone = wave('saw', midi(pitch), n, 0, 0.97) + 0.5 * wave('square', midi(pitch) * 1.003, n, 0.3, 0.9)
    return released(
        np.tanh(1.5 * (opening(tone, 260, 1900, 1.5) + 0.7 * sine(midi(pitch), n))) * adsr(n, 0.003, 0.25, 0.7, 0.03), 0.01
    )


def reese(pitch, seconds, glide=0.0):
    """Saws that beat against each other, over a plain deep tone; a filter wanders through them."""
    n = round((seconds + 0.02) * RATE)
    t = np.arange(n) / RATE
    wide = saws(pitch, n, (-16, 15, -6, 7, 0), glide) * 2.2
    wide = both_sides(
        wide,
        lambda side: swept(side, lambda f, p: resonant(700 + 450 * np.sin(2 * np.pi * 1.45 * p * n / RATE), 1.4)(f), block=512),
    )
    rough = filtered(np.tanh(2.2 * wide), both(high_pass(110, 2), low_pass(4200)))
    deep = np.tanh(1.2 * sine(sung(pitch, n, glide, 0), n))
    return released((0.55 * rough + 0.6 * deep) * np.minimum(t / 0.004, 1), 0.02)


def lead(pitch, seconds, glide=0.0):
    """A saw and a pulse that sing."""
    n = round((seconds + 0.12) * RATE)
    f = sung(pitch, n, glide, 0.005)
    tone = wave('square', f, n, 0, 0.95) * 0.6 + wave('saw', f * 1.004, n, 0.3, 0.97) + wave('saw', f * 0.996, n, 0.7, 0.97)
    return filtered(tone, both(low_pass(4800, 1), high_pass(200))) * adsr(n, 0.012, 0.5, 0.75, 0.12)


def bells(pitch, seconds):
    """Glass, from one sine that shakes another."""
    n = round((seconds + 1.0) * RATE)
    f = midi(pitch)
    shake = 2.2 * sine(f * 3.5, n) * decay(n, 0.7) if f * 3.5 < 12000 else 0
    return (
        np.sin(2 * np.pi * f * np.arange(n) / RATE + shake)
        * decay(n, seconds + 1.2, 0.003)
        * np.clip((n - np.arange(n)) / 4000, 0, 1)
    )


# --- players that bow and blow ---


def strings(pitch, seconds, attack=0.09, release=0.3):
    """Six, each with a vibrato of his own."""
    n = round((seconds + release) * RATE)
    rng = np.random.default_rng(round(pitch))
    wide = np.zeros((2, n))
    for i in range(6):
        f = sung(pitch + rng.normal(0, 0.06), n, 0, rng.uniform(0.003, 0.006), rng.uniform(4.8, 6.2), 0.1)
        wide += stereo(wave('saw', f, n, rng.uniform(), 0.96), -0.8 + 0.32 * i)
    body = lambda f: low_pass(3800, 1)(f) * high_pass(190)(f) * (1 + 0.6 * band(480, 1)(f) + 0.7 * band(2500, 1)(f))
    return filtered(wide / 6, body) * adsr(n, attack, 1, 0.9, release)


def short_strings(pitch, seconds):
    return strings(pitch, min(seconds, 0.11), 0.014, 0.09)


def brass(pitch, seconds, glide=0.0):
    """Three horns: they open as they are blown, and settle."""
    n = round((seconds + 0.07) * RATE)
    rng = np.random.default_rng(round(pitch) + 5)
    wide = np.zeros((2, n))
    for side in (-0.6, 0, 0.6):
        f = sung(pitch + rng.normal(0, 0.05), n, glide - 0.35, 0.005, rng.uniform(4.8, 5.8), 0.25)
        wide += stereo(wave('saw', f, n, rng.uniform(), 0.99), side)
    wide = both_sides(wide, lambda one: opening(one, 1500, 4600, 1.1))
    return filtered(wide / 3, lambda f: high_pass(170)(f) * (1 + 0.8 * band(1250, 1)(f))) * adsr(n, 0.022, 0.25, 0.75, 0.07)


def flute(pitch, seconds, glide=0.0):
    n = round((seconds + 0.1) * RATE)
    t = np.arange(n) / RATE
    f = sung(pitch, n, glide - 0.25, 0.006, 5.0, 0.2)
    tone = harmonics(f, n, (1, 0.35, 0.18, 0.05))
    breath = filtered(noise(n, pitch), band(midi(pitch) * 2, 1.2)) * (0.10 + 0.4 * np.exp(-t * 35))
    swell = 1 + 0.12 * np.sin(2 * np.pi * 5.0 * t) * np.clip((t - 0.2) * 5, 0, 1)
    return (tone + breath) * swell * adsr(n, 0.045, 0.8, 0.85, 0.09)
