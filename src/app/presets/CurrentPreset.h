#pragma once

#include "app/presets/UnsavedSound.h"

/// Which preset sounds: the one place that says so, to C++ as presetController().current and to QML
/// as CurrentPreset. It is stored in the working chain's file, so that both come back together.
///
/// Three slots are easily taken for one:
/// - The one that sounds is lit. Loading a chain sets it, whoever asks for that, and saving too.
///   It goes with its preset when that is moved.
/// - The one with the focus is framed: steps go on from there. It is the one that was loaded last,
///   also when its preset was deleted since.
/// - Those that are shown are a page of the bank on a tab. Turning pages changes no sound.
/// At the start, all three are where the sound is.
class CurrentPreset : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString slot READ slotText NOTIFY changed)  // "2B", or "" when it has none
    Q_PROPERTY(QString name READ nameText NOTIFY changed)  // never empty

public:
    explicit CurrentPreset(SoundFlowController& chain);

    const SoundOrigin& value() const { return *m_origin; }
    const SoundOrigins::Origin& origin() const { return m_origin; }
    /// The player has changed the sound since it was loaded or saved. Follows an edit within 2 s.
    bool isEdited() const { return m_isEdited; }

    // For the presets alone.

    /// The chain has just been loaded from there, or saved. Without a slot it is a preview.
    void follow(const std::optional<PresetSlot>& slot, const std::string& name);
    /// After the working chain, with the root of its file.
    void comeBack(const XmlElement& root);

    SoundOrigins origins;
    UnsavedSound unsaved;

signals:
    /// Also when the same preset was loaded anew. Then "PresetNameChanged" ("presetName") and
    /// "PresetNameAndIndexChanged" (with "presetIndex", from 0 to 31 or -1) are posted.
    void changed();
    void editedChanged();
    /// Its origin is another one.
    void loaded();

private:
    void set(SoundOrigins::Origin origin);
    void tell();
    bool differs() const;
    void compare();
    void keepUnsaved();
    void bringBack(const XmlDocument& sound, SoundOrigins::Origin origin);
    void writeInto(XmlElement root) const;
    QString slotText() const;
    QString nameText() const;

    SoundFlowController& m_chain;
    SoundOrigins::Origin m_origin;
    bool m_isEdited = false;
};
