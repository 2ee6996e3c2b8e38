#include "audio/devices/CardWires.h"

#include <algorithm>
#include <memory>
#include <sstream>

#include "audio/devices/AudioDevice.h"
#include "core/Free.h"
#include "core/JackClients.h"

namespace {

using Names = std::unique_ptr<const char*, Free<jack_free>>;

std::vector<std::string> toList(const Names& names) {
    std::vector<std::string> list;
    for (const char** name = names.get(); name && *name; ++name) list.emplace_back(*name);
    return list;
}

std::vector<std::string> portsOf(jack_client_t* client) {
    const std::string ours = std::string("^").append(jack_get_client_name(client)).append(":");
    return toList(Names(jack_get_ports(client, ours.c_str(), JACK_DEFAULT_AUDIO_TYPE, 0)));
}

std::vector<std::string> peersOf(jack_port_t* port) {
    return toList(Names(jack_port_get_connections(port)));
}

CardPort describe(jack_port_t* port, const std::string& name) {
    std::string first(static_cast<std::size_t>(jack_port_name_size()), '\0');
    std::string second = first;
    char* const aliases[] = {first.data(), second.data()};
    const int count = port ? jack_port_get_aliases(port, aliases) : 0;
    for (int i = 0; i < count; ++i) {
        if (std::string_view(aliases[i]).starts_with("alsa")) return {name, aliases[i]};
    }
    return {name, ""};
}

/// The ports of one card have all but the last part of their names in common.
std::string deviceIn(const std::string& name) { return name.substr(0, name.rfind(':')); }

/// Left and right, at most.
template <class Rule>
std::vector<std::string> firstTwo(const std::vector<CardPort>& ports, const Rule& belongs) {
    std::vector<std::string> names;
    for (const CardPort& port : ports) {
        if (names.size() < 2 && belongs(port)) names.push_back(port.name);
    }
    return names;
}

std::vector<std::string> firstDevice(const std::vector<CardPort>& ports) {
    return firstTwo(ports, [&ports](const CardPort& port) {
        return deviceIn(port.name) == deviceIn(ports.front().name);
    });
}

}  // namespace

/// The first part of an address that is a card's number or name tells the card.
const CardDevice* cardOf(const CardPort& port, const std::vector<CardDevice>& cards) {
    std::istringstream parts(port.address);
    for (std::string part; std::getline(parts, part, ':');) {
        part = part.substr(0, part.find(','));
        for (const CardDevice& card : cards) {
            if (part == std::to_string(card.card) || card.address.starts_with(part + ",")) {
                return &card;
            }
        }
    }
    return nullptr;
}

CardPorts choosePorts(const std::vector<CardPort>& captures, const std::vector<CardPort>& playbacks,
                      const std::vector<CardDevice>& cards, const CardPorts& now) {
    const auto on = [&cards](const CardDevice& device) {
        return [&cards, number = device.card](const CardPort& port) {
            const CardDevice* const card = cardOf(port, cards);
            return card && card->card == number;
        };
    };
    CardPorts best;
    GuitarPlace worst = GuitarPlace::Headset;
    for (const CardPair& pair : cardPairs(cards)) {
        if (pair.place() > worst) break;
        CardPorts found{firstTwo(captures, on(pair.input)), firstTwo(playbacks, on(pair.output)),
                        pair.id()};
        if (found.captures.empty() || found.playbacks.empty()) continue;
        if (best.captures.empty() || now.isSameCard(found)) best = std::move(found);
        worst = pair.place();
    }
    return best.captures.empty() ? CardPorts{firstDevice(captures), firstDevice(playbacks)} : best;
}

std::vector<CardPort> CardWires::cardPorts(unsigned long direction) const {
    std::vector<CardPort> ports;
    const Names names(
        jack_get_ports(m_client, nullptr, JACK_DEFAULT_AUDIO_TYPE, JackPortIsPhysical | direction));
    for (const std::string& name : toList(names)) {
        ports.push_back(describe(jack_port_by_name(m_client, name.c_str()), name));
    }
    return ports;
}

/// Of several as good, the card with which a take began, then the one that plays.
std::vector<CardWires::Change> CardWires::plan() {
    const auto choose = [captures = cardPorts(JackPortIsOutput),
                         playbacks = cardPorts(JackPortIsInput),
                         cards = soundCards()](const CardPorts& now) {
        return choosePorts(captures, playbacks, cards, now);
    };
    m_planned = choose(m_kept->card());
    if (!m_planned.isSameCard(m_kept->card())) m_planned = choose(m_chosen);
    std::vector<Change> changes;
    planWay(m_in, m_planned.captures, m_chosen.captures, changes);
    planWay(m_out, m_planned.playbacks, m_chosen.playbacks, changes);
    return changes;
}

