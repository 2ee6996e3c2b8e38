#pragma once

#include "app/services/OutsideServices.h"

/// Services that only write down what they are asked, a line of JSON each, in "services.jsonl" in
/// statePath(). Nothing leaves the machine, and no message ever comes. Each is off unless the
/// secret settings name an id for it: "Usage.Id", "CrashReports.Id", "Push.Id", "Badge.Id",
/// "StoreReview.Id", "Social.Id" or "MusicMetadata.Id".
OutsideServices recordedServices();
