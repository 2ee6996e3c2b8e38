/*
 * Filters both channels so that an analysed pickup sounds like the chosen guitar, and runs the
 * analysis that this needs. A change comes in two halves: prepare designs taps for the choice
 * about to be made, and apply makes that choice current and brings the taps in. m_status decides
 * what a block does: the guide listens during the check and the analysis, and the filters run in
 * play and for a short fade after it. A finished analysis moves the status to standby by itself,
 * so m_status can differ from the stored parameter.
 */
#include "effects/pitch/guitar/fxGuitarModeling.h"

#include <cstring>
#include <optional>

#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"
#include "dsp/math/toInt.h"
#include "effects/frame/knobLaws.h"
#include "effects/pitch/guitar/guitarRows.h"

namespace {

/// Whether a change of this parameter takes another filter.
bool choosesModel(int param) {
    using Fx = fxGuitarModeling;
    // The tone sets count as well, because the gain that goes into the taps depends on them. They
    // have to stay the last parameters.
    return param == Fx::Model || param == Fx::Pickup || param >= Fx::FirstToneSet;
}

bool isPickup(int32_t id) { return id >= 0 && id < kPickups; }

/// None unless the bytes are an analysis: magnitudes are finite, and none is negative.
std::optional<GuitarSpectrum> analysisIn(int32_t id, const void* data, int32_t size) {
    GuitarSpectrum spectrum;
    // The size is compared before anything is copied, and it must match exactly.
    if (!isPickup(id) || !data || size != sizeof spectrum) return std::nullopt;
    std::memcpy(spectrum.data(), data, sizeof spectrum);
    // The comparison is false for a NaN, which therefore fails here too.
    const auto isMagnitude = [](float bin) { return bin >= 0.0f && std::isfinite(bin); };
    if (!std::ranges::all_of(spectrum, isMagnitude)) return std::nullopt;
    return spectrum;
}

}  // namespace

fxGuitarModeling::AnalysisStatus fxGuitarModeling::statusOf(float value) noexcept {
    // Statuses lie 0.25 apart, with the bounds between them: 0.5 passes 0.2 and 0.4 and gives 2.
    return static_cast<AnalysisStatus>((value >= 0.2f) + (value >= 0.4f) + (value >= 0.6f) +
                                       (value >= 0.8f));
}

fxGuitarModeling::Choice fxGuitarModeling::Choice::with(int param, float value) const noexcept {
    Choice next = *this;
    // Models and tone sets are coded in thousandths, so 0.012 is model 12; a pickup is the rounded
    // value itself. A model or pickup that doesn't exist leaves the choice as it was.
    const int code = toInt(std::round(value * 1000.0f));
    if (param == Model && code >= 0 && code < kGuitarModels) next.model = code;
    if (param == Pickup && isPickup(toInt(std::round(value))))
        next.pickup = toInt(std::round(value));
    if (param >= FirstToneSet) next.toneSets[param - FirstToneSet] = code == 2;
    return next;
}

fxGuitarModeling::fxGuitarModeling(const AnalysisPlan& plan)
    : MeteredFx(guitarRows()), m_guide(plan) {
    setDefaults();
    onSampleRateChanged();
}

void fxGuitarModeling::onSampleRateChanged() {
    m_guide.onSampleRateChanged();
    applyAgain({Model, FirstBand});
}

void fxGuitarModeling::reset() {
    // What was heard before a reset doesn't join up with what follows, so a check or an analysis
    // under way starts over. Finished analyses are kept.
    if (m_status == kAnalysisInputCheck) m_guide.beginCheck();
    if (m_status == kAnalysisOngoing) m_guide.beginAt(0);
    for (ModelChannel& channel : m_channels) channel.fir.clear();
}

void fxGuitarModeling::setParameter(int32_t index, float value) {
    StereoFx::setParameter(index, index == Pickup ? std::round(value) : value);
}

std::wstring fxGuitarModeling::getParameterText(int32_t index) {
    // What is in force, which the stored value doesn't always tell.
    switch (index) {
        case Status: return getParameterText(index, 0.25f * static_cast<float>(m_status.load()));
        case Model: return m_choice.record().name;
        case Pickup: return getParameterText(index, static_cast<float>(m_choice.pickup));
        default: return has(index) ? StereoFx::getParameterText(index) : L"empty";
    }
}

