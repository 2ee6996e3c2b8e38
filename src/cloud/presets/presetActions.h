#pragma once

#include "cloud/Cloud.h"
#include "engine/presets/PresetManager.h"

// What a player does with a shared preset. Each tells him of its failure through the account's
// alert. Deleting `context` cancels: nothing is loaded or written after that.

struct ActionCallback {
    QObject* context;
    std::function<void(bool succeeded)> call;
};

/// The text as a document, if it is a preset of 4 MB at most that can be played here.
Result<XmlDocument> checkedPreset(const Cloud& cloud, const QString& text);
/// Replaces what is in the slot, if the text is such a preset.
Result<void> storeInSlot(const Cloud& cloud, const QString& text, const PresetSlot& slot);

/// Fetches the whole record and lets its sound be heard.
void previewPreset(Cloud& cloud, const QString& id, const ActionCallback& done);
/// The same without the sound.
void loadWholePreset(Cloud& cloud, const QString& id, const ActionCallback& done);
void downloadToSlot(Cloud& cloud, const QString& id, const PresetSlot& slot,
                    const ActionCallback& done);
/// Into the folder of downloaded presets.
void savePreset(Cloud& cloud, const QString& id, const ActionCallback& done);

/// Shows in the record at once, and is taken back if it fails. Does nothing for a guest or when the
/// player likes it already.
void likePreset(Cloud& cloud, const QString& id);
/// If the service has logged the player out, the comment is sent after his next log-in.
void sendComment(Cloud& cloud, const QString& id, const QString& text, const ActionCallback& done);
/// Name, description and category are the document's own.
void sharePreset(Cloud& cloud, const XmlDocument& preset, const ActionCallback& done);
