#include "core/SettingsFile.h"

SettingsFile::SettingsFile(std::filesystem::path file, Copies copies)
    : m_values(readKept(file, parseJson, Readers::OwnerOnly, copies)),
      m_isKept(!isForbidden(file)),
      m_saver(
          std::move(file), [this] { return text(); }, Readers::OwnerOnly) {
    if (m_values.isNull()) m_values = Json::objectValue;
}

void SettingsFile::set(const std::string& key, Json::Value value) {
    if (this->value(key) == value) return;
    const std::lock_guard lock(m_lock);
    if (value.isNull()) {
        m_values.removeMember(key);
    } else {
        m_values[key] = std::move(value);
    }
    if (m_isKept) m_saver.noteChange();
}

std::string SettingsFile::text() {
    const std::lock_guard lock(m_lock);
    return formatJson(m_values);
}
