#include "audio/devices/JackDevice.h"

#include <jack/jack.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstring>
#include <future>
#include <string>
#include <utility>

#include "audio/devices/CardWires.h"
#include "audio/devices/cardUse.h"
#include "core/Free.h"
#include "core/JackClients.h"

namespace {

using namespace std::chrono_literals;

constexpr auto kLookAtWiresEvery = 2s;
constexpr char kMute[] =
    "The JACK server doesn't answer. If it has lost its sound card, start it again.";

/// Names and titles of the ports through which other programs play. Their patches know the names;
/// the sender is the one called Input.
struct QKAudiobusPortInfo {
    const char* senderPortName = "DedevEzi_Input";
    const char* senderPortTitle = "Output to Audiobus";
    const char* filterPortName = "DedevEzi_Effect";
    const char* filterPortTitle = "Audio Effect";
    const char* receiverPortName = "DedevEzi_Output";
    const char* receiverPortTitle = "Input from Audiobus";
};

bool isWired(const StereoPorts& ports) {
    return std::ranges::any_of(ports, [](jack_port_t* port) { return jack_port_connected(port); });
}

/// Adds the clients at the other end of these ports' wires, each once, and marks what they do.
void notePeers(const StereoPorts& ports, bool OtherProgram::*role,
               std::vector<OtherProgram>& programs) {
    for (jack_port_t* port : ports) {
        const std::unique_ptr<const char*, Free<jack_free>> peers(jack_port_get_connections(port));
        for (const char** peer = peers.get(); peer && *peer; ++peer) {
            const std::string name(*peer, std::strcspn(*peer, ":"));
            auto known = std::ranges::find(programs, name, &OtherProgram::name);
            if (known == programs.end()) known = programs.insert(known, {name});
            (*known).*role = true;
        }
    }
}

float* soundOf(jack_port_t* port, int32_t frames) noexcept {
    return static_cast<float*>(jack_port_get_buffer(port, static_cast<jack_nframes_t>(frames)));
}

bool isPipeWire() {
    return std::string_view(jack_get_version_string()).find("PipeWire") != std::string_view::npos;
}

class JackDevice : public AudioDevice {
public:
    JackDevice(jack_client_t* client, std::shared_ptr<KeptWires> kept);
    ~JackDevice() override;

    // These wait for the server.
    bool makePorts();
    bool activate(const DeviceFormat& wish);

    DeviceFormat format() const override { return {m_rateHz, m_frames}; }
    int32_t delayFrames() const override;
    void adapt(const DeviceFormat& wish) override;
    AudioRoute route() override { return m_wires.route(); }
    bool isAlive() override;
    void noteRecording(bool isRecording) override { m_wires.noteRecording(isRecording); }
    bool isServer() const override { return true; }
    ServerNews news() const override { return m_news; }
    std::string lostCard() override;
    bool hasNewRoute() override { return std::exchange(m_hasNewRoute, false); }

private:
    bool makePair(StereoPorts& ports, const std::string& name, const char* title,
                  unsigned long direction);
    void askForPeriod(int32_t frames);
    void runErrands();
    void readWires();

    static int onProcess(jack_nframes_t frames, void* device);
    static int onFrames(jack_nframes_t frames, void* device);
    static int onRate(jack_nframes_t rateHz, void* device);
    void process(int32_t frames) noexcept;
    const StereoPorts& source() const noexcept;

    jack_client_t* const m_client;
    StereoPorts m_in{};
    StereoPorts m_out{};
    StereoPorts m_sender{};
    StereoPorts m_filterIn{};
    StereoPorts m_filterOut{};
    StereoPorts m_receiver{};
    PlayerSlot m_nobody;                               // plays silence
    std::array<std::array<float, 8192>, 2> m_faded{};  // JACK's longest period
    const std::shared_ptr<KeptWires> m_kept;
    CardWires m_wires;
    std::future<std::string> m_errand;  // asks the server, and returns the card that waits
    int32_t m_wishedFrames = 0;         // not yet asked for
    std::chrono::steady_clock::time_point m_lastLook{};  // at the cards
    ServerNews m_news{.hasFixedPeriod = !isPipeWire()};
    bool m_hasNewRoute = false;

