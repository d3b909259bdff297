#!/usr/bin/python3
"""Makes the game's sounds anew and writes them into content/: all, or those whose names hold one of the given words.

Needs python3-numpy and vorbis-tools. The same sources give the same sounds, so only what was changed changes.
"""
import pathlib
import subprocess
import sys
import wave

import cars
import interface
import music
from synth import RATE, faded, gain, loudness, np, programme_loudness

CONTENT = pathlib.Path(__file__).resolve().parents[2] / 'content'
FOLDERS = {'interface': 'screens/sounds', 'cars': 'cars/sounds', 'music': 'sound/music'}
PLAIN = {'interface': -25, 'cars': -17, 'music': -16.5}  # how loud a sound of level 0 becomes, in dB
LONG = 1.3  # seconds; longer ones are compressed, and decoded when they are first wanted


def levelled(sound, level, measure):
    """So loud, and never cut off."""
    sound = sound * gain(level - measure(sound))
    over = np.abs(sound) > 0.7
    return np.where(over, np.sign(sound) * (0.7 + 0.28 * np.tanh((np.abs(sound) - 0.7) / 0.28)), sound)


def write(path, sound):
    path.parent.mkdir(parents=True, exist_ok=True)
    whole = np.atleast_2d(np.round(sound * 32767).astype('<i2'))
    with wave.open(str(path), 'wb') as file:
        file.setnchannels(len(whole))
        file.setsampwidth(2)
        file.setframerate(RATE)
        file.writeframes(whole.T.tobytes())


def compress(path, quality):
    subprocess.run(['oggenc', '--quiet', '--serial', '1', '--quality', str(quality), str(path)], check=True)
    path.unlink()


def main(words):
    tables = (('interface', interface.SOUNDS, interface.LOOPS), ('cars', cars.SOUNDS, cars.LOOPS), ('music', {}, music.LOOPS))
    for folder, sounds, loops in tables:
        for name, (level, make) in {**sounds, **loops}.items():
            if words and not any(word in name for word in words):
                continue
            sound = make()
            measure = programme_loudness if folder == 'music' else loudness
            sound = levelled(sound if name in loops else faded(sound), PLAIN[folder] + level, measure)
            path = CONTENT / FOLDERS[folder] / f'{name}.wav'
            write(path, sound)
            if folder == 'music' or sound.shape[-1] > (6 if name in loops else LONG) * RATE:
                compress(path, 3 if folder == 'music' else 4)
            print(f'{name}: {sound.shape[-1] / RATE:.2f} s, peak {20 * np.log10(np.max(np.abs(sound))):.1f} dB')


main(sys.argv[1:])
