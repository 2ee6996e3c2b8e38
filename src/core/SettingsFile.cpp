#include "core/SettingsFile.h"

#include "core/files.h"

namespace {

constexpr std::uintmax_t kLimit = 16 << 20;

Json::Value load(const std::filesystem::path& file) {
    const auto text = readWhole(file, kLimit);
    const auto values = text ? parseJson(*text) : Failure{text.error()};
    if (values && values->isObject()) return *values;
    std::filesystem::path aside = file;
    (void)moveFile(file, aside += ".broken");  // the next change would replace it
    return Json::objectValue;
}

}  // namespace

SettingsFile::SettingsFile(std::filesystem::path file)
    : m_file(std::move(file)),
      m_values(load(m_file)),
      m_saver([this](const std::stop_token& stop) { save(stop); }) {}

void SettingsFile::set(const std::string& key, Json::Value value) {
    if (this->value(key) == value) return;
    const std::lock_guard lock(m_lock);
    if (value.isNull()) {
        m_values.removeMember(key);
    } else {
        m_values[key] = std::move(value);
    }
    m_changed = true;
    m_news.notify_all();
}

Result<void> SettingsFile::flush() {
    std::unique_lock lock(m_lock);
    if (!m_written) {  // the disk may have room by now
        m_changed = true;
        m_news.notify_all();
    }
    m_news.wait(lock, [this] { return !m_changed && !m_writing; });
    return m_written;
}

void SettingsFile::save(const std::stop_token& stop) {
    std::unique_lock lock(m_lock);
    while (m_news.wait(lock, stop, [this] { return m_changed; })) {
        m_changed = false;
        m_writing = true;
        const std::string text = formatJson(m_values);
        lock.unlock();
        auto written = writeWhole(m_file, text, Readers::OwnerOnly);
        lock.lock();
        m_written = std::move(written);
        m_writing = false;
        m_news.notify_all();
    }
}
