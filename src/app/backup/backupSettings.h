#pragma once

#include "app/settings/SettingsCode.h"

class DropboxManager;

/// The rows of the section Backup. The manager outlives their use.
SettingsCode backupSettings(DropboxManager& backup);
