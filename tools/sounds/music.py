"""The music: loops for the menu and for races, each a score and the instruments that play it.

In a score each word is one step: a note begins, '-' holds it, '.' is a rest. Drums have a letter a step: x, o (softer) or '.'.
"""
from synth import *

NAMES = {name: i for i, name in enumerate(('C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'))}


def note(name):
    return NAMES[name[:-1]] + 12 * (int(name[-1]) + 1)


def notes(score):
    """(step, note, steps) of each."""
    words = score.split()
    for i, word in enumerate(words):
        if word not in '.-':
            held = 1
            while i + held < len(words) and words[i + held] == '-':
                held += 1
            yield i, note(word), held


# --- instruments ---


def kick(level=1.0):
    n = round(0.32 * RATE)
    t = np.arange(n) / RATE
    return level * np.tanh(1.6 * sine(46 + 150 * np.exp(-t * 42), n) * decay(n, 0.36, 0.001)) + 0.12 * noise(n, 1) * decay(
        n, 0.008, 0.0003
    )


def snare(tone=185, seconds=0.22):
    n = round(seconds * 1.3 * RATE)
    return (
        0.6 * sine(tone, n) * decay(n, 0.13, 0.001)
        + 0.35 * sine(tone * 1.6, n) * decay(n, 0.08, 0.001)
        + 0.9 * filtered(noise(n, 2), band(3200, 3.2)) * decay(n, seconds, 0.001)
    )


def clap():
    n = round(0.3 * RATE)
    hands = sum(np.roll(decay(n, 0.025, 0.001), round(at * RATE)) for at in (0, 0.011, 0.023)) + 0.7 * np.roll(
        decay(n, 0.2, 0.001), round(0.03 * RATE)
    )
    return filtered(noise(n, 3), band(1500, 1.8)) * hands


def hat(seconds):
    n = round(seconds * 1.4 * RATE)
    return filtered(noise(n, 4), both(high_pass(7500, 3), low_pass(13000))) * decay(n, seconds, 0.0007)


def electric_piano(pitch, seconds):
    n = round((seconds + 0.5) * RATE)
    f = midi(pitch)
    tine = sine(f * 14, n) * decay(n, 0.12) * 0.12 if f * 14 < 16000 else 0
    body = np.sin(2 * np.pi * f * np.arange(n) / RATE + 1.1 * sine(f, n) * decay(n, 1.4))
    return (body + tine) * adsr(n, 0.004, 2.2, 0.25, 0.45)


def pluck(pitch, seconds, bright=0.97):
    """A string that is bright at first."""
    n = round((seconds + 0.25) * RATE)
    f = midi(pitch)
    open_ = np.exp(-np.arange(n) / RATE * 14)
    return (
        (wave('saw', f, n, 0.2, bright) * open_ + wave('saw', f, n, 0.2, 0.45) * (1 - open_))
        * decay(n, seconds + 0.45)
        * np.clip((n - np.arange(n)) / 2000, 0, 1)
    )


def bass(pitch, seconds, drive=1.5):
    n = round((seconds + 0.03) * RATE)
    f = midi(pitch)
    open_ = np.exp(-np.arange(n) / RATE * 9)
    growl = wave('saw', f, n, 0, 0.93) * open_ + wave('saw', f, n, 0, 0.6) * (1 - open_)
    return np.tanh(drive * (growl + 0.8 * sine(f, n))) * adsr(n, 0.004, 0.3, 0.75, 0.035)


def soft_bass(pitch, seconds):
    return bass(pitch, seconds, 0.9)


def hard_bass(pitch, seconds):
    return bass(pitch, seconds * 0.85, 1.8)


def pad(pitches, seconds, cutoff=1500):
    """Many slightly detuned saws, wide and soft."""
    n = round((seconds + 0.8) * RATE)
    rng = np.random.default_rng(sum(pitches))
    wide = np.zeros((2, n))
    for pitch in pitches:
        for cents in (-9, -4, 3, 8):
            wide += stereo(wave('saw', midi(pitch + cents / 100), n, rng.uniform(), 0.93), np.sign(cents) * 0.75)
    return filtered(wide, both(low_pass(cutoff, 1), high_pass(140))) * adsr(n, 0.35, 1, 0.9, 0.8) / (2 * len(pitches))