void CardWires::planWay(const StereoPorts& ours, const std::vector<std::string>& theirs,
                        const std::vector<std::string>& before,
                        std::vector<Change>& changes) const {
    const bool isIn = jack_port_flags(ours[0]) & JackPortIsInput;
    std::vector<Change> found;
    bool isWired = false;
    for (std::size_t i = 0; i < ours.size(); ++i) {
        if (isCutFromCard(ours[i])) return;
        const std::string our = jack_port_name(ours[i]);
        const auto change = [&](const std::string& their, bool isCut) {
            found.push_back(isIn ? Change{their, our, isCut} : Change{our, their, isCut});
        };
        std::vector<std::string> peers = peersOf(ours[i]);
        for (const std::string& peer : peers) {
            const bool isMade = m_made.contains(isIn ? std::pair(peer, our) : std::pair(our, peer));
            if (!isMade && !isIn && isProgram(peer)) continue;
            isWired = true;
            if (!isMade) return;
            if (i >= theirs.size() || peer != theirs[i]) change(peer, true);
        }
        if (i < theirs.size() && std::ranges::count(peers, theirs[i]) == 0)
            change(theirs[i], false);
    }
    // What is missing was cut by hand, unless another card is chosen or this one has come back.
    if (theirs == before && (isWired || !m_hasNewPorts)) return;
    changes.insert(changes.end(), found.begin(), found.end());
}

void CardWires::makeFirst() {
    apply(plan());
    keep();
}

std::string CardWires::update() {
    const std::vector<Change> changes = plan();
    std::string waiting;
    if (!changes.empty() && !mayChange()) {
        const bool isSameOut = m_planned.playbacks == m_chosen.playbacks;
        const auto& better = isSameOut ? m_planned.captures : m_planned.playbacks;
        if (isThere(m_chosen) && !better.empty()) waiting = nameOfCard(better.front());
    } else if (!changes.empty() && !JackClients::areLost()) {
        if (concern(changes, m_out) && !leadToProgram()) outFade.begin();
        if (concern(changes, m_in)) inFade.begin();
        apply(changes);
        inFade.end();
        outFade.end();
    }
    keep();
    return waiting;
}

/// As the player reads it in the settings, if the kernel knows it.
std::string CardWires::nameOfCard(const std::string& port) const {
    const std::vector<CardDevice> cards = soundCards();
    const CardPort described = describe(jack_port_by_name(m_client, port.c_str()), port);
    const CardDevice* const card = cardOf(described, cards);
    return card ? card->name : deviceIn(port);
}

bool CardWires::haveLostCard() {
    const std::lock_guard held(m_lock);
    if (!m_kept->isRecording) {
        m_lostAt.reset();
    } else if (!m_lostAt && m_chosen != CardPorts{} && !isThere(m_chosen)) {
        m_lostAt = std::chrono::steady_clock::now();
    }
    return m_lostAt.has_value();
}

bool CardWires::hasWaitedLong() const {
    const std::lock_guard held(m_lock);
    return m_lostAt && std::chrono::steady_clock::now() - *m_lostAt > kIsBrought;
}

/// The card with which a take began may always come back. Ours waits for it a while; another
/// program's goes on without it, and the player hears another card meanwhile.
bool CardWires::mayChange() const {
    if (m_planned.isSameCard(m_kept->card())) return true;
    if (m_kept->isRecording) return hasWaitedLong();
    return m_planned == m_chosen || !leadToProgram() || !isThere(m_chosen);
}

bool CardWires::isThere(const CardPorts& card) const {
    const auto isPort = [this](const std::string& name) {
        return jack_port_by_name(m_client, name.c_str());
    };
    return card != CardPorts{} && std::ranges::all_of(card.captures, isPort) &&
           std::ranges::all_of(card.playbacks, isPort);
}

bool CardWires::concern(const std::vector<Change>& changes, const StereoPorts& ours) {
    return std::ranges::any_of(ours, [&changes](jack_port_t* port) {
        const std::string name = jack_port_name(port);
        return std::ranges::any_of(
            changes, [&name](const Change& one) { return one.from == name || one.to == name; });
    });
}

