/*
 * Finds out how an effect looks, which panel it opens and how its parameters are set and ordered.
 * Types added through addEffectType are asked first; what they leave open falls back to the
 * registry or to a plain default. The registry is searched by the effect's id up to the first '!',
 * so variants of one effect share an entry.
 */
#include "screens/chain/EffectLook.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "dsp/math/toInt.h"
#include "effects/builder/cabinets/cabinetList.h"
#include "effects/registry.h"
#include "engine/chain/CFx.h"

namespace {

/// The effects of the registry that have more on their panels than their rows tell.
constexpr std::pair<std::string_view, const char*> kOwnEditors[] = {
    {"Ulvo2.DigitechWhammy", "PitchPedalEditor.qml"},
    {"VANTLE.DigitechWhammy", "PitchPedalEditor.qml"},
    {"Whammy", "PitchPedalEditor.qml"},
    {"Ulvo2.GuitarModeling", "GuitarEditor.qml"},
    {"Ulvo2.GuitarModelingSimple", "GuitarEditor.qml"},
};

std::map<std::wstring, EffectType>& types() {
    // Made at the first call, so that types can be added while other statics are still being
    // initialised.
    static std::map<std::wstring, EffectType> all;
    return all;
}

const EffectType* typeOf(IFxDescriptor& descriptor) {
    const auto found = types().find(descriptor.GetTypeName());
    // The pointer outlives later additions, since a map doesn't move its elements.
    return found == types().end() ? nullptr : &found->second;
}

std::string keyOf(IFxDescriptor& descriptor) {
    // "Whammy!2" becomes "Whammy"; an id without '!' stays whole.
    return QString::fromStdWString(descriptor.GetId()).section('!', 0, 0).toStdString();
}

}  // namespace

void addEffectType(const std::wstring& typeName, EffectType type) {
    // Adding a name again replaces its type.
    types()[typeName] = std::move(type);
}

EffectLook lookOf(IFxDescriptor& descriptor) {
    // Called without a test, so every type has to bring a `look`.
    if (const EffectType* type = typeOf(descriptor)) return type->look(descriptor);
    const QString id = QString::fromStdWString(descriptor.GetId());
    IFxCategory* category = descriptor.GetCategory();
    const QString group = category ? QString::fromStdWString(category->GetName()) : QString();
    const EffectEntry* entry = findEffect(keyOf(descriptor));
    // An effect that nobody knows goes by its id, as name and as key.
    if (!entry) return {id, id, {}, group, Figure::Other, {}};
    // -1 leaves the count to controlsOf, because finding it means making the effect.
    return {id, entry->name, entry->kind, group, entry->figure, {}, -1, entry->storeSortKey};
}

EffectLook lookOf(CFx& fx) {
    EffectLook look = lookOf(*fx.GetDescriptor());
    look.figure = figureOf(fx, look);
    return look;
}

Figure figureOf(CFx& fx, const EffectLook& look) {
    if (!isCabinet(look.figure) || fx.GetParameterCount() == 0) return look.figure;
    // The first parameter of a cabinet effect chooses the cabinet.
    const ListedCabinet* const cabinet = listedCabinet(codeIndex(fx.GetParameter(0)));
    if (!cabinet) return look.figure;
    // Any number of speakers other than one or two is drawn as four cones.
    return cabinet->speakers == 1   ? Figure::OneCone
           : cabinet->speakers == 2 ? Figure::TwoCones
                                    : Figure::FourCones;
}

int controlsOf(std::span<const ParamRow> rows) {
    return static_cast<int>(std::ranges::count_if(
        rows, [](const ParamRow& row) { return row.control != Control::Hidden; }));
}

int controlsOf(IFxDescriptor& descriptor) {
    static std::map<std::string, int> known;
    // The 0 goes in before the effect is made, so a key that createEffect can't serve is
    // remembered and not tried again.
    const auto [found, isNew] = known.try_emplace(keyOf(descriptor), 0);
    if (isNew) {
        const auto effect = createEffect(found->first);
        if (effect) found->second = controlsOf(effect->parameterRows());
    }
    return found->second;
}

QString editorOf(IFxDescriptor& descriptor) {
    if (const EffectType* type = typeOf(descriptor)) return type->editor;
    for (const auto& [key, editor] : kOwnEditors) {
        if (key == keyOf(descriptor)) return editor;
    }
    return QStringLiteral("EffectEditor.qml");
}

QVariantList actionsOf(IFxDescriptor& descriptor) {
    const EffectType* type = typeOf(descriptor);
    if (!type || !type->actions) return {};
    QVariantList list;
    for (const TileAction& one : type->actions(descriptor)) list << QVariant::fromValue(one);
    return list;
}

void turn(CFx& fx, int parameter, float value) {
    const EffectType* type = typeOf(*fx.GetDescriptor());
    // The test covers both: without a type, or with one that has no `turn`, the parameter is set
    // directly.
    type && type->turn ? type->turn(fx, parameter, value) : fx.SetParameter(parameter, value);
}

std::vector<int> panelOrderOf(CFx& fx, std::size_t count) {
    const EffectType* type = typeOf(*fx.GetDescriptor());
    std::vector<int> order = type && type->order ? type->order(fx) : std::vector<int>();
    // An order of the wrong length would leave out rows or name too many, so it is dropped for 0,
    // 1, 2 and so on.
    if (order.size() == count) return order;
    order.resize(count);
    std::iota(order.begin(), order.end(), 0);
    return order;
}
