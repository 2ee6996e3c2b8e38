/*
 * Ties the numbers by which EchoModule asks for its parameters to the rows that describe them. The
 * enum and the table must keep the same order and length.
 */
#pragma once

#include "effects/delay/modules/moduleLaws.h"

// The panel that the standard, tape, ping-pong and reverse modules share.

enum ModuleKnob {
    Time,
    ModeOfTime,
    Feedback,
    Mix,
    Tone,
    DriveAmount,
    Treble,
    Bass,
    DriveSwitch,
    DryDrive,
    WetDrive,
    Infinite,
    Separated,
};

// Treble and Bass start at 0.5, which moduleShelfDb() makes 24 * 0.5 - 12 = 0 dB. The mode list
// takes four codes, one for each TimeMode.
inline constexpr ParamRow kModuleRows[] = {
    knobRow("Time", 0.6f),
    {.label = "Mode",
     .initial = 0.0f,
     .control = Control::List,
     .text = moduleModeText,
     .stops = std::span(kCodes).first<4>()},
    knobRow("Feedback", 0.6f),
    knobRow("Mix", 0.5f),
    knobRow("Tone", 0.0f),
    knobRow("Drive", 0.0f),
    {"Treble", 0.5f, Control::CentredKnob, moduleShelfText},
    {"Bass", 0.5f, Control::CentredKnob, moduleShelfText},
    {"Tube", 0.0f, Control::Switch, moduleDriveText},
    knobRow("Dry Drive", 0.0f),
    knobRow("Wet Drive", 0.0f),
    {"Infinite", 0.0f, Control::Switch, moduleInfiniteText},
    {"Outputs", 0.0f, Control::Hidden, text::tenths},
};