void fxGuitarModeling::prepare(int param, float value) {
    // Designs only what will be heard: on entering play, or for a new choice during play. Choices
    // made in other statuses are caught up with when play begins.
    const bool takesFilter = param == Status ? statusOf(value) == kAnalysisPlay
                                             : choosesModel(param) && m_status == kAnalysisPlay;
    if (!takesFilter) return;
    const Choice next = m_choice.with(param, value);
    prepareModel(next, m_isPresent[next.pickup] ? &m_analyses[next.pickup] : nullptr);
}

void fxGuitarModeling::prepareModel(const Choice& choice, const GuitarSpectrum* own) {
    const GuitarModelRecord& record = choice.record();
    // Without an analysis there is no ratio to form, and the single tap of 1 passes the sound
    // unchanged.
    std::vector<float> taps = own ? designModelFilter(*own, record.spectrum()) : std::vector{1.0f};
    // The gains lie in the taps, so that they glide in together with the response.
    const float gain = own ? dbToGain(record.gainDb[choice.toneSet()]) * record.gain : 1.0f;
    for (float& tap : taps) tap *= gain;
    for (ModelChannel& channel : m_channels) channel.fir.prepare(taps);
}

void fxGuitarModeling::applyModel() noexcept {
    for (ModelChannel& channel : m_channels) {
        channel.fir.apply();
        channel.modelBands.set(ModelChannel::bandsOf(m_choice.record().tone[m_choice.toneSet()]));
    }
}

void fxGuitarModeling::apply(int param, float value) {
    // The choice goes first, since enter and applyModel both read it. The old one is kept to tell
    // whether the pickup changed.
    const Choice before = std::exchange(m_choice, m_choice.with(param, value));
    if (param == Status) enter(statusOf(value));
    if (param == Status || choosesModel(param)) applyModel();
    // An analysis belongs to one pickup from its first pluck to its last.
    if (m_choice.pickup != before.pickup && m_status == kAnalysisOngoing) {
        // The result will be written to the new pickup's place, so its earlier analysis no longer
        // counts and the plucking starts from the open strings.
        m_isPresent[m_choice.pickup] = false;
        m_guide.beginAt(0);
    }
    if (param == ResetToFret && m_status == kAnalysisOngoing) {
        // A position outside the plan is ignored by the guide.
        m_guide.beginAt(codeIndex(value, 10.0f));
    }
    if (param >= FirstBand && param < Mix) {
        GuitarTone db;
        // Whichever band was turned, all five are read and set together.
        for (int i = 0; i < std::ssize(db); ++i) db[i] = userBandDb(i, this->value(FirstBand + i));
        for (ModelChannel& channel : m_channels) channel.userBands.set(ModelChannel::bandsOf(db));
    }
    // Comes last, after enter has settled the status that the gains depend on.
    setGains();
}

void fxGuitarModeling::enter(AnalysisStatus wanted) noexcept {
    constexpr int kFadeFrames = 4096;
    // An analysis can be entered only from the input check or a status before it. From any later
    // one the request is dropped, and the status stays.
    if (wanted == kAnalysisOngoing && m_status > kAnalysisInputCheck) return;
    // The filters go on running for these frames while the mix glides back to dry.
    if (m_status == kAnalysisPlay) m_toDry = kFadeFrames;
    // With no fade left the filters were idle, so the mix has to begin at dry. During a fade it
    // carries on from where it is, which avoids a jump.
    if (m_toDry <= 0) {
        for (ModelChannel& channel : m_channels) channel.mix.startDry();
    }
    m_status = wanted;
    if (wanted == kAnalysisReset) std::ranges::fill(m_isPresent, false);
    // The old analysis stops counting at once, not when the new one replaces it, so nothing is
    // designed from it in between.
    if (wanted == kAnalysisOngoing) m_isPresent[m_choice.pickup] = false;
    if (wanted == kAnalysisInputCheck) m_guide.beginCheck();
    if (wanted == kAnalysisReset || wanted == kAnalysisOngoing) m_guide.beginAt(0);
}

void fxGuitarModeling::setGains() noexcept {
    const bool plays = m_status == kAnalysisPlay;
    for (ModelChannel& channel : m_channels) {
        // Outside play the targets are no share of the filtered sound and a level of 1, the
        // untouched input.
        channel.mix.setShare(plays ? turned(value(Mix)) : 0.0f,
                             plays ? dbToGain(outputLevelDb(value(Level))) : 1.0f);
    }
}

