#pragma once

#include "modules/client_options/options.h"

namespace qn::client_options {

/// Keeps dependent options consistent with those that were just changed: the mouse controls, the two kinds of cursors,
/// and the groups of sounds, whose members go off with their group and come back as they were.
void agree(const Options& before, Options& after);

/// Of all options, as they stand in the settings.
std::vector<std::string> optionNames();

/// One step through: names and bars, bars alone, nothing, names alone.
void stepNamesAndBars(GraphicsOptions& options);

/// The mode that the two flags of the mouse controls amount to.
int mouseControlMode(const ControlOptions& options);

/// What a scale option amounts to; 0, which leaves the choice to the display, is 1.
double scaleFactor(double option);
/// The largest scale that leaves the room for which windows are made, of so many pixels.
double roomyScale(double width, double height);
/// The scale that the whole interface has, or gets in a moment, by this value of `hudScale`: as large as the player
/// wants it, or for 0 the display, but only as far as there is room.
double interfaceScale(double option);
/// The first multiple of the step that makes the interface as large as there is room: greater ones change nothing.
double largestHudScale(double step);

/// How loud a channel is, 0 to 1, from volumes in percent.
inline double gain(int volume, int master) { return volume * master / 10'000.0; }
/// Volumes go down to 1, which is silence.
inline bool isSilent(int volume) { return volume <= 1; }
/// The master volume for the button that mutes and unmutes; `before` is the one before the last mute.
int toggledMaster(int master, int before);

/// Frames a second, 0 for no limit.
inline int frameRateLimit(int option) { return option > 500 ? 0 : std::max(option, 0); }
/// The same for a window that may be behind others.
int frameRateLimit(const GraphicsOptions& options, bool hasFocus);

}  // namespace qn::client_options
