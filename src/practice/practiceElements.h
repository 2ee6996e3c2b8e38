#pragma once

/// Brings the practice tools into the tree of processors. Before the engine starts.
void addPracticeElements();
