/*
 * Connects our client's ports to those of the sound card that suits best, and restores wires to
 * other ports that have gone missing. Each round takes the same path: `keepOthers` compares the
 * wires at the server with those on record, `bestCard` picks a card, and `leadTo` moves the wires
 * there. `m_made` holds the one card port that each of ours was led to, and `m_had` the wires seen
 * or made, which lets `isCut` tell a cut by hand from a card that was unplugged. `keepOthers` has
 * to come first, since `isKeptOff` decides by what it stored in `m_kept`.
 */
#include "audio/devices/CardWires.h"

#include <algorithm>
#include <memory>
#include <sstream>

#include "audio/devices/AudioDevice.h"
#include "core/Free.h"
#include "core/JackClients.h"

namespace {

using Names = std::unique_ptr<const char*, Free<jack_free>>;

// JACK ends these arrays with a null, and returns null itself when nothing matches; the loop
// handles both. The names are copied because the array is freed along with `names`.
std::vector<std::string> toList(const Names& names) {
    std::vector<std::string> list;
    for (const char** name = names.get(); name && *name; ++name) list.emplace_back(*name);
    return list;
}

std::vector<std::string> portsOf(jack_client_t* client) {
    // The server takes this as a regular expression; the `^` keeps out ports that contain our name
    // only further on. The flags of 0 let inputs and outputs through alike.
    const std::string ours = std::string("^").append(jack_get_client_name(client)).append(":");
    return toList(Names(jack_get_ports(client, ours.c_str(), JACK_DEFAULT_AUDIO_TYPE, 0)));
}

std::vector<std::string> peersOf(jack_port_t* port) {
    return toList(Names(jack_port_get_connections(port)));
}

CardPort describe(jack_port_t* port, const std::string& name) {
    // JACK keeps at most two aliases for a port and needs room for a full port name in each
    // buffer. A null port or an error gives a count of zero or less, so the address stays empty.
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
    // `front()` is read only while a port is tested, so an empty list simply gives an empty
    // result.
    return firstTwo(ports, [&ports](const CardPort& port) {
        return deviceIn(port.name) == deviceIn(ports.front().name);
    });
}

}  // namespace

