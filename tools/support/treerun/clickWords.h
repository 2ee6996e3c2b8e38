#pragma once

#include "engine/graph/IMetronome.h"
#include "treerun/steps.h"

/// The steps that work the metronome: tempo=BPM, click=0|1 and clickdb=DB.
inline StepWords clickWords(IMetronome& click) {
    return {
        {"tempo", numberWord(40.0, 400.0, [&](double to) { click.setTempo(float(to)); })},
        {"click",
         wholeNumberWord(0, 1, [&](int on) { on ? click.activate() : click.deactivate(); })},
        {"clickdb", numberWord(-1000.0, 24.0, [&](double to) { click.setVolumeDB(float(to)); })},
    };
}