def lead(pitch, seconds):
    n = round((seconds + 0.12) * RATE)
    t = np.arange(n) / RATE
    f = midi(pitch) * (1 + 0.005 * np.clip(t * 3 - 0.5, 0, 1) * sine(5.4, n))
    return (wave('square', f, n, 0, 0.9) * 0.6 + wave('saw', f * 1.004, n, 0.3, 0.9)) * adsr(n, 0.012, 0.5, 0.7, 0.12)


def stab(pitches, seconds):
    return sum(pluck(pitch, seconds, 0.95) + pluck(pitch + 0.08, seconds, 0.95) for pitch in pitches) / len(pitches)


# --- the desk ---


class Song:
    def __init__(self, beats_per_minute, bars, steps=16):
        self.step = round(240 / beats_per_minute / steps * RATE / 16) * 16 / RATE  # seconds; whole samples are quick to filter
        self.steps, self.bars = steps, bars
        self.length = round(bars * steps * self.step * RATE)
        self.tracks = {}
        self.kicks = []
        self._made = {}

    def track(self, name):
        return self.tracks.setdefault(name, np.zeros((2, self.length)))

    def _cached(self, instrument, *arguments):
        key = instrument, *map(str, arguments)
        if key not in self._made:
            self._made[key] = instrument(*arguments)
        return self._made[key]

    def play(self, name, instrument, score, bars, level, side=0.0, up=0, steps=None):
        """The score stands in steps of a bar's 16 or fewer, and repeats until the bars are full."""
        wide = self.steps // (steps or self.steps)
        length = len(score.split())
        begin, end = (bar * self.steps for bar in bars)
        for round_ in range(begin, end, length * wide):
            for at, pitch, held in notes(score):
                place = round_ + at * wide
                if place < end:
                    sound = self._cached(instrument, pitch + up, held * wide * self.step)
                    add(self.track(name), stereo(sound, side), place * self.step, level)

    def chords(self, name, instrument, score, bars, level, *arguments):
        """The score has a list of notes for each bar."""
        for bar in range(*bars):
            add(
                self.track(name),
                stereo(self._cached(instrument, score[bar % len(score)], self.steps * self.step, *arguments)),
                bar * self.steps * self.step,
                level,
            )

    def drum(self, name, sound, pattern, bars, level, side=0.0):
        for step in range(bars[0] * self.steps, bars[1] * self.steps):
            hit = pattern[(step - bars[0] * self.steps) % len(pattern)]
            if hit != '.':
                add(self.track(name), stereo(sound, side), step * self.step, level * (1 if hit == 'x' else 0.5))
                if name == 'kick':
                    self.kicks.append(step * self.step)

    def echo(self, name, steps, level, times=4):
        """Repeats from side to side, each darker."""
        track = self.track(name)
        heard = track
        for i in range(1, times + 1):
            heard = filtered(heard[::-1], low_pass(4200, 1), loop=True) * level
            track = track + np.roll(heard, round(i * steps * self.step * RATE), axis=1)
        self.tracks[name] = track

    def duck(self, names, depth, seconds=0.24):
        """Makes way for the bass drum."""
        shape = np.ones(self.length)
        m = round(seconds * RATE)
        dip = 1 - depth * np.cos(np.linspace(0, np.pi / 2, m)) ** 2
        for at in self.kicks:
            places = (round(at * RATE) + np.arange(m)) % self.length
            shape[places] = np.minimum(shape[places], dip)
        for name in names:
            self.tracks[name] = self.tracks[name] * shape

    def mix(self, rooms, air):
        """The rooms tell how much of a track goes into the hall; air is what the high tones gain."""
        dry = sum(self.tracks.values())
        sent = sum(self.tracks[name] * level for name, level in rooms.items())
        hall = room(sent, 2.2, 1.0, 5, 5200, loop=True) - sent
        whole = filtered(dry + hall, both(high_pass(38), lambda f: 1 + air / (1 + (1500 / np.maximum(f, 1)) ** 2)), loop=True)
        loud = np.sqrt(np.mean(whole**2))
        return np.tanh(whole / loud * 0.28) / 0.28 * 0.2  # glues it together and takes the tops off


def chord(names):
    return [note(name) for name in names.split()]


def ordered(bars, order):
    """The same bars in another order, so that a round of four is not all that one hears."""
    return [bars[i] for i in order]


