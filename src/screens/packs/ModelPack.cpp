/*
 * Answers QML's questions about the pack behind the selected effect and saves or renames it. The
 * model is looked up afresh at each call, so nothing here goes stale when the selection changes.
 * Without such a model, texts are empty and the actions do nothing.
 */
#include "screens/packs/ModelPack.h"

#include <QFontDatabase>

#include "packs/OlvexModelTable.h"
#include "screens/packs/packIcon.h"

namespace {

template <class T>
QString troubleOf(const Result<T>& done) {
    return done ? QString() : QString::fromStdString(done.error());
}

}  // namespace

ModelPack::ModelPack(QObject* parent) : QObject(parent) {
    // Both signals may mean another name, font or trouble, so QML reads all the properties again.
    connect(&m_flow, &SoundFlowController::selectedFxChanged, this, &ModelPack::changed);
    connect(&m_flow, &SoundFlowController::looksChanged, this, &ModelPack::changed);
}

OlvexBaseModel* ModelPack::model() const { return OlvexModelTable::modelOf(m_flow.selectedFx()); }

QString ModelPack::trouble() const {
    return model() ? QString::fromStdString(model()->trouble()) : QString();
}

bool ModelPack::isShipped() const {
    // The id may belong to an amp or a distortion, so both collections are asked.
    const std::string id = model() ? model()->ampId() : "";
    return OlvexAmpPack::amps().isShipped(id) || OlvexAmpPack::distortions().isShipped(id);
}

QString ModelPack::name() const {
    return model() ? QString::fromStdString(model()->ampName()) : QString();
}

QString ModelPack::font() const {
    if (!model()) return {};
    const auto family = QString::fromStdString(model()->controlPanel().getStr("font-family"));
    return QFontDatabase::hasFamily(family) ? family : QString();
}

QString ModelPack::save() {
    if (!model()) return {};
    const auto saved = model()->save();
    // The icon is drawn anew only once the pack is saved; after an error the old one stays.
    if (saved) drawIcon(*m_flow.selectedFx()->GetDescriptor());
    return troubleOf(saved);
}

QString ModelPack::saveAs(const QString& name) {
    if (!model()) return {};
    const auto id = model()->saveAs(name.trimmed().toStdString());
    if (!id) return troubleOf(id);
    OlvexModelTable table(m_flow.model().Manager());
    // Settled before the new effect is picked, because model() follows the selection. The new pack
    // needs its descriptor in the table first, as that is what gets picked.
    const bool isAmp = dynamic_cast<AmpModel*>(model());
    IFxDescriptor* const made =
        isAmp ? static_cast<IFxDescriptor*>(table.addAmp(*id)) : table.addDistortion(*id);
    m_flow.pickWithDescriptor(*made, CabinetSwitch::Stays);
    drawIcon(*made);
    return {};
}

QString ModelPack::rename(const QString& name) {
    if (!model()) return {};
    const auto renamed = model()->rename(name.trimmed().toStdString());
    // Emitted on the controller, so that others who show the effect hear of it too; it returns
    // here as changed.
    if (renamed) emit m_flow.looksChanged();
    return troubleOf(renamed);
}
