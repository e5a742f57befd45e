#!/usr/bin/python3
"""Makes the client's sounds from sine waves and noise: `make.py OUT` fills OUT/data/sounds."""

import pathlib
import sys
import wave

import numpy as np

RATE = 32000
random = np.random.default_rng(1)

# Overtones of instruments: a multiple of the pitch, its strength, and how much faster than the note it fades.
HARP = [(1, 1, 1), (2, 0.45, 1.8), (3, 0.2, 2.6), (4, 0.08, 3.5)]
BELL = [(1, 1, 1), (2.76, 0.25, 2.5), (5.4, 0.08, 5)]
FLUTE = [(1, 1, 0), (2, 0.22, 0), (3, 0.07, 0)]
HORN = [(1, 1, 0), (2, 0.6, 0), (3, 0.35, 0), (4, 0.15, 0), (5, 0.06, 0)]
STEEL = [(1, 1, 1), (1.47, 0.7, 1.3), (2.09, 0.5, 1.7), (3.39, 0.3, 2.4)]


def times(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def faded(sound, attack=0.003, release=0.02):
    """Without a click at either end."""
    t = np.arange(len(sound)) / RATE
    return sound * np.minimum(t / attack, 1) * np.minimum(t[::-1] / release, 1)


def hertz(name):
    """Of a note such as "A4" or "Bb3"."""
    step = "C D EF G A B".index(name[0]) - ("b" in name) + ("#" in name)
    return 440 * 2 ** ((step - 9) / 12 + int(name[-1]) - 4)


def note(name, seconds, voice):
    t = times(seconds)
    sound = sum(strength * np.sin(2 * np.pi * hertz(name) * multiple * t) * np.exp(-4 * fading * t / seconds)
                for multiple, strength, fading in voice)
    is_blown = voice[0][2] == 0
    return faded(sound, min(0.08, seconds / 4), seconds / 3) if is_blown else faded(sound)


def glide(start, end, seconds):
    t = times(seconds)
    phase = 2 * np.pi * np.cumsum(start * (end / start) ** (t / seconds)) / RATE
    return faded((np.sin(phase) + 0.3 * np.sin(2 * phase)) * np.exp(-3 * t / seconds))


def endless_noise(low, high, seconds):
    """It is made of whole waves, so its end joins its beginning."""
    length = len(times(seconds))
    pitches = np.fft.rfftfreq(length, 1 / RATE)
    sound = np.fft.irfft(np.fft.rfft(random.normal(size=length)) * ((pitches > low) & (pitches < high)), length)
    return sound / np.abs(sound).max()


def noise(low, high, seconds, fading=5, attack=0.002):
    return faded(endless_noise(low, high, seconds) * np.exp(-fading * times(seconds) / seconds), attack,
                 max(attack, 0.01))


def mix(*parts):
    """Each part is its start in seconds, its gain, and a sound."""
    whole = np.zeros(max(int(start * RATE) + len(sound) for start, _, sound in parts))
    for start, gain, sound in parts:
        whole[int(start * RATE):][:len(sound)] += gain * sound
    return whole


def phrase(names, step, seconds, voice):
    return mix(*((i * step, 1, note(name, seconds, voice)) for i, name in enumerate(names.split())))


def in_hall(sound, seconds=1.8):
    echo = noise(100, 4000, seconds, fading=6)
    length = len(sound) + len(echo)
    size = 1 << length.bit_length()
    wet = np.fft.irfft(np.fft.rfft(sound, size) * np.fft.rfft(echo, size))[:length]
    return mix((0, 1, sound), (0.02, 0.35 * np.abs(sound).max() / np.abs(wet).max(), wet))


def anthem():
    """Sixteen slow bars of three beats in D minor: a harp, and a flute above it."""
    beat = 0.72
    chords = {"d": "D3 A3 D4 F4 D4 A3", "B": "Bb2 F3 Bb3 D4 Bb3 F3", "F": "F2 C3 F3 A3 F3 C3",
              "C": "C3 G3 C4 E4 C4 G3", "g": "G2 D3 G3 Bb3 G3 D3", "a": "A2 E3 A3 C4 A3 E3"}
    tune = ("-:3 -:2 A4:1 D5:2 E5:1 F5:1 E5:1 D5:1 C5:2 A4:1 G4:2 C5:1 Bb4:2 G4:1 A4:2 A4:1 "
            "D5:2 F5:1 A5:2 G5:1 G5:1 E5:1 C5:1 F5:2 E5:1 D5:2 Bb4:1 C5:2 E5:1 D5:5")
    parts = [(bar * 3 * beat, 0.5, phrase(chords[chord], beat / 2, 2.4, HARP))
             for bar, chord in enumerate("dddBFCgaBFCdgadd")]
    start = 0
    for name, beats in (each.split(":") for each in tune.split()):
        if name != "-":
            parts.append((start, 0.4, note(name, int(beats) * beat + 0.1, FLUTE)))
        start += int(beats) * beat
    return in_hall(mix(*parts))


def fire():
    """A low roar with crackles."""
    crackles = ((random.uniform(0, 3.9), random.uniform(0.3, 1), noise(1200, 6000, 0.02)) for _ in range(45))
    return mix((0, 0.3, endless_noise(60, 500, 4)), *crackles)


def fountain():
    drops = ((random.uniform(0, 3.9), 0.25, glide(pitch, pitch * 1.6, 0.04)) for pitch in random.uniform(500, 1300, 60))
    return mix((0, 0.6, endless_noise(500, 4500, 4)), *drops)


# The file's name, how loud it is at its loudest, and the sound. The small numbers are those of GameSound
# (engine/protocol/messages/sounds.h).
SOUNDS = [
    ("startup", 0.8, anthem()),
    ("alarm", 0.9, phrase("A5 E5 A5 E5 A5 E5 A5 E5", 0.2, 0.2, HORN)),  # the bot calls its player
    # The bot's alarms, each with a rhythm of its own.
    ("magnum", 0.9, mix(*((0.22 * i, 1, glide(1400, 180, 0.2)) for i in range(2)))),
    ("Private_Message", 0.8, phrase("D6 A5 D6 F#6", 0.13, 0.5, BELL)),
    ("Low_Health", 0.9, mix(*((start, 1, glide(330, 110, 0.16)) for start in (0, 0.18, 0.6, 0.78)))),
    ("Low_Mana", 0.8, phrase("A5 F5 D5 A4", 0.16, 0.22, FLUTE)),
    ("Player_Attack", 0.9, phrase("E6 F6 E6 F6 E6 F6", 0.09, 0.2, STEEL)),
    ("Player_Detected", 0.85, mix((0, 1, note("D4", 0.25, HORN)), (0.25, 1, note("D5", 0.6, HORN)))),
    (2774, 0.35, mix((0, 1, noise(900, 3500, 0.03)), (0, 0.6, glide(520, 380, 0.04)))),  # a button
    (2785, 0.3, mix((0, 1, noise(1500, 5000, 0.025)), (0, 0.5, glide(780, 640, 0.03)))),  # a lighter click
    (1, 0.7, mix((0, 0.5, noise(500, 3000, 0.1, 0, 0.05)), (0.08, 1, glide(160, 70, 0.15)),
                 (0.08, 0.25, note("A5", 0.25, STEEL)))),  # weapon
    (2, 0.7, mix((0, 1, noise(150, 2200, 0.55, 3, 0.06)), (0, 0.5, glide(600, 110, 0.45)))),  # attack spell
    (3, 0.5, in_hall(phrase("F5 A5 C6 F6", 0.07, 0.5, BELL), 0.6)),  # healing spell
    (4, 0.5, in_hall(mix((0, 1, glide(260, 780, 0.35)), (0.2, 0.5, note("G5", 0.4, BELL))), 0.6)),  # support spell
    (5, 0.45, glide(130, 95, 0.5) * (1 + 0.7 * np.sin(2 * np.pi * 28 * times(0.5)))),  # a creature's growl
    (6, 0.65, mix((0, 0.7, glide(300, 70, 0.5)), (0.35, 1, noise(40, 400, 0.25)))),  # death
    (7, 0.5, mix(*((0.17 * i, 1 - 0.2 * i, noise(500, 3800, 0.09)) for i in range(3)))),  # eating
    (8, 0.4, mix((0, 1, noise(150, 1200, 0.08)), (0, 0.7, glide(190, 120, 0.07)))),  # an item is moved
    (9, 0.6, in_hall(mix((0, 1, phrase("F4 A4 C5", 0.14, 0.2, HORN)), (0.42, 1, note("F5", 0.7, HORN))), 1)),  # event
    (10, 0.25, noise(150, 700, 5, 0, 2.4)),  # ambience: a gust of wind
    (11, 0.4, note("D5", 0.35, HARP)),  # notice
    (12, 0.45, phrase("D4 A4", 0.13, 0.25, HORN)),  # party change
    (13, 0.45, phrase("A4 D5 F#5", 0.08, 0.5, HARP)),  # a friend comes or goes
    (14, 0.35, phrase("A4 A4", 0.09, 0.25, HARP)),  # party chat
    (15, 0.35, phrase("D4 F4", 0.09, 0.3, HARP)),  # guild chat
    (16, 0.2, note("A4", 0.12, HARP)),  # local chat
    (17, 0.5, phrase("A5 D6", 0.11, 0.6, BELL)),  # private message
    (18, 0.25, note("F4", 0.2, HARP)),  # a citizen
    (19, 0.2, note("C5", 0.12, HARP)),  # global chat
    (20, 0.4, phrase("D5 F5 A5", 0.09, 0.35, BELL)),  # team finder
    (21, 0.6, in_hall(phrase("D3 D3 A3", 0.3, 0.45, HORN), 1)),  # raid
    (22, 0.55, in_hall(note("D4", 1.4, BELL), 0.8)),  # system announcement
    (23, 0.4, mix((0, 1, noise(80, 900, 0.12)), (0, 0.8, glide(120, 60, 0.1)))),  # impact
    (100, 0.45, fire()),  # from here on what items repeat: "sound" in tools/practice/things.txt
    (101, 0.3, fountain()),
]

folder = pathlib.Path(sys.argv[1]) / "data" / "sounds"
folder.mkdir(parents=True, exist_ok=True)
for name, peak, sound in SOUNDS:
    with wave.open(str(folder / f"{name}.wav"), "wb") as file:
        file.setparams((1, 2, RATE, 0, "NONE", ""))
        file.writeframes((sound / np.abs(sound).max() * peak * 32767).astype("<i2").tobytes())
