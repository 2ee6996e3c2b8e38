#pragma once

#include <QElapsedTimer>
#include <QTimer>
#include <mutex>
#include <string>

#include "core/files/FileSaver.h"

class SoundFlowController;

/// Keeps the chain in its file, so that a crash or a power cut costs two seconds of work at most,
/// and brings it back at the start. What belongs to it (see SoundFlowController::keeping) is in the
/// same file. Main thread.
class WorkingChain {
public:
    /// `chain` outlives this.
    explicit WorkingChain(SoundFlowController& chain);

    /// The chain as it was, else the default preset, else any chain at all. From then on every
    /// change is written by itself.
    void restore();
    /// Returns when the chain is on the disk, or can't be.
    void saveNow();

private:
    /// What the file should hold. Comparing it finds a change whoever made it.
    std::string wanted() const;
    Result<void> loadLastChain();
    void loadDefaultChain();
    void look();
    void beginWrite();
    void setText(std::string text);
    void tellOnce(const Result<void>& written);

    SoundFlowController& m_chain;
    QTimer m_looks;
    QElapsedTimer m_sinceWrite;
    bool m_hasTold = false;
    std::mutex m_lock;
    std::string m_text;  // as it was last written; for the saver's thread, under the lock
    FileSaver m_saver;   // last: it uses the text
};
