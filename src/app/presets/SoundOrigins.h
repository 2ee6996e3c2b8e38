#pragma once

#include <QObject>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "core/formats/xml.h"
#include "engine/presets/PresetManager.h"

/// The preset that a sound was loaded from, or saved as.
struct SoundOrigin {
    std::optional<PresetSlot> slot;  // none for a preview, or while the preset isn't there
    std::string name;
    std::optional<XmlDocument> preset = {};   // none if it isn't known any more
    std::optional<PresetSlot> lastSlot = {};  // where it was then, and may be again
    std::string digest = {};                  // of its file

    /// Deleted, or replaced by another.
    bool isGone() const { return !slot && lastSlot; }
    void writeInto(XmlElement root) const;
    /// With the slot where the preset is by now, or none if it has gone.
    static SoundOrigin readFrom(const XmlElement& root);
};

/// Where each sound comes from that somebody holds: the one that plays, the one that wasn't saved,
/// the one of a form. A preset that is moved, renamed, replaced or deleted changes it here, once,
/// and whoever holds the sound knows.
class SoundOrigins : public QObject {
    Q_OBJECT

public:
    using Origin = std::shared_ptr<const SoundOrigin>;

    Origin add(SoundOrigin origin);

    /// Tells where the preset of a slot is after presets were moved.
    using Moved = std::function<PresetSlot(const PresetSlot&)>;
    void move(const Moved& moved);
    void rename(const PresetSlot& slot, const std::string& name);
    /// Presets were written, deleted or brought back. A slot may hold another by now, also of the
    /// same name.
    void check();
    /// Presets were written anew, but are the same as long as they have the same names.
    void findAgain();

signals:
    void changed();

private:
    void update(const std::function<void(SoundOrigin&)>& change);

    std::vector<std::weak_ptr<SoundOrigin>> m_all;
};
