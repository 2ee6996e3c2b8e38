/*
 * Mirrors the selected guitar modelling effect in a state that the panel reads, and leads the
 * player through an analysis: level check, plucking position by position, finish. follow() keeps
 * m_fx on the selected effect, or null when that is of another kind. While the panel is shown, a
 * timer runs poll(), which moves the analysis on. refresh() rebuilds the state from the effect and
 * emits changed() only when something differs.
 */
#include "screens/pitch/GuitarGuide.h"

#include <cmath>

#include "effects/pitch/guitar/guitarRows.h"
#include "engine/chain/GuitarModelingFx.h"

namespace {

using Effect = GuitarModelingFx::Effect;
constexpr int kStrings = 6;

// The texts stand in the order of the row's choices. refresh() finds the current guitar by its
// place in this list.
QStringList entriesOf(int parameter) {
    const ParamRow& row = guitarRows()[static_cast<std::size_t>(parameter)];
    QStringList texts;
    for (const float stop : row.choices()) texts << QString::fromStdWString(row.given(stop));
    return texts;
}

}  // namespace

// The closing follow() takes up an effect that was selected before this object existed. The timer
// is only set up here; setShown() starts it.
GuitarGuide::GuitarGuide(QObject* parent) : QObject(parent) {
    connect(&soundFlowController(), &SoundFlowController::selectedFxChanged, this,
            &GuitarGuide::follow);
    m_poll.setInterval(100);
    connect(&m_poll, &QTimer::timeout, this, &GuitarGuide::poll);
    follow();
}

// Otherwise the effect would go on calling an observer that is gone.
GuitarGuide::~GuitarGuide() { release(); }

QStringList GuitarGuide::guitars() { return entriesOf(Effect::Model); }
QStringList GuitarGuide::pickups() { return entriesOf(Effect::Pickup); }

// Selecting the same effect again returns early, which keeps a running analysis alive. A change to
// another effect, or to none, cancels it through release().
void GuitarGuide::follow() {
    auto* const selected = dynamic_cast<GuitarModelingFx*>(soundFlowController().selectedFx());
    if (selected == m_fx) return;
    release();
    m_fx = selected;
    if (m_fx) m_fx->addObserver(this);
    refresh();
}

void GuitarGuide::release() {
    if (!m_fx) return;
    m_fx->removeObserver(this);
    // m_fx is already null while the effect cancels, so a call that comes back here finds nothing
    // to act on.
    std::exchange(m_fx, nullptr)->cancel();
}

// Whether the panel is shown is the same as whether the timer runs. Showing refreshes at once
// rather than after the first 100 ms; hiding cancels the analysis.
void GuitarGuide::setShown(bool shown) {
    if (shown == isShown()) return;
    shown ? m_poll.start() : m_poll.stop();
    shown ? refresh() : cancel();
    emit changed();
}

void GuitarGuide::OnFxActiveStateChanged(CFx* fx) {
    if (!fx->active) cancel();
}

// An unchanged value isn't set again, but play() is still called, so choosing the current guitar
// makes it sound too.
void GuitarGuide::choose(int parameter, float value) {
    if (!m_fx) return;
    if (m_fx->GetParameter(parameter) != value) m_fx->SetParameter(parameter, value);
    play();
}

// The parameter counts guitars in thousandths: guitar 3 is set as 0.003.
void GuitarGuide::chooseGuitar(int guitar) {
    choose(Effect::Model, static_cast<float>(guitar * 0.001));
}
void GuitarGuide::choosePickup(int pickup) { choose(Effect::Pickup, static_cast<float>(pickup)); }
// Each pickup has its own tone set parameter, in a run from FirstToneSet: for pickup 2 it is
// FirstToneSet + 2.
void GuitarGuide::chooseToneSet(int toneSet) {
    choose(Effect::FirstToneSet + pickup(), toneSet == 1 ? Effect::kToneSetB : 0.0f);
}

void GuitarGuide::play() {
    if (m_fx && !plays()) m_fx->SetParameter(Effect::Status, Effect::kPlayValue);
}
void GuitarGuide::begin() {
    if (m_fx) m_fx->beginCheck();
}
// The trouble is cleared by hand, since troubleIn() would carry it over as long as the position is
// the same and no string was plucked.
void GuitarGuide::repeatFret() {
    m_state.trouble = Trouble::None;
    if (m_fx) m_fx->repeatPosition();
    emit changed();
}
void GuitarGuide::cancel() {
    if (m_fx) m_fx->cancel();
}

