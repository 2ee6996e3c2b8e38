#include "core/SettingsFile.h"

#include "core/files/files.h"

namespace {

constexpr std::uintmax_t kLimit = 16 << 20;

Json::Value load(const std::filesystem::path& file) {
    const auto text = readWhole(file, kLimit);
    const auto values = text ? parseJson(*text) : Failure{text.error()};
    if (values && values->isObject()) return *values;
    (void)putAside(file);  // the next change would replace it
    return Json::objectValue;
}

}  // namespace

SettingsFile::SettingsFile(std::filesystem::path file)
    : m_values(load(file)),
      m_saver(
          std::move(file), [this] { return text(); }, Readers::OwnerOnly) {}

void SettingsFile::set(const std::string& key, Json::Value value) {
    if (this->value(key) == value) return;
    const std::lock_guard lock(m_lock);
    if (value.isNull()) {
        m_values.removeMember(key);
    } else {
        m_values[key] = std::move(value);
    }
    m_saver.noteChange();
}

std::string SettingsFile::text() {
    const std::lock_guard lock(m_lock);
    return formatJson(m_values);
}
