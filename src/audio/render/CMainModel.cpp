/*
 * Connects the processor tree to the audio device. Property changes of the device and of other
 * programs update `format`, and Push() hands it to the tree with a mask of what changed; what the
 * audio thread reads goes to `renderBlock`. A route change runs in a fixed order: input mute,
 * route class, push. Restart() adds the sample rate and then fades in.
 */
#include "audio/render/CMainModel.h"

#include <thread>

#include "core/AppPreference.h"
#include "core/debugOutput.h"
#include "dsp/sampleRate.h"

namespace {

/// The setting that holds whether the player wants to hear a microphone beside its speaker.
std::string playAnywayKey(QKModel& audioIO) {
    // The device's name is part of the key, so a yes for one device doesn't count for another.
    return "Main.PlayAnyway." + audioIO.getStr(QKAudioIO::kDevice);
}

}  // namespace

CMainModel::CMainModel(AudioProcessor& root, QKAudioIO& audioIO, QKModel& otherPrograms)
    : m_root(root), m_audioIO(audioIO), m_otherPrograms(otherPrograms) {
    renderBlock.setRoot(&root);
    audioIO.setProcess(&renderBlock);
    // The handlers ignore the passed values and read the models anew. They capture `this`, so
    // their registrations are kept as members.
    const auto follow = [this](QKModel& model, const char* key, void (CMainModel::*react)()) {
        m_registrations.push_back(model.onPropertyChange(
            key, [this, react](const auto&, const auto&) { (this->*react)(); }));
    };
    follow(audioIO, QKAudioIO::kDevice, &CMainModel::OnAudioDeviceTypeChanged);
    follow(audioIO, QKAudioIO::kOutputDeviceType, &CMainModel::OnAudioDeviceTypeChanged);
    for (const char* key : {QKAudioIOPluginAgent::kConnected, QKAudioIOPluginAgent::kIsHeard})
        follow(otherPrograms, key, &CMainModel::OnAudiobusConnectionChanged);
    follow(audioIO, QKAudioIO::kBlockFrames, &CMainModel::OnBlockFramesChanged);
}

CMainModel::~CMainModel() {
    if (m_metronome) m_metronome->removeObserver(this);
    // Stops first: `renderBlock` is a member, and is gone soon after this body.
    m_audioIO.fadeOutAndStop();
    m_audioIO.setProcess(nullptr);
}

void CMainModel::Restart() {
    // `format` already has the wanted rate, and `g_sampleRate` still the old one. From 44100 to
    // 48000 a running device falls silent first, because the rate changes under the tree below.
    const bool newRate = g_sampleRate != static_cast<float>(format.sampleRate);
    if (newRate && m_audioIO.getBool(QKAudioIO::kActive)) FadeOutAndStop();
    updateInputMuteState();
    ClassifyRoute();
    g_sampleRate = static_cast<float>(format.sampleRate);
    renderBlock.sampleRateHz = format.sampleRate;
    m_audioIO.set(QKAudioIO::kSampleRate, format.sampleRate);
    m_audioIO.set(QKAudioIO::kAllowMixWithOthers, format.allowMixWithOthers);
    Push(kAllChanged);
    m_audioIO.fadeIn();
}

void CMainModel::FadeOutAndIn() {
    FadeOutAndStop();
    // Blocks the calling thread for the whole pause.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    m_audioIO.fadeIn();
}

void CMainModel::Push(uint32_t mask) { m_root.PushFormat(format, mask); }

/// After the input's mute is known: on the route BuiltIn, the chain mutes the microphone, too.
void CMainModel::ClassifyRoute() {
    format.routeType =
        classifyRoute(m_audioIO.route(), m_otherPrograms.getBool(QKAudioIOPluginAgent::kConnected));
    // Needs the mute of this moment, as IsPlayingAnyway() reads it. With a stale one, the route
    // would stay BuiltIn after the player's yes.
    if (IsPlayingAnyway()) format.routeType = RouteClass::Speaker;
    renderBlock.routeClass = format.routeType;
}

bool CMainModel::mayHowl() const {
    return !m_audioIO.anyAudioPluginAgentHeard() && isBuiltInMicrophoneOnSpeaker(m_audioIO.route());
}

void CMainModel::updateInputMuteState() {
    const bool muted = mayHowl() && !AppPreference::boolValueOf(playAnywayKey(m_audioIO), false);
    // exchange() returns the former state, so the message comes only on the step from open to
    // muted.
    if (!renderBlock.inputMuted.exchange(muted) && muted) {
        debugOutput(__FILE__, __LINE__,
                    "Input muted: the built-in microphone would hear the speaker");
    }
}

void CMainModel::PlayAnyway(bool wanted) {
    // Stored first, because the handler below reads the setting back to decide on the mute.
    AppPreference::setBoolValue(wanted, playAnywayKey(m_audioIO));
    OnAudioDeviceTypeChanged();
}

void CMainModel::OnAudioDeviceTypeChanged() {
    updateInputMuteState();
    ClassifyRoute();
    Push(kRouteChanged);
    debugOutput(__FILE__, __LINE__, "CMainModel::OnAudioDeviceTypeChanged(),%u",
                static_cast<unsigned>(format.routeType));
}

void CMainModel::OnAudiobusConnectionChanged() {
    format.audiobusConnected = m_otherPrograms.getBool(QKAudioIOPluginAgent::kConnected);
    updateInputMuteState();
    ClassifyRoute();
    Push(kRouteChanged);
    debugOutput(__FILE__, __LINE__, "audiobus connection Changed: audioBus connected=%d",
                format.audiobusConnected);
}

/// The device isn't running yet.
void CMainModel::OnBlockFramesChanged() {
    format.bufferFrames = m_audioIO.getInt(QKAudioIO::kBlockFrames);
    Push(kFramesChanged);
}

void CMainModel::ObserveMetronome(IMetronome* metronome) {
    m_metronome = metronome;
    metronome->addObserver(this);
    // Fetches tempo and meter at once, so the tree needn't wait for the first change.
    metronomeSettingsChanged();
}

void CMainModel::metronomeSettingsChanged() {
    format.tempo = m_metronome->getTempo();
    format.beatsPerBar = m_metronome->getBeatsPerMeasure();
    Push(kTempoChanged);
}
