#pragma once

#include <filesystem>
#include <memory>

#include "audio/devices/soundCards.h"

/// Says on the session bus that this program plays sound cards itself. JACK, PulseAudio and
/// WirePlumber do the same, and each gives way to whoever has a higher priority: a desktop's server
/// to us, and we to JACK. Without a bus, or with one that hangs, all cards are to be had.
class CardReservation {
public:
    /// Asks the present owners to give way, and fails if one doesn't, but has the card open. Takes
    /// a second at most.
    static Result<std::shared_ptr<CardReservation>> make(
        const CardPair& cards, const std::filesystem::path& asound = "/proc/asound");
    /// The cards are closed by now.
    ~CardReservation();
    CardReservation(const CardReservation&) = delete;
    CardReservation& operator=(const CardReservation&) = delete;

    /// Somebody with a higher priority waits for the cards to be closed. Any thread.
    bool isWanted() const noexcept;
    /// While a tool records, nobody is given the cards. Any thread.
    void noteRecording(bool isRecording) noexcept;

    /// Whether the owner of a card would give way to us, as it was when this was asked last. Never
    /// waits.
    static bool wouldBeGiven(const CardDevice& card);

private:
    struct Talk;
    explicit CardReservation(std::shared_ptr<Talk> talk) : m_talk(std::move(talk)) {}

    const std::shared_ptr<Talk> m_talk;  // shared with its thread, which a bus may hold
};
