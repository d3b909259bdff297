"""Where a piece of music is written down and mixed.

Scores, for tunes: 'C5/4 D5 r/2 ~F#5/6!' are notes with their steps, which hold until others are given; r is a rest, ~ slides
from the note before, ! is an accent. '|' ends a bar, which must be full.

Patterns, for what follows the harmony, have a letter for each step; '-' holds, '.' rests, and capitals are louder where a
letter says nothing else:
- bass: R the chord's root, O its octave, 3, 5, 7, and < or > a semitone below or above the next chord's root;
- figure: 0 to 9, the chord's notes from below;
- comp: x and o, the whole chord;
- drums: X, x, o and , from loud to soft.
"""
import inspect
import re

from synth import *

NAMES = {name: i for i, name in enumerate(('C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'))}
NAMES.update({'Db': 1, 'Eb': 3, 'Gb': 6, 'Ab': 8, 'Bb': 10})
CHORDS = {
    **{'': (0, 4, 7), 'm': (0, 3, 7), 'sus': (0, 5, 7), 'add9': (0, 4, 7, 14), 'm7b5': (0, 3, 6, 10)},
    **{'7': (0, 4, 7, 10), 'm7': (0, 3, 7, 10), 'maj7': (0, 4, 7, 11)},
    **{'9': (0, 4, 7, 10, 14), 'm9': (0, 3, 7, 10, 14), 'maj9': (0, 4, 7, 11, 14)},
}
WIDTH = 1.4  # of the whole
STRENGTH = {'X': 1.2, 'x': 1, 'o': 0.55, ',': 0.28}


class Chord:
    def __init__(self, name):
        root, kind, low = re.fullmatch(r'([A-G][#b]?)([^/]*)(?:/(.*))?', name).groups()
        self.root = NAMES[root]
        self.low = NAMES[low] if low else self.root
        self.tones = [(self.root + up) % 12 for up in CHORDS[kind]]
        self.kind = CHORDS[kind]

    def above(self, lowest):
        """Its tones from a pitch on, within an octave: so the next chord's are always near. Where the root would rub against
        them, the bass has it."""
        rubs = len(self.tones) > 4 or 11 in self.kind
        return sorted(lowest + (tone - lowest) % 12 for tone in self.tones[rubs:])

    def degree(self, which):
        """The third, fifth or seventh, in semitones above the root."""
        near = {'3': (3, 4, 5), '5': (7, 6), '7': (10, 11, 9)}[which]
        return next((up for up in near if up in self.kind), 12 if which == '7' else near[0])


def read(score, steps):
    """(step, pitch, steps, accent, semitones from the note before) of each note."""
    at, held, before = 0, 2, None
    for word in score.replace('|', ' | ').split():
        if word == '|':
            if at % steps:
                raise ValueError(f'Bar {at // steps + 1} has {at % steps} steps: {score}')
            continue
        slide, name, octave, length, accent = re.fullmatch(r'(~?)(r|[A-G][#b]?)(\d?)(?:/(\d+))?(!?)', word).groups()
        held = int(length or held)
        if name != 'r':
            pitch = NAMES[name] + 12 * (int(octave) + 1)
            yield at, pitch, held, bool(accent), before - pitch if slide else 0
            before = pitch
        at += held


def held_letters(pattern):
    for at, letter in enumerate(pattern):
        if letter not in '-.':
            yield at, letter, len(pattern[at:]) - len(pattern[at + 1 :].lstrip('-'))


def smooth(n):
    """The nearest number without large factors: what has such a length is filtered quickly."""

    def small(k):
        for factor in (2, 3, 5, 7):
            while k % factor == 0:
                k //= factor
        return k == 1

    return next(n + off for off in sorted(range(-400, 400), key=abs) if small(n + off))


