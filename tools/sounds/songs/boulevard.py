"""Palms, chrome and brass: B flat major, a slapped bass, and chords that never quite come home."""
from band import *
from desk import Song

KIT = {
    'kick': ('kick', [kick(52, 2.4, 0.24, 0.35)], 1, 0),
    'snare': ('snare', [snare(200, 0.13, 0.8, 3000, seed) for seed in (2, 3)], 1, 0),
    'clap': ('snare', [clap()], 0.6, 0.1),
    'hat': ('hats', [hat(0.03, seed) for seed in (4, 5, 6)], 0.7, 0.3),
    'open': ('hats', [hat(0.17)], 0.7, 0.3),
    'conga': ('congas', [conga(215), conga(208)], 0.8, -0.45),
    'deep': ('congas', [conga(160, 0.15)], 1, -0.6),
    'crash': ('crash', [crash(1.6)], 1, -0.3),
}
BEAT = {
    'kick': 'x...x...x...x...',
    'snare': '....x..,....x.,.',
    'clap': '....x.......x...',
    'hat': 'x,o,x,o,x,o,x,o,',
    'open': '..x...x...x...x.',
    'conga': '..xx..x...x..xx.',
    'deep': 'x......x.x......',
}
FILLS = ({'snare': '....x..,..x.xx.x'}, {'snare': '....x...x.xxx.xx', 'conga': 'xxxxxx..xxxx.x..', 'kick': 'x...x...x.......'})

CALL = """r/2 G4 Bb4 D5/3 F5 D5/4 | r/2 C5 E5/4 D5/2 C5/6 | r/2 G4 Bb4 D5/3 F5 G5/4 | ~E5/8 r/8 |"""
REPLY = """r/2 G4 Bb4 D5/3 F5 D5/4 | r/2 C5 E5/4 G5/2 Bb5/6 | A5/3 G5 F5/2 D5/3 F5 D5/2 | ~G5/8 r/8 |"""
CHORUS = """
    r/2 G5 F5 G5 Bb5/4 G5 | A5/6 G5/2 F5/6 r/2 | F5/4 D5/2 F5 A5/4 C6 | ~Bb5/10 r/6 |
    r/2 Eb5 D5 Eb5 G5/4 Eb5 | C6/6! A5/2 F5/4 A5 | ~D6/6 C6/2 Bb5/4 F5 | ~Ab5/8 r/2 F5 Ab5 Bb5 |"""
CHORUS_END = """
    r/2 G5 F5 G5 Bb5/4 G5 | A5/6 G5/2 F5/6 r/2 | F5/4 D5/2 F5 A5/4 C6 | ~Bb5/10 r/6 |
    r/2 Eb5 D5 Eb5 G5/4 Eb5 | C6/6! D6/2 Eb6/4 C6 | ~D6/8 C6/2 Bb5 F5/4 | ~Bb5/12 r/4 |"""
PUNCHES = 'r/6 G5/1! r/5 G5/1! r/3 | r/16 | r/6 F5/1! r/5 F5/1! r/3 | r/12 D5/2! F5! |'


def boulevard():
    song = Song(119, 64, swing=0.13)
    funk, royal = 'Gm7 C9 Gm7 C9', 'Ebmaj7 F7 Dm7 Gm7 Cm7 F7 Bbmaj7 Bb7'
    home = 'Ebmaj7 F7 Dm7 Gm7 Cm7 F7 Bbmaj7 Bbmaj7'
    bar = song.chords(0, funk, 4)  # to 16
    bar = song.chords(bar, royal)  # to 24
    bar = song.chords(bar, 'Ebmaj7 Ebmaj7 Dm7 Dm7 Cm7 Cm7 F9 F7')  # the break, to 32
    bar = song.chords(bar, royal + ' ' + home)  # to 48
    song.chords(bar, funk, 4)

    slap = 'R..R..O.R.7.O.5.' 'R..R..O.R..5.7<.'
    song.bass('bass', slap_bass, slap, (0, 24), 31)
    song.bass('bass', slap_bass, 'R-----..........' 'R-----....5.7.<.', (24, 32), 31)
    song.bass('bass', slap_bass, 'R.O.R.O.R.O.5.O.' 'R.O.R.O.R.5.7.<.', (32, 48), 31)
    song.bass('bass', slap_bass, slap, (48, 64), 31)
    song.comp('clavinet', clavinet, '..x..xo..x.x..o.', (0, 16), 60)
    song.comp('clavinet', clavinet, '..x..xo..x.x..o.', (32, 64), 60)
    song.comp('piano', electric_piano, 'x-----..x---..x-', (16, 24), 58)
    song.comp('piano', electric_piano, 'x---------------', (24, 32), 58)
    song.comp('piano', electric_piano, 'x-----..x---..x-', (32, 48), 58)
    song.comp('strings', strings, 'x---------------', (16, 24), 67)
    song.comp('strings', strings, 'x---------------', (28, 48), 67)

    song.drums(KIT, (0, 4), hat=BEAT['hat'], conga=BEAT['conga'], deep=BEAT['deep'], kick=BEAT['kick'], fills=FILLS[1:])
    song.drums(KIT, (4, 24), fills=FILLS, **BEAT)
    song.drums(KIT, (24, 30), conga=BEAT['conga'], deep=BEAT['deep'], hat='x...x...x...x...')
    song.drums(KIT, (30, 32), conga=BEAT['conga'], clap='x...x...x...x...' 'x.x.x.x.xxxx....', kick='x...x...x...x...')
    song.drums(KIT, (32, 64), fills=FILLS, **BEAT)
    for at in (4, 16, 32, 40, 48, 56):
        song.drums(KIT, (at, at + 1), crash='x...............')
    song.put('air', riser(2 * 16 * song.samples / RATE), 30 * 16)

    song.tune('brass', brass, PUNCHES, 0)
    song.tune('brass', brass, PUNCHES, 0, up=-5)
    song.tune('organ', organ, CALL + REPLY, 8)
    song.tune('brass', brass, CHORUS, 16)
    song.tune('organ', organ, 'G5/16 | r/4 F5 Eb5 D5 | F5/16 | r/4 A5 G5 F5 | Eb5/16 | r/4 G5 Bb5 C6 | ~D6/16 | C6/8 A5 |', 24)
    song.tune('brass', brass, CHORUS + CHORUS_END, 32)
    song.tune('low_brass', brass, CHORUS + CHORUS_END, 32, up=-12)
    song.tune('organ', organ, (CALL + REPLY) * 2, 48)
    for up, level in ((0, 0.8), (-5, 0.6)):
        song.tune('brass', brass, PUNCHES * 4, 48, level, up)
    song.filter('strings', (28, 32), 600, 6000)
    song.echo('organ', 3, 0.2, 2)
    return song.mix(
        1.5,
        brass=(-6, 0.16, 0),
        organ=(-8, 0.15, 0),
        bass=(-7, 0, 0.3),
        clavinet=(-12, 0.05, 0.1),
        piano=(-13, 0.12, 0.2),
        strings=(-14, 0.25, 0.3),
        kick=(-7, 0, 0),
        snare=(-9, 0.08, 0),
        hats=(-18, 0.02, 0),
        congas=(-14, 0.1, 0),
        crash=(-18, 0.1, 0),
        air=(-16, 0.2, 0),
        low_brass=(-12, 0.16, 0),
    )
