#pragma once

#include "packs/documents/AmpModel.h"
#include "packs/documents/DistortionModel.h"

/// An amp or a pedal that a player built, in the chain. Until its pack is loaded, and when that
/// fails, the sound passes. Observers hear of every new value, also of those set in the document.
class OlvexFx : public CFx {
public:
    OlvexFx(IFxDescriptor* descriptor, std::shared_ptr<OlvexBaseModel> model);

    OlvexBaseModel& model() { return *m_model; }
    /// Reads the pack with the descriptor's id. When that fails, the reason is logged.
    void load();

    /// It hears both channels, but writes the same to them.
    bool IsStereo() const noexcept override { return false; }
    std::map<int, std::string> Turned() override { return m_model->controlPanel().turned(); }
    bool HasValue(int index) override { return m_model->hasValueAtIndex(index); }
    void ReadAgain() override {
        if (!m_model->isWhole()) load();
    }
    void Clear() override;
    void Mend() override;

private:
    const std::shared_ptr<OlvexBaseModel> m_model;
    const Registration m_listening;
};

class OlvexAmp : public OlvexFx {
public:
    explicit OlvexAmp(IFxDescriptor* descriptor)
        : OlvexFx(descriptor, std::make_shared<AmpModel>()) {}
};

class OlvexDistortion : public OlvexFx {
public:
    explicit OlvexDistortion(IFxDescriptor* descriptor)
        : OlvexFx(descriptor, std::make_shared<DistortionModel>()) {}
};
