#pragma once

#include <QObject>
#include <optional>

#include "engine/presets/PresetManager.h"

/// Where the chain that is heard came from.
struct SoundingPreset {
    std::optional<PresetSlot> slot;  // none for a preview, or when the slot holds another one now
    std::string name;
};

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
    const SoundingPreset& value() const { return m_value; }
    /// For the presets alone. Also posts "PresetNameChanged" ("presetName") and
    /// "PresetNameAndIndexChanged" (with "presetIndex", from 0 to 31 or -1).
    void set(SoundingPreset value);

signals:
    /// Also when the same preset was loaded anew.
    void changed();

private:
    QString slotText() const;
    QString nameText() const;

    SoundingPreset m_value;
};
