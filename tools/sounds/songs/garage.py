"""Late, with the radio on: B minor, brushes and a vibraphone, and room for thoughts about wheels."""
from band import *
from desk import Song

KIT = {
    'kick': ('kick', [kick(50, 1.6, 0.26, 0.12, 1.0)], 1, 0),
    'snare': ('brushes', [snare(170, 0.13, 0.9, 2400, seed) for seed in (2, 3, 4)], 1, 0.1),
    'brush': ('brushes', [shaker(0.16, seed) for seed in (6, 7, 8)], 0.5, 0.1),
    'rim': ('brushes', [rim()], 0.7, 0.2),
    'ride': ('ride', [ride(0.6), ride(0.5)], 1, -0.35),
}
BEAT = {'kick': 'x......x..x.....', 'snare': '....x.......x...', 'brush': '..o...o...o...o.', 'ride': 'x...x.o.x...x.o.'}
FILLS = ({'snare': '....x.......x..,'}, {'snare': '....x..,..o.x,o,', 'kick': 'x.......x.......'})

FIRST = """
    r/4 D5/2 F#5 A5/6 F#5/2 | E5/6 C#5/2 A4/8 | r/4 B4/2 D5 F#5/6 G5/2 | F#5/6 E5/2 C#5/8 |
    r/4 A4/2 D5 F#5/6 E5/2 | D5/6 B4/2 F#4/8 | E5/4 G5 F#5 A#4 | D5/2 C#5 B4/8 r/4 |"""
SECOND = """
    B5/6 A5/2 F#5/4 D5 | E5/12 r/4 | A5/6 G5/2 E5/4 C#5 | D5/12 r/4 |
    G5/6 F#5/2 E5/4 B4 | C#5/4 E5 G5/2 F#5 E5/4 | F#5/6 E5/2 C#5/4 A#4 | B4/12 r/4 |"""


def garage():
    song = Song(84, 48, swing=0.22)
    first, second = 'Gmaj9 F#m7 Em9 A9 Dmaj9 Gmaj7 C#m7b5+F#7 Bm9', 'Gmaj7 A/C# F#m7 Bm7 Em9 A9 F#7 Bm9'
    bar = song.chords(0, 'Gmaj9 F#m7 Em9 A9')
    bar = song.chords(bar, first, 2)  # to 20
    bar = song.chords(bar, second)  # to 28
    bar = song.chords(bar, 'Em9 Em9 F#m7 F#m7 Gmaj9 Gmaj9 F#7 F#7')  # the break, to 36
    song.chords(bar, first + ' Gmaj9 F#m7 Em9 A9')

    song.comp('keys', electric_piano, 'x-------..x-----', (0, 28), 57, strum=0.012, loose=0.008)
    song.comp('keys', electric_piano, 'x---------------', (28, 36), 57, strum=0.03, loose=0.01)
    song.comp('keys', electric_piano, 'x-------..x-----', (36, 48), 57, strum=0.012, loose=0.008)
    walk = 'R-----.5R---5-<-' 'R-----.5R-3-5-<-'
    song.bass('bass', finger_bass, walk, (4, 28), 28, loose=0.006)
    song.bass('bass', finger_bass, 'R---------------' 'R-----------5---', (28, 36), 28)
    song.bass('bass', finger_bass, walk, (36, 46), 28, loose=0.006)
    song.drums(KIT, (2, 4), rim='x..x..x...x..x..', brush='..o...o...o...o.', loose=0.005)
    song.drums(KIT, (4, 28), fills=FILLS, loose=0.005, **BEAT)
    song.drums(KIT, (30, 36), rim='x..x..x...x..x..', brush='..o...o...o...o.', loose=0.005)
    song.drums(KIT, (36, 46), fills=FILLS, loose=0.005, **BEAT)

    song.tune('vibraphone', vibraphone, FIRST, 4, loose=0.009)
    song.tune(
        'guitar',
        nylon,
        'r/16 | r/8 C#5/2 E5 A5/4 | r/16 | r/8 A4/2 C#5 F#5/4 | r/16 | r/8 B4/2 D5 F#5/4 | r/16 | r/16 |',
        12,
        loose=0.008,
    )
    song.tune('vibraphone', vibraphone, FIRST, 12, loose=0.009)
    song.tune('flute', flute, SECOND, 20, loose=0.009)
    song.figure('guitar', nylon, '0.2.3.4.5.4.3.2.', (28, 36), 59, 0.8, loose=0.008)
    song.tune(
        'vibraphone', vibraphone, 'r/16 | r/8 B5/4 G5 | r/16 | r/8 A5/4 E5 | r/16 | r/8 D6/4 B5 | r/16 | r/16 |', 28, loose=0.009
    )
    song.tune('flute', flute, FIRST, 36, loose=0.009)
    song.tune('vibraphone', vibraphone, FIRST, 36, 0.6, loose=0.009)
    song.echo('vibraphone', 6, 0.25, 2)
    return song.mix(
        1.8,
        vibraphone=(-7, 0.25, 0),
        flute=(-7, 0.25, 0),
        guitar=(-10, 0.2, 0),
        keys=(-12, 0.15, 0.15),
        bass=(-8, 0, 0.15),
        kick=(-10, 0.02, 0),
        brushes=(-14, 0.12, 0),
        ride=(-20, 0.1, 0),
    )
