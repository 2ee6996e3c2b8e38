/*
 * Links foot controls and their MIDI assignments with QML. The constructor turns connection
 * changes and incoming control messages into signals, where hasMoved() holds back what is only
 * trembling. Assignments are edited as a whole list: each edit copies it, changes the copy, sets
 * it and signals. The rows that QML names are indices into that list.
 */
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
                                // Asked for every control message, also while nothing is being
                                // learnt, so that learn() knows where each pedal rests.
                                if (hasMoved(cc, news.info["value"].asInt())) emit controlHeard(cc);
                            }),
    };
    for (Accessory* one : accessories().configurable()) {
        m_observers.push_back(one->connectionChanged.add([this] { emit offeredChanged(); }));
    }
}

void FootControl::learn(bool begins) {
    accessories().midi.isLearning = begins;
    // From now on movement is measured from where each control was last heard.
    for (auto& [cc, heard] : m_heard) heard.rest = heard.value;
}

/// A pedal at rest trembles by a few steps, and often sends the same twice. A switch may send the
/// same at every press, but nothing else; most send an end of the range.
bool FootControl::hasMoved(int cc, int value) {
    constexpr int kTremble = 8;
    // Adds an entry only for a control not heard before; a known one keeps its rest.
    const auto [known, isNew] = m_heard.try_emplace(cc, Heard{value, value});
    Heard& heard = known->second;
    // Stores the new value and compares the old one. After one differing value the control no
    // longer passes as a switch, and learn() doesn't change that.
    if (std::exchange(heard.value, value) != value) heard.isConstant = false;
    // While the value is constant, a repeated one counts whatever it is, but a first one only at
    // an end: 127 does, 64 doesn't.
    const bool isSwitch = heard.isConstant && (!isNew || value == 0 || value == 127);
    // With a rest of 60, 68 is still trembling and 69 is a movement. The rest stays put, so a slow
    // movement adds up until it counts.
    return isSwitch || std::abs(value - heard.rest) > kTremble;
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
    // Goes through text to get from one JSON library to the other, and ends as lists and maps that
    // QML can read.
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
    // The new one becomes row 0 and moves the others down by one. An earlier entry with the same
    // cc isn't replaced.
    all.insert(all.begin(), {cc, descriptor.toStdString()});
    accessories().midi.setAssignments(all);
    emit assignmentsChanged();
}

void FootControl::moveAssignment(int row, int cc) {
    auto all = accessories().midi.assignments();
    // A row outside the list changes nothing and sends no signal.
    if (row < 0 || row >= std::ssize(all)) return;
    // Only the number changes; the event and the place in the list stay.
    all[static_cast<std::size_t>(row)].ccNum = cc;
    accessories().midi.setAssignments(all);
    emit assignmentsChanged();
}

void FootControl::removeAssignment(int row) {
    auto all = accessories().midi.assignments();
    if (row < 0 || row >= std::ssize(all)) return;
    // The rows after it move up by one, so a row number kept from before no longer fits.
    all.erase(all.begin() + row);
    accessories().midi.setAssignments(all);
    emit assignmentsChanged();
}
