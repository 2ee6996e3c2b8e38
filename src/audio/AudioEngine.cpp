/*
 * Builds the tree of processors, joins it to the sound device and tries out each choice of device,
 * quality and latency. start() has to succeed before the model, graph and chain are used; from
 * then on poll() keeps things going. useChoice() applies the settings and opens a trial, which
 * judgeChoice() follows from poll() until the choice has passed or is taken back. m_onTrialSince
 * is set as long as there is something to judge.
 */
#include "audio/AudioEngine.h"

#include <cmath>

#include "audio/SoundChoice.h"
#include "audio/render/volumeToDb.h"
#include "core/debugOutput.h"
#include "core/events/PlayerNews.h"

namespace {

using namespace std::chrono_literals;

constexpr char kVolume[] = "volume";
constexpr auto kProof = 1s;  // of sound, before a choice counts
constexpr auto kVolumeAtRest = 500ms;

}  // namespace

AudioEngine::AudioEngine(std::shared_ptr<AudioSystem> system)
    : m_audioIO(std::make_unique<QKAudioIO>(std::move(system))),
      m_audiobus(std::make_shared<QKAudiobus>(*m_audioIO)) {
    m_audioIO->audioPluginAgents.add(m_audiobus);
}

AudioEngine::~AudioEngine() {
    // Without a model, start() never succeeded, and stop() would have nothing to fade.
    if (m_mainModel) stop();
}

Result<void> AudioEngine::start(const std::filesystem::path& graphFile) {
    // The model needs the root of the graph. A failure here leaves m_mainModel empty, which poll()
    // and the destructor check.
    if (auto built = buildGraph(graphFile); !built) return built;
    m_mainModel =
        std::make_unique<CMainModel>(m_graph->root().processor(), *m_audioIO, *m_audiobus);
    if (auto* metronome = dynamic_cast<IMetronome*>(m_graph->audioProcessorOfId("metronome"))) {
        m_mainModel->ObserveMetronome(metronome);
    }
    setVolume(AppPreference::floatValueOf(kVolume, m_volume));
    // setVolume() has just marked the volume as moved, but this one came from the settings and
    // needn't be written back.
    m_volumeMoved.reset();
    m_mainModel->renderBlock.startAtTargetLevel();
    // Before useChoice(), so that the first device is already opened with the settings that
    // worked.
    if (SoundTrial::hasFailed(SoundChoice::inSettings())) {
        SoundTrial::lastGood().putIntoSettings();
        tellPlayer("The new sound settings brought no sound. Those from before are back.");
    }
    followSettings();
    useChoice();
    return {};
}

Result<void> AudioEngine::buildGraph(const std::filesystem::path& file) {
    auto graph = AudioGraph::graphFromXmlDocPath(file);
    if (!graph) return Failure{graph.error()};
    m_graph = std::move(*graph);
    m_graph->root().createAndSetupAudioProcessor();
    m_chain = dynamic_cast<SoundFlowModel*>(m_graph->audioProcessorOfId("soundFlow"));
    // Required, unlike the metronome: poll() uses the chain without a check.
    if (!m_chain) return Failure{"The audio graph has no chain of effects."};
    return {};
}

void AudioEngine::followSettings() {
    // The observers hold a reference into the model. They are declared after it in the class, so
    // they are destroyed before it.
    MainRenderBlock& block = m_mainModel->renderBlock;
    m_textSettings.emplace_back([&block](const std::string& text) { block.setInputChannel(text); },
                                "Main.InputChannel");
    m_textSettings.emplace_back([&block](const std::string& text) { block.setOutputType(text); },
                                "Main.OutputType");
    m_switches.emplace_back(
        [this](bool on) { m_audioIO->set(QKAudioIO::kAllowBackgroundMode, on); },
        "Main.BackgroundAudioMode");
    // One function serves all three, since useChoice() reads the whole choice afresh.
    const auto choose = [this](const auto&) { useChoice(); };
    m_textSettings.emplace_back(choose, kAudioDevice, "", false);
    m_switches.emplace_back(choose, kHighSoundQuality, true, false);
    m_switches.emplace_back(choose, kUltraLowLatency, false, false);
}

