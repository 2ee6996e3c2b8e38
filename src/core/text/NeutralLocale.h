#pragma once

#include <locale.h>

/// A scope guard that switches this thread to the C locale: numbers with a decimal point, and UTF-8
/// for narrow text.
class NeutralLocale {
public:
    NeutralLocale() : m_before(uselocale(neutral())) {}
    ~NeutralLocale() { uselocale(m_before); }
    NeutralLocale(const NeutralLocale&) = delete;
    NeutralLocale& operator=(const NeutralLocale&) = delete;

private:
    static locale_t neutral() {
        static const locale_t locale = [] {
            const locale_t utf8 = newlocale(LC_ALL_MASK, "C.UTF-8", nullptr);
            return utf8 ? utf8 : newlocale(LC_ALL_MASK, "C", nullptr);
        }();
        return locale;
    }
    locale_t m_before;
};
