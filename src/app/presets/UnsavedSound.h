#pragma once

#include <QObject>
#include <functional>

#include "core/events/Observers.h"
#include "core/formats/xml.h"

class SoundFlowController;

/// The last sound that was replaced by another before it was saved, as by a finger that slipped to
/// the neighbour. The top bar offers to bring it back until the player changes what plays instead:
/// further presets may come and go.
class UnsavedSound : public QObject {
public:
    UnsavedSound(SoundFlowController& chain, std::function<void(const XmlDocument&)> bringBack);

    void keep(std::string preset);
    /// This chain has been saved; it may be the one that is kept.
    void noteSaved(const XmlDocument& preset);

    // In the file of the working chain, so that it survives a crash as that does.

    void writeInto(XmlElement root) const;
    void readFrom(const XmlElement& root);

private:
    void takeBack();
    void noteSuccessor();
    void endAfterChange();

    SoundFlowController& m_chain;
    std::function<void(const XmlDocument&)> m_bringBack;
    std::string m_preset;  // its text; "" while there is none
    XmlDocument m_successor{"VoxariPreset"};
    Registration m_offer;
};