# --- the songs ---


def garage():
    """Calm, with room for thoughts about wheels."""
    song = Song(92, 32)
    chords = [chord('B2 F#3 A3 D4 C#5'), chord('G2 F#3 B3 D4 A4'), chord('D3 F#3 A3 E4 F#4'), chord('A2 E3 B3 C#4 F#4')]
    other = (1, 3, 0, 2)  # under the second half of the tune
    song.chords('pad', pad, chords, (0, 20), 0.55, 1100)
    song.chords('pad', pad, ordered(chords, other), (20, 28), 0.55, 1100)
    song.chords('pad', pad, chords, (28, 32), 0.55, 1100)
    keys = [
        'B3 . . F#4 . . A4 - . . D5 - C#5 - . .',
        'G3 . . D4 . . F#4 - . . B4 - A4 - . .',
        'D4 . . A4 . . E5 - . . F#4 - A4 - . .',
        'A3 . . E4 . . C#5 - . . B4 - E4 - . .',
    ]
    for bars, bar in (((0, 20), keys), ((20, 28), ordered(keys, other)), ((28, 32), keys)):
        song.play('keys', electric_piano, ' '.join(bar), bars, 0.22)
    low = [
        'B1 - - . . . B1 . . . F#2 - A1 - . .',
        'G1 - - . . . G1 . . . D2 - G1 - . .',
        'D2 - - . . . D2 . . . A1 - D2 - . .',
        'A1 - - . . . A1 . . . E2 - F#2 - . .',
    ]
    for bars, bar in (((4, 20), low), ((20, 28), ordered(low, other)), ((28, 32), low)):
        song.play('bass', soft_bass, ' '.join(bar), bars, 0.26)
    song.drum('kick', kick(), 'x.........x.....', (8, 28), 0.55)
    song.drum('drums', snare(170, 0.16), '....x.......x...', (8, 28), 0.36)
    song.drum('drums', hat(0.04), 'o.x.o.x.o.x.o.xo', (6, 30), 0.24, 0.3)
    song.drum('drums', hat(0.2), '..............x.' + '.' * 48, (8, 28), 0.10, -0.4)
    tune = [
        '. . F#5 - E5 - D5 -',
        'E5 - - B4 - - . .',
        '. . D5 - E5 - F#5 -',
        'A5 - - E5 - - . .',
        '. . F#5 - E5 - D5 -',
        'B4 - - D5 - - . .',
        '. . A4 - D5 - E5 -',
        'C#5 - - - - . . .',
    ]
    song.play('tune', lambda pitch, seconds: pluck(pitch, seconds + 0.3, 0.8), ' '.join(tune), (12, 28), 0.2, 0.15, steps=8)
    song.echo('tune', 3, 0.42)
    song.echo('keys', 3, 0.25, 2)
    song.duck(('pad', 'bass'), 0.35)
    return song.mix({'pad': 0.25, 'keys': 0.3, 'tune': 0.35, 'drums': 0.1}, 1.0)


