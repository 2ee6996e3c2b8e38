/*
 * Formats wide text independently of the program's locale and converts between wide text and
 * UTF-8, one wchar_t for one code point. Both directions put U+FFFD in place of what they can't
 * convert and never fail. fromUtf8 lets overlong forms and surrogates through, but toUtf8 writes
 * the shortest form and replaces surrogates, so a round trip changes malformed text, and isUtf8
 * compares for just that.
 */
#include "core/text/formatWide.h"

#include <cstdarg>
#include <cwchar>

#include "core/text/NeutralLocale.h"

namespace {

constexpr char32_t kReplacement = 0xFFFD;

// The first byte tells the length, and each further one carries six bits: U+20AC becomes E2 82 AC.
void appendUtf8(std::string& out, char32_t c) {
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = kReplacement;
    if (c < 0x80) {
        out += static_cast<char>(c);
    } else if (c < 0x800) {
        out += static_cast<char>(0xC0 | (c >> 6));
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        out += static_cast<char>(0xE0 | (c >> 12));
        out += static_cast<char>(0x80 | ((c >> 6) & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else {
        out += static_cast<char>(0xF0 | (c >> 18));
        out += static_cast<char>(0x80 | ((c >> 12) & 0x3F));
        out += static_cast<char>(0x80 | ((c >> 6) & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    }
}

}  // namespace

std::wstring formatWide(const wchar_t* format, ...) {
    constexpr std::size_t kLimit = 2047;
    wchar_t text[kLimit + 1] = {};
    // Must be in place before the formatting: it governs both the decimal point and how "%s"
    // decodes narrow text.
    const NeutralLocale locale;
    va_list arguments;
    va_start(arguments, format);
    std::vswprintf(text, kLimit, format, arguments);
    va_end(arguments);
    // Ends the text at 2,046 characters even when the formatting ran out of room.
    text[kLimit - 1] = 0;
    return text;
}

std::string toUtf8(std::wstring_view text) {
    std::string out;
    out.reserve(text.size());
    for (const wchar_t c : text) appendUtf8(out, static_cast<char32_t>(c));
    return out;
}

std::wstring fromUtf8(std::string_view text) {
    std::wstring out;
    for (std::size_t i = 0; i < text.size();) {
        const auto lead = static_cast<unsigned char>(text[i++]);
        // The number of bytes that should follow; -1 for a continuation byte without a lead, which
        // becomes one U+FFFD.
        const int more = lead < 0x80    ? 0
                         : lead >= 0xF0 ? 3
                         : lead >= 0xE0 ? 2
                         : lead >= 0xC0 ? 1
                                        : -1;
        // The mask keeps the payload of the lead: for E2, more is 2, the mask 0x0F and c starts as
        // 2.
        char32_t c = more < 0 ? kReplacement : more == 0 ? lead : lead & (0x3F >> more);
        for (int k = 0; k < more; ++k) {
            // The byte that doesn't fit isn't consumed but read again as a lead: E2 41 gives
            // U+FFFD and then "A".
            if (i >= text.size() || (static_cast<unsigned char>(text[i]) & 0xC0) != 0x80) {
                c = kReplacement;
                break;
            }
            c = (c << 6) | (static_cast<unsigned char>(text[i++]) & 0x3F);
        }
        out += static_cast<wchar_t>(c);
    }
    return out;
}

/// Whatever is malformed comes back otherwise.
bool isUtf8(std::string_view text) { return toUtf8(fromUtf8(text)) == text; }
