#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "effects/circuit/Stage.h"
#include "effects/frame/IFxCommon.h"

/// The stages that run where the controls of `fx` stand now, each with its numbers, for circuit.py.
std::string describe(IFxCommon& fx, const CircuitDesign& design,
                     std::initializer_list<Stage> after = {});

/// What circuit.py makes of it: `sound` as each described circuit plays it. Another script reads
/// descriptions of its own.
std::vector<std::vector<double>> calculate(const std::string& descriptions,
                                           const std::vector<float>& sound,
                                           const std::string& script = "circuit.py");

/// Plays each effect loud, as it begins and with all its controls turned, and expects what is
/// calculated from its description. One without a description is left out.
void expectAsCalculated(const std::vector<std::string>& keys,
                        std::string (*describeFx)(IFxCommon& fx));

/// How far what was heard lies from what was calculated, in dB of the latter.
double differenceDb(const std::vector<float>& heard, const std::vector<double>& expected);
