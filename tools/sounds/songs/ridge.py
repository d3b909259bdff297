"""Guitars on a mountain road: E minor, a riff that is answered, a chorus with open arms, and a solo."""
from band import *
from desk import Song

KIT = {
    'kick': ('kick', [kick(58, 1.8, 0.24, 0.55, 1.4)], 1, 0),
    'snare': ('snare', [snare(178, 0.2, 0.85, 2600, seed) for seed in (2, 3, 5)], 1, 0),
    'hat': ('cymbals', [hat(0.05, seed) for seed in (4, 5, 6)], 0.7, 0.3),
    'open': ('cymbals', [hat(0.3)], 0.6, 0.3),
    'ride': ('cymbals', [ride()], 0.9, -0.3),
    'crash': ('cymbals', [crash(), crash(1.9)], 1, 0.35),
    'high': ('toms', [tom(170)], 1, -0.4),
    'middle': ('toms', [tom(125)], 1, 0.1),
    'low': ('toms', [tom(88, 0.5)], 1.1, 0.5),
}
VERSE = {'kick': 'x.....x.x.x.....', 'snare': '....x..,....x...', 'hat': 'x.o.x.o.x.o.x.o.'}
CHORUS = {'kick': 'x..x..x.x..x..x.', 'snare': '....x.......x..,', 'ride': 'x.o.x.o.x.o.x.o.'}
FILLS = (
    {'snare': '....x.......x.xx', 'open': '..............x.'},
    {'snare': '....x...xx......', 'high': '..........xx....', 'middle': '............x...', 'low': '.............xxx'},
    {'snare': 'x.xxx.xxx.xx....', 'low': '............xxxx', 'kick': 'x...x...x...x...'},
)

# Two bars of riff; the lead answers in the two behind it.
LICKS = """
    r/16 | r/16 | r/2 B4 D5 E5/4 G5/2 ~A5/4 | ~G5/2 E5 D5 ~E5/10 |
    r/16 | r/16 | r/2 E5 G5 A5/4 B5/2 ~D6/4 | ~B5/2 A5 G5 ~A5/10 |
    r/16 | r/16 | r/2 B4 D5 E5/4 G5/2 ~A5/4 | ~B5/6 A5/2 G5/4 E5 |
    r/16 | r/16 | B5/3 ~A5 G5/2 A5/3 G5 E5/2 | G5/2 F#5 D5 ~E5/10 |"""
CHORUS_TUNE = """
    G5/4 E5/2 G5 A5/4 B5 | ~B5/6 A5/2 G5/4 D5 | A5/6 G5/2 F#5/4 D5 | ~E5/12 r/4 |
    G5/4 E5/2 G5 A5/4 B5 | ~D6/6! B5/2 G5/4 B5 | ~A5/4 F#5 A5 D6 | ~B5/8 D#6/8 |"""
CHORUS_END = """
    G5/4 E5/2 G5 A5/4 B5 | ~B5/6 A5/2 G5/4 D5 | A5/6 G5/2 F#5/4 D5 | ~E5/12 r/4 |
    E6/4! D6/2 B5 G5/4 B5 | ~D6/6 B5/2 G5/4 B5 | ~A5/4 B5/2 A5 F#5/4 D5 | ~E5/14 r/2 |"""
SOLO = """
    E5/2 G5 A5 B5 ~D6/4 B5/2 A5 | ~B5/8 r/2 B5 D6 E6 | ~E6/6! D6/2 B5 A5 G5 A5 | ~B5/12 r/4 |
    C6/2 B5 G5 E5 C6 B5 G5 E5 | D6/2 B5 G5 D5 D6 B5 G5 D5 | E6/3 ~D6 B5/2 D6/3 ~B5 A5/2 | ~B5/8 ~D#6/8 |"""


# Two bars: open chords, and muted strings between them.
OPEN = 'E2/2 r/4 G2/2 r/4 A2/4 | r/6 B2/2 A2 G2 E2/4 |'
MUTED = 'r/2 E2/1 E2 E2/2 r E2/1 E2 E2/2 r/4 | E2/2 E2/1 E2 E2/2 r/10 |'