    // From JACK's threads to ours, and back.
    std::atomic<int32_t> m_rateHz;
    std::atomic<int32_t> m_frames;
    std::atomic<bool> m_receives = false;
    std::atomic<bool> m_filters = false;
    std::atomic<bool> m_awaitsCard = false;
};

JackDevice::JackDevice(jack_client_t* client, std::shared_ptr<KeptWires> kept)
    : m_client(client),
      m_kept(std::move(kept)),
      m_wires(client, m_in, m_out, m_kept),
      m_rateHz(static_cast<int32_t>(jack_get_sample_rate(client))),
      m_frames(static_cast<int32_t>(jack_get_buffer_size(client))) {
    jack_set_process_callback(client, onProcess, this);
    jack_set_buffer_size_callback(client, onFrames, this);
    jack_set_sample_rate_callback(client, onRate, this);
}

JackDevice::~JackDevice() {
    if (m_errand.valid()) m_errand.wait();
    JackClients::close(m_client);
}

bool JackDevice::makePorts() {
    const QKAudiobusPortInfo info;
    const std::string filter = info.filterPortName;
    return makePair(m_in, "input", "", JackPortIsInput) &&
           makePair(m_out, "output", "", JackPortIsOutput) &&
           makePair(m_sender, info.senderPortName, info.senderPortTitle, JackPortIsOutput) &&
           makePair(m_receiver, info.receiverPortName, info.receiverPortTitle, JackPortIsInput) &&
           makePair(m_filterIn, filter, info.filterPortTitle, JackPortIsInput) &&
           makePair(m_filterOut, filter + "_Return", "", JackPortIsOutput);
}

/// The left one carries the name itself; a guitar needs no other.
bool JackDevice::makePair(StereoPorts& ports, const std::string& name, const char* title,
                          unsigned long direction) {
    const std::string names[] = {name, name + "_Right"};
    for (std::size_t i = 0; i < ports.size(); ++i) {
        ports[i] =
            jack_port_register(m_client, names[i].c_str(), JACK_DEFAULT_AUDIO_TYPE, direction, 0);
        if (!ports[i]) return false;
    }
    if (*title) jack_port_set_alias(ports[0], title);
    return true;
}

/// A real server has the period that its user gave it, for all programs. PipeWire gives each what
/// it needs, and a long one to those who don't ask.
void JackDevice::askForPeriod(int32_t frames) {
    if (frames == 0 || frames == m_frames || !isPipeWire()) return;
    jack_set_buffer_size(m_client, static_cast<jack_nframes_t>(frames));
}

bool JackDevice::activate(const DeviceFormat& wish) {
    askForPeriod(wish.frames);
    if (jack_activate(m_client) != 0) return false;
    m_wires.makeFirst();
    return true;
}

/// As the server tells of the cards at the other end of our wires.
int32_t JackDevice::delayFrames() const {
    jack_latency_range_t in{}, out{};
    jack_port_get_latency_range(m_in[0], JackCaptureLatency, &in);
    jack_port_get_latency_range(m_out[0], JackPlaybackLatency, &out);
    return static_cast<int32_t>(in.max + out.max);
}

void JackDevice::adapt(const DeviceFormat& wish) {
    m_wishedFrames = wish.frames;
    runErrands();
}

bool JackDevice::isAlive() {
    if (JackClients::areLost()) return false;
    runErrands();
    readWires();
    return true;
}

/// PipeWire goes over to another card. A server that runs on doesn't open one that is back.
std::string JackDevice::lostCard() {
    const std::string played = m_kept->card().cards;
    const bool isThere = std::ranges::any_of(cardPairs(soundCards()), [&](const CardPair& pair) {
        return pair.id() == played && (JackClients::areLost() || isOpenIn("jackd", pair.input));
    });
    if (isPipeWire() || isThere || played.empty()) return "";
    if (!JackClients::areLost()) JackClients::noteLostCard();
    return played;
}

/// Asks for another period, and looks whether there is a better card. On another thread, one errand
/// at a time: the server may never answer.
void JackDevice::runErrands() {
    const auto now = std::chrono::steady_clock::now();
    if (m_errand.valid() && m_errand.wait_for(0s) != std::future_status::ready) return;
    if (m_errand.valid()) {
        m_news.waitingCard = m_errand.get();
        m_hasNewRoute = true;
    }
    if (m_wishedFrames == 0 && now - m_lastLook < kLookAtWiresEvery) return;
    m_lastLook = now;
    m_errand = std::async(std::launch::async, [this, frames = std::exchange(m_wishedFrames, 0)] {
        askForPeriod(frames);
        return m_wires.update();
    });
}

/// JACK tells of a new wire before it can be seen here, so we look each time. The programs are read
/// before what we hear: whoever sees one can count on its sound.
void JackDevice::readWires() {
    std::vector<OtherProgram>& others = m_news.otherPrograms;
    others.clear();
    for (const StereoPorts& ports : {m_sender, m_filterOut})
        notePeers(ports, &OtherProgram::takesSound, others);
    for (const StereoPorts& ports : {m_receiver, m_filterIn})
        notePeers(ports, &OtherProgram::sendsSound, others);
    m_receives = isWired(m_receiver);
    m_filters = isWired(m_filterIn);

    const bool hasCard = isWired(m_in);
    m_awaitsCard = m_wires.lostCardAt() && !hasCard;
    m_news.awaitsCard = m_awaitsCard;
    m_news.isRecorded = m_wires.leadToProgram();
    m_news.complaint = {};
    if (!hasCard && !m_receives && !m_filters)
        m_news.complaint = {"No input", "Nothing is connected to Voxari's input."};
    if (!isWired(m_out) && std::ranges::none_of(others, &OtherProgram::takesSound))
        m_news.complaint = {"No sound", "Nothing is connected to Voxari's output."};
}

/// Another program's sound comes before the card's.
const StereoPorts& JackDevice::source() const noexcept {
    return m_receives ? m_receiver : m_filters ? m_filterIn : m_in;
}

void JackDevice::process(int32_t frames) noexcept {
    const StereoPorts& from = source();
    std::array in{soundOf(from[0], frames), soundOf(from[1], frames)};
    const std::array out{soundOf(m_out[0], frames), soundOf(m_out[1], frames)};
    if (&from == &m_in && !m_wires.inFade.isOver()) {
        for (std::size_t i = 0; i < in.size(); ++i) {  // whose memory belongs to others
            std::copy_n(in[i], frames, m_faded[i].begin());
            in[i] = m_faded[i].data();
        }
        m_wires.inFade.process(in, frames, m_rateHz);
    }
    const bool isInterrupted = &from == &m_in && m_awaitsCard;
    (isInterrupted ? m_nobody : m_player).play({{in[0], in[1]}, out, frames});
    for (const StereoPorts* copy : {&m_sender, &m_filterOut}) {
        for (std::size_t i = 0; i < out.size(); ++i) {
            std::copy_n(out[i], frames, soundOf((*copy)[i], frames));
        }
    }
    if (!m_wires.outFade.isOver()) m_wires.outFade.process(out, frames, m_rateHz);
}

int JackDevice::onProcess(jack_nframes_t frames, void* device) {
    static_cast<JackDevice*>(device)->process(static_cast<int32_t>(frames));
    return 0;
}
int JackDevice::onFrames(jack_nframes_t frames, void* device) {
    static_cast<JackDevice*>(device)->m_frames = static_cast<int32_t>(frames);
    return 0;
}
int JackDevice::onRate(jack_nframes_t rateHz, void* device) {
    static_cast<JackDevice*>(device)->m_rateHz = static_cast<int32_t>(rateHz);
    return 0;
}

}  // namespace

