/*
 * Presents one accessory to QML as a list of rows, one for each control. setKind() has to come
 * first: apart from kind() and scene(), the methods use m_accessory without a check. When the
 * accessory reports a change, refresh() builds all rows anew. QML knows a control by its index and
 * the accessory by its name; nameOf() leads from one to the other.
 */
#include "screens/control/AccessoryView.h"

#include "app/MainController.h"
#include "app/control/ExternalControl.h"
#include "control/eventTree.h"

QString AccessoryView::kind() const {
    return m_accessory ? QString::fromStdString(m_accessory->kind) : QString();
}

void AccessoryView::setKind(const QString& kind) {
    AccessoryManager& all = mainController().control->accessories;
    // Stays chosen if no configurable accessory is of this kind.
    m_accessory = &all.liveView;
    for (Accessory* one : all.configurable()) {
        if (one->kind == kind.toStdString()) m_accessory = one;
    }
    m_sceneCount = m_accessory->sceneCount;
    m_observers = {
        m_accessory->changed.add([this] { refresh(); }),
        m_accessory->pressed.add([this](const std::string& name) {
            const auto& controls = m_accessory->controls;
            // The first control gives 0. A name that isn't found gives the number of controls, one
            // past the last row.
            emit pressed(static_cast<int>(
                std::ranges::find(controls, name, &AccessoryControl::name) - controls.begin()));
        }),
    };
    // Has to come before kindChanged(), which also announces the count, and that is the size of
    // m_controls.
    refresh();
    emit kindChanged();
}

int AccessoryView::scene() const { return m_accessory ? m_accessory->scene.sceneIndex() : 0; }
void AccessoryView::setScene(int index) { m_accessory->chooseScene(index); }

const std::string& AccessoryView::nameOf(int control) const {
    // at() throws for an index out of range, also for a negative one, which the cast makes huge.
    return m_accessory->controls.at(static_cast<std::size_t>(control)).name;
}

void AccessoryView::setDown(int control, bool isDown) {
    m_accessory->setDown(nameOf(control), isDown);
}
void AccessoryView::move(int control, qreal level) {
    m_accessory->move(nameOf(control), static_cast<float>(level));
}
void AccessoryView::assign(int control, const QString& descriptor) {
    m_accessory->scene.assignEventDescriptor(descriptor.toStdString(), nameOf(control));
}

void AccessoryView::refresh() {
    m_controls.clear();
    // Keeps the order of the accessory's controls, on which the indices in nameOf() and pressed()
    // depend.
    for (const auto& [name, label, isContinuous] : m_accessory->controls) {
        const std::string descriptor = m_accessory->scene.eventDescriptorForControl(name);
        m_controls.append(QVariantMap{
            {"label", QString::fromStdString(label)},
            {"isContinuous", isContinuous},
            {"descriptor", QString::fromStdString(descriptor)},
            {"title", QString::fromStdString(titleOfEvent(descriptor))},
            {"isAction", m_accessory->scene.eventTypeOfCorrespondingControl(name) == "action"},
            {"isLit", m_accessory->isLit(name)},
            {"isDown", m_accessory->isDown(name)},
            {"level", m_accessory->level(name)},
        });
    }
    emit changed();
}
