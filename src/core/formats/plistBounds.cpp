#include "core/formats/plistBounds.h"

#include <cstdint>
#include <optional>

namespace {

constexpr std::uint64_t kMostValues = 1 << 16;
constexpr std::uint64_t kMostUnfoldedBytes = 16 << 20;
constexpr int kMostXmlContainers = 4096;

/// Walks the binary form as a reader would unfold it, and gives up at the limits.
class BinaryWalk {
public:
    explicit BinaryWalk(std::string_view bytes) : m_bytes(bytes) {}

    bool isBounded() {
        constexpr std::size_t kTrailer = 32;
        if (m_bytes.size() < 8 + kTrailer) return false;
        const std::size_t trailer = m_bytes.size() - kTrailer;
        m_offsetSize = *number(trailer + 6, 1);
        m_referenceSize = *number(trailer + 7, 1);
        m_objects = *number(trailer + 8, 8);
        m_table = *number(trailer + 24, 8);
        return m_objects < m_bytes.size() && m_table < m_bytes.size() &&
               visit(*number(trailer + 16, 8), 0);
    }

private:
    enum Type { Data = 0x4, Ascii = 0x5, Utf16 = 0x6, Array = 0xA, Set = 0xC, Dictionary = 0xD };

    /// A big-endian number, if it lies inside the bytes.
    std::optional<std::uint64_t> number(std::uint64_t at, std::uint64_t size) const {
        if (size == 0 || size > 8 || at > m_bytes.size() || size > m_bytes.size() - at) return {};
        std::uint64_t value = 0;
        for (const char byte : m_bytes.substr(at, size)) {
            value = value << 8 | static_cast<unsigned char>(byte);
        }
        return value;
    }

    /// The count in the marker at `at`, or in the integer behind it. Moves `at` to the content.
    std::optional<std::uint64_t> count(std::uint64_t marker, std::uint64_t& at) const {
        ++at;
        if ((marker & 0xF) != 0xF) return marker & 0xF;
        const std::uint64_t size = 1u << (number(at, 1).value_or(0xF) & 0xF);
        const auto counted = number(at + 1, size);
        at += 1 + size;
        return counted && *counted < m_bytes.size() ? counted : std::nullopt;
    }

    bool visit(std::uint64_t object, int depth) {
        if (object >= m_objects || depth > kDeepestPlist || ++m_values > kMostValues) return false;
        auto at = number(m_table + object * m_offsetSize, m_offsetSize);
        const auto marker = at ? number(*at, 1) : std::nullopt;
        if (!marker) return false;
        const std::uint64_t type = *marker >> 4;
        const bool isBytes = type == Data || type == Ascii || type == Utf16;
        if (!isBytes && type != Array && type != Set && type != Dictionary) return true;
        const auto size = count(*marker, *at);
        if (!size) return false;
        if (isBytes) return (m_unfoldedBytes += *size) <= kMostUnfoldedBytes;
        for (std::uint64_t i = 0; i < *size * (type == Dictionary ? 2 : 1); ++i) {
            const auto child = number(*at + i * m_referenceSize, m_referenceSize);
            if (!child || !visit(*child, depth + 1)) return false;
        }
        return true;
    }

    std::string_view m_bytes;
    std::uint64_t m_offsetSize = 0, m_referenceSize = 0, m_objects = 0, m_table = 0;
    std::uint64_t m_values = 0, m_unfoldedBytes = 0;
};

int occurrences(std::string_view text, std::string_view word) {
    int found = 0;
    for (auto at = text.find(word); at != text.npos; at = text.find(word, at + 1)) ++found;
    return found;
}

}  // namespace

bool isBoundedPlist(std::string_view bytes) {
    if (bytes.starts_with("bplist00")) return BinaryWalk(bytes).isBounded();
    // XML shares nothing, and can't nest deeper than it has containers.
    return occurrences(bytes, "<array") + occurrences(bytes, "<dict") <= kMostXmlContainers;
}