std::string whyNoJack() {
    switch (JackClients::server()) {
        case JackClients::Server::Unknown: break;
        case JackClients::Server::Mute: return kMute;
        case JackClients::Server::WithoutCard: return "It has lost its sound card. Start it again.";
    }
    return "";
}

Result<std::unique_ptr<AudioDevice>> openJack(const DeviceFormat& wish,
                                              std::shared_ptr<KeptWires> kept) {
    if (JackClients::server() == JackClients::Server::WithoutCard) return Failure{whyNoJack()};
    const auto silent = [](const char*) {};  // without a server, the library would print a page
    jack_set_error_function(silent);
    jack_set_info_function(silent);
    auto answer = JackClients::ask("Voxari");
    const bool isAnswered = answer.wait_for(JackClients::kPatience) == std::future_status::ready;
    auto [status, client] =
        isAnswered ? answer.get() : JackClients::Answer{JackServerError, nullptr};
    if (!client) {
        return Failure{status & JackVersionError  ? "The JACK server has another version."
                       : status & JackServerError ? kMute
                                                  : "No JACK server is running."};
    }
    auto device = std::make_unique<JackDevice>(client.release(), std::move(kept));
    if (!device->makePorts()) return Failure{"The JACK server has no ports left."};
    if (!device->activate(wish)) return Failure{"The JACK server doesn't let us play."};
    return std::unique_ptr<AudioDevice>(std::move(device));
}
