"""A morning with all doors open: G major in twelve eighths, wood, strings of gut, and a whistle over them."""
from band import *
from desk import Song

KIT = {
    'kick': ('kick', [kick(56, 1.5, 0.24, 0.1, 1.1)], 1, 0),
    'shaker': ('shaker', [shaker(0.06, seed) for seed in (6, 7, 8)], 0.8, 0.4),
    'high': ('congas', [conga(230), conga(224)], 0.8, -0.4),
    'low': ('congas', [conga(165, 0.15)], 1, -0.2),
    'rim': ('congas', [rim()], 0.45, 0.5),
    'clap': ('claps', [clap()], 1, 0.1),
}
# Three against two: the low drum walks in dotted steps, the rim in plain ones.
BEAT = {'kick': 'x.....x.....', 'shaker': 'xooxooxooxoo', 'high': '..x..xx..x.x', 'low': 'x...x...x...', 'rim': 'x.x.x..x.x.x'}
FILLS = ({'high': 'x.xxx.xx.xxx'}, {'high': 'xxxxxx......', 'low': '......xxxxxx'})

FIRST = """
    D5/2 G5/1 A5/3 B5/6 | A5/2 G5/1 E5/3 G5/6 | E5/2 G5/1 B5/3 A5 G5 | A5/9 r/3 |
    D5/2 G5/1 A5/3 B5 D6 | E6/2! D6/1 B5/3 C6 A5 | C6/2 B5/1 A5/3 F#5/2 G5/1 A5/3 | G5/9 r/3 |"""
SECOND = """
    B5/6 G5/3 B5 | A5/6 F#5/3 D5 | G5/2 A5/1 G5/3 E5 G5 | D5/9 r/3 |
    E5/6 A5/3 C6 | B5/6 F#5/3 A5 | C6/3 B5/2 A5/1 G5/3 E5 | ~F#5/6 A5/6 |"""
BELOW = """
    G4/6 D5 | C5/6 E5 | B4/6 E5 | F#5/6 D5 | G4/6 D5 | C5/6 E5 | A4/6 F#4 | B4/9 r/3 |"""


def showroom():
    song = Song(92, 54, steps=12, beat=3)
    first, second = 'G Cadd9 Em7 D G Cadd9 Am7+D7 G', 'Em7 Bm7 Cmaj7 G/B Am7 Bm7 Cmaj7 D'
    bar = song.chords(0, 'G Cadd9 G D')
    bar = song.chords(bar, first, 2)  # to 20
    bar = song.chords(bar, second)  # to 28
    bar = song.chords(bar, 'Cadd9 G/B Am7 G Cadd9 G/B Am7 D')  # the break, to 36
    bar = song.chords(bar, first + ' ' + first)  # to 52
    song.chords(bar, 'Cadd9 D')

    wood = '0.2.1.3.2.4.' '0.2.1.3.4.3.'
    for bars in ((0, 28), (32, 54)):
        song.figure('marimba', marimba, wood, bars, 62, wide=0.3, loose=0.005)
    song.figure('low_marimba', marimba, '0..0..1..0.1', (8, 28), 50, loose=0.005)
    song.figure('low_marimba', marimba, '0..0..1..0.1', (36, 54), 50, loose=0.005)
    song.comp('guitar', nylon, 'x--o-ox-o-o-', (4, 20), 55, strum=0.008, loose=0.005)
    song.figure('guitar', nylon, '012345432101', (20, 36), 55, loose=0.006)
    song.comp('guitar', nylon, 'x--o-ox-o-o-', (36, 54), 55, strum=0.008, loose=0.005)
    walk = 'R----5R--5-<'
    song.bass('bass', finger_bass, walk, (4, 28), 31)
    song.bass('bass', finger_bass, 'R-----------', (28, 36), 31)
    song.bass('bass', finger_bass, walk, (36, 54), 31)

    song.drums(KIT, (2, 4), shaker=BEAT['shaker'], high=BEAT['high'], loose=0.004)
    song.drums(KIT, (4, 28), fills=FILLS, loose=0.004, **BEAT)
    song.drums(KIT, (32, 36), shaker=BEAT['shaker'], high=BEAT['high'], fills=FILLS[1:], loose=0.004)
    song.drums(KIT, (36, 54), fills=FILLS, loose=0.004, clap='...x.....x..', **BEAT)

    song.tune('flute', flute, FIRST, 4, loose=0.007)
    song.tune('flute', flute, FIRST, 12, loose=0.007)
    song.tune('glockenspiel', glockenspiel, BELOW, 12, up=12, loose=0.007)
    song.tune('strings', strings, SECOND, 20, up=-12)
    song.tune('flute', flute, SECOND, 20, loose=0.007)
    song.tune('glockenspiel', glockenspiel, 'E6/6 D6 | B5/12 | C6/6 E6 | D6/12 | E6/6 G6 | D6/12 | C6/6 E6 | F#6/12 |', 28)
    song.comp('strings', strings, 'x-----------', (32, 36), 55, 0.5)
    song.tune('flute', flute, FIRST + FIRST, 36, loose=0.007)
    song.tune('strings', strings, BELOW + BELOW, 36)
    song.tune('glockenspiel', glockenspiel, FIRST, 44, 0.7, loose=0.007)
    song.echo('glockenspiel', 6, 0.3, 2)
    return song.mix(
        1.7,
        flute=(-7, 0.25, 0),
        strings=(-13, 0.3, 0),
        glockenspiel=(-14, 0.3, 0),
        marimba=(-9, 0.15, 0),
        guitar=(-10, 0.12, 0),
        bass=(-8, 0, 0.15),
        kick=(-11, 0.02, 0),
        shaker=(-21, 0.05, 0),
        congas=(-13, 0.12, 0),
        claps=(-17, 0.15, 0),
        low_marimba=(-12, 0.1, 0),
    )
