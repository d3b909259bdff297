#!/usr/bin/env python3
"""Writes the mask by which a car's lamps are brightest in their middle."""
import struct
import zlib
from pathlib import Path

SIZE = 32


def chunk(kind, data):
    return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))


places = [(at + 0.5) / SIZE * 2 - 1 for at in range(SIZE)]
rows = b"".join(b"\0" + bytes(round(255 * (1 - across**4) * (1 - up**2)) for across in places) for up in places)
head = struct.pack(">IIBBBBB", SIZE, SIZE, 8, 0, 0, 0, 0)
png = b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", head) + chunk(b"IDAT", zlib.compress(rows)) + chunk(b"IEND", b"")
(Path(__file__).parents[2] / "content/cars/lights/LampMask.png").write_bytes(png)
