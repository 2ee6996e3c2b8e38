#include "screens/chain/EffectLook.h"

#include <algorithm>
#include <map>

#include "effects/registry.h"
#include "engine/IFxDescriptor.h"

namespace {

std::map<std::wstring, EffectType>& types() {
    static std::map<std::wstring, EffectType> all;
    return all;
}

const EffectType* typeOf(IFxDescriptor& descriptor) {
    const auto found = types().find(descriptor.GetTypeName());
    return found == types().end() ? nullptr : &found->second;
}

/// An effect has to be made to know its parameters; that is done once for each.
int controlsOf(const std::string& key) {
    static std::map<std::string, int> known;
    const auto [found, isNew] = known.try_emplace(key, 0);
    if (!isNew) return found->second;
    if (const auto effect = createEffect(key)) {
        found->second = static_cast<int>(std::ranges::count_if(
            effect->parameterRows(),
            [](const ParamRow& row) { return row.control != Control::Hidden; }));
    }
    return found->second;
}

}  // namespace

void addEffectType(const std::wstring& typeName, EffectType type) {
    types()[typeName] = std::move(type);
}

EffectLook lookOf(IFxDescriptor& descriptor) {
    if (const EffectType* type = typeOf(descriptor)) return type->look(descriptor);
    const QString id = QString::fromStdWString(descriptor.GetId());
    const std::string key = id.section('!', 0, 0).toStdString();
    IFxCategory* category = descriptor.GetCategory();
    EffectLook look{id, id, {}, category ? QString::fromStdWString(category->GetName()) : "",
                    {}, {}};
    if (const EffectEntry* entry = findEffect(key)) {
        look.name = entry->name;
        look.kind = entry->kind;
        look.figure = entry->figure;
        // Amplifiers show a window in place of dots.
        if (look.category != u"Amp") look.controls = controlsOf(key);
    }
    return look;
}

QString editorOf(IFxDescriptor& descriptor) {
    const EffectType* type = typeOf(descriptor);
    return type ? type->editor : QStringLiteral("EffectEditor.qml");
}

QStringList actionsOf(IFxDescriptor& descriptor) {
    const EffectType* type = typeOf(descriptor);
    return type ? type->actions : QStringList();
}

void act(IFxDescriptor& descriptor, int action) {
    const EffectType* type = typeOf(descriptor);
    if (type && type->act) type->act(descriptor, action);
}
