#pragma once

#include "app/settings/SettingsCode.h"

class DropboxManager;

/// The row that brings back the banks from before a restore; its value is their tabs.
inline constexpr char kReplacedBanks[] = "Backup.ReplacedBanks";

/// The rows of the section Backup. The manager outlives their use.
SettingsCode backupSettings(DropboxManager& backup);