/// Device, quality and latency as the settings have them.
void AudioEngine::useChoice() {
    const SoundChoice choice = SoundChoice::inSettings();
    SoundTrial::begin(choice);
    // If there is neither sound nor trouble, the device is still opening, and the id from before
    // stays. Two quick changes thus don't forget what had played.
    if (m_audioIO->isPlaying()) {
        m_playedBefore = m_audioIO->openDevice().id;
    } else if (!m_audioIO->trouble().empty()) {
        m_playedBefore.clear();  // silent, whatever is chosen
    }
    const int32_t rateHz = choice.highQuality ? 44100 : 32000;
    const int32_t frames = choice.ultraLowLatency ? 128 : 256;
    const bool isNewRate = rateHz != m_mainModel->format.sampleRate;
    const bool isNewLength = frames != m_audioIO->wish().frames;
    // If nothing differs, the sound isn't interrupted, but the choice still goes on trial.
    const bool playsOn = !isNewRate && !isNewLength && m_audioIO->staysWith(choice.device);
    // The old sound fades while its format and device still stand.
    if (!playsOn && m_audioIO->getBool(QKAudioIO::kActive)) m_mainModel->FadeOutAndStop();
    if (isNewRate) debugOutput(__FILE__, __LINE__, "change sampling rate to %d", rateHz);
    if (isNewLength) debugOutput(__FILE__, __LINE__, "change buffer size to %d", frames);
    m_mainModel->format.sampleRate = rateHz;
    // In seconds: 256 frames at 44100 Hz are about 5.8 ms, 128 at 32000 Hz are 4 ms.
    m_audioIO->set(QKAudioIO::kPreferredBufferDuration, static_cast<double>(frames) / rateHz);
    m_audioIO->preferDevice(choice.device);
    if (!playsOn) m_mainModel->Restart();
    m_onTrialSince = std::chrono::steady_clock::now();  // what ran before has faded out by now
    // Time played with the choice before doesn't count for this one.
    m_playingSince.reset();
}

void AudioEngine::poll() {
    m_audioIO->poll();
    m_audiobus->poll();
    if (!m_mainModel) return;
    m_chain->Mend();
    if (m_onTrialSince) judgeChoice();
    // Each move starts the wait again, so a steady drag of the slider is stored once, half a
    // second after its end.
    if (m_volumeMoved && std::chrono::steady_clock::now() - *m_volumeMoved > kVolumeAtRest) {
        m_volumeMoved.reset();
        saveVolume();
    }
}

/// A choice is to blame for the silence if sound had run before it, and the same device now opens
/// in vain, or another one was chosen that isn't to be had. One that has just gone is no reason.
void AudioEngine::judgeChoice() {
    const auto now = std::chrono::steady_clock::now();
    const SoundChoice choice = SoundChoice::inSettings();
    const SoundChoice good = SoundTrial::lastGood();
    // Another device may go on standing in for the chosen one, but not begin to.
    const bool mustPlayItself =
        !m_playedBefore.empty() && !choice.device.empty() && choice.device != good.device;
    // If "A" was the last good device and "B" is chosen, sound from "A" proves nothing. With no
    // device chosen, whichever plays will do.
    const bool plays =
        m_audioIO->isPlaying() && (!mustPlayItself || m_audioIO->openDevice().id == choice.device);
    // Trouble counts only after a second, which gives the device time to open.
    const bool isInVain = !plays && !m_audioIO->trouble().empty() && now - *m_onTrialSince > kProof;
    // A reason from here ends the trial at once, without that wait.
    std::string reason = m_audioIO->whySilent(m_playedBefore);
    if (mustPlayItself && isInVain) reason = m_audioIO->trouble();
    if (!reason.empty()) {
        m_onTrialSince.reset();
        // The last good choice has nothing to go back to, so its trial ends without a message.
        if (choice == good) return;
        good.putIntoSettings();
        tellPlayer("The new sound settings brought no sound. Those from before are back. " +
                   reason);
    } else if (plays) {
        // The second runs from the first poll that finds sound, not from the choice: heard after
        // 0.3 s, it passes at about 1.3 s.
        if (!m_playingSince) m_playingSince = now;
        if (now - *m_playingSince < kProof) return;
        SoundTrial::passed(choice);
        m_onTrialSince.reset();
    } else if (isInVain) {
        // m_onTrialSince stays set, so later polls go on judging.
        SoundTrial::breakOff();  // it begins anew when there is a device
        m_playingSince.reset();
    }
}

void AudioEngine::stop() {
    // A volume moved just now may not have been stored by poll() yet.
    saveVolume();
    if (m_onTrialSince) SoundTrial::breakOff();  // one that failed has been taken back already
    m_onTrialSince.reset();
    m_mainModel->FadeOutAndStop();
    m_audioIO->release();
}

void AudioEngine::setVolume(float position) {
    // std::clamp would let a NaN through to the output level.
    if (!std::isfinite(position)) return;
    m_volume = std::clamp(position, 0.0f, 1.0f);
    m_volumeMoved = std::chrono::steady_clock::now();
    if (m_mainModel) m_mainModel->renderBlock.outputLevelTargetDb = volumeToDb(m_volume);
}

void AudioEngine::saveVolume() const { AppPreference::setFloatValue(m_volume, kVolume); }
