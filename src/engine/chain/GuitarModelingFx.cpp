#include "engine/chain/GuitarModelingFx.h"

#include <cmath>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/text/numbers.h"

namespace {

bool isUnderWay(fxGuitarModeling::AnalysisStatus status) {
    return status == fxGuitarModeling::kAnalysisInputCheck ||
           status == fxGuitarModeling::kAnalysisOngoing;
}

}  // namespace

std::filesystem::path GuitarModelingFx::fileOf(int pickup) {
    constexpr const char* kNames[kPickups] = {"neck.spectrum", "middle.spectrum",
                                              "bridge.spectrum"};
    return libPath() / "Guitar" / kNames[pickup];
}

GuitarModelingFx::GuitarModelingFx(IFxDescriptor* descriptor,
                                   std::unique_ptr<DSPLib::MultiChannelFx> effect)
    : CFx(descriptor, std::move(effect)) {
    handOver(m_pickup);
}

void GuitarModelingFx::SetParameter(int index, float value) {
    if (index == Effect::Status && isUnderWay(Effect::statusOf(value))) value = Effect::kPlayValue;
    const int pickup = toInt(std::round(value));
    if (index == Effect::Pickup && std::isfinite(value) && pickup >= 0 && pickup < kPickups) {
        // The analysis comes first, so that the sound glides from one filter straight to the next.
        handOver(m_pickup = pickup);
    }
    CFx::SetParameter(index, value);
    if (index == Effect::Status && !read(Effect::IsAnalysed)) handOver(m_pickup);
}

void GuitarModelingFx::handOver(int pickup) {
    // Without a file, or with a damaged one, the guitar counts as not analysed.
    if (const auto bytes = readWhole(fileOf(pickup), sizeof(GuitarSpectrum))) {
        GetEffect()->setBinaryData(pickup, bytes->data(), static_cast<int32_t>(bytes->size()));
    }
}

int GuitarModelingFx::positions() const {
    const bool isQuick = GetDescriptorId().starts_with(L"Ulvo2.GuitarModelingSimple");
    return (isQuick ? kQuickAnalysis : kThoroughAnalysis).positions;
}

int GuitarModelingFx::read(Effect::Reading reading) const {
    float value = 0.0f;
    GetEffect()->getRealtimeData(reading, &value, sizeof value);
    return toInt(value);
}

void GuitarModelingFx::beginCheck() {
    if (!isUnderWay(status())) m_statusBefore = GetParameter(Effect::Status);
    ActivateFx();  // off, it hears nothing
    CFx::SetParameter(Effect::Status, Effect::kCheckValue);
}

void GuitarModelingFx::beginAnalysis() { CFx::SetParameter(Effect::Status, Effect::kAnalyseValue); }

void GuitarModelingFx::repeatPosition() {
    CFx::SetParameter(Effect::ResetToFret, static_cast<float>(read(Effect::Position)) / 10.0f);
}

void GuitarModelingFx::cancel() {
    if (!isUnderWay(status())) return;
    // The analysis may have ended since anyone looked: a reset drops it.
    CFx::SetParameter(Effect::Status, 0.0f);
    handOver(m_pickup);
    SetParameter(Effect::Status, m_statusBefore);
}

Result<void> GuitarModelingFx::finish() {
    std::string bytes(sizeof(GuitarSpectrum), '\0');
    const auto size = static_cast<int32_t>(bytes.size());
    // Handed back, it is checked, and known to an instance that replaces this one.
    if (!GetEffect()->getBinaryData(m_pickup, bytes.data(), size) ||
        !GetEffect()->setBinaryData(m_pickup, bytes.data(), size)) {
        cancel();
        return Failure{"The analysis is not usable."};
    }
    CFx::SetParameter(Effect::Status, Effect::kPlayValue);
    std::error_code ignored;  // writing tells
    std::filesystem::create_directories(fileOf(m_pickup).parent_path(), ignored);
    return writeWhole(fileOf(m_pickup), bytes);
}
