#pragma once

#include <QTimer>

#include "app/chain/SoundFlowController.h"
#include "app/presets/CurrentPreset.h"
#include "app/presets/ShownPresets.h"
#include "core/AppPreference.h"

/// Plays, saves, moves and deletes presets. Every way to another preset goes through here: taps,
/// foot switches and MIDI. The main controller owns the only one; anyone on the main thread reaches
/// it as presetController(), and QML as Presets. What sounds, has the focus and is shown can be
/// three slots: see CurrentPreset.
class PresetController : public ShownPresets {
    Q_OBJECT
    /// The slot whose preset is heard, or -1 when it isn't in this bank or has no slot.
    Q_PROPERTY(int sounding READ sounding NOTIFY soundingChanged)
    Q_PROPERTY(bool isEdited READ isEdited NOTIFY editedChanged)

public:
    explicit PresetController(SoundFlowController& chain);
    ~PresetController() override;

    int sounding() const { return indexHere(current.value().slot); }
    bool isEdited() const { return current.isEdited(); }

    /// Loads a preset, also the one that sounds already. Where there is none to play, the player is
    /// told so, nothing changes, and it is false. -1 only takes the focus from all.
    Q_INVOKABLE bool play(int place);
    /// The same, and shows its bank if that is on a tab.
    bool play(const PresetSlot& slot);
    /// The same, but nothing changes where that preset has the focus and sounds already.
    bool changeTo(int place);

    /// Reads a place anew, as other programs write there, too. What stands there by now, for a
    /// question: "2B Small Hours"; "" if nothing does.
    Q_INVOKABLE QString look(const PresetSlot& slot);

    // What can't be done is told by failed().

    /// What is heard now goes into the slot, which is the one that sounds from then on. An earlier
    /// sound can be saved, too: then the present one plays on, from the slot where it came from. If
    /// that is this slot, what was saved is loaded.
    bool save(const PresetSlot& slot, const QString& name, const PresetLabels& labels,
              const XmlDocument* earlier = nullptr);
    Q_INVOKABLE void rename(const PresetSlot& slot, const QString& name);
    Q_INVOKABLE void remove(const QList<PresetSlot>& presets);
    Q_INVOKABLE void copy(const QList<PresetSlot>& presets, int toTab) {
        transfer(presets, toTab, false);
    }
    Q_INVOKABLE void move(const QList<PresetSlot>& presets, int toTab) {
        transfer(presets, toTab, true);
    }
    /// Within its bank.
    Q_INVOKABLE void reorder(const PresetSlot& from, int to);
    /// Or else bankRefused().
    Q_INVOKABLE void renameBank(int tab, const QString& name);

    CurrentPreset current;

signals:
    void played(const std::string& bank, const std::string& name);
    void saved(bool isNew);
    void soundingChanged();
    void editedChanged();
    void failed(const QString& title, const QString& text);
    void bankRefused(int tab, const QString& name, const QString& title, const QString& text);

private:
    void comeBack(XmlElement root);
    void transfer(const QList<PresetSlot>& presets, int toTab, bool isMove);
    /// The sounds that came from there and the focus go with their presets.
    void follow(const SoundOrigins::Moved& moved);

    SoundFlowController& m_chain;
    std::vector<Registration> m_observers;
    QTimer m_quickSwitch;
    AppBoolSettingObserver m_quickSwitchSetting;
};

PresetController& presetController();
