"""Neon on wet asphalt: F sharp minor, a pulse that never stops, and a tune that climbs."""
from band import *
from desk import Song

KIT = {
    'kick': ('kick', [kick(50, 3, 0.3)], 1, 0),
    'snare': ('snare', [gated_snare()], 1, 0),
    'hat': ('hats', [hat(0.035, seed) for seed in (4, 5, 6)], 0.7, 0.25),
    'open': ('hats', [hat(0.2)], 0.6, 0.25),
    'high': ('toms', [tom(190)], 1, -0.5),
    'middle': ('toms', [tom(140)], 1, 0),
    'low': ('toms', [tom(96, 0.55)], 1.1, 0.5),
    'crash': ('crash', [crash()], 1, -0.3),
}
BEAT = {'kick': 'x...x...x...x...', 'snare': '....x.......x...', 'hat': 'x.o.x.o.x.o.x.oo', 'open': '..x...x...x...x.'}
FILLS = (
    {'snare': '....x.......x.xx'},
    {
        'snare': '....x...x.......',
        'high': '..........xx....',
        'middle': '............xx..',
        'low': '..............xx',
        'kick': 'x...x...x.......',
    },
)

QUESTION = """r/4 C#5/2 F#5 A5/6 G#5/2 | F#5/6 E5/2 F#5/8 | r/4 C#5/2 E5 A5/4 B5/2 A5 | ~G#5/10 r/6 |"""
ANSWER = """r/4 C#5/2 F#5 A5/6 B5/2 | C#6/6 B5/2 A5/8 | B5/3 A5 G#5/2 E5/4 G#5 | F#5/12 r/4 |"""
CLIMB = """
    A5/6 F#5/2 A5/4 B5 | B5/6 G#5/2 B5/4 C#6 | C#6/6 A5/2 C#6/4 E6 | ~E6/6 C#6/2 A5/8 |
    ~D6/6! C#6/2 B5/4 A5 | B5/6 A5/2 G#5/4 B5 | ~C#6/6 B5/2 G#5/4 F5 | F#5/12 r/4 |"""
BELOW = """
    D5/8 F#5 | E5/8 G#5 | F#5/8 A5 | E5/8 C#5 | F#5/8 D5 | E5/8 G#5 | F5/8 G#5 | A5/12 r/4 |"""


def night_drive():
    song = Song(110, 64)
    verse, climb = 'F#m7 Dmaj7 Aadd9 E F#m7 Dmaj7 E F#m', 'D E F#m A/C# D E C#7 F#m'
    bar = song.chords(0, verse, 2)
    bar = song.chords(bar, climb)  # 16 to 24
    bar = song.chords(bar, 'Bm7 Bm7 F#m/A F#m/A Gmaj7 Gmaj7 C#sus C#7')  # the break
    bar = song.chords(bar, climb, 2)  # 32 to 48
    song.chords(bar, verse, 2)

    # The opening: the pulse and glass at once, the drums in bar 5.
    song.figure('glass', bells, '0.3.2.4.3.5.4.2.', (0, 8), 66, wide=0.6)
    song.figure('glass', bells, '0.3.2.4.3.5.4.2.', (24, 32), 66, wide=0.6)
    song.figure('glass', bells, '0.3.2.4.3.5.4.2.', (58, 64), 66, wide=0.6)
    for bars in ((0, 24), (32, 64)):
        song.bass('bass', pulse_bass, 'R.RO.RROR.RO.R5O' if bars[0] else 'R.RO.RROR.RO.ROO', bars, 30)
    song.bass('bass', pulse_bass, 'R-------------..' 'R-----------R.5.', (24, 32), 30)
    song.figure('arpeggio', pluck, '0213241302132435', (8, 24), 61, wide=0.5)
    song.figure('arpeggio', pluck, '0213241302132435', (30, 60), 61, wide=0.5)
    song.comp('pad', pad, 'x---------------', (0, 64), 54)

    song.drums(KIT, (4, 8), kick='x...x...x...x...', hat='..x...x...x...x.', fills=FILLS[1:])
    song.drums(KIT, (8, 24), fills=FILLS, **BEAT)
    song.drums(KIT, (28, 30), kick='x.......x.......')
    song.drums(KIT, (30, 31), kick='x...x...x...x...', snare='o...o...o...o...')
    song.drums(KIT, (31, 32), kick='x...x...x.......', snare='o.o.o.o.xxxx....', high='............xx..', low='..............XX')
    song.drums(KIT, (32, 56), fills=FILLS, **BEAT)
    song.drums(KIT, (56, 64), fills=FILLS[1:], every=8, kick='x...x...x...x...', hat='x.o.x.o.x.o.x.oo')
    for at in (0, 8, 16, 24, 32, 40, 48, 56):
        song.drums(KIT, (at, at + 1), crash='x...............')
    song.put('air', riser(4 * 16 * song.samples / RATE), 28 * 16)
    song.put('air', riser(2 * 16 * song.samples / RATE), 14 * 16, 0.6)

    song.tune('lead', lead, QUESTION + ANSWER, 8)
    song.tune('lead', lead, CLIMB, 16)
    song.tune('lead', lead, 'r/16 | r/4 F#5/4 C#5/8 | r/16 | r/4 A5/4 F#5/8 | r/16 | r/4 B5/4 F#5/8 | r/16 | r/16 |', 24)
    song.tune('lead', lead, CLIMB + CLIMB, 32)
    song.tune('low_lead', lead, BELOW, 32)
    song.tune('low_lead', lead, CLIMB, 40, up=-12)
    song.tune('strings', strings, BELOW, 40, up=12)
    song.tune('lead', lead, QUESTION + ANSWER, 48)
    song.tune('low_lead', lead, QUESTION + ANSWER, 48, up=-12)
    song.tune('lead', lead, 'r/16 | r/16 | r/4 C#5/2 E5 A5/4 B5/2 A5 | ~G#5/10 r/6 | r/16 | r/16 | r/16 | r/16 |', 56)

    song.filter('arpeggio', (8, 16), 900, 5000)
    song.filter('arpeggio', (30, 32), 500, 6000)
    song.filter('bass', (0, 4), 250, 2500)
    song.fade('bass pad glass', (60, 64), 0, -3)
    song.echo('lead', 3, 0.34)
    song.echo('glass', 3, 0.4)
    return song.mix(
        2.4,
        lead=(-6, 0.22, 0),
        strings=(-12, 0.3, 0.2),
        low_lead=(-11, 0.2, 0.2),
        bass=(-7, 0, 0.55),
        arpeggio=(-13, 0.12, 0.4),
        pad=(-13, 0.2, 0.6),
        glass=(-12, 0.35, 0),
        kick=(-6, 0, 0),
        snare=(-7, 0.12, 0),
        hats=(-19, 0.02, 0),
        toms=(-9, 0.15, 0),
        crash=(-17, 0.1, 0),
        air=(-15, 0.2, 0),
    )
