/*
 * Starts a download and tells its outcome by finished(). Both kinds take their callback from
 * ending(), whose new request ends the one before, so only the latest can report.
 */
#include "screens/cloud/browser/CloudDownload.h"

#include "cloud/presets/presetActions.h"
#include "screens/cloud/browser/logCloudEvent.h"

ActionCallback CloudDownload::ending() {
    // Queued: whoever hears of it may cancel, which deletes the context that is still calling.
    return {newRequest(), [this](bool isWritten) {
                QMetaObject::invokeMethod(
                    this, [this, isWritten] { emit finished(isWritten); }, Qt::QueuedConnection);
            }};
}

void CloudDownload::assignToBank(const QString& id, int slot, const QString& bank,
                                 bool isFromDetail) {
    if (isFromDetail) logCloudEvent("Loftwave_AssignPresetToBank", id);
    downloadToSlot(m_cloud, id, {bank.toStdString(), slot}, ending());
}

// The colons are needed: the method hides the free function of the same name.
void CloudDownload::savePreset(const QString& id) { ::savePreset(m_cloud, id, ending()); }
