#pragma once

#include <QElapsedTimer>
#include <QTimer>
#include <mutex>
#include <string>
#include <vector>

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
    /// What a preset holds of one effect. Comparing these finds a change whoever made it.
    struct Place {
        std::wstring id;
        bool isOn;
        bool isSelected;
        std::vector<float> values;

        bool operator==(const Place&) const = default;
    };
    std::vector<Place> places() const;
    std::string companions() const;

    Result<void> loadLastChain();
    void loadDefaultChain();
    void look();
    void noteWritten();
    void beginWrite();
    void tellOnce(const Result<void>& written);

    SoundFlowController& m_chain;
    QTimer m_looks;
    QElapsedTimer m_sinceWrite;
    std::vector<Place> m_written;
    std::string m_writtenCompanions;
    bool m_isStale = false;  // in a way that the places don't show
    bool m_hasTold = false;
    std::mutex m_lock;
    std::string m_text;  // for the saver's thread, under the lock
    FileSaver m_saver;   // last: it uses the text
};
