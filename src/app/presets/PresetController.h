#pragma once

#include <QObject>
#include <QStringList>
#include <QTimer>

#include "app/chain/SoundFlowController.h"
#include "app/presets/CurrentPreset.h"
#include "app/presets/PresetPlaces.h"
#include "app/presets/UnsavedSound.h"
#include "app/presets/presetMoves.h"
#include "core/AppPreference.h"
#include "core/formats/xml.h"

/// The banks on the four tabs. Every way to another preset goes through here: taps, foot switches
/// and MIDI. The main controller owns the only one; anyone on the main thread reaches it as
/// presetController(), and QML as Presets. What sounds, has the focus and is shown can be three
/// slots: see CurrentPreset.
class PresetController : public QObject {
    Q_OBJECT
    /// Of the bank that is shown.
    Q_PROPERTY(PresetPlaces* places READ places CONSTANT)
    Q_PROPERTY(QStringList tabs READ tabs NOTIFY banksChanged)
    Q_PROPERTY(QString bank READ bank NOTIFY banksChanged)
    Q_PROPERTY(bool isFactory READ isFactory NOTIFY banksChanged)
    Q_PROPERTY(int tab READ tab WRITE showTab NOTIFY banksChanged)
    /// Four places each, from 0 to 7.
    Q_PROPERTY(int page READ page WRITE showPage NOTIFY pageChanged)
    /// Which of the four places of the page hold a preset that can be played.
    Q_PROPERTY(QList<bool> playable READ playable NOTIFY playableChanged)
    /// The slot that the preset events go on from, or -1 when it isn't in this bank.
    Q_PROPERTY(int focused READ focused NOTIFY focusedChanged)
    /// The slot whose preset is heard, or -1 when it isn't in this bank or has no slot.
    Q_PROPERTY(int sounding READ sounding NOTIFY soundingChanged)
    /// What sounds is no longer as its slot has it. Follows an edit within 2 s.
    Q_PROPERTY(bool isEdited READ isEdited NOTIFY editedChanged)

public:
    explicit PresetController(SoundFlowController& chain);
    ~PresetController() override;

    PresetPlaces* places() { return &m_places; }
    QStringList tabs() const;
    QString bank() const { return QString::fromStdString(m_places.bank()); }
    bool isFactory() const;
    int tab() const { return m_tab; }
    int page() const { return m_page; }
    QList<bool> playable() const;
    bool isEdited() const { return m_isEdited; }
    int focused() const { return indexHere(m_focus); }
    int sounding() const { return indexHere(current.value().slot); }

    void showTab(int tab);
    /// False if the bank is on none.
    bool showTabOf(const std::string& bank);
    /// Tells "PresetPageChanged", also when the page is the same or there is none such.
    void showPage(int page);

    // A number is a place of the bank that is shown, for what happens at once. Whoever asks first
    // and acts later keeps a PresetSlot: a foot switch may have brought another bank by then.

    Q_INVOKABLE PresetSlot at(int place) const { return {m_places.bank(), place}; }
    Q_INVOKABLE PresetSlot placeIn(const QString& bank, int place) const {
        return {bank.toStdString(), place};
    }

    /// Loads a preset, also the one that sounds already. Where there is none to play, the player is
    /// told so, nothing changes, and it is false. -1 only takes the focus from all.
    Q_INVOKABLE bool play(int place);
    /// The same, and shows its bank if that is on a tab.
    bool play(const PresetSlot& slot);
    /// The same, but a sound that is already there, and unchanged, plays on without a gap.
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
    Q_INVOKABLE void copy(const QList<PresetSlot>& presets, int toTab);
    Q_INVOKABLE void move(const QList<PresetSlot>& presets, int toTab);
    /// Within its bank.
    Q_INVOKABLE void reorder(const PresetSlot& from, int to);

    /// Those of the tabs first.
    Q_INVOKABLE QStringList banks() const;
    /// "2B Small Hours", or "2C" when empty: the slots of any bank.
    Q_INVOKABLE QStringList placesOf(const QString& bank) const;
    void setBank(const QString& bank, int tab);
    /// Shows the tab that has it. Where none has, it takes the place of the bank that is shown, but
    /// not of the factory's.
    Q_INVOKABLE void openBank(const QString& bank);
    /// Or else bankRefused().
    Q_INVOKABLE void renameBank(int tab, const QString& name);

    CurrentPreset current;

signals:
    void banksChanged();
    void pageChanged();
    void playableChanged();
    void focusedChanged();
    void played(const std::string& bank, const std::string& name);
    void saved(bool isNew);
    void soundingChanged();
    void editedChanged();
    void failed(const QString& title, const QString& text);
    void bankRefused(int tab, const QString& name, const QString& title, const QString& text);

private:
    bool load(const PresetSlot& slot);
    void restoreFocus();
    void setFocus(const std::optional<PresetSlot>& slot);
    void showFocus();
    void followChain(const std::optional<PresetSlot>& slot, const std::string& name);
    void writeOrigin(XmlElement root) const;
    void readOrigin(const XmlElement& root);
    void noteStored(XmlDocument preset, const std::optional<PresetSlot>& slot);
    bool isUnsaved() const;
    void keepUnsaved();
    void bringBack(const XmlDocument& unsaved);
    /// The chain stays, and came from there.
    void setSounding(const SoundingPreset& preset);
    void checkSlot();
    void followSaved(const PresetSlot& slot, const std::string& name, const PresetLabels& labels);
    void compareWithStored();
    int tabOf(const std::string& bank) const;
    void showBank(const std::string& bank);
    void fillTabs();
    int indexHere(const std::optional<PresetSlot>& slot) const;
    void transfer(const QList<PresetSlot>& presets, int toTab, Transfer how);
    void refresh(const PresetSlot& changed);

    SoundFlowController& m_chain;
    PresetPlaces m_places;
    int m_tab = 0;
    int m_page = 0;
    std::optional<PresetSlot> m_focus;
    std::optional<XmlDocument> m_stored;  // what sounds, as its slot has it
    std::filesystem::file_time_type m_storedAt;
    UnsavedSound m_unsaved{m_chain, [this](const XmlDocument& sound) { bringBack(sound); }};
    bool m_isEdited = false;
    bool m_isSaving = false;
    std::vector<Registration> m_observers;
    QTimer m_quickSwitch;
    AppBoolSettingObserver m_quickSwitchSetting;
};

PresetController& presetController();