def showroom():
    """Lighter: a morning before the races."""
    song = Song(104, 32)
    chords = [chord('G2 D3 B3 F#4 A4'), chord('A2 E3 C#4 E4 B4'), chord('F#2 C#3 A3 E4 A4'), chord('B2 F#3 A3 D4 F#4')]
    other = (3, 1, 0, 2)  # before the tune
    song.chords('pad', pad, chords, (0, 8), 0.45, 1500)
    song.chords('pad', pad, ordered(chords, other), (8, 16), 0.45, 1500)
    song.chords('pad', pad, chords, (16, 32), 0.45, 1500)
    figure = [
        'G4 . B4 . D5 . F#5 . D5 . B4 . D5 . . .',
        'A4 . C#5 . E5 . B5 . E5 . C#5 . E5 . . .',
        'F#4 . A4 . C#5 . E5 . C#5 . A4 . E5 . . .',
        'B4 . D5 . F#5 . A5 . F#5 . D5 . C#5 . . .',
    ]
    for bars, bar in (((0, 8), figure), ((8, 16), ordered(figure, other)), ((16, 32), figure)):
        song.play('figure', lambda pitch, seconds: pluck(pitch, 0.12, 0.75), ' '.join(bar), bars, 0.20, -0.2)
    low = [
        'G1 - . G2 . . G1 - . . G2 . D2 - . .',
        'A1 - . A2 . . A1 - . . A2 . E2 - . .',
        'F#1 - . F#2 . . F#1 - . . F#2 . C#2 - . .',
        'B1 - . B2 . . B1 - . . A2 . F#2 - . .',
    ]
    for bars, bar in (((4, 8), low), ((8, 16), ordered(low, other)), ((16, 32), low)):
        song.play('bass', soft_bass, ' '.join(bar), bars, 0.26)
    song.drum('kick', kick(), 'x.....x...x.....', (8, 30), 0.5)
    song.drum('drums', clap(), '....x.......x...', (8, 30), 0.45)
    song.drum('drums', hat(0.035), 'x.oox.oox.oox.oo', (4, 32), 0.2, 0.3)
    tune = [
        'D5 - - F#5 - - E5 -',
        'C#5 - - E5 - - B4 -',
        'A4 - - C#5 - - E5 -',
        'D5 - - - - - . .',
        'B5 - - A5 - - F#5 -',
        'E5 - - C#5 - - E5 -',
        'A5 - - E5 - - C#5 -',
        'F#5 - - - - - . .',
    ]
    song.play('tune', electric_piano, ' '.join(tune), (16, 32), 0.16, 0.1, steps=8)
    song.echo('figure', 3, 0.35, 3)
    song.duck(('pad', 'bass'), 0.4)
    return song.mix({'pad': 0.25, 'figure': 0.2, 'tune': 0.35, 'drums': 0.08}, 1.2)


