#!/usr/bin/env python3
"""Makes the surfaces of the content: make.py [NAME...]. Each repeats without a seam."""
import math
import os
import random
import struct
import sys
import zlib

import sign_lamps

SIZE = 512
HERE = os.path.dirname(os.path.abspath(__file__))
CONTENT = os.path.join(HERE, '..', '..', 'content')
TESTS = '../tests/content'
FOLDERS = {'Leaves': TESTS + '/scenery/trees', 'NumberPlate': 'bench/saloon', 'AsphaltBumps': TESTS + '/scenery/surfaces',
           'Clouds': 'engine/sky', 'CarBlob': 'cars/shared',
           'SignLetters': 'roads/signs', 'SignArrows': 'roads/signs'}  # all others: roads/surfaces


def noise(cells, seed):
    """Soft hills: one random height for each cell of a grid, from 0 to 1."""
    chance = random.Random(seed)
    grid = [[chance.random() for _ in range(cells)] for _ in range(cells)]
    steps = []
    for i in range(SIZE):
        at = i * cells / SIZE
        cell, part = int(at), at - int(at)
        steps.append((cell % cells, (cell + 1) % cells, part * part * (3 - 2 * part)))
    out = []
    for y0, y1, v in steps:
        low, high = grid[y0], grid[y1]
        row = [a + (b - a) * v for a, b in zip(low, high)]
        out.extend(row[x0] + (row[x1] - row[x0]) * u for x0, x1, u in steps)
    return out


def hills(cells, seed, octaves, fade=0.5):
    total, part, sums = [0.0] * (SIZE * SIZE), 1.0, 0.0
    for i in range(octaves):
        layer = noise(min(cells << i, SIZE), seed + i)
        total = [t + part * n for t, n in zip(total, layer)]
        sums += part
        part *= fade
    return [t / sums for t in total]


def grains(cells, seed):
    """Stones: how far each pixel lies from the next edge between them, and a number for its stone."""
    chance = random.Random(seed)
    points = [[(chance.random(), chance.random(), chance.random()) for _ in range(cells)] for _ in range(cells)]
    edges, stones = [], []
    for y in range(SIZE):
        ay = y * cells / SIZE
        cy = int(ay)
        for x in range(SIZE):
            ax = x * cells / SIZE
            cx = int(ax)
            first = second = 9.0
            stone = 0
            for j in (cy - 1, cy, cy + 1):
                row = points[j % cells]
                for i in (cx - 1, cx, cx + 1):
                    px, py, number = row[i % cells]
                    away = (i + px - ax) ** 2 + (j + py - ay) ** 2
                    if away < first:
                        first, second, stone = away, first, number
                    elif away < second:
                        second = away
            edges.append(math.sqrt(second) - math.sqrt(first))
            stones.append(stone)
    return edges, stones


def write(name, pixels, width=SIZE):
    """pixels: rows of `width` times (red, green, blue) from 0 to 1."""
    rows, height = bytearray(), len(pixels) // width
    for y in range(height):
        rows.append(1)  # each byte is stored as the difference from the one to its left
        before = (0, 0, 0)
        for x in range(width):
            now = tuple(min(255, max(0, round(c * 255))) for c in pixels[y * width + x])
            rows.extend((n - b) & 255 for n, b in zip(now, before))
            before = now

    def part(kind, data):
        return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))
    with open(os.path.join(CONTENT, FOLDERS.get(name, 'roads/surfaces'), name + '.png'), 'wb') as file:
        file.write(b'\x89PNG\r\n\x1a\n' + part(b'IHDR', struct.pack('>IIBBBBB', width, height, 8, 2, 0, 0, 0)) +
                   part(b'IDAT', zlib.compress(bytes(rows), 9)) + part(b'IEND', b''))


