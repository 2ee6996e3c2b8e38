#pragma once

#include <QObject>
#include <functional>

#include "app/presets/SoundOrigins.h"
#include "core/events/Observers.h"

class SoundFlowController;

/// The last sound that was replaced by another before it was saved, as by a finger that slipped to
/// the neighbour, or after its preset was deleted. The top bar offers to bring it back until the
/// player changes what plays instead: further presets may come and go, and effects may be tried.
class UnsavedSound : public QObject {
public:
    using BringBack = std::function<void(const XmlDocument& sound, SoundOrigins::Origin origin)>;
    UnsavedSound(SoundFlowController& chain, BringBack bringBack);

    /// One that has only lost its preset doesn't take the place of one that the player has edited.
    void keep(XmlDocument sound, SoundOrigins::Origin origin, bool isEdited = true);
    /// This chain has been saved; it may be the one that is kept.
    void noteSaved(const XmlDocument& preset);

    // In the file of the working chain, so that it survives a crash as that does.

    void writeInto(XmlElement root) const;
    void readFrom(const XmlElement& root, SoundOrigins& origins);

private:
    void takeBack();
    void drop();
    void noteSuccessor(bool isChosen);
    void endAfterChange();

    SoundFlowController& m_chain;
    BringBack m_bringBack;
    std::optional<XmlDocument> m_sound;
    bool m_isEdited = true;
    SoundOrigins::Origin m_origin;
    XmlDocument m_successor{"VoxariPreset"};
    bool m_isSuccessorChosen = true;  // else it isn't worth to be kept in the place of this one
    Registration m_offer;
};
