#pragma once

#include <QString>
#include <tuple>

#include "effects/Figure.h"

class FxDescriptorManager;
class IFxDescriptor;

/// The picker shows effects with lower keys first: kin beside kin, from gentle to wild.
using PickerKey = std::tuple<int, Figure, QString, QString>;
PickerKey pickerKey(int storeSortKey, Figure figure, const QString& kind, const QString& name);

/// The first that the picker offers in a category, packs left aside; null if there is none.
IFxDescriptor* firstBuiltIn(FxDescriptorManager& manager, const std::string& category);
