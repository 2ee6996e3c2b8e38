/*
 * Passes calls on to a wrapped effect, so that a subclass overrides only what it changes. The
 * inner effect keeps the parameters, the tempo and the bypass state; the wrapper holds just the
 * pointer and whether to delete it. Two calls stop here: the parameter range, which is a default
 * one, and the tempo notification.
 */
#pragma once

#include "effects/frame/IFxCommon.h"

namespace DSPLib {

/// A decorator: the base of effects that wrap another one and change part of what it does.
class DecoratorFx : public IFxCommon {
public:
    // The inner effect mustn't be null, since the forwarding calls use it unchecked. If it isn't
    // owned, it must outlive the calls made through this wrapper.
    DecoratorFx(IFxCommon* inner, bool ownsInner) : m_pInner(inner), m_bOwnsInner(ownsInner) {}
    // A copy would hold the same pointer, and two owners would delete it twice.
    DecoratorFx(const DecoratorFx&) = delete;
    DecoratorFx& operator=(const DecoratorFx&) = delete;
    ~DecoratorFx() override {
        if (m_bOwnsInner) delete m_pInner;
    }

    // clang-format off
    void prepareParameter(int32_t i, float value) override { m_pInner->prepareParameter(i, value); }
    void setParameter(int32_t i, float value) override { m_pInner->setParameter(i, value); }
    // Overriding this alone doesn't change the texts, because those come from the inner effect and
    // its own values.
    float getParameter(int32_t i) override { return m_pInner->getParameter(i); }
    std::wstring getParameterText(int32_t i) override { return m_pInner->getParameterText(i); }
    std::wstring getParameterText(int32_t i, float value) override { return m_pInner->getParameterText(i, value); }
    // Count, names and rows all describe the inner effect, so a subclass that adds a parameter
    // must override them together.
    int32_t getParameterCount() override { return m_pInner->getParameterCount(); }
    std::wstring getParameterName(int32_t i) override { return m_pInner->getParameterName(i); }
    ParameterRange getParameterRange(int32_t) override { return {}; }
    std::span<const ParamRow> parameterRows() const override { return m_pInner->parameterRows(); }
    std::span<const MeterRow> meterRows() const override { return m_pInner->meterRows(); }
    std::vector<float> panelStops(int32_t i) override { return m_pInner->panelStops(i); }
    std::wstring panelText(int32_t i, float value) override { return m_pInner->panelText(i, value); }

    void reset() override { m_pInner->reset(); }
    void setSampleRate(float rate) override { m_pInner->setSampleRate(rate); }
    void applySampleRate() override { m_pInner->applySampleRate(); }
    // The inner effect runs its own bypass fades in here.
    void process(const ProcessParam& param) override { m_pInner->process(param); }
    void setEnabled(bool on) override { m_pInner->setEnabled(on); }
    void standBy() override { m_pInner->standBy(); }
    float getTempo() override { return m_pInner->getTempo(); }
    void setTempo(float bpm) override { m_pInner->setTempo(bpm); }
    void onTempoChanged() override {}  // the inner effect has its own
    void getChannelType(int32_t* type) override { m_pInner->getChannelType(type); }

    bool getRealtimeData(int32_t id, void* to, int32_t size) override { return m_pInner->getRealtimeData(id, to, size); }
    int32_t realtimeDataSize(int32_t id) override { return m_pInner->realtimeDataSize(id); }
    bool getBinaryData(int32_t id, void* to, int32_t size) override { return m_pInner->getBinaryData(id, to, size); }
    int32_t getBinaryDataSize(int32_t id) override { return m_pInner->getBinaryDataSize(id); }
    void prepareBinaryData(int32_t id, const void* from, int32_t size) override { m_pInner->prepareBinaryData(id, from, size); }
    bool setBinaryData(int32_t id, const void* from, int32_t size) override { return m_pInner->setBinaryData(id, from, size); }
    // clang-format on

protected:
    // The destructor deletes what this points to at that time, so an owning subclass that replaces
    // it must delete the old one.
    IFxCommon* m_pInner;

private:
    bool m_bOwnsInner;
};

}  // namespace DSPLib
