#include "app/PracticeTools.h"

namespace {

template <class Tool>
Tool& toolIn(const AudioGraph& graph, const char* id) {
    return dynamic_cast<Tool&>(*graph.audioProcessorOfId(id));
}

}  // namespace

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