def normals(height, strength):
    """A normal map of heights; rows run downwards, y upwards."""
    out = []
    for y in range(SIZE):
        above, below = ((y - 1) % SIZE) * SIZE, ((y + 1) % SIZE) * SIZE
        for x in range(SIZE):
            right, left = height[y * SIZE + (x + 1) % SIZE], height[y * SIZE + x - 1 if x else y * SIZE + SIZE - 1]
            dx, dy = (left - right) * strength, (height[below + x] - height[above + x]) * strength
            length = math.sqrt(dx * dx + dy * dy + 1)
            out.append((dx / length / 2 + 0.5, dy / length / 2 + 0.5, 1 / length / 2 + 0.5))
    return out


def tinted(values, dark, light):
    return [tuple(d + (l - d) * v for d, l in zip(dark, light)) for v in values]


def asphalt():
    """Four metres of road: stones in tar. Nothing in it stands out, since it is seen again and again."""
    edges, stones = grains(150, 1)
    worn = hills(6, 20, 5, 0.65)
    height, light = [], []
    for e, s, w in zip(edges, stones, worn):
        stone = min(e * 3, 1) * (0.55 + 0.45 * s)
        height.append(stone * 0.5)
        light.append(0.58 + 0.28 * stone * (0.6 + 0.8 * s) + (w - 0.5) * 0.3)
    write('Asphalt', [(v, v, v * 1.01) for v in light])
    write('AsphaltBumps', normals(height, 1.6))


def grass():
    """Six metres of meadow."""
    tufts, fine, dry = hills(24, 60, 4, 0.75), noise(256, 70), hills(5, 80, 4)
    out = []
    for t, f, d in zip(tufts, fine, dry):
        v = 0.62 + 0.6 * (t - 0.5) + 0.3 * (f - 0.5)
        dry = min(1, max(0, d * 2 - 0.6))
        out.append((v * (0.90 + 0.14 * dry), v * (1.04 + 0.02 * dry), v * (0.72 + 0.06 * dry)))
    write('Grass', out)


def gravel():
    """Three metres of loose stones."""
    edges, stones = grains(48, 5)
    small, _ = grains(160, 6)
    dust = hills(8, 90, 4)
    height = [min(e * 2.5, 1) * (0.4 + 0.6 * s) + 0.15 * min(m * 3, 1) for e, s, m in zip(edges, stones, small)]
    write('Gravel', tinted([0.25 + 0.45 * h + 0.4 * (d - 0.5) + 0.15 * s for h, d, s in zip(height, dust, stones)], (0.30, 0.27, 0.23), (0.92, 0.86, 0.76)))


def concrete():
    """Three metres of a cast wall."""
    stains, pores, fine = hills(3, 100, 5, 0.6), hills(40, 110, 3), noise(256, 120)
    out = []
    for i, (s, p, f) in enumerate(zip(stains, pores, fine)):
        x, y = i % SIZE, i // SIZE
        joint = 1 if x < 3 or y < 3 else 0
        v = 0.72 + 0.3 * (s - 0.5) + 0.05 * (f - 0.5) - 0.25 * max(0, p - 0.6) - 0.25 * joint
        out.append((v, v * 0.985, v * 0.95))
    write('Concrete', out)


def leaves():
    """A metre and a half of a tree's crown. Red and green: how its leaves are tilted. Blue: how much light reaches them."""
    chance = random.Random(7)
    out = [(0.5, 0.5, 0.1)] * (SIZE * SIZE)
    count = 2600
    for i in range(count):
        x, y, turn = chance.random() * SIZE, chance.random() * SIZE, chance.random() * math.tau
        along, across = 17 + 9 * chance.random(), 8 + 4 * chance.random()
        tilt, light = chance.random() * 0.3, 0.25 + 0.55 * i / count + 0.2 * chance.random()
        c, s = math.cos(turn), math.sin(turn)
        reach = math.ceil(along)
        for dy in range(-reach, reach + 1):
            for dx in range(-reach, reach + 1):
                u, v = (dx * c + dy * s) / along, (dy * c - dx * s) / across
                if abs(v) > 1 - u * u:
                    continue
                fold = tilt + (0.12 if v > 0 else -0.12)  # its two halves stand at an angle
                out[(int(y) + dy) % SIZE * SIZE + (int(x) + dx) % SIZE] = (0.5 - s * fold, 0.5 + c * fold, light * (0.8 if abs(v) < 0.12 else 1))
    write('Leaves', out)


