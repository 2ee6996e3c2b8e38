#pragma once

#include <cstdint>

#include "dsp/LibCommon.h"
#include "dsp/amp/means.h"

/// A waveshaper: the transfer curve of a tube stage or of a diode clipper. There are three kinds,
/// each with a process form of its own; the owner calls the form that fits the kind it has set.
/// `in` and `out` may be the same memory.
class AudioNonLinearCurve : public LibCommon {
public:
    void setPolynomialCurve(float inputGain, float outputGain, float operatingPoint, float clipLow,
                            float clipHigh, float c0, float c1, float c2, float c3,
                            float c4) noexcept;
    void setRationalCurve(float inputGain, float outputGain, float operatingPoint, float clipLow,
                          float clipHigh, float c0, float c1, float d0, float d1,
                          float d2) noexcept;
    /// The same for both halves of the wave; no operating point, no clipping.
    void setSymmetricRationalCurve(float inputGain, float outputGain, float c0, float c1, float c2,
                                   float d0, float d1, float d2) noexcept;

    /// A row of tubes.h; gains and operating point stay. The polynomial is recentred.
    void setPreampTube(int32_t index) noexcept;
    void setPowerTube(int32_t index) noexcept;

    /// The same curve as seen from this operating point, which becomes 0: there, what is quiet
    /// keeps all its digits. Both gains become 1.
    void setPreampTubeAt(int32_t index, float point) noexcept;

    void setInputGain(float gain) noexcept { m_inputGain = gain; }
    void setOutputGain(float gain) noexcept { m_outputGain = gain; }
    /// A polynomial wants recenter() afterwards.
    void setOperatingPoint(float point) noexcept { m_operatingPoint = point; }
    /// Removes the DC offset: moves the polynomial so that silence stays silence at its operating
    /// point.
    void recenter() noexcept { recenterAt(m_operatingPoint); }
    void recenterAt(float point) noexcept;

    void processPolynomial(const float* in, float* out, int32_t frames) const noexcept;
    void processPolynomialScalar(const float* in, float* out, int32_t frames) const noexcept {
        processPolynomial(in, out, frames);  // the same samples, only faster
    }
    void processRational(const float* in, float* out, int32_t frames) const noexcept;
    void processSymmetricRational(const float* in, float* out, int32_t frames) const noexcept;

    /// The same curves, each as its mean on the way from one sample to another (means.h). `out` is
    /// other memory.
    void averagePolynomial(const float* from, const float* to, float* out,
                           int32_t frames) const noexcept;
    void averageRational(const float* from, const float* to, float* out,
                         int32_t frames) const noexcept;
    void averageSymmetricRational(const float* from, const float* to, float* out,
                                  int32_t frames) const noexcept;

    bool operator==(const AudioNonLinearCurve&) const = default;

private:
    float m_c[5] = {};
    float m_d1 = 0.0f;
    float m_d2 = 0.0f;
    DiodeMean m_diodes;
    float m_inputGain = 1.0f;
    float m_operatingPoint = 0.0f;
    float m_outputGain = 1.0f;
    float m_clipLow = -1.0f;
    float m_clipHigh = 1.0f;
};
