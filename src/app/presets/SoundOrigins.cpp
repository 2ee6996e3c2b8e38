/*
 * Follows presets from slot to slot by the SHA-1 of their files and by their names. Whoever holds
 * a sound shares its origin, while the list here has only weak pointers, so an origin lives no
 * longer than its holders. Moves, renames and checks go through one update, which applies a change
 * to each living origin and signals once if a slot, name or digest differs afterwards.
 */
#include "app/presets/SoundOrigins.h"

#include <QCryptographicHash>

#include <algorithm>
#include <tuple>

#include "core/files/files.h"
#include "core/text/numbers.h"

namespace {

constexpr char kDigest[] = "digest";  // older builds wrote none
constexpr char kIsGone[] = "gone";

/// Of a slot's file; "" without one.
std::string digestOf(const PresetSlot& slot) {
    const auto file = PresetManager::defaultManager().filePathOfPresetNumber(slot);
    const auto text = readWhole(file, kMostPresetBytes);
    if (!text) return {};
    return QCryptographicHash::hash(*text, QCryptographicHash::Sha1).toHex().toStdString();
}

/// Whether the preset is in its slot, or there again.
void look(SoundOrigin& origin) {
    // The last slot is only overwritten by a slot, so an origin that has lost its preset still
    // knows where to look when the file comes back.
    if (origin.slot) origin.lastSlot = origin.slot;
    const bool isThere = origin.lastSlot && digestOf(*origin.lastSlot) == origin.digest;
    origin.slot = isThere ? origin.lastSlot : std::nullopt;
}

/// Presets may have been moved just before a crash.
std::optional<PresetSlot> slotWith(const std::string& digest) {
    const auto all = PresetManager::defaultManager().allPresetsUnderBank();
    // Reads and hashes one file after another up to the first match, so among equal files the
    // first in the manager's order wins.
    const auto found = std::ranges::find(all, digest, digestOf);
    return found == all.end() ? std::nullopt : std::optional(*found);
}

void findByName(SoundOrigin& origin) {
    if (!origin.slot) return;
    const PresetManager& manager = PresetManager::defaultManager();
    auto preset = manager.openAsXmlDocAtPath(manager.filePathOfPresetNumber(*origin.slot));
    const auto name = preset ? preset->root().attribute("name").value_or("") : "";
    // A file that can't be opened or has another name costs the origin its slot; the preset and
    // digest it had stay.
    if (!preset || PresetManager::shownName(name) != origin.name) return origin.slot.reset();
    origin.preset = std::move(*preset);
    // The file may have been rewritten under the same name, and look() would otherwise compare it
    // with the old content.
    origin.digest = digestOf(*origin.slot);
}

}  // namespace

void SoundOrigin::writeInto(XmlElement root) const {
    // A gone preset is written with its last slot, so that readFrom() can look there again; the
    // "gone" mark tells it from one that is in its slot.
    const auto& place = slot ? slot : lastSlot;
    root.set("name", name);
    root.set("bank", place ? place->bank : "");
    root.set("slot", place ? std::to_string(place->index) : "");
    if (!digest.empty()) root.set(kDigest, digest);
    root.set(kIsGone, isGone() ? "true" : "false");
}

SoundOrigin SoundOrigin::readFrom(const XmlElement& root) {
    SoundOrigin origin{{}, root.attribute("name").value_or("")};
    const int index = parseInteger(root.attribute("slot").value_or("")).value_or(-1);
    // Without a usable number the index is -1, and the origin has nothing but its name.
    if (index < 0) return origin;
    origin.slot = {root.attribute("bank").value_or(""), index};
    if (const auto digest = root.attribute(kDigest)) {
        origin.digest = *digest;
        look(origin);
        // One that was already gone when it was written isn't searched for, so an equal copy in
        // another slot isn't taken for it.
        if (!origin.slot && !root.isTrue(kIsGone)) origin.slot = slotWith(*digest);
    }
    findByName(origin);
    return origin;
}

SoundOrigins::Origin SoundOrigins::add(SoundOrigin origin) {
    // Without this the list would grow with each sound that was ever loaded.
    std::erase_if(m_all, [](const auto& one) { return one.expired(); });
    const auto held = std::make_shared<SoundOrigin>(std::move(origin));
    if (held->slot) held->digest = digestOf(*held->slot);
    m_all.push_back(held);
    return held;
}

void SoundOrigins::update(const std::function<void(SoundOrigin&)>& change) {
    bool hasChanged = false;
    for (const auto& one : m_all) {
        const auto origin = one.lock();
        if (!origin) continue;
        // The preset document is left out of the comparison, so a change to it alone emits
        // nothing.
        const auto state = [&] { return std::tuple(origin->slot, origin->name, origin->digest); };
        const auto before = state();
        change(*origin);
        hasChanged |= state() != before;
    }
    if (hasChanged) emit changed();
}

void SoundOrigins::move(const Moved& moved) {
    update([&](SoundOrigin& origin) {
        if (origin.slot) origin.slot = moved(*origin.slot);
    });
}

void SoundOrigins::rename(const PresetSlot& slot, const std::string& name) {
    update([&](SoundOrigin& origin) {
        if (origin.slot != slot) return;
        origin.name = name;
        // Expects the file to have the new name already: with the old one in it, the slot would be
        // cleared.
        findByName(origin);
    });
}

void SoundOrigins::check() { update(look); }

void SoundOrigins::findAgain() { update(findByName); }
