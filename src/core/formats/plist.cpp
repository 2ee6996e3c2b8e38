/*
 * Translates property lists to JSON values and back with libplist. parsePlist() checks size and
 * bounds before the library sees the bytes, then toJson() walks the nodes; formatPlist() goes the
 * other way through toNode(). Raw data and UIDs, which JSON lacks, travel as objects with one
 * reserved member. Dates become plain numbers and are written as such. An empty optional from
 * toJson() passes up through every level, so one branch that is too deep refuses the whole list.
 */
#include "core/formats/plist.h"

#include <plist/plist.h>

#include <cstdlib>
#include <memory>

#include "core/Free.h"
#include "core/formats/plistBounds.h"
#include "core/text/NeutralLocale.h"

namespace {

constexpr char kData[] = "CF$Data";
constexpr char kUid[] = "CF$UID";  // as the XML form writes it

using Node = std::unique_ptr<void, Free<plist_free>>;
template <class T>
using Malloced = std::unique_ptr<T, Free<free>>;

// Turns a getter with an out-parameter into one that returns. The value starts as zero or null,
// which is what remains if the getter writes nothing.
template <class T>
T scalar(void (*get)(plist_t, T*), plist_t node) {
    T value{};
    get(node, &value);
    return value;
}

// The pointer belongs to the node, so the bytes are copied and not freed. Taking the size along
// keeps zeros within the data.
std::string bytesOf(const char* (*get)(plist_t, std::uint64_t*), plist_t node) {
    std::uint64_t size = 0;
    const char* bytes = get(node, &size);
    return bytes ? std::string(bytes, size) : std::string();
}

std::optional<Json::Value> toJson(plist_t node, int depth);

std::optional<Json::Value> arrayToJson(plist_t node, int depth) {
    Json::Value array(Json::arrayValue);
    const Malloced<void> iterator(scalar(plist_array_new_iter, node));
    // The comma makes the fetched item the condition: a null item ends the loop.
    for (plist_t item = nullptr; plist_array_next_item(node, iterator.get(), &item), item;) {
        auto value = toJson(item, depth + 1);
        if (!value) return {};
        array.append(std::move(*value));
    }
    return array;
}

std::optional<Json::Value> dictionaryToJson(plist_t node, int depth) {
    Json::Value object(Json::objectValue);
    const Malloced<void> iterator(scalar(plist_dict_new_iter, node));
    while (true) {
        char* name = nullptr;
        plist_t item = nullptr;
        plist_dict_next_item(node, iterator.get(), &name, &item);
        // The key is a copy that the caller must free. Owning it at once covers each return below.
        const Malloced<char> key(name);
        if (!item || !key) return object;
        auto value = toJson(item, depth + 1);
        if (!value) return {};
        object[key.get()] = std::move(*value);
    }
}

std::optional<Json::Value> toJson(plist_t node, int depth) {
    // The root has depth 0 and each container adds 1, which bounds the recursion.
    if (depth > kDeepestPlist) return {};
    switch (plist_get_node_type(node)) {
        case PLIST_BOOLEAN: return scalar(plist_get_bool_val, node) != 0;
        // libplist hands out integers as 64 unsigned bits: -1 arrives as 18446744073709551615, and
        // the cast turns it back.
        case PLIST_UINT: return static_cast<Json::Int64>(scalar(plist_get_uint_val, node));
        case PLIST_REAL: return scalar(plist_get_real_val, node);
        case PLIST_STRING: return bytesOf(plist_get_string_ptr, node);
        case PLIST_DATA: return plistData(bytesOf(plist_get_data_ptr, node));
        case PLIST_UID: return plistUid(scalar(plist_get_uid_val, node));
        case PLIST_ARRAY: return arrayToJson(node, depth);
        case PLIST_DICT: return dictionaryToJson(node, depth);
        case PLIST_DATE: {
            std::int32_t seconds = 0, microseconds = 0;
            plist_get_date_val(node, &seconds, &microseconds);
            // 10 seconds and 500000 microseconds give 10.5.
            return seconds + microseconds * 1e-6;
        }
        default: return Json::Value();
    }
}

/// Older releases of libplist have one function for all integers.
template <class Integer>
plist_t integerNode(Integer value) {
    // The test depends on the template's type, so this compiles without plist_new_int(), too. The
    // other branch passes -1 as the bit pattern that toJson() casts back.
    if constexpr (requires { plist_new_int(value); }) {
        return plist_new_int(value);
    } else {
        return plist_new_uint(static_cast<std::uint64_t>(value));
    }
}

plist_t toNode(const Json::Value& value) {
    // Data and UIDs are objects to JsonCpp, so they must be recognised before the code below makes
    // dictionaries of them.
    if (const auto data = dataIn(value)) return plist_new_data(data->data(), data->size());
    if (const auto uid = uidIn(value)) return plist_new_uid(*uid);
    switch (value.type()) {
        case Json::booleanValue: return plist_new_bool(value.asBool());
        case Json::intValue: return integerNode(value.asInt64());
        case Json::uintValue: return plist_new_uint(value.asUInt64());
        case Json::realValue: return plist_new_real(value.asDouble());
        case Json::stringValue: return plist_new_string(value.asCString());
        default: break;
    }
    // A null at the top also gets here and becomes an empty dictionary.
    plist_t container = value.isArray() ? plist_new_array() : plist_new_dict();
    for (auto item = value.begin(); item != value.end(); ++item) {
        // Property lists have no null. In an array the later items move up: [1, null, 2] becomes
        // [1, 2].
        if (item->isNull()) continue;
        if (value.isArray()) {
            // The container takes over the new node, so freeing the root frees the whole tree.
            plist_array_append_item(container, toNode(*item));
        } else {
            plist_dict_set_item(container, item.name().c_str(), toNode(*item));
        }
    }
    return container;
}

}  // namespace

