/*
 * Turns the state of one channel into what a mixer strip shows, and the moves of its controls into
 * calls on the project. The getters read the project afresh each time; only the meter levels are
 * kept here. None of the setters emits changed() itself.
 */
#include "app/tracks/TrackStrip.h"

#include "app/valueLabel.h"
#include "dsp/math/gain.h"
#include "practice/tracks/RecorderProject.h"

QString TrackStrip::title() const {
    return QString::fromStdString(m_project.params().titles[m_track]);
}

bool TrackStrip::hasSound() const { return m_project.hasSound(m_track); }
bool TrackStrip::lacksSound() const { return m_project.lacksSound(m_track); }
bool TrackStrip::isArmed() const { return m_project.channel(m_track).recorderState; }
bool TrackStrip::isMuted() const { return m_project.channel(m_track).Mdown; }
bool TrackStrip::isSoloed() const { return m_project.channel(m_track).Sdown; }
// Takes all channels, since the solo of another track can silence this one.
bool TrackStrip::isSilenced() const { return !isAudible(m_project.params().channels, m_track); }

qreal TrackStrip::fader() const {
    return faderPositionOf(m_project.channel(m_track).volumechannel);
}

qreal TrackStrip::unityPosition() const { return faderPositionOf(1.0f); }

// From −1 to 1 onto 0 to 1: hard left is 0, the middle 0.5.
qreal TrackStrip::pan() const { return 0.5 * (m_project.channel(m_track).panchannel + 1.0); }

// Bounded below by the level of the fader's lowest position, so that silence has a number too.
// With one decimal, −3.14 becomes −31 and then −3.1.
double TrackStrip::faderDb(int decimals) const {
    const double db = std::max(gainToDb(m_project.channel(m_track).volumechannel), faderDbAt(0.0f));
    const double scale = std::pow(10.0, decimals);
    return std::round(db * scale) / scale + 0.0;  // the sum has no negative zero
}

QString TrackStrip::faderText() const { return QString::number(faderDb(2), 'f', 2) + " dB"; }

QString TrackStrip::shortFaderText() const {
    const double db = faderDb(1);
    // The sign goes by the rounded value: 0.04 dB reads "0.0", without a plus.
    return (db > 0.0 ? "+" : db < 0.0 ? "−" : "") + QString::number(std::abs(db), 'f', 1);
}

QString TrackStrip::panText() const {
    // Cut toward zero: −0.5 gives "25 L", and 0.01 gives "0" without a side.
    const int right = static_cast<int>(m_project.channel(m_track).panchannel * 50.0f);
    return QString::number(std::abs(right)) + (right > 0 ? " R" : right < 0 ? " L" : "");
}

void TrackStrip::setFader(qreal position) {
    m_project.setFader(m_track, static_cast<float>(position));
    // Read back after the change, so the label shows what the project holds.
    updateValueLabel(title(), faderText());
}

void TrackStrip::setPan(qreal position) {
    m_project.setPan(m_track, static_cast<float>(position));
    updateValueLabel(title() + " pan", panText());
}

void TrackStrip::toggleMute() { m_project.toggleMute(m_track); }

void TrackStrip::toggleSolo() { m_project.toggleSolo(m_track); }

void TrackStrip::setTitle(const QString& title) {
    const bool isBlank = title.trimmed().isEmpty();
    m_project.setTitle(m_track, isBlank ? defaultTrackTitle(m_track) : title.toStdString());
}

void TrackStrip::updateMeters(bool showsPeaks) {
    const auto before = m_levels;
    for (int c = 0; c < kTrackChannels; ++c) {
        // Taken even when the meters are to be dark, or old peaks would show up once they return.
        // m_levels has room for two channels.
        const float peak = m_project.model.takePeak(m_track, c);
        m_levels[c] = showsPeaks ? faderPositionOf(peak) : 0.0f;
    }
    if (m_levels != before) emit metered();
}
