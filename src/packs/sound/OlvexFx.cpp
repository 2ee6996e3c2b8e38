/*
 * Joins the model of a pack to the chain. The constructor gives the same model to the ModelFx that
 * makes the sound and to a listener that passes its "parameter" events on to the observers. load()
 * fills the model by the name of the effect, and Mend() tries the effect first and its stages
 * after.
 */
#include "packs/sound/OlvexFx.h"

#include "core/debugOutput.h"
#include "packs/sound/ModelFx.h"

OlvexFx::OlvexFx(IFxDescriptor* descriptor, std::shared_ptr<OlvexBaseModel> model)
    : CFx(descriptor, std::make_unique<DSPLib::MultiChannelFx>(
                          [model] { return std::make_unique<ModelFx>(model); })),
      m_model(std::move(model)),
      m_listening(m_model->on("parameter", [this](const auto&, const QKValues& what) {
          notify(&IFxObserver::OnFxParameterValueChanged, this, what.at("index").plain().asInt());
      })) {}

void OlvexFx::load() {
    const std::string id = GetName();
    if (const auto loaded = m_model->loadWithId(id); !loaded) {
        debugOutput(__FILE__, __LINE__, "Pack %s: %s", id.c_str(), loaded.error().c_str());
    } else {
        // Only a loaded pack gives these starting values; after a failure the old ones stay.
        inPack = FxState::of(*this).values;
        turnedAtFirst = m_model->turnedAtFirst();
    }
    NoteChange();
}

void OlvexFx::Clear() {
    m_model->sigPath().sigPath().Suspend();
    NoteChange();
}

void OlvexFx::Mend() {
    CFx::Mend();
    qk::olvex::SigPathImpl& stages = m_model->sigPath().sigPath();
    for (int i = 0; i < stages.GetBlockCount(); ++i) {
        qk::olvex::BlockImpl& stage = stages.GetBlock(i);
        // Read before Mend(), so that a stage that was off already doesn't switch off the amp.
        const bool wasOn = stage.active;
        stage.Mend();
        if (!wasOn || stage.active) continue;
        // It broke again. An amp without its cabinet is no amp: all of it goes off.
        stage.ActivateFx();
        Deactivate();
        debugOutput(__FILE__, __LINE__, "Pack %s was switched off with it", GetName().c_str());
        notify(&IFxObserver::OnFxFailed, this);
    }
}
