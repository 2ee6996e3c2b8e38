#pragma once

#include <cstdint>
#include <filesystem>
#include <span>

#include "core/Result.h"

/// A file of 32-bit floats, read and written at absolute byte offsets. It remembers its first
/// failure and writes nothing after that, so a run of calls is checked once, by result().
class SampleFile {
public:
    enum class Mode { Read, Update, Create };

    SampleFile(const std::filesystem::path& file, Mode mode);
    ~SampleFile();
    SampleFile(const SampleFile&) = delete;
    SampleFile& operator=(const SampleFile&) = delete;

    /// Samples that aren't finite, or aren't there, read as 0.
    void read(int64_t offset, std::span<float> samples);
    void write(int64_t offset, std::span<const float> samples) {
        write(offset, std::as_bytes(samples));
    }
    void write(int64_t offset, std::span<const std::byte> bytes);
    /// Cuts the file, or fills it up with silence. On a full disk that is a hole, which takes no
    /// room until something is written there.
    void resize(int64_t bytes);
    /// Returns when all is on the disk.
    void flush();
    Result<void> result() const;

private:
    void check(bool isDone);

    int m_descriptor;
    int m_error = 0;
};
