#include "effects/delay/modules/EchoModule.h"
#include "effects/delay/units.h"

namespace {

constexpr EchoModuleKind fxOlvexDelayStandard = {.lines = EchoPair::Straight};
constexpr EchoModuleKind fxOlvexDelayTape = {.lines = EchoPair::Straight, .isTape = true};
constexpr EchoModuleKind fxOlvexDelayPingPong = {.lines = EchoPair::Crossed};
constexpr EchoModuleKind fxOlvexDelayReverse = {.lines = EchoPair::Reversed,
                                                .freeSeconds = reverseSeconds};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"OlvexDelay.StandardDelay", make<EchoModule, fxOlvexDelayStandard>, "DLY", "Tube Return",  "Delay, with a tube",          "delay"},
    {"OlvexDelay.TapeDelay",     make<EchoModule, fxOlvexDelayTape>,     "DLY", "Brown Ribbon", "Delay, tape",                 "echo"},
    {"OlvexDelay.PingPongDelay", make<EchoModule, fxOlvexDelayPingPong>, "DLY", "Three Walls",  "Delay, side to side, darker", "ping pong"},
    {"OlvexDelay.ReverseDelay",  make<EchoModule, fxOlvexDelayReverse>,  "DLY", "Tube Rewind",  "Delay, reverse, with a tube", "delay"},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> echoModuleEffects() { return kEffects; }
