#pragma once

#include "screens/cloud/browser/CloudView.h"

struct ActionCallback;

/// Brings one shared preset at a time into a slot or among the downloaded ones. It never changes
/// the sound. Failures are told by the account's alert.
class CloudDownload : public CloudView {
    Q_OBJECT
    QML_ELEMENT

public:
    using CloudView::CloudView;

    /// Only what is assigned from a preset's own page counts for the usage reports.
    Q_INVOKABLE void assignToBank(const QString& id, int slot, const QString& bank,
                                  bool isFromDetail);
    Q_INVOKABLE void savePreset(const QString& id);
    /// Nothing is written after this.
    Q_INVOKABLE void cancel() { newRequest(); }

signals:
    void finished(bool isWritten);

private:
    ActionCallback ending();
};
