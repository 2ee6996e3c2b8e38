#include "effects/delay/modules/EchoModule.h"
#include "effects/delay/units.h"

namespace {

constexpr EchoModuleKind fxOlvexDelayStandard = {.crosses = false, .isTape = false};
constexpr EchoModuleKind fxOlvexDelayTape = {.crosses = false, .isTape = true};
constexpr EchoModuleKind fxOlvexDelayPingPong = {.crosses = true, .isTape = false};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"OlvexDelay.StandardDelay", make<EchoModule, fxOlvexDelayStandard>, "DLY", "Tube Return",  "Delay, with a tube",          "delay"},
    {"OlvexDelay.TapeDelay",     make<EchoModule, fxOlvexDelayTape>,     "DLY", "Brown Ribbon", "Delay, tape",                 "echo"},
    {"OlvexDelay.PingPongDelay", make<EchoModule, fxOlvexDelayPingPong>, "DLY", "Three Walls",  "Delay, side to side, darker", "ping pong"},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> echoModuleEffects() { return kEffects; }
