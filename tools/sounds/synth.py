"""What all sounds are made of. A sound is an array of samples, or one of two rows: left and right."""
import numpy as np

RATE = 48000
LONG = 20 * RATE  # longer loops are worked on in pieces: that is many times quicker


def times(seconds):
    return np.arange(round(seconds * RATE)) / RATE


def midi(note):
    return 440 * 2 ** ((np.asarray(note, float) - 69) / 12)


def gain(decibels):
    return 10 ** (decibels / 20)


# --- sources ---


def noise(length, seed):
    return np.random.default_rng(seed).standard_normal(length)


def sine(frequency, length, phase=0.0):
    """The frequency is a number, or an array that tells it for each sample."""
    steps = np.broadcast_to(np.asarray(frequency, float) / RATE, length)
    return np.sin(2 * np.pi * (np.cumsum(steps) - steps[0] + phase))


def whole_turns(frequency):
    """The same, a trifle higher or lower, so that a loop ends where it begins."""
    turns = np.sum(frequency) / RATE
    return frequency * round(turns) / turns


def harmonics(frequency, length, levels, phase=0.0):
    return sum(
        level * sine(np.asarray(frequency, float) * (i + 1), length, phase * (i + 1))
        for i, level in enumerate(levels)
        if np.max(frequency) * (i + 1) < 18000
    )


_tables = {}