def race(beats_per_minute, bars, rounds, tune, answer, drums):
    """Drive: sixteenths in the bass, an arpeggio that opens, and a tune in the second and the last quarter.

    The rounds are two: the chords with their roots, and those of the third quarter.
    """
    song = Song(beats_per_minute, bars)
    part = bars // 4
    quarters = [rounds[i] for i in (0, 0, 1, 0)]
    chords = [chord for chords, _ in quarters for chord in chords * (part // 4)]
    roots = [root for _, roots in quarters for root in list(roots) * (part // 4)]
    for bar in range(bars):
        root = roots[bar]
        line = ' '.join(root + str(octave) for octave in (1, 1, 2, 1, 1, 2, 1, 1, 2, 1, 1, 2, 1, 2, 1, 2))
        song.play('bass', hard_bass, line, (bar, bar + 1), 0.30)
        tones = [pitch + 12 for pitch in chords[bar % len(chords)][1:]]
        figure = [tones[(0, 2, 1, 3, 2, 1, 3, 0)[i % 8] % len(tones)] for i in range(16)]
        bright = 0.7 + 0.27 * (bar % part) / part  # opens through each part
        for i, pitch in enumerate(figure):
            add(
                song.track('figure'),
                stereo(song._cached(pluck, pitch, 0.06, round(bright, 2)), 0.5 if i % 2 else -0.5),
                (bar * 16 + i) * song.step,
                0.22,
            )
    song.chords('pad', pad, chords, (0, bars), 0.5, 2400)
    kicks, snares, hats = drums
    song.drum('kick', kick(), kicks, (0, bars - 1), 0.75)
    song.drum('kick', kick(), kicks[:8] + '........', (bars - 1, bars), 0.75)
    song.drum('drums', snare(190, 0.2), snares, (0, bars - 1), 0.42)
    song.drum('drums', clap(), snares, (part, bars - 1), 0.3)
    song.drum('drums', snare(200, 0.14), '........o.o.xxxx', (bars - 1, bars), 0.36)  # and round again
    song.drum('drums', hat(0.035), hats, (0, bars), 0.17, 0.25)
    song.drum('drums', hat(0.16), '..x...x...x...x.', (part, bars), 0.12, -0.25)
    song.play('tune', lead, ' '.join(tune), (part, 2 * part), 0.19, steps=8)
    song.play('tune', lead, ' '.join(answer), (3 * part, bars), 0.2, steps=8)
    for bar in range(2 * part, 3 * part):
        for step in (0, 3, 6, 10, 12):
            add(
                song.track('stabs'),
                stereo(song._cached(stab, [p + 12 for p in chords[bar % len(chords)][1:4]], 0.1)),
                (bar * 16 + step) * song.step,
                0.2,
            )
    song.echo('tune', 3, 0.35, 3)
    song.echo('stabs', 3, 0.3, 3)
    song.duck(('pad', 'bass', 'figure'), 0.6)
    return song.mix({'pad': 0.15, 'tune': 0.22, 'stabs': 0.25, 'drums': 0.1, 'figure': 0.06}, 0.7)


def night_drive():
    return race(
        128,
        32,
        (
            ([chord('B2 F#3 B3 D4 F#4'), chord('G2 D3 B3 D4 G4'), chord('D3 A3 D4 F#4 A4'), chord('A2 E3 A3 C#4 E4')], 'BGDA'),
            ([chord('E2 B2 E4 G4 B4'), chord('G2 D3 B3 D4 G4'), chord('A2 E3 A3 C#4 E4'), chord('B2 F#3 B3 D4 F#4')], 'EGAB'),
        ),
        [
            'F#5 - - D5 - - B4 -',
            'D5 - - E5 - - D5 -',
            'F#5 - - A5 - - F#5 -',
            'E5 - - - C#5 - E5 -',
            'F#5 - - D5 - - B4 -',
            'G5 - - F#5 - - D5 -',
            'F#5 - - E5 - - D5 -',
            'E5 - - - - - . .',
        ],
        [
            'B5 - - A5 - - F#5 -',
            'G5 - - F#5 - - D5 -',
            'A5 - - F#5 - - D5 -',
            'E5 - F#5 - E5 - C#5 -',
            'B5 - - A5 - - F#5 -',
            'D6 - - B5 - - G5 -',
            'A5 - - F#5 - - A5 -',
            'C#6 - - - - - . .',
        ],
        ('x...x...x...x...', '....x.......x...', 'x.o.x.o.x.o.x.oo'),
    )


def pursuit():
    return race(
        150,
        48,
        (
            ([chord('E2 B2 G3 B3 E4'), chord('E2 B2 G3 C4 E4'), chord('D2 A2 F#3 A3 D4'), chord('B2 F#3 B3 D4 F#4')], 'ECDB'),
            ([chord('A2 E3 A3 C4 E4'), chord('C3 G3 C4 E4 G4'), chord('G2 D3 G3 B3 D4'), chord('D3 A3 D4 F#4 A4')], 'ACGD'),
        ),
        ['E5 - - - G5 - F#5 -', 'E5 - - - - - D5 -', 'D5 - - - F#5 - E5 -', 'B4 - - - - - . .'],
        ['B5 - - - G5 - E5 -', 'C6 - - - B5 - G5 -', 'A5 - - - F#5 - D5 -', 'F#5 - - B5 - - . .'],
        ('x.....x...x..x..', '....x..o.o..x...', 'x.xox.xox.xox.xo'),
    )


def ridge():
    """Slower, broken and in another key, so that one hears at once that this is another race."""
    return race(
        112,
        32,
        (
            (
                [chord(n) for n in ('F2 C3 G#3 C4 F4', 'C#2 G#2 F3 G#3 C#4', 'G#2 D#3 G#3 C4 D#4', 'D#2 A#2 G3 A#3 D#4')],
                ('F', 'C#', 'G#', 'D#'),
            ),
            (
                [chord(n) for n in ('A#2 F3 A#3 C#4 F4', 'C#2 G#2 F3 G#3 C#4', 'D#2 A#2 G3 A#3 D#4', 'F2 C3 G#3 C4 F4')],
                ('A#', 'C#', 'D#', 'F'),
            ),
        ),
        ['C5 - - G#4 - - F4 -', 'G#4 - - A#4 - - G#4 -', 'C5 - - D#5 - - C5 -', 'A#4 - - - G4 - A#4 -'],
        ['F5 - D#5 - C5 - - -', 'C#5 - - C5 - - G#4 -', 'D#5 - C5 - D#5 - - -', 'G5 - - - F5 - D#5 -'],
        ('x..x..x...x.x...', '....x..o.o..x...', 'x.o.xxo.x.o.x.oo'),
    )


LOOPS = {
    'MusicGarage': (0, garage),
    'MusicShowroom': (0, showroom),
    'MusicNightDrive': (1, night_drive),
    'MusicPursuit': (1, pursuit),
    'MusicRidge': (1, ridge),
}