def riff(song, bars):
    for bar in range(*bars, 2):
        song.tune('guitars', power_chord, OPEN, bar)
        song.tune('guitars', muted_chord, MUTED, bar, 0.8)
        song.tune('bass', finger_bass, OPEN, bar, up=-12)
        song.tune('bass', finger_bass, MUTED, bar, up=-12)


def ridge():
    song = Song(144, 76)
    bar = song.chords(0, 'Em', 24)
    chorus = 'C G D Em C G D B7'
    bar = song.chords(bar, chorus)  # 24 to 32
    bar = song.chords(bar, 'Em9 Cmaj7 G D/F# Em9 Cmaj7 Am7 B7')  # the break, to 40
    bar = song.chords(bar, 'Em D C G C G D B7')  # the solo, to 48
    bar = song.chords(bar, chorus + ' C G D Em C G D Em')  # to 64
    song.chords(bar, 'Em', 12)

    riff(song, (0, 24))
    riff(song, (64, 76))
    for bars in ((24, 32), (40, 64)):
        song.bass('guitars', power_chord, 'R-----R-R-----R-', bars, 40)
        song.bass('bass', finger_bass, 'R.R.R.R.R.R.R.5.' 'R.R.R.R.R.R.5.<.', bars, 28)
    song.figure('clean', steel, '0.2.3.4.5.4.3.2.', (32, 40), 52, wide=0.4, loose=0.004)
    song.figure('clean', steel, '0.2.3.4.5.4.3.2.', (24, 32), 64, wide=0.4, level=0.5)
    song.figure('clean', steel, '0.2.3.4.5.4.3.2.', (48, 64), 64, wide=0.4, level=0.5)
    song.bass('bass', finger_bass, 'R-------5---R---', (32, 40), 28)

    song.drums(KIT, (0, 2), hat='x...x...x...x...')
    song.drums(KIT, (2, 4), hat='x...x...x...x...', kick='x...x...x...x...', fills=FILLS[2:], every=2)
    song.drums(KIT, (4, 24), fills=FILLS, **VERSE)
    song.drums(KIT, (24, 32), fills=FILLS[1:], **CHORUS)
    song.drums(KIT, (32, 38), low='x.....x.........', middle='..........x...x.', ride='x...x...x...x...')
    song.drums(KIT, (38, 40), fills=FILLS[2:], every=2, snare='o.o.o.o.o.o.o.o.', kick='x...x...x...x...')
    song.drums(KIT, (40, 64), fills=FILLS, **CHORUS)
    song.drums(KIT, (64, 76), fills=FILLS, **VERSE)
    for at in (2, 4, 24, 28, 32, 40, 44, 48, 52, 56, 60, 64):
        song.drums(KIT, (at, at + 1), crash='x...............')

    song.tune('lead', lead_guitar, LICKS, 8)
    song.tune('lead', lead_guitar, CHORUS_TUNE, 24)
    song.tune('lead', lead_guitar, SOLO, 40)
    song.tune('lead', lead_guitar, CHORUS_TUNE + CHORUS_END, 48)
    song.tune('second', lead_guitar, CHORUS_TUNE + CHORUS_END, 48, up=-12, side=-0.4)
    song.tune('lead', lead_guitar, 'r/16 | r/16 | r/2 B4 D5 E5/4 G5/2 ~A5/4 | ~G5/2 E5 D5 ~E5/10 |', 64)
    song.echo('lead', 6, 0.22, 2)
    song.echo('clean', 3, 0.3, 3)
    return song.mix(
        1.4,
        lead=(-5, 0.15, 0),
        second=(-13, 0.15, 0),
        guitars=(-9, 0.05, 0),
        clean=(-12, 0.25, 0),
        bass=(-9, 0, 0.25),
        kick=(-8, 0.02, 0),
        snare=(-8, 0.14, 0),
        toms=(-9, 0.14, 0),
        cymbals=(-16, 0.06, 0),
    )