// The step is the one of the last refresh, and the effect's own flags say whether it is done. The
// refresh at the end takes in what these calls have changed.
void GuitarGuide::poll() {
    if (!m_fx) return;
    if (step() == Checking && m_fx->read(Effect::IsCheckPassed)) m_fx->beginAnalysis();
    if (step() == Plucking && m_fx->read(Effect::IsAnalysed)) {
        if (const auto kept = m_fx->finish(); !kept) {
            emit failed(QString::fromStdString(kept.error()));
        }
    }
    refresh();
}

// The guitar is -1 when the effect's text is none of the listed ones. The tone set is rounded in
// thousandths because 0.002 isn't exact as a float; a value near it gives 1, others 0.
void GuitarGuide::refresh() {
    if (!m_fx) return;
    const Effect::AnalysisStatus status = m_fx->status();
    const QString name = QString::fromStdWString(m_fx->GetParameterText(Effect::Model));
    const float toneSet = m_fx->GetParameter(Effect::FirstToneSet + m_fx->pickup());
    State now{.guitar = static_cast<int>(guitars().indexOf(name)),
              .pickup = m_fx->pickup(),
              .toneSet = std::round(1000.0f * toneSet) == 2.0f,
              .isAnalysed = m_fx->read(Effect::IsAnalysed) != 0,
              .plays = status == Effect::kAnalysisPlay,
              .step = status == Effect::kAnalysisInputCheck ? Checking
                      : status == Effect::kAnalysisOngoing  ? Plucking
                                                            : Playing,
              .level = m_fx->read(Effect::LevelClass),
              .position = m_fx->read(Effect::Position),
              .positions = m_fx->positions(),
              .plucks = m_fx->read(Effect::Plucks)};
    // This comes last, since it needs the new step, position and plucks, and before the exchange,
    // since it compares them with the old state.
    now.trouble = troubleIn(now);
    if (std::exchange(m_state, now) != now) emit changed();
}

/// The effect tells of trouble once; it is shown until the player is under way again.
GuitarGuide::Trouble GuitarGuide::troubleIn(const State& now) const {
    // A new warning wins, then a long wait before the first pluck. Otherwise the earlier trouble
    // stays until a string is plucked or the position changes: "Muted" at position 2 is still
    // shown at the next poll if there are no plucks and the position is still 2.
    if (now.step != Plucking) return Trouble::None;
    if (const int reason = m_fx->read(Effect::Warning)) {
        return reason == GuitarSignalAnalyzer::Muted ? Trouble::Muted : Trouble::Stopped;
    }
    if (m_fx->read(Effect::LongWait) && now.plucks == 0) return Trouble::LongWait;
    return now.plucks > 0 || now.position != m_state.position ? Trouble::None : m_state.trouble;
}

// Position 0 is the open strings, and each further one lies two frets higher: position 3 is fret
// 6.
QString GuitarGuide::instruction() const {
    if (step() == Checking) return "Keep playing as you usually do, until the level has been good";
    if (m_state.position == 0) {
        return "Pluck the six open strings one after another and let them ring";
    }
    return QString("Pluck the six strings one after another at fret %1 and let them ring")
        .arg(2 * m_state.position);
}

// The texts are picked by index, so their order must match the levels 0 to 3 and the order of
// Trouble. Once six plucks are counted, the request to let them ring goes before any trouble.
QString GuitarGuide::hint() const {
    constexpr const char* kOfLevels[] = {
        "Nothing is heard yet.", "Turn up the guitar or the input of your sound card.",
        "Go on for a few seconds.", "Turn down the input of your sound card."};
    constexpr const char* kOfTroubles[] = {
        "", "The strings were muted too soon. Begin this fret again.",
        "The notes stopped, or a pluck came too late. Begin this fret again.",
        "No pluck for 30 seconds. Check the cable and the guitar's volume."};
    if (step() == Checking) return kOfLevels[level()];
    if (plucks() >= kStrings) return "Let them ring…";
    return kOfTroubles[static_cast<int>(m_state.trouble)];
}

// Positions count from 0, the shown steps from 1: position 0 of 5 reads "step 1 of 5".
QString GuitarGuide::progress() const {
    if (step() == Checking) return "level check";
    return QString("step %1 of %2").arg(m_state.position + 1).arg(m_state.positions);
}
