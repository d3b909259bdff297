"""Somebody is behind you: D minor, broken drums at 174 beats, short strings and a bass that growls."""
from band import *
from desk import Song

KIT = {
    'kick': ('kick', [kick(54, 2.6, 0.22, 0.5)], 1, 0),
    'snare': ('snare', [snare(205, 0.15, 1.0, 3600, seed) for seed in (2, 3, 4)], 1, 0),
    'hat': ('hats', [hat(0.03, seed) for seed in (4, 5, 6, 7)], 0.6, 0.3),
    'ride': ('hats', [ride(0.5)], 0.8, -0.3),
    'crash': ('crash', [crash(1.8)], 1, 0.3),
    'drum': ('war_drums', [tom(70, 0.7), tom(74, 0.7)], 1, -0.2),
    'boom': ('war_drums', [boom()], 1.4, 0),
}
BREAK = {
    'kick': 'x.........x.....' 'x.x.......x.....',
    'snare': '....x..,.,..x..,' '....x..,.,..x.,,',
    'hat': 'x.o.x.o.x.o.x.o.',
}
FILLS = ({'snare': '....x..,.x..x.x.'}, {'snare': 'x..x..x..x..xxxx', 'kick': 'x...............'})

# Long notes over the haste: it asks up to the dominant, and is answered from above.
THEME = """
    D5/16 | r/4 A4/4 D5 E5 | F5/16 | E5/8 D5 | G5/12 F5/4 | E5/8 D5 | C#5/16 | r/4 A4/4 C#5 E5 |
    D5/16 | r/4 A4/4 D5 F5 | A5/16 | G5/8 F5 | Bb5/12! A5/4 | G5/8 E5 | G5/4 F5 E5 C#5 | D5/12 r/4 |"""
COUNTER = """
    r/8 F4/4 A4 | D4/16 | r/8 D4/4 F4 | Bb4/16 | r/8 Bb4/4 D5 | G4/16 | r/8 E4/4 G4 | A4/16 |
    r/8 F4/4 A4 | D5/16 | r/8 F5/4 D5 | Bb4/16 | r/8 D5/8 | G4/16 | A4/8 C#5 | D5/12 r/4 |"""
ALARM = 'r/4 A5/2! r A5! r Bb5/4! | r/16 | r/4 A5/2! r A5! r G5/4! | r/16 |'


def pursuit():
    song = Song(174, 88)
    theme = 'Dm Dm Bb Bb Gm Gm A A Dm Dm Bb Bb Gm Gm A7 Dm'
    bar = song.chords(0, 'Dm Dm Dm Dm Bb Bb A A')
    bar = song.chords(bar, theme, 2)  # to 40
    bar = song.chords(bar, 'Dm Dm Eb/D Eb/D Gm F/A Bb A7')  # the break, to 48
    bar = song.chords(bar, theme, 2)  # to 80
    song.chords(bar, 'Dm Dm Dm Dm Bb Bb A A')

    running = '0.1.2.1.0.1.2.3.'
    song.figure('strings', short_strings, '0.12.10.0.12.13.', (0, 40), 62)
    song.figure('strings', short_strings, '0.12.10.0.12.13.', (44, 88), 62)
    song.figure('low_strings', short_strings, running, (0, 8), 50)
    song.figure('low_strings', short_strings, running, (24, 40), 50)
    song.figure('low_strings', short_strings, running, (44, 88), 50)

    growl = 'R-----..R-..R-..' 'R-----..5-..<---'
    for bars in ((8, 40), (48, 80)):
        song.bass('bass', reese, growl, bars, 26)
    song.bass('bass', reese, 'R---------------' 'R-------------..', (40, 48), 26)
    song.bass('bass', reese, 'R---------------', (82, 88), 26)

    song.drums(KIT, (0, 4), hat='x.o.x.o.x.o.x.o.', kick='x...............', drum='x.....x.....x...')
    song.drums(KIT, (4, 8), fills=FILLS[1:], drum='x.....x.....x...', **BREAK)
    song.drums(KIT, (8, 40), fills=FILLS, every=8, **BREAK)
    song.drums(KIT, (40, 44), drum='x...............' 'x.........x.x...')
    song.drums(KIT, (44, 46), drum='x...x...x...x...', snare='o...o...o...o...')
    song.drums(KIT, (46, 47), drum='x...x...x...x...', snare='o.o.o.o.o.o.o.o.')
    song.drums(KIT, (47, 48), snare='ooooooooxxxx....', drum='x...x...........')
    song.drums(KIT, (48, 80), fills=FILLS, every=8, ride='x...x...x...x...', **BREAK)
    song.drums(KIT, (80, 88), drum='x.....x.....x...', fills=({'snare': '........o.o.xxxx'},), every=8, hat='x.o.x.o.x.o.x.o.')
    for at in (0, 8, 24, 48, 64, 80):
        song.drums(KIT, (at, at + 1), crash='x...............')
    song.drums(KIT, (40, 41), boom='x...............')
    song.drums(KIT, (44, 45), boom='x...............')
    song.put('air', riser(4 * 16 * song.samples / RATE), 44 * 16)
    song.put('air', riser(4 * 16 * song.samples / RATE), 4 * 16, 0.6)

    song.tune('horns', brass, THEME, 8, up=-12)
    song.tune('horns', brass, THEME, 24)
    song.tune('high_strings', strings, COUNTER, 24, up=12)
    song.tune(
        'piano',
        piano,
        'D5/16 | r/8 A4/4 F5 | Eb5/16 | r/16 | Bb5/8 G5/4 D5 | A5/8 C6/4 A5 | D6/8 Bb5/4 D6 | C#6/8 E6 |',
        40,
    )
    song.comp('high_strings', strings, 'x---------------', (40, 48), 62, 0.5)
    song.tune('horns', brass, THEME + THEME, 48)
    song.tune('horns', brass, THEME, 64, up=-12, level=0.8)
    song.tune('high_strings', strings, COUNTER, 48, up=12)
    song.tune('high_strings', strings, THEME, 64, up=12)
    song.tune('alarm', lead, ALARM, 0)
    song.tune('alarm', lead, ALARM + ALARM, 80)

    song.filter('strings', (0, 4), 1200, 8000)
    song.filter('bass', (40, 48), 350, 1500)
    song.fade('high_strings', (40, 48), -5, 2)
    song.echo('piano', 6, 0.45)
    song.echo('alarm', 3, 0.3, 3)
    return song.mix(
        2.2,
        horns=(-7, 0.25, 0),
        strings=(-11, 0.15, 0),
        bass=(-7, 0, 0.5),
        piano=(-8, 0.35, 0),
        alarm=(-14, 0.3, 0),
        kick=(-8, 0, 0),
        snare=(-7, 0.06, 0),
        hats=(-18, 0.02, 0),
        crash=(-17, 0.1, 0),
        air=(-15, 0.2, 0),
        low_strings=(-13, 0.12, 0.2),
        high_strings=(-12, 0.3, 0.2),
        war_drums=(-10, 0.2, 0),
    )
