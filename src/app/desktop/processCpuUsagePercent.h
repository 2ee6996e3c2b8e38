#pragma once

/// The processor time that all threads of this program took since the last call, in percent of one
/// core; -1 if the system doesn't tell. Main thread.
float processCpuUsagePercent();
