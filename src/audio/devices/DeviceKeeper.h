#pragma once

#include <map>

#include "audio/devices/DeviceSearch.h"

/// Finds the device to play on and keeps it open: the one that the player wants, else the best that
/// there is. Main thread.
class DeviceKeeper {
public:
    using Clock = DeviceSearch::Clock;

    explicit DeviceKeeper(std::shared_ptr<AudioSystem> system)
        : m_system(system), m_search(std::move(system)) {}
    /// For the end of the program: waits until a second after the device was released, at most.
    ~DeviceKeeper();

    std::vector<DeviceInfo> list() const { return m_system->list(); }
    /// An id from the list; "" for the best. Nothing happens to the open device if it may stay.
    void prefer(const std::string& id);
    /// Whether the open device would stay.
    bool staysWith(const std::string& preferred) const;

    /// Looks for a device, unless it does so already.
    void look(const DeviceFormat& wish, int attempts, Clock::time_point now);
    /// While one is open: looks for a better one, every two seconds. True when the better one needs
    /// a card that the open one holds: let go of that, and look again.
    bool lookForBetter(const DeviceFormat& wish, Clock::time_point now);
    /// Whether a program needs the open device's sound, by whatever port.
    bool isNeededByOthers() const;
    /// Now, whether a tool records. Then, as while others need the open device, only the one that
    /// the take began with may take its place.
    void noteRecording(bool isRecording);
    bool mayTakeOver(const DeviceInfo& device) const;
    /// What came of it, once. Nothing while it is still looking.
    std::optional<Result<FoundDevice>> takeFound();
    /// Takes the place of the open one.
    void keep(FoundDevice found);
    /// Closes one that was found, but isn't wanted any more.
    void discard(FoundDevice found);
    /// Ends the search, and returns at once; the device is closed on another thread.
    void release();

    /// The open device has gone. It gets a moment to return before another takes its place, and a
    /// longer one while a tool records. A server gets that before a sound card does, too, which
    /// could be the very one that the server needs: a desktop's wouldn't get it back from us. Where
    /// a server's own card was pulled out, that card is awaited, not the server.
    void lose(Clock::time_point silentSince);
    bool awaitsLost(Clock::time_point now) const;
    /// While nothing plays: looks for the server that was lost, so that other programs find our
    /// ports there again.
    void lookForPorts(const DeviceFormat& wish);

    /// Null without one.
    AudioDevice* device() const { return m_device.get(); }
    ServerNews news() const { return m_device ? m_device->news() : ServerNews(); }
    /// Of the last one that was open.
    const DeviceInfo& info() const { return m_info; }
    /// What the last search asked for.
    const DeviceFormat& wish() const { return m_search.wish(); }
    /// Why the open device isn't the one that the player wants; "" if it is.
    std::string whyNotPreferred() const;
    /// Why a server that runs isn't the open device; "" if it may be, or the player has chosen
    /// another.
    std::string whyNoServer() const;
    /// Why a device brings no sound, although it opens; "" if that isn't known of it.
    std::string whySilent(const std::string& id) const;
    /// Why the open device isn't a better one into which the guitar is likely plugged; "" if there
    /// is none.
    std::string whyNoInterface(Clock::time_point now) const;

private:
    /// With the claims that it has here.
    DeviceRank rankOf(const DeviceInfo& device) const;
    /// A server's changes with the cards that there are.
    DeviceRank openRank() const;
    /// The best first.
    std::vector<DeviceInfo> candidates(Clock::time_point now) const;
    /// Than the open one.
    std::vector<DeviceInfo> better(Clock::time_point now) const;
    /// Whether others are there than at the last look, or are used otherwise. Then all get a
    /// chance.
    bool seesNews(const std::vector<DeviceInfo>& better, Clock::time_point now);
    /// What was seen tells why some can't be had.
    void noteUse(const std::vector<DeviceInfo>& better);
    /// Counts how often another program is asked for it.
    bool isWorthATry(const std::string& id, Clock::time_point now);
    /// Whether nothing else is wanted yet.
    bool awaitsLostAlone(Clock::time_point now) const;
    /// In the system's list.
    std::optional<DeviceInfo> find(const std::string& id) const;
    /// "" if it wasn't tried yet.
    std::string whyRefused(const DeviceInfo& device) const;
    /// Why this one isn't the open device.
    std::string whyNot(const DeviceInfo& better) const;
    std::string whyItWaits(const std::string& name) const;

    std::shared_ptr<AudioSystem> m_system;
    DeviceSearch m_search;
    std::unique_ptr<AudioDevice> m_device;
    DeviceInfo m_info;
    std::string m_preferred;
    std::map<std::string, Refusal> m_refusals;  // by the device's id
    std::map<std::string, Access> m_seen;       // better ones, at the last look
    std::map<std::string, int> m_asked;  // how often others gave a device, since it was plugged in
    bool m_hasMadeRoom = false;          // for one of them
    DeviceInfo m_lost;                   // what is awaited, and since when
    Clock::time_point m_lostAt = Clock::time_point::min();
    bool m_isRecording = false;
    std::string m_takeFrom;  // the device that went in the midst of a take, until it is back
    std::optional<DeviceInfo> m_lostPorts;  // the server where others found them
    Clock::time_point m_nextLook{};
    Clock::time_point m_newsEnd{};
};
