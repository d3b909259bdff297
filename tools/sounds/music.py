"""The music. Each piece has a file in songs/, which reads from its opening to its end; desk.py explains the notation."""
from songs.boulevard import boulevard
from songs.garage import garage
from songs.night_drive import night_drive
from songs.pursuit import pursuit
from songs.ridge import ridge
from songs.showroom import showroom

LOOPS = {
    'MusicGarage': (0, garage),
    'MusicShowroom': (0, showroom),
    'MusicNightDrive': (0, night_drive),
    'MusicPursuit': (0, pursuit),
    'MusicRidge': (0, ridge),
    'MusicBoulevard': (0, boulevard),
}
