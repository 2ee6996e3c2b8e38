#pragma once

#include <QElapsedTimer>
#include <QTimer>

#include "audio/render/AudioGraph.h"
#include "practice/CMetronomeImpl.h"
#include "practice/tuner/TunerModel.h"

class SoundFlowController;

/// The practice tools of a tree of processors, with the events "Metronome.Toggle" and
/// "Metronome.TapTempo". Main thread.
class PracticeTools : public IMetronomeObserver {
public:
    /// The graph has them, and outlives this.
    explicit PracticeTools(AudioGraph& graph);
    ~PracticeTools() override;

    /// Tempo and beats per bar come back at the start, together with the chain.
    void keepTempoWith(SoundFlowController& chain);

    /// It begins with its first beat at once, unless a tool that plays keeps the time.
    void switchMetronome(bool isOn);
    void toggleMetronome() { switchMetronome(!metronome.isActive()); }
    /// The second tap and all after it give the tempo, and each is a first beat.
    void tapTempo();

    CMetronomeImpl& metronome;
    TunerModel& tuner;

private:
    void metronomeActiveChanged() override;

    QTimer m_beats;
    QElapsedTimer m_sinceTap;
};
