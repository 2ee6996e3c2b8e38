#pragma once

#include <QStringList>
#include <vector>

#include "effects/MultiChannelFx.h"

/// What a control shows of its parameter at one moment.
struct ControlState {
    float value = 0.0f;
    QString text;              // below the control, whose label says what it belongs to
    bool isLit = false;        // of a switch
    std::vector<float> stops;  // none for a smooth knob
    QStringList entries;       // of a list, one for each stop

    /// Or nearer to it than to the first: some switches begin between their stops.
    bool isAtLastStop() const;
};

/// As the effect has it now, whoever changed it.
ControlState controlState(IFxCommon& effect, int parameter, const ParamRow& row);
/// Some of the texts that the control may come to show, to find the width of its cell.
QStringList likelyTexts(IFxCommon& effect, int parameter, const ParamRow& row);

struct MeterReading {
    float level = 0.0f;  // 0 to 1
    QString text;

    bool operator==(const MeterReading&) const = default;
};

/// Of the channel that lights most. Some effects begin a new peak with every reading.
MeterReading readMeter(DSPLib::MultiChannelFx& effect, const MeterRow& meter);
