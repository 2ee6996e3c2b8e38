#pragma once

#include <QString>
#include <tuple>

class FxDescriptorManager;
class IFxDescriptor;

/// The picker shows effects with lower keys first: kin beside kin, from gentle to wild.
using PickerKey = std::tuple<int, int, QString, QString>;
PickerKey pickerKey(int storeSortKey, const QString& figure, const QString& kind,
                    const QString& name);

/// The first that the picker offers in a category, packs left aside; null if there is none.
IFxDescriptor* firstBuiltIn(FxDescriptorManager& manager, const std::string& category);