def wave(kind, frequency, length, phase=0.0, brightness=1.0):
    """A saw, a square or a triangle without tones above what can be heard. Brightness 0 to 1 is a soft low-pass."""
    count = int(max(1, min(16000 / np.max(frequency), 200)))
    key = kind, count, round(brightness, 2)
    if key not in _tables:
        turn = np.arange(4096) / 4096
        table = np.zeros(4096)
        for n in range(1, count + 1):
            level = {'saw': 1 / n, 'square': (n % 2) / n, 'triangle': (n % 2) * (-1) ** (n // 2) / n**2}[kind]
            if level:
                table += level * np.exp(-(1 - key[2]) * 0.7 * (n - 1)) * np.sin(2 * np.pi * n * turn)
        _tables[key] = np.append(table, table[0]) * 0.6
    steps = np.broadcast_to(np.asarray(frequency, float) / RATE, length)
    at = (np.cumsum(steps) + phase) % 1 * 4096
    return np.interp(at, np.arange(4097), _tables[key])


# --- shapes over time ---


def decay(length, seconds, attack=0.002):
    """Rises at once and falls to a thousandth within so many seconds."""
    t = np.arange(length) / RATE
    return np.minimum(t / attack, 1) * np.exp(-6.9 * t / seconds)


def hump(length, peak=0.5, sharp=2.0):
    """Rises from nothing to the peak, a part of the length, and falls back."""
    t = np.linspace(0, 1, length)
    rising = np.where(t < peak, t / peak, (1 - t) / (1 - peak))
    return np.sin(rising * np.pi / 2) ** sharp


def adsr(length, attack, fall, sustain, release):
    """The length holds the release."""
    t = np.arange(length) / RATE
    held = np.minimum(t / attack, 1) * (sustain + (1 - sustain) * np.exp(-np.maximum(t - attack, 0) * 4 / fall))
    return held * np.clip((length / RATE - t) / release, 0, 1)


# --- filters: curves over frequency; a loop is filtered round its end, so its seam is never heard ---


def filtered(sound, curve, loop=False):
    """The curve answers a factor for each frequency."""
    length = sound.shape[-1]
    if loop and length > LONG:
        return in_pieces(sound, lambda spectrum, frequencies: spectrum * curve(frequencies), 1 << 16, 1 << 13, 1 << 13)
    whole = length if loop else length + RATE // 4
    spectrum = np.fft.rfft(sound, whole)
    return np.fft.irfft(spectrum * curve(np.fft.rfftfreq(whole, 1 / RATE)), whole)[..., :length]


def in_pieces(sound, change, block, before, after):
    """What a change of the spectrum makes of a long loop, when each sample only hears so many before and after it."""
    length = sound.shape[-1]
    result = np.empty(sound.shape)
    frequencies = np.fft.rfftfreq(block, 1 / RATE)
    step = block - before - after
    for begin in range(0, length, step):
        heard = np.take(sound, range(begin - before, begin - before + block), axis=-1, mode='wrap')
        piece = np.fft.irfft(change(np.fft.rfft(heard), frequencies), block)
        result[..., begin : begin + step] = piece[..., before : before + min(step, length - begin)]
    return result


def low_pass(cutoff, order=2):
    return lambda f: 1 / np.sqrt(1 + (f / cutoff) ** (2 * order))


def resonant(cutoff, peak=1.0):
    """A low-pass that stresses the tones at its edge."""
    return lambda f: 1 / np.sqrt((1 - (f / cutoff) ** 2) ** 2 + (f / cutoff / peak) ** 2)


def high_pass(cutoff, order=2):
    return lambda f: 1 / np.sqrt(1 + (cutoff / np.maximum(f, 1e-3)) ** (2 * order))


def band(center, width):
    """The width in octaves."""
    return lambda f: np.exp(-((np.log2(np.maximum(f, 1e-3) / center) / width * 2) ** 2) * 0.7)


def both(*curves):
    return lambda f: np.prod([curve(f) for curve in curves], axis=0)


def swept(sound, curve, loop=False, block=1024):
    """A filter that moves: the curve gets the frequencies and the part of the sound that has passed."""
    length = sound.shape[-1]
    half = block // 2
    count = -(-length // half)
    source = np.zeros(count * half + block)
    source[half : half + length] = sound
    if loop:  # the blocks at the edges hear the other end
        source[:half] = sound[-half:]
        source[half + length : half + length + half] = sound[:half]
    result = np.zeros_like(source)
    window = np.sin(np.pi * (np.arange(block) + 0.5) / block)
    frequencies = np.fft.rfftfreq(block, 1 / RATE)
    for i in range(count + 1):
        part = slice(i * half, i * half + block)
        if part.stop > len(source):
            break
        spectrum = np.fft.rfft(source[part] * window) * curve(frequencies, min(i / count, 1))
        result[part] += np.fft.irfft(spectrum, block) * window
    return result[half : half + length]


# --- rooms, and placing sounds ---


def stereo(sound, side=0.0):
    """From -1 for left to 1 for right, equally loud."""
    if sound.ndim == 2:
        return sound
    angle = (side + 1) * np.pi / 4
    return np.stack([sound * np.cos(angle), sound * np.sin(angle)]) * np.sqrt(2)


def room(sound, seconds, level, seed=1, bright=6000, loop=False):
    """Adds the answer of a room. Outside a loop the sound grows by the echo's length."""
    sound = np.atleast_2d(sound)
    count = round(seconds * RATE)
    t = np.arange(count) / RATE
    answer = (
        np.stack([noise(count, seed + i) for i in range(sound.shape[0])]) * np.exp(-6.9 * t / seconds) * np.minimum(t / 0.01, 1)
    )
    answer = filtered(answer, both(low_pass(bright, 1), high_pass(200)))
    answer /= np.sqrt(np.sum(answer**2, axis=-1, keepdims=True))
    if loop and sound.shape[-1] > LONG:
        block = 1 << int(np.ceil(np.log2(4 * count)))
        echo = np.fft.rfft(answer, block)
        return sound + level * in_pieces(sound, lambda spectrum, _: spectrum * echo, block, count, 0)
    length = sound.shape[-1] if loop else sound.shape[-1] + count
    if loop and count > length:
        answer = answer[:, :length]
    result = np.fft.irfft(np.fft.rfft(sound, length) * np.fft.rfft(answer, length), length) * level
    result[:, : sound.shape[-1]] += sound
    return result[0] if result.shape[0] == 1 else result


def add(track, sound, at, level=1.0):
    """Puts a sound on a track from `at` seconds on. What passes the end goes on at the beginning."""
    begin = round(at * RATE)
    whole = track.shape[-1]
    sound = sound[..., :whole] * level
    places = (begin + np.arange(sound.shape[-1])) % whole
    track[..., places] += sound


def sequence(*parts):
    """Sounds that begin at times: (seconds, sound, level)."""
    length = max(round(at * RATE) + sound.shape[-1] for at, sound, _ in parts)
    whole = np.zeros((2, length)) if any(sound.ndim == 2 for _, sound, _ in parts) else np.zeros(length)
    for at, sound, level in parts:
        begin = round(at * RATE)
        whole[..., begin : begin + sound.shape[-1]] += sound * level
    return whole


# --- finishing ---


def faded(sound, begin=0.001, end=0.01):
    sound = sound.copy()
    for seconds, part in ((begin, slice(None)), (end, slice(None, None, -1))):
        count = min(round(seconds * RATE), sound.shape[-1])
        if count:
            sound[..., part][..., :count] *= np.sin(np.linspace(0, np.pi / 2, count)) ** 2
    return sound


def trimmed(sound, below=-60):
    """Without the silence behind it."""
    loud = np.nonzero(np.max(np.atleast_2d(np.abs(sound)), axis=0) > np.max(np.abs(sound)) * gain(below))[0]
    return sound[..., : loud[-1] + 1]


def loudness(sound):
    """The level of the loudest 50 ms as ears weigh it, in dB."""
    heard = np.atleast_2d(filtered(sound, both(high_pass(300, 1), lambda f: 1 + 0.6 * (f > 1500), low_pass(12000))))
    power = np.sum(heard**2, axis=0) / heard.shape[0]
    count = min(round(0.05 * RATE), power.shape[-1])
    return 10 * np.log10(np.max(np.convolve(power, np.ones(count) / count, 'valid')) + 1e-12)


def programme_loudness(sound):
    """How loud a long sound is while it plays: LUFS, near enough."""
    block = round(0.4 * RATE)
    sound = np.atleast_2d(sound)
    count = sound.shape[-1] // block
    f = np.fft.rfftfreq(block, 1 / RATE)
    weight = high_pass(45, 1)(f) ** 2 * (1 + 1.51 / (1 + (1500 / np.maximum(f, 1)) ** 4)) * 2 / block**2
    power = sum(np.abs(np.fft.rfft(side[: count * block].reshape(count, block))) ** 2 @ weight for side in sound)
    power = power[power > 1e-7]
    return -0.7 + 10 * np.log10(np.mean(power[power > np.mean(power) / 10]))