def clouds():
    """Red: how thick they are. Green: finer wisps."""
    thick, wisps = hills(5, 130, 7, 0.55), hills(9, 150, 6, 0.6)
    write('Clouds', [(min(1, max(0, (t - 0.2) * 1.6)), min(1, max(0, (w - 0.2) * 1.6)), 0.5) for t, w in zip(thick, wisps)])


# Lines through points of a field that is 4 wide and 7 high.
LETTERS = {'S': ['46', '37', '17', '06', '05', '14', '34', '43', '41', '30', '10', '01'], 'K': ['07', '00', '03', '47', '14', '40'],
           'V': ['07', '20', '47'], '4': ['30', '37', '02', '42'], '1': ['05', '27', '20'], '7': ['07', '47', '10']}


def plate():
    """A number plate of 52 by 11 centimetres."""
    height = SIZE // 4
    lines = []
    for place, letter in enumerate('SKV 417'):
        points = [(8.6 + place * 5.9 + int(x) * 1.0, 2 + int(y) * 1.0) for x, y in LETTERS.get(letter, [])]
        lines += [(a, b) for a, b in zip(points, points[1:]) if a != b]

    def away(x, y, line):
        (ax, ay), (bx, by) = line
        part = max(0, min(1, ((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2)))
        return math.hypot(x - ax - part * (bx - ax), y - ay - part * (by - ay))
    out = []
    for i in range(SIZE * height):
        x, y = (i % SIZE + 0.5) / SIZE * 52, 11 - (i // SIZE + 0.5) / height * 11
        ink = min(1, max(0, (0.62 - min(away(x, y, line) for line in lines)) * 8))
        rim = 1 if min(x, y, 52 - x, 11 - y) < 0.35 else 0
        paper = (0.10, 0.22, 0.55) if x < 5 else (0.93, 0.93, 0.90)
        out.append(tuple(c + (0.06 - c) * max(ink, rim) for c in paper))
    write('NumberPlate', out)


def lamps(name, drawing, cell_height, pitch):
    """Rows of cells from the top left, each with its lamps `pitch` pixels apart in its middle."""
    out = [(0, 0, 0)] * (SIZE * SIZE)
    for band, lines in enumerate(drawing.strip().split('\n\n')):
        lines = [line.split() for line in lines.split('\n')]
        cell_width = SIZE / len(lines[0])
        for row, cells in enumerate(lines):
            for cell, marks in enumerate(cells):
                for column, mark in enumerate(marks):
                    x = (cell + 0.5) * cell_width + (column - (len(marks) - 1) / 2) * pitch
                    y = (band + 0.5) * cell_height + (row - (len(lines) - 1) / 2) * pitch
                    for px in range(round(x - pitch / 2), round(x + pitch / 2)):
                        for py in range(round(y - pitch / 2), round(y + pitch / 2)):
                            cover = min(1, max(0, pitch / 2 + 0.4 - math.hypot(px + 0.5 - x, py + 0.5 - y)))
                            out[py * SIZE + px] = (cover * (1 if mark == '#' else 0.06),) * 3
    write(name, out)


def signs():
    lamps('SignLetters', sign_lamps.LETTERS, 45, 5)
    lamps('SignArrows', sign_lamps.ARROWS, 75, 10)


def blob():
    """How dark it is below a car: a soft rectangle."""
    size, out = 128, []
    for y in range(size):
        for x in range(size):
            across, along = abs((x + 0.5) / size * 2 - 1), abs((y + 0.5) / size * 2 - 1)
            beyond = math.hypot(max(across - 0.46, 0) / 0.54, max(along - 0.73, 0) / 0.27)
            part = min(1, max(0, (1 - beyond) / 0.88))
            out.append((part * part * (3 - 2 * part),) * 3)
    write('CarBlob', out, size)


MAKERS = {f.__name__: f for f in (asphalt, grass, gravel, concrete, leaves, clouds, plate, signs, blob)}

if __name__ == '__main__':
    for wanted in sys.argv[1:] or MAKERS:
        MAKERS[wanted]()
