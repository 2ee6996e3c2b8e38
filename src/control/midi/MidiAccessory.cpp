/*
 * Turns received control and program changes into application events, by way of a table kept as
 * JSON under the keys "PC" and "CC." plus the controller number. A message first goes through the
 * press detector of its control, then past the learning gate and the "Midi.Enabled" setting, and
 * only then are the entries of its key fired. The same table is read out and replaced as a list of
 * assignments, which covers the "CC." keys alone.
 */
#include "control/midi/MidiAccessory.h"

#include <algorithm>
#include <set>

#include "control/controlFiles.h"
#include "control/midi/MidiManager.h"
#include "core/AppPreference.h"
#include "core/events/EventManager.h"
#include "core/files/folders.h"
#include "core/keptFile.h"
#include "core/text/numbers.h"

namespace {
constexpr char kFile[] = "MidiDescriptor.json";
constexpr char kChangePreset[] = "Preset.ChangeTo";

/// A control that had the same job twice would switch it on and off again at each press. The last
/// one stays, so that the order is the same after a job was learned anew.
void removeRepeats(Json::Value& table) {
    for (Json::Value& entries : table) {
        std::set<std::string> names;
        // Going backwards meets the last of equal names first, and a removal shifts only entries
        // that were already seen. [A, B, A] becomes [B, A]. What is no array counts as empty.
        for (Json::ArrayIndex i = entries.isArray() ? entries.size() : 0; i-- > 0;) {
            const std::string name = stringIn(member(entries[i], "Name"));
            if (!names.insert(name).second) entries.removeIndex(i, nullptr);
        }
    }
}
}  // namespace

MidiAccessory::MidiAccessory()
    : m_table(readKept(libPath() / kFile, parseJson)),
      m_midi(observeNotification(kMidiReceived,
                                 [this](const auto& news) { receiveMidi(news.info); })) {
    // The fallback isn't written to the library folder here; only setAssignments() saves.
    if (m_table.isNull()) m_table = readDictionary(resourcePath() / kFile, parseJson);
    removeRepeats(m_table);
}

/// One press may send several messages at once, and its own control another when it is let go.
bool MidiAccessory::isOfLearnedPress(int control, int value, SwitchPresses::Clock::time_point now) {
    if (isLearning) {
        m_learned = control;
        m_learnedAt = now;
        return true;
    }
    // This is the next press, or a pedal that moves on.
    if (control == m_learned && value > 0) m_learnedAt = {};
    constexpr std::chrono::milliseconds kAtOnce{200};
    // The learned control stays mute for 1 s, which takes in the 0 of its release, and others for
    // 200 ms. After 0.6 s a 0 from the learned control is swallowed, while another control gets
    // through. A time reset to the clock's epoch lies far beyond both limits.
    return now - m_learnedAt < (control == m_learned ? SwitchPresses::kLongPress : kAtOnce);
}

void MidiAccessory::receiveMidi(const Json::Value& message) {
    if (message["type"] == "SE") return;
    const bool isProgram = message["type"] == "PC";
    const int control = isProgram ? -1 : message["control"].asInt();
    const int sent = message["value"].asInt();
    const auto now = SwitchPresses::Clock::now();
    // Asked before any return below, because the detector has to see each value of its control in
    // order, even while learning or switched off.
    const bool isPress = isProgram || m_switches[control].isPress(sent, now);
    if (isOfLearnedPress(control, sent, now) || !settingOf<bool>("Midi.Enabled")) return;
    // Controllers are scaled to 0 to 1, so 127 gives 1.0; a program number stays as it is.
    const Json::Value value = isProgram ? Json::Value(sent) : sent / 127.0f;
    const Json::Value entries =
        member(m_table, isProgram ? "PC" : "CC." + message["control"].asString());
    const bool isOvertaken = message.isMember("next") && hasPreset(message["next"].asInt());
    for (const Json::Value& entry : entries) {
        const std::string name = stringIn(member(entry, "Name"));
        if (isOvertaken && name == kChangePreset) continue;
        EventManager& events = EventManager::sharedInstance();
        // Continuous events follow each value, 0 included. Switch events get no value and fire on
        // presses only.
        if (!events.detailOfEventDescriptor(name).isForSwitches()) {
            events.fireEventDescriptor(name, jsonObject({{"value", value}}));
        } else if (isPress) {
            events.fireEventDescriptor(name);
        }
    }
}

std::vector<MidiAssignment> MidiAccessory::assignments() const {
    std::vector<MidiAssignment> all;
    for (const std::string& key : m_table.getMemberNames()) {
        if (!key.starts_with("CC.")) continue;
        for (const Json::Value& entry : m_table[key]) {
            all.push_back(
                {parseInteger(key.substr(3)).value_or(0), stringIn(member(entry, "Name"))});
        }
    }
    // The keys come in the order of text, with "CC.10" before "CC.2". A stable sort by number
    // keeps the order of entries that share a control.
    std::ranges::stable_sort(all, {}, &MidiAssignment::ccNum);
    return all;
}

void MidiAccessory::setAssignments(const std::vector<MidiAssignment>& assignments) {
    m_table = {};
    // The list carries no program changes, so their entry has to be put in again here.
    m_table["PC"].append(jsonObject({{"Name", kChangePreset}}));
    for (const auto& [number, descriptor] : assignments) {
        m_table["CC." + std::to_string(number)].append(jsonObject({{"Name", descriptor}}));
    }
    removeRepeats(m_table);
    writeControlFile(libPath() / kFile, formatJson(m_table));
}
