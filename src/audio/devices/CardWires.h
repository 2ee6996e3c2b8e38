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
        bool leadsToCard = false;  // beside them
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

/// The wires of our client. Those to a card are made here, and may be wired anew; what the player
/// or another program has wired or cut stays, and is there again after the server was lost.
class CardWires {
public:
    CardWires(jack_client_t* client, const StereoPorts& in, const StereoPorts& out,
              std::shared_ptr<KeptWires> kept)
        : m_client(client), m_in(in), m_out(out), m_kept(std::move(kept)) {}

    /// A card has come. Any thread.
    void noteNewPorts() noexcept { m_hasNewPorts = true; }
    /// Whether the card went in the midst of our take, and neither it nor another is wired yet. Any
    /// thread.
    bool haveLostCard();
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
    struct Change {
        std::string from;
        std::string to;
        bool isCut;
    };
    std::vector<Change> plan();
    bool mayChange() const;
    bool hasWaitedLong() const;
    std::string nameOfCard(const std::string& port) const;
    bool isProgram(const std::string& port) const;
    bool isThere(const CardPorts& card) const;
    void apply(const std::vector<Change>& changes);
    void wire(const std::vector<Change>& changes);
    static bool concern(const std::vector<Change>& changes, const StereoPorts& ours);
    void keep();
    bool isCutFromCard(jack_port_t* our) const;
    void planWay(const StereoPorts& ours, const std::vector<std::string>& theirs,
                 const std::vector<std::string>& before, std::vector<Change>& changes) const;
    std::vector<CardPort> cardPorts(unsigned long direction) const;
    const CardDevice* cardBehind(const StereoPorts& ours,
                                 const std::vector<CardDevice>& cards) const;

    jack_client_t* const m_client;
    const StereoPorts& m_in;
    const StereoPorts& m_out;
    const std::shared_ptr<KeptWires> m_kept;
    std::set<std::pair<std::string, std::string>> m_made;
    std::set<std::pair<std::string, std::string>> m_seen;  // others' wires, at our port first
    CardPorts m_planned;
    mutable std::mutex m_lock;  // for the two below; one thread alone changes the first
    CardPorts m_chosen;         // at the last update
    std::optional<std::chrono::steady_clock::time_point> m_lostAt;  // in the midst of our take
    std::atomic<bool> m_hasNewPorts = false;
};
