#include "practice/disk/SampleFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cmath>

SampleFile::SampleFile(const std::filesystem::path& file, Mode mode)
    : m_descriptor(open(file.c_str(),
                        (mode == Mode::Read ? O_RDONLY : O_RDWR) | O_CLOEXEC |
                            (mode == Mode::Create ? O_CREAT | O_TRUNC : 0),
                        0666)) {
    check(m_descriptor >= 0);
}

SampleFile::~SampleFile() {
    if (m_descriptor >= 0) close(m_descriptor);
}

void SampleFile::read(int64_t offset, std::span<float> samples) {
    std::ranges::fill(samples, 0.0f);
    check(pread(m_descriptor, samples.data(), samples.size_bytes(), offset) >= 0);
    std::ranges::replace_if(
        samples, [](float sample) { return !std::isfinite(sample); }, 0.0f);
}

void SampleFile::write(int64_t offset, std::span<const std::byte> bytes) {
    while (m_error == 0 && !bytes.empty()) {
        const ssize_t done = pwrite(m_descriptor, bytes.data(), bytes.size(), offset);
        if (done < 0) {
            check(errno == EINTR);
            continue;
        }
        bytes = bytes.subspan(static_cast<std::size_t>(done));
        offset += done;
    }
}

void SampleFile::resize(int64_t bytes) {
    if (m_error == 0) check(ftruncate(m_descriptor, bytes) == 0);
    if (m_error == 0 && bytes > 0) (void)posix_fallocate(m_descriptor, 0, bytes);
}

void SampleFile::flush() { check(fdatasync(m_descriptor) == 0); }

Result<void> SampleFile::result() const {
    return m_error == 0 ? Result<void>() : systemFailure(m_error);
}

void SampleFile::check(bool isDone) {
    if (!isDone && m_error == 0) m_error = errno;
}
