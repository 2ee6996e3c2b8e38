#include "app/PracticeTools.h"

namespace {

template <class Tool>
Tool& toolIn(const AudioGraph& graph, const char* id) {
    return dynamic_cast<Tool&>(*graph.audioProcessorOfId(id));
}

template <class Tool>
Result<void> findTool(const AudioGraph& graph, const std::string& id) {
    if (dynamic_cast<Tool*>(graph.audioProcessorOfId(id))) return {};
    return Failure{"The description of the audio graph has no \"" + id + "\"."};
}

}  // namespace

Result<void> PracticeTools::findIn(const AudioGraph& graph) {
    const auto found = findTool<CMetronomeImpl>(graph, "metronome");
    return found ? findTool<TunerModel>(graph, "tuner") : found;
}

PracticeTools::PracticeTools(AudioGraph& graph)
    : metronome(toolIn<CMetronomeImpl>(graph, "metronome")),
      tuner(toolIn<TunerModel>(graph, "tuner")) {
    constexpr int kFrameMs = 16;  // no later than the screen shows it
    m_beats.setInterval(kFrameMs);
    m_beats.setTimerType(Qt::PreciseTimer);
    QObject::connect(&m_beats, &QTimer::timeout, [this] { metronome.tellBeats(); });
    metronome.addObserver(this);
}

void PracticeTools::metronomeActiveChanged() {
    metronome.isActive() ? m_beats.start() : m_beats.stop();
}
