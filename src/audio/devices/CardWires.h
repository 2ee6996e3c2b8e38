#pragma once

#include <jack/jack.h>

#include <array>
#include <atomic>
#include <chrono>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "audio/devices/WireFade.h"
#include "audio/devices/soundCards.h"

/// A port of a sound card at a JACK server.
struct CardPort {
    std::string name;     // "Built-in Audio:capture_FL"
    std::string address;  // "alsa:pcm:1:hw:1:capture:capture_0", as the server has it; or ""
};

/// Where the guitar comes in and the sound goes out: left, and right if there is one.
struct CardPorts {
    std::vector<std::string> captures;
    std::vector<std::string> playbacks;
    std::string cards = "";  // their id; "" if the kernel doesn't know them

    bool operator==(const CardPorts& other) const {
        return captures == other.captures && playbacks == other.playbacks;
    }
    /// Also when the server has named the ports anew: it numbers those of two cards of one make.
    bool isSameCard(const CardPorts& other) const {
        return cards.empty() ? *this == other : cards == other.cards;
    }
};

/// An audio interface if there is one, else a headset, and of several the one that plays `now`;
/// else what the server lists first: with PipeWire, that is the card that the desktop is set to.
CardPorts choosePorts(const std::vector<CardPort>& captures, const std::vector<CardPort>& playbacks,
                      const std::vector<CardDevice>& cards, const CardPorts& now = {});
/// Which of the cards a port belongs to; null if that isn't known.
const CardDevice* cardOf(const CardPort& port, const std::vector<CardDevice>& cards);

using StereoPorts = std::array<jack_port_t*, 2>;

/// The card that our ports lead to, or did when a take began, and what others have wired to them,
/// by their short names. It outlives our client, which goes when its server ends or hangs. Any
/// thread.
class KeptWires {
public:
    struct Port {
        std::set<std::string> others;
        bool leadsToCard = true;  // beside them; false once the player has cut it from there
    };
    using Ports = std::map<std::string, Port>;

    Ports get() const {
        const std::lock_guard held(m_lock);
        return m_ports;
    }
    void set(Ports ports) {
        const std::lock_guard held(m_lock);
        m_ports = std::move(ports);
    }

    CardPorts card() const {
        const std::lock_guard held(m_lock);
        return m_card;
    }
    void setCard(CardPorts card) {
        const std::lock_guard held(m_lock);
        m_card = std::move(card);
    }
    std::atomic<bool> isRecording = false;

private:
    mutable std::mutex m_lock;
    Ports m_ports;
    CardPorts m_card;
};

/// The wires of our client. One of ours leads to the card that belongs there; those of the player
/// and of other programs stay. What is missing was cut by hand if both ends are still the same, and
/// stays so. Otherwise it went with a card or with the server, and comes back with them.
class CardWires {
public:
    using Clock = std::chrono::steady_clock;

    CardWires(jack_client_t* client, const StereoPorts& in, const StereoPorts& out,
              std::shared_ptr<KeptWires> kept)
        : m_client(client), m_in(in), m_out(out), m_kept(std::move(kept)) {}

    /// Whether our tool records: it stays with the card on which it begins. Any thread.
    void noteRecording(bool isRecording);
    /// When the card went in the midst of our take, while neither it nor another is wired yet. Any
    /// thread.
    std::optional<Clock::time_point> lostCardAt();
    /// Where the wires lead now. Doesn't wait for the server.
    AudioRoute route() const;
    /// Whether another program takes what we play, beside a card or in its place. Doesn't wait.
    bool leadToProgram() const;

    // These wait for the server. One thread at a time.
    void makeFirst();
    /// Brings back what went with a card or with the server, and goes over to a better card, unless
    /// a tool or another program records. Returns the name of the one that must wait for that.
    std::string update();

    /// Around each change, of the sound from a card and of that to a card.
    WireFade inFade, outFade;

private:
    using PortId = std::optional<jack_uuid_t>;

    CardPorts bestCard() const;
    CardPorts cardOfTake(const CardPorts& best);
    bool isThere(const CardPorts& card) const;
    std::string nameOfCard(const std::string& port) const;
    std::vector<CardPort> cardPorts(unsigned long direction) const;
    const CardDevice* cardBehind(const StereoPorts& ours,
                                 const std::vector<CardDevice>& cards) const;

    void leadTo(const CardPorts& card, WireFade* in, WireFade* out);
    void lead(const StereoPorts& ours, const CardPorts& card,
              const std::vector<std::string>& theirs, WireFade* fade);
    bool isKeptOff(jack_port_t* our, const std::string& their) const;
    void keepOthers();
    bool connect(const std::string& our, const std::string& their);
    void cutFromCard(const std::string& our);
    bool wire(decltype(jack_connect)* change, const std::string& our,
              const std::string& their) const;
    bool isCut(const std::string& our, const std::string& their) const;
    PortId idOfCardPort(const std::string& name) const;

    jack_client_t* const m_client;
    const StereoPorts& m_in;
    const StereoPorts& m_out;
    const std::shared_ptr<KeptWires> m_kept;
    std::map<std::string, std::string> m_made;  // from our ports to those of the card
    std::map<std::pair<std::string, std::string>, PortId> m_had;  // all wires, our port first
    mutable std::mutex m_lock;  // for the two below; one thread alone changes the first
    CardPorts m_chosen;         // where the wires that we make lead
    std::optional<Clock::time_point> m_lostAt;  // in the midst of our take
};