void fxGuitarModeling::run(std::span<float> left, std::span<float> right) noexcept {
    // Has to precede the filters, which work in place: the guide must hear the guitar itself. It
    // listens to the left channel only.
    inParts<GuidedAnalysis::kMostFrames>(left, [this](std::span<float> part) { listen(part); });
    if (m_status != kAnalysisPlay) {
        if (m_toDry <= 0) return;
        // With blocks of 512 frames a fade lasts eight blocks. The eighth brings the count to 0
        // but is still filtered, and the ninth returns above.
        m_toDry -= static_cast<int>(left.size());
    }
    for (const std::size_t c : {0, 1}) {
        inParts<ModelChannel::kMostFrames>(
            c == 0 ? left : right, [&](std::span<float> part) { m_channels[c].process(part); });
        // Empties the FIR after its last block, so that old sound doesn't come out when play
        // starts again.
        if (m_status != kAnalysisPlay && m_toDry <= 0) m_channels[c].fir.clear();
    }
}

void fxGuitarModeling::listen(std::span<const float> sound) noexcept {
    if (m_status == kAnalysisInputCheck) m_guide.checkInput(sound);
    // record writes the spectrum in the very call that returns true, and only then is the pickup
    // marked as present.
    if (m_status == kAnalysisOngoing && m_guide.record(sound, m_analyses[m_choice.pickup])) {
        m_isPresent[m_choice.pickup] = true;
        m_status = kAnalysisStandby;
    }
}

float fxGuitarModeling::reading(int32_t which) noexcept {
    switch (which) {
        case Position: return static_cast<float>(m_guide.position());
        case Plucks:
            // The input check counts plucks with the same analyzer, and those belong to no
            // position.
            return m_status == kAnalysisOngoing ? static_cast<float>(m_guide.plucks()) : 0.0f;
        case LevelClass: return static_cast<float>(m_guide.level());
        // Reading this or the long wait uses it up, so a second reading finds nothing until there
        // is fresh news.
        case Warning: return m_guide.takeWarning();
        case LongWait: return m_guide.takeLongWait();
        case IsAnalysed: return m_isPresent[m_choice.pickup];
        default: return m_guide.isCheckPassed();
    }
}

int32_t fxGuitarModeling::getBinaryDataSize(int32_t id) {
    return isPickup(id) ? sizeof(GuitarSpectrum) : 0;
}

bool fxGuitarModeling::getBinaryData(int32_t id, void* buffer, int32_t size) {
    // Without a finished analysis the buffer is left alone, although getBinaryDataSize gives the
    // full size for every pickup.
    if (!isPickup(id) || !m_isPresent[id] || !buffer || size < getBinaryDataSize(id)) return false;
    std::memcpy(buffer, m_analyses[id].data(), sizeof(GuitarSpectrum));
    return true;
}

void fxGuitarModeling::prepareBinaryData(int32_t id, const void* data, int32_t size) {
    const auto analysis = analysisIn(id, data, size);
    if (!analysis) return;
    m_isDataPrepared = true;
    // The taps are designed from the incoming data, as m_analyses changes only in setBinaryData.
    // Other pickups, and other statuses, need no filter yet.
    if (m_status == kAnalysisPlay && id == m_choice.pickup) prepareModel(m_choice, &*analysis);
}

bool fxGuitarModeling::setBinaryData(int32_t id, const void* data, int32_t size) {
    const auto analysis = analysisIn(id, data, size);
    if (!analysis) return false;
    // Makes up for a caller that skipped the first half. The flag is cleared afterwards, so each
    // preparation serves one call.
    if (!m_isDataPrepared) prepareBinaryData(id, data, size);
    m_isDataPrepared = false;
    m_analyses[id] = *analysis;
    for (int pickup = 0; pickup < kPickups; ++pickup) {
        // The audio thread is about to write that of an analysis under way.
        const bool isUnderWay = m_status == kAnalysisOngoing && pickup == m_choice.pickup;
        // Loading one pickup drops the analyses of all others. The loaded one stays absent too if
        // it is just being analysed, until record completes.
        m_isPresent[pickup] = pickup == id && !isUnderWay;
    }
    applyModel();
    return true;
}