/// The first part of an address that is a card's number or name tells the card.
const CardDevice* cardOf(const CardPort& port, const std::vector<CardDevice>& cards) {
    // In "alsa:pcm:1:hw:1:capture:capture_0", "alsa" and "pcm" match nothing and the third part
    // gives card 1. A part like "PCH,0" is cut to "PCH" and compared with the start of the card's
    // address, comma included. The result points into `cards` and must not outlive it.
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
    // This is a limit that tightens: at first a pair may be as far down as a headset, and once one
    // is found, later pairs must have a place at least as good. Among those, a later one replaces
    // the first only if it is the card in `now`.
    GuitarPlace worst = GuitarPlace::Headset;
    for (const CardPair& pair : cardPairs(cards)) {
        if (pair.place() > worst) break;
        CardPorts found{firstTwo(captures, on(pair.input)), firstTwo(playbacks, on(pair.output)),
                        pair.id()};
        // A pair counts only if the server has ports for both of its sides.
        if (found.captures.empty() || found.playbacks.empty()) continue;
        if (best.captures.empty() || now.isSameCard(found)) best = std::move(found);
        worst = pair.place();
    }
    // The fallback leaves `cards` empty, the sign by which `isSameCard`, `lead` and `leadTo` know
    // a card that the kernel doesn't.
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
CardPorts CardWires::bestCard() const {
    // Directions are seen from the server: a card's capture port is an output, because it gives
    // sound to clients. The lists are fetched once, so that both choices below judge the same
    // ports.
    const auto choose = [captures = cardPorts(JackPortIsOutput),
                         playbacks = cardPorts(JackPortIsInput),
                         cards = soundCards()](const CardPorts& now) {
        return choosePorts(captures, playbacks, cards, now);
    };
    const CardPorts best = choose(m_kept->card());
    return best.isSameCard(m_kept->card()) ? best : choose(m_chosen);
}

/// The one with which the take began whenever it is there. Ours waits for it a while; another
/// program's goes on without it, and the player hears another card meanwhile.
CardPorts CardWires::cardOfTake(const CardPorts& best) {
    const CardPorts first = m_kept->card();
    if (best.isSameCard(first)) return best;
    if (isThere(first)) return first;
    // `lostCardAt` gives a time only while our own tool records, so a take of another program
    // never waits here. While ours does, the absent `m_chosen` is returned, and `leadTo` then
    // leaves the wires alone.
    const auto lostAt = lostCardAt();
    const bool waits = lostAt && Clock::now() - *lostAt < kIsBrought;
    return waits || isThere(m_chosen) ? m_chosen : best;
}

bool CardWires::isThere(const CardPorts& card) const {
    const auto isPort = [this](const std::string& name) {
        return jack_port_by_name(m_client, name.c_str());
    };
    // Without the first test, a card with no ports would count as there, since `all_of` is true
    // for an empty list.
    return card != CardPorts{} && std::ranges::all_of(card.captures, isPort) &&
           std::ranges::all_of(card.playbacks, isPort);
}

/// As the player reads it in the settings, if the kernel knows it.
std::string CardWires::nameOfCard(const std::string& port) const {
    const std::vector<CardDevice> cards = soundCards();
    const CardPort described = describe(jack_port_by_name(m_client, port.c_str()), port);
    const CardDevice* const card = cardOf(described, cards);
    return card ? card->name : deviceIn(port);
}

void CardWires::noteRecording(bool isRecording) {
    const std::lock_guard held(m_lock);
    // Only the change from idle to recording stores the card. Being told again in the midst of a
    // take must not move it to a card that stands in.
    if (!m_kept->isRecording.exchange(isRecording) && isRecording) m_kept->setCard(m_chosen);
}

std::optional<CardWires::Clock::time_point> CardWires::lostCardAt() {
    const std::lock_guard held(m_lock);
    if (!m_kept->isRecording) {
        m_lostAt.reset();
    } else if (!m_lostAt && m_chosen != CardPorts{} && !isThere(m_chosen)) {
        m_lostAt = Clock::now();
    }
    return m_lostAt;
}

void CardWires::makeFirst() {
    keepOthers();
    // Without fades, the wires change at once.
    leadTo(bestCard(), nullptr, nullptr);
}

std::string CardWires::update() {
    keepOthers();
    const CardPorts best = bestCard();
    const bool isRecorded = leadToProgram();
    const bool isInTake = isRecorded || m_kept->isRecording;
    const CardPorts card = isInTake ? cardOfTake(best) : best;
    // While another program takes our output, that side changes without a fade, which would
    // otherwise be heard in its recording too.
    leadTo(card, &inFade, isRecorded ? nullptr : &outFade);
    // Outside a take the kept card follows the current one, so that a later client prefers it
    // among equals.
    if (!isInTake) m_kept->setCard(m_chosen);
    // If both cards share the playback ports, the difference lies in the captures, and the name
    // shown must come from the side that differs.
    const auto& waiting = best.playbacks == card.playbacks ? best.captures : best.playbacks;
    const bool waits = !best.isSameCard(card) && isThere(card) && !waiting.empty();
    return waits ? nameOfCard(waiting.front()) : "";
}

void CardWires::leadTo(const CardPorts& card, WireFade* in, WireFade* out) {
    // A card that has lost even one port is not wired at all, and `m_chosen` and `m_lostAt` stay
    // as they were.
    if (!isThere(card) || JackClients::areLost()) return;
    lead(m_out, card, card.playbacks, out);
    lead(m_in, card, card.captures, in);
    inFade.end();
    outFade.end();
    const std::lock_guard held(m_lock);
    // The same ports without an id mean that the kernel has dropped the card. Keeping the old
    // `m_chosen` keeps its id, by which the card is recognised when it returns under other port
    // names.
    const bool isPulledOut = card == m_chosen && card.cards.empty();  // jackd keeps its ports
    if (!isPulledOut) m_chosen = card;
    m_lostAt.reset();
}

/// The desktop's choice changes nothing where the player has wired them there beside another card.
void CardWires::lead(const StereoPorts& ours, const CardPorts& card,
                     const std::vector<std::string>& theirs, WireFade* fade) {
    std::map<std::string, std::string> changes;
    // With a mono card the second port gets an empty `their`: its old wire is cut and no new one
    // made.
    for (std::size_t i = 0; i < ours.size(); ++i) {
        const std::string our = jack_port_name(ours[i]);
        const std::string their = i < theirs.size() ? theirs[i] : "";
        const std::vector<std::string> peers = peersOf(ours[i]);
        const bool isThere = std::ranges::count(peers, their) > 0;
        const bool isElsewhere = their != m_made[our] && std::ranges::count(peers, m_made[our]) > 0;
        // This also drops a change already collected for the left port, so the two sides never
        // part.
        if (isThere && isElsewhere && card.cards.empty()) return;
        const bool isRight = !isElsewhere && (isThere || their.empty());
        // If we led to A and belong at B, a port wired to A alone is moved to B. One wired to both
        // only loses A, and the wire to B remains as the player's own.
        if (!isRight && !isKeptOff(ours[i], their)) changes[our] = isThere ? "" : their;
    }
    // Changes are collected first so that one fade covers both ports, and none begins when nothing
    // changes.
    if (fade && !changes.empty()) fade->begin();
    for (const auto& [our, their] : changes) {
        cutFromCard(our);
        if (connect(our, their)) m_made[our] = their;
    }
}

/// The player has cut our port from there; in its place it may lead elsewhere.
bool CardWires::isKeptOff(jack_port_t* our, const std::string& their) const {
    // With other wires on record, the card is held off only while all of them are present; if one
    // is gone, the card may stand in for it.
    const auto [others, leadsToCard] = m_kept->get()[jack_port_short_name(our)];
    if (others.empty()) return isCut(jack_port_name(our), their);
    return !leadsToCard && std::ranges::all_of(others, [this](const std::string& other) {
        return jack_port_by_name(m_client, other.c_str());
    });
}

/// A card from which the player had cut the port only stands in until the others are back.
void CardWires::keepOthers() {
    KeptWires::Ports kept = m_kept->get();
    for (const std::string& our : portsOf(m_client)) {
        jack_port_t* const port = jack_port_by_name(m_client, our.c_str());
        if (!port) continue;
        auto& [others, leadsToCard] = kept[jack_port_short_name(port)];
        // For a new client `m_made` and `m_had` are still empty, so no kept wire counts as cut and
        // each is tried again.
        const std::string made = m_made[our];
        std::set<std::string> now;
        for (const std::string& peer : peersOf(port)) {
            now.insert(peer);
            m_had[{our, peer}] = idOfCardPort(peer);
        }
        bool isBack = false, isMissing = false;
        // A wire on record but absent now is either forgotten as cut, or tried again. One that
        // fails stays on record for the next round.
        std::erase_if(others, [&](const std::string& other) {
            if (now.contains(other)) return false;
            if (isCut(our, other)) return m_had.erase({our, other}) > 0;
            (connect(our, other) ? isBack : isMissing) = true;
            return false;
        });
        // The wire to the card is taken out of `now`, or the merge below would record it as
        // somebody else's.
        const bool leadsNow = now.erase(made) > 0;
        if (!leadsToCard && (isBack || isMissing)) {
            if (!isMissing) cutFromCard(our);
        } else if (leadsNow || isCut(our, made)) {
            leadsToCard = leadsNow;
        }
        others.merge(now);
    }
    if (!JackClients::areLost()) m_kept->set(std::move(kept));  // else the wires went before us
}

bool CardWires::connect(const std::string& our, const std::string& their) {
    if (!wire(jack_connect, our, their)) return false;
    m_had[{our, their}] = idOfCardPort(their);
    return true;
}

void CardWires::cutFromCard(const std::string& our) {
    // Both records go with the wire; if it stayed in `m_had`, our own cut would later pass for one
    // by hand.
    const std::string made = std::exchange(m_made[our], "");
    wire(jack_disconnect, our, made);
    m_had.erase({our, made});
}

// JACK wants the source first, so the names swap when ours is an input. Connecting and
// disconnecting share one signature, hence the pointer. An empty name or an absent port counts as
// failure.
bool CardWires::wire(decltype(jack_connect)* change, const std::string& our,
                     const std::string& their) const {
    const jack_port_t* const port = jack_port_by_name(m_client, our.c_str());
    if (!port || their.empty() || !jack_port_by_name(m_client, their.c_str())) return false;
    const bool isIn = jack_port_flags(port) & JackPortIsInput;
    return change(m_client, (isIn ? their : our).c_str(), (isIn ? our : their).c_str()) == 0;
}

/// By hand, or its program has ended.
bool CardWires::isCut(const std::string& our, const std::string& their) const {
    // This presumes that the caller has found the wire absent. A card port with its old id means a
    // cut by hand; a missing port or a new id means that the card went.
    const auto had = m_had.find({our, their});
    return had != m_had.end() && (!had->second || had->second == idOfCardPort(their));
}

/// None for that of a program. One that is plugged in again has another.
CardWires::PortId CardWires::idOfCardPort(const std::string& name) const {
    const jack_port_t* const port = jack_port_by_name(m_client, name.c_str());
    const bool isCards = port && (jack_port_flags(port) & JackPortIsPhysical);
    return isCards ? PortId(jack_port_uuid(port)) : PortId();
}

const CardDevice* CardWires::cardBehind(const StereoPorts& ours,
                                        const std::vector<CardDevice>& cards) const {
    // The left port speaks for both, and the first peer that belongs to a known card decides.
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
    // When only one side is known, its card is paired with itself to ask for a route, and only
    // that side of the answer is used.
    return {input ? routeOf({*input, output ? *output : *input}).input : wired.input,
            output ? routeOf({input ? *input : *output, *output}).output : wired.output};
}

bool CardWires::leadToProgram() const {
    const auto isProgram = [this](const std::string& peer) {
        const jack_port_t* const port = jack_port_by_name(m_client, peer.c_str());
        return port && !(jack_port_flags(port) & JackPortIsPhysical);
    };
    // A port that isn't physical belongs to a program; one such wire on either side is enough.
    return std::ranges::any_of(m_out, [&isProgram](jack_port_t* port) {
        return std::ranges::any_of(peersOf(port), isProgram);
    });
}
