#pragma once

#include <locale.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

/// While it lives, the C library writes 0.5 as "0,5", as it does on many players' machines.
class CommaLocale {
public:
    CommaLocale() {
        namespace fs = std::filesystem;
        std::string folder = (fs::temp_directory_path() / "voxari-locale-XXXXXX").string();
        m_folder = mkdtemp(folder.data());
        const std::string made = (m_folder / "de_DE.UTF-8").string();
        const std::string command = "localedef -i de_DE -f UTF-8 " + made + " >/dev/null 2>&1";
        const bool ignored = std::system(command.c_str()) != 0;  // warnings count as errors there
        (void)ignored;
#ifdef __SANITIZE_ADDRESS__
        const __lsan::ScopedDisabler glibcLosesThePath;
#endif
        setenv("LOCPATH", m_folder.c_str(), 1);
        m_locale = newlocale(LC_ALL_MASK, "de_DE.UTF-8", nullptr);
        unsetenv("LOCPATH");
        if (m_locale) uselocale(m_locale);
    }
    ~CommaLocale() {
        uselocale(LC_GLOBAL_LOCALE);
        if (m_locale) freelocale(m_locale);
        std::error_code ignored;
        std::filesystem::remove_all(m_folder, ignored);
    }
    CommaLocale(const CommaLocale&) = delete;
    CommaLocale& operator=(const CommaLocale&) = delete;

    /// False where the machine lacks the sources of locales.
    explicit operator bool() const { return m_locale != nullptr; }

private:
    std::filesystem::path m_folder;
    locale_t m_locale = nullptr;
};
