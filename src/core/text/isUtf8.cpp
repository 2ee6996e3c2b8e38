/*
 * Checks UTF-8 in one pass without building a converted copy: it decodes each character and
 * refuses it when its bytes are malformed or its value is out of bounds. Empty text passes.
 */
#include "core/text/isUtf8.h"

bool isUtf8(std::string_view text) {
    constexpr char32_t kLeast[] = {0, 0x80, 0x800, 0x10000};  // by the bytes that follow the first
    for (std::size_t i = 0; i < text.size();) {
        const auto lead = static_cast<unsigned char>(text[i++]);
        if (lead < 0x80) continue;
        if (lead < 0xC0 || lead > 0xF4) return false;
        const std::size_t more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
        // Refuses a character cut off by the end of the text, so the loop below can't read past
        // it.
        if (text.size() - i < more) return false;
        char32_t c = lead & (0x3F >> more);
        for (const std::size_t end = i + more; i < end; ++i) {
            if ((text[i] & 0xC0) != 0x80) return false;
            c = c << 6 | (text[i] & 0x3F);
        }
        // C0 80 decodes to 0, less than the 0x80 that two bytes must reach, so it is refused as
        // overlong; F4 90 80 80 gives 0x110000, which is too large.
        if (c < kLeast[more] || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) return false;
    }
    return true;
}
