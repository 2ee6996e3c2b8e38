#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/graph/AudioProcessor.h"

/// Creates the processor that an element without children stands for. The caller owns it.
using ProcessorFactory = std::function<qk::audioprocessor::AudioProcessor*()>;

/// By element name, such as "AGTuner". Whoever brings a processor adds it before the graph is
/// built. An element that nobody has filled lets the sound through, and its id finds nothing.
std::map<std::string, ProcessorFactory>& audioElements();
