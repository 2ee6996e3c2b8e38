#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/chain/CFxs.h"

/// The parameter of an effect that is a foot pedal's plate.
struct Treadle {
    std::string kind;  // the foot pedal that moves it: "Wah"
    int parameter;
};
std::optional<Treadle> treadleOf(CFx& fx);

/// Knows where a foot has left the treadles of the chain, so that the next sound begins there. Who
/// moves one in another way, such as on the screen, takes over its kind until the foot moves again.
/// Main thread.
class Treadles {
public:
    explicit Treadles(const CFxs& chain) : m_chain(chain) {}

    /// A foot moves all of a kind to `position`, from 0 to 1.
    void Move(const std::string& kind, float position);
    /// A pedal was unplugged: the next sounds begin as they are stored.
    void Forget() { m_feet.clear(); }

    // Before and after effects come, go or get other values.
    void Leave();
    void Return();

private:
    /// Those that don't stand where a foot has left their kind.
    std::vector<std::pair<CFx*, Treadle>> Astray() const;

    const CFxs& m_chain;
    std::map<std::string, float> m_feet;  // by kind
};