class Song:
    def __init__(self, beats_per_minute, bars, steps=16, beat=4, swing=0.0):
        """`beat` steps are a beat; swing is how late each second step comes, in steps."""
        self.samples = smooth(round(60 / beats_per_minute / beat * RATE))  # of a step
        self.steps, self.bars, self.swing = steps, bars, swing
        self.length = bars * steps * self.samples
        self.tracks, self.harmony, self.kicks, self._made = {}, {}, [], {}
        self.random = np.random.default_rng(bars * beats_per_minute)

    # --- writing ---

    def chords(self, bar, names, times=1):
        """One word a bar, or with + two. Answers the bar behind the last."""
        for word in names.split() * times:
            halves = [Chord(name) for name in word.split('+')]
            for step in range(self.steps):
                self.harmony[bar * self.steps + step] = halves[step * len(halves) // self.steps]
            bar += 1
        return bar

    def chord_at(self, step):
        return self.harmony[step % (self.bars * self.steps)]

    def put(self, track, sound, step, level=1.0, loose=0.0):
        """Loose players are so many seconds early or late. What passes the end goes on at the beginning."""
        late = self.swing * (step % 2) * self.samples + self.random.normal(0, 1) * loose * RATE
        begin = round(step * self.samples + late) % self.length
        wide = stereo(sound)
        line = self.tracks.setdefault(track, np.zeros((2, self.length), np.float32))
        first = min(wide.shape[-1], self.length - begin)
        line[:, begin : begin + first] += wide[:, :first] * level
        if first < wide.shape[-1]:
            line[:, : wide.shape[-1] - first] += wide[:, first:] * level

    def note(self, track, instrument, pitch, steps, at, level=1.0, side=0.0, loose=0.0, **more):
        key = instrument, pitch, steps, *more.items()
        if key not in self._made:
            self._made[key] = instrument(pitch, steps * self.samples / RATE, **more).astype(np.float32)
        self.put(track, stereo(self._made[key], side), at, level, loose)

    def tune(self, track, instrument, score, bar, level=1.0, up=0, side=0.0, loose=0.004):
        for at, pitch, steps, accent, glide in read(score, self.steps):
            more = {'glide': glide} if glide and 'glide' in inspect.signature(instrument).parameters else {}
            self.note(
                track, instrument, pitch + up, steps, bar * self.steps + at, level * (1.25 if accent else 1), side, loose, **more
            )

    def _follow(self, pattern, bars):
        pattern = pattern.replace(' ', '')
        for begin in range(bars[0] * self.steps, bars[1] * self.steps, len(pattern)):
            for at, letter, steps in held_letters(pattern):
                if begin + at < bars[1] * self.steps:
                    yield begin + at, letter, steps

    def bass(self, track, instrument, pattern, bars, lowest=28, level=1.0, loose=0.003):
        for at, letter, steps in self._follow(pattern, bars):
            chord, then = self.chord_at(at), self.chord_at((at // 4 + 1) * 4)
            root = lowest + (chord.low - lowest) % 12
            coming = lowest + (then.low - lowest) % 12
            if letter in '357':
                pitch = root - (chord.low - chord.root) % 12 + chord.degree(letter)
            else:
                pitch = {'R': root, 'O': root + 12, '<': coming - 1, '>': coming + 1}[letter]
            self.note(track, instrument, pitch, steps, at, level, 0, loose)

    def figure(self, track, instrument, pattern, bars, lowest, level=1.0, wide=0.0, loose=0.0):
        """Wide figures go from side to side."""
        for at, letter, steps in self._follow(pattern, bars):
            tones = self.chord_at(at).above(lowest)
            octave, which = divmod(int(letter), len(tones))
            self.note(track, instrument, tones[which] + 12 * octave, steps, at, level, wide * (1 if at % 4 < 2 else -1), loose)

    def comp(self, track, instrument, pattern, bars, lowest, level=1.0, strum=0.0, loose=0.003):
        """The strum is the seconds from one string to the next."""
        for at, letter, steps in self._follow(pattern, bars):
            for i, pitch in enumerate(self.chord_at(at).above(lowest)):
                self.note(
                    track,
                    instrument,
                    pitch,
                    steps,
                    at + i * strum * RATE / self.samples,
                    level * STRENGTH[letter],
                    0.25 * (i - 1),
                    loose,
                )

    def drums(self, kit, bars, fills=(), every=4, loose=0.002, **lines):
        """Each line is a voice of the kit: (track, sounds that take turns, level, side). The last bar of each `every` is the
        next of the fills: lines that take the place of those they name."""
        for bar in range(*bars):
            now = lines
            if fills and (bar - bars[0]) % every == every - 1:
                now = {**lines, **fills[(bar - bars[0]) // every % len(fills)]}
            for voice, pattern in now.items():
                track, sounds, level, side = kit[voice]
                pattern = pattern.replace(' ', '')
                begin = (bar - bars[0]) * self.steps % len(pattern)
                for step, hit in enumerate((pattern + pattern)[begin : begin + self.steps]):
                    if hit in STRENGTH:
                        at = bar * self.steps + step
                        self.put(track, stereo(sounds[(at * 7 + step) % len(sounds)], side), at, level * STRENGTH[hit], loose)
                        if voice == 'kick':
                            self.kicks.append(at)

    # --- changing tracks ---

    def _part(self, bars):
        return slice(round(bars[0] * self.steps * self.samples), round(bars[1] * self.steps * self.samples))

    def fade(self, tracks, bars, begin, end):
        """Between two levels, in dB."""
        part = self._part(bars)
        for name in tracks.split():
            self.tracks[name][:, part] *= gain(np.linspace(begin, end, part.stop - part.start))

    def filter(self, tracks, bars, begin, end):
        """A low-pass that moves from one edge to another, in Hz."""
        part = self._part(bars)
        for name in tracks.split():
            for side in self.tracks[name]:
                side[part] = swept(side[part], lambda f, t: resonant(begin * (end / begin) ** t, 1.1)(f))

    def echo(self, tracks, steps, level, times=3):
        """Repeats from side to side, each darker."""
        for name in tracks.split():
            heard = self.tracks[name]
            whole = heard.copy()
            for i in range(1, times + 1):
                heard = filtered(heard[::-1], both(low_pass(3800, 1), high_pass(250)), loop=True) * level
                whole += np.roll(heard, steps * i * self.samples, axis=1)
            self.tracks[name] = whole

    def _making_way(self, seconds=0.22):
        """1 where nothing happens, falling to 0 with each bass drum."""
        shape = np.ones(self.length, np.float32)
        m = round(seconds * RATE)
        dip = 1 - np.cos(np.linspace(0, np.pi / 2, m)) ** 2
        for step in self.kicks:
            places = slice(step * self.samples, min(step * self.samples + m, self.length))
            shape[places] = np.minimum(shape[places], dip[: places.stop - places.start])
        return shape

    # --- the mix ---

    def mix(self, hall=2.0, **channels):
        """For each track: how loud it is while it plays, in dB; how much of it goes into the hall; how far it makes way for
        the bass drum. What it plays on is levelled first, so these figures are the balance that is heard."""
        missing = set(self.tracks) ^ set(channels)
        if missing:
            raise ValueError(f'Either not played or not mixed: {missing}')
        whole, sent = np.zeros((2, self.length)), np.zeros((2, self.length))
        way = self._making_way()
        for name, (level, room_, duck) in channels.items():
            track = self.tracks[name] * gain(level - programme_loudness(self.tracks[name]))
            if duck:
                track *= 1 - duck + duck * way
            whole += track
            sent += track * room_
        whole += room(filtered(sent, high_pass(180), loop=True), hall, 1.0, 5, 5200, loop=True) - filtered(
            sent, high_pass(180), loop=True
        )
        deep = filtered(np.mean(whole, axis=0), low_pass(110, 3), loop=True)  # a bass that is wide is lost on small speakers
        whole = filtered(whole, lambda f: 1 - low_pass(110, 3)(f), loop=True)
        aside = (whole[0] - whole[1]) / 2 * (WIDTH - 1)
        whole += np.stack([aside, -aside]) + filtered(deep, high_pass(30, 2), loop=True)
        return glued(whole)


def glued(sound):
    """Loud parts are taken back a little, and the tops are rounded."""
    sound = sound * gain(-programme_loudness(sound) - 18)
    power = np.maximum(filtered(np.mean(sound**2, axis=0), low_pass(4, 1), loop=True), 1e-9)
    over = np.maximum(10 * np.log10(power) + 17, 0)
    sound = sound * gain(-0.4 * over)
    return np.tanh(sound / 0.8) * 0.8