Result<Json::Value> parsePlist(std::string_view bytes, std::size_t limit) {
    const Failure refused{"The property list is damaged or too large."};
    if (bytes.size() > limit || !isBoundedPlist(bytes)) return refused;
    const std::string ended(bytes);  // the XML reader may look for a closing zero
    const NeutralLocale locale;      // libplist reads numbers by the thread's
    const auto size = static_cast<std::uint32_t>(ended.size());
    // Stays null if the library can't read the bytes; the list is then refused below.
    plist_t read = nullptr;
    // plist_from_memory() would also take JSON and other forms, which nothing here bounds.
    (plist_is_binary(ended.c_str(), size) ? plist_from_bin : plist_from_xml)(ended.c_str(), size,
                                                                             &read);
    const Node root(read);
    auto value = root ? toJson(root.get(), 0) : std::nullopt;
    if (!value) return refused;
    return std::move(*value);
}

std::string formatPlist(const Json::Value& value, PlistForm form) {
    // Writing real numbers must not depend on the thread's decimal separator either.
    const NeutralLocale locale;
    const Node root(toNode(value));
    char* written = nullptr;
    std::uint32_t size = 0;
    (form == PlistForm::Xml ? plist_to_xml : plist_to_bin)(root.get(), &written, &size);
    // The library allocates this buffer with malloc(), so it goes with free(), not plist_free().
    // The binary form may contain zeros, hence the explicit size.
    const Malloced<char> bytes(written);
    return bytes ? std::string(bytes.get(), size) : std::string();
}

Json::Value plistData(const std::string& bytes) { return jsonObject({{kData, bytes}}); }

std::optional<std::string> dataIn(const Json::Value& value) {
    const Json::Value& data = member(value, kData);
    // A dictionary that has other members beside this one stays an ordinary dictionary.
    if (!data.isString() || value.size() != 1) return {};
    return data.asString();
}

Json::Value plistUid(std::uint64_t index) { return jsonObject({{kUid, Json::UInt64{index}}}); }

std::optional<std::uint64_t> uidIn(const Json::Value& value) {
    const Json::Value& uid = member(value, kUid);
    // True for non-negative integers of the signed type as well, so an index that was read from
    // JSON text is recognised.
    if (!uid.isUInt64() || value.size() != 1) return {};
    return uid.asUInt64();
}