void CardWires::apply(const std::vector<Change>& changes) {
    wire(changes);
    m_hasNewPorts = false;
    const std::lock_guard held(m_lock);
    m_chosen = m_planned;
    m_lostAt.reset();
}

void CardWires::wire(const std::vector<Change>& changes) {
    for (const auto& [from, to, isCut] : changes) {
        if (isCut) {
            jack_disconnect(m_client, from.c_str(), to.c_str());
            m_made.erase({from, to});
        } else if (jack_connect(m_client, from.c_str(), to.c_str()) == 0) {
            m_made.insert({from, to});
        }
    }
}

/// A wire that this client never had was lost with the one before, and is made again once both ends
/// are there. One that it had was cut, or its program has ended. A card from which the player had
/// cut the port only stands in until its programs are back.
void CardWires::keep() {
    if (!m_kept->isRecording && !leadToProgram()) m_kept->setCard(m_chosen);
    const bool isAway = haveLostCard() || !isThere(m_chosen);
    KeptWires::Ports kept = m_kept->get();
    for (const std::string& our : portsOf(m_client)) {
        jack_port_t* const port = jack_port_by_name(m_client, our.c_str());
        if (!port) continue;
        const bool isIn = jack_port_flags(port) & JackPortIsInput;
        const auto wireTo = [&](const std::string& their) {
            return isIn ? std::pair(their, our) : std::pair(our, their);
        };
        KeptWires::Port now;
        std::vector<Change> cuts;
        for (const std::string& peer : peersOf(port)) {
            const auto [from, to] = wireTo(peer);
            if (m_made.contains({from, to})) {
                cuts.push_back({from, to, true});
            } else {
                now.others.insert(peer);
            }
        }
        KeptWires::Port& before = kept[jack_port_short_name(port)];
        now.leadsToCard = !cuts.empty() || (before.leadsToCard && isAway);
        for (const std::string& other : now.others) m_seen.insert({our, other});
        bool isBack = false, isMissing = false;
        for (const std::string& other : before.others) {
            if (m_seen.contains({our, other})) continue;
            const auto [from, to] = wireTo(other);
            const bool isThere = jack_port_by_name(m_client, other.c_str());
            if (isThere) jack_connect(m_client, from.c_str(), to.c_str());
            (isThere ? isBack : isMissing) = true;
            now.others.insert(other);
        }
        if (!before.leadsToCard && (isBack || isMissing)) {
            if (!isMissing) wire(cuts);
            now.leadsToCard = false;
        }
        before = std::move(now);
    }
    if (!JackClients::areLost()) m_kept->set(std::move(kept));  // else the wires went before us
}

/// The player has cut our port from where it led, and wired it elsewhere.
bool CardWires::isCutFromCard(jack_port_t* our) const {
    const KeptWires::Ports kept = m_kept->get();
    const auto port = kept.find(jack_port_short_name(our));
    if (port == kept.end() || port->second.others.empty() || port->second.leadsToCard) return false;
    return std::ranges::all_of(port->second.others, [this](const std::string& other) {
        return jack_port_by_name(m_client, other.c_str());
    });
}

const CardDevice* CardWires::cardBehind(const StereoPorts& ours,
                                        const std::vector<CardDevice>& cards) const {
    for (const std::string& peer : peersOf(ours[0])) {
        jack_port_t* const port = jack_port_by_name(m_client, peer.c_str());
        if (const CardDevice* const card = cardOf(describe(port, peer), cards)) return card;
    }
    return nullptr;
}

/// What isn't a card that the kernel knows is no microphone in a laptop either.
AudioRoute CardWires::route() const {
    const std::vector<CardDevice> cards = soundCards();
    const CardDevice* const input = cardBehind(m_in, cards);
    const CardDevice* const output = cardBehind(m_out, cards);
    const AudioRoute wired{"USBAudio", "USBAudio"};
    return {input ? routeOf({*input, output ? *output : *input}).input : wired.input,
            output ? routeOf({input ? *input : *output, *output}).output : wired.output};
}

bool CardWires::leadToProgram() const {
    return std::ranges::any_of(m_out, [this](jack_port_t* port) {
        return std::ranges::any_of(peersOf(port),
                                   [this](const std::string& peer) { return isProgram(peer); });
    });
}

bool CardWires::isProgram(const std::string& name) const {
    const jack_port_t* const port = jack_port_by_name(m_client, name.c_str());
    return port && !(jack_port_flags(port) & JackPortIsPhysical);
}
