#pragma once

#include <string>

#include "core/formats/json.h"

/// In an amp the reverb stands right behind the transformer. Moves it there, in the JSON form of a
/// list of blocks, and answers what is wrong with a list that can't be put right; mostly nothing.
std::string moveReverbBehindTransformer(Json::Value& blocks);
