#include "screens/control/FootControl.h"

#include <QJsonDocument>
#include <cstdlib>
#include <utility>

#include "app/MainController.h"
#include "app/control/ExternalControl.h"
#include "control/eventTree.h"

namespace {

AccessoryManager& accessories() { return mainController().control->accessories; }

}  // namespace

FootControl::FootControl(QObject* parent) : QObject(parent) {
    m_observers = {
        accessories().stompbox.connectionChanged.add([this] {
            if (accessories().stompbox.isConnected()) emit unitConnected();
        }),
        mainController().control->screenWanted.add(
            [this](const std::string& kind) { emit screenWanted(QString::fromStdString(kind)); }),
        observeNotification(kMidiReceived,
                            [this](const Notification& news) {
                                if (news.info["type"] != "CC") return;
                                const int cc = news.info["control"].asInt();
                                if (hasMoved(cc, news.info["value"].asInt())) emit controlHeard(cc);
                            }),
    };
    for (Accessory* one : accessories().configurable()) {
        m_observers.push_back(one->connectionChanged.add([this] { emit offeredChanged(); }));
    }
}

/// A switch that always sends the same does so, too.
bool FootControl::hasMoved(int cc, int value) {
    constexpr int kTremble = 8;  // of a pedal at rest
    const auto [known, isNew] = m_values.try_emplace(cc, value);
    const int way = std::abs(value - std::exchange(known->second, value));
    return isNew || way == 0 || way > kTremble;
}

QString FootControl::offered() const {
    const Accessory* first = accessories().firstAccessoryHasConfigureView();
    return first ? QString::fromStdString(first->kind) : QString();
}

QVariant FootControl::events(const QStringList& types, bool withStageButtons) const {
    std::set<std::string> wanted;
    for (const QString& type : types) wanted.insert(type.toStdString());
    const Json::Value found =
        eventsOfTypes(wanted, withStageButtons ? "" : LiveViewAccessory::kButtonPrefix);
    return QJsonDocument::fromJson(QByteArray::fromStdString(formatJson(found))).toVariant();
}

QVariantList FootControl::assignments() const {
    QVariantList rows;
    for (const auto& [cc, descriptor] : accessories().midi.assignments()) {
        rows.append(
            QVariantMap{{"cc", cc}, {"title", QString::fromStdString(titleOfEvent(descriptor))}});
    }
    return rows;
}

void FootControl::addAssignment(const QString& descriptor, int cc) {
    auto all = accessories().midi.assignments();
    all.insert(all.begin(), {cc, descriptor.toStdString()});
    accessories().midi.setAssignments(all);
    emit assignmentsChanged();
}

void FootControl::moveAssignment(int row, int cc) {
    auto all = accessories().midi.assignments();
    if (row < 0 || row >= std::ssize(all)) return;
    all[static_cast<std::size_t>(row)].ccNum = cc;
    accessories().midi.setAssignments(all);
    emit assignmentsChanged();
}

void FootControl::removeAssignment(int row) {
    auto all = accessories().midi.assignments();
    if (row < 0 || row >= std::ssize(all)) return;
    all.erase(all.begin() + row);
    accessories().midi.setAssignments(all);
    emit assignmentsChanged();
}
