#include "app/presets/SoundOrigins.h"

#include <QCryptographicHash>

#include <algorithm>
#include <tuple>

#include "core/files/files.h"
#include "core/text/numbers.h"

namespace {

/// "" without a file.
std::string fileOf(const std::optional<PresetSlot>& slot) {
    const PresetManager& manager = PresetManager::defaultManager();
    if (!slot) return {};
    const auto text = readWhole(manager.filePathOfPresetNumber(*slot), kMostPresetBytes);
    return text ? *text : "";
}

constexpr char kDigest[] = "digest";  // of the slot's file; older builds wrote none

std::string digestOf(const std::string& file) {
    return QCryptographicHash::hash(file, QCryptographicHash::Sha1).toHex().toStdString();
}

/// Where this file is by now. Presets may have been moved just before a crash.
std::optional<PresetSlot> slotOf(const std::string& digest, const PresetSlot& last) {
    const auto isThere = [&](const PresetSlot& slot) { return digestOf(fileOf(slot)) == digest; };
    if (isThere(last)) return last;
    const auto all = PresetManager::defaultManager().allPresetsUnderBank();
    const auto found = std::ranges::find_if(all, isThere);
    return found == all.end() ? std::nullopt : std::optional(*found);
}

void findByName(SoundOrigin& origin) {
    origin.file = fileOf(origin.slot);
    auto preset = XmlDocument::parse(origin.file);
    const auto name = preset ? preset->root().attribute("name").value_or("") : "";
    if (!preset || PresetManager::shownName(name) != origin.name) return origin.slot.reset();
    origin.preset = std::move(*preset);
}

}  // namespace

void SoundOrigin::writeInto(XmlElement root) const {
    root.set("name", name);
    root.set("bank", slot ? slot->bank : "").set("slot", slot ? std::to_string(slot->index) : "");
    if (!file.empty()) root.set(kDigest, digestOf(file));
}

SoundOrigin SoundOrigin::readFrom(const XmlElement& root) {
    const int index = parseInteger(root.attribute("slot").value_or("")).value_or(-1);
    SoundOrigin origin{PresetSlot{root.attribute("bank").value_or(""), index},
                       root.attribute("name").value_or("")};
    const auto digest = root.attribute(kDigest);
    if (index >= 0 && digest) origin.slot = slotOf(*digest, *origin.slot);
    findByName(origin);
    return origin;
}

SoundOrigins::Origin SoundOrigins::add(SoundOrigin origin) {
    std::erase_if(m_all, [](const auto& one) { return one.expired(); });
    const auto held = std::make_shared<SoundOrigin>(std::move(origin));
    held->file = fileOf(held->slot);
    m_all.push_back(held);
    return held;
}

void SoundOrigins::update(const std::function<void(SoundOrigin&)>& change) {
    bool hasChanged = false;
    for (const auto& one : m_all) {
        const auto origin = one.lock();
        if (!origin || !origin->slot) continue;
        const auto state = [&] { return std::tuple(origin->slot, origin->name, origin->file); };
        const auto before = state();
        change(*origin);
        hasChanged |= state() != before;
    }
    if (hasChanged) emit changed();
}

void SoundOrigins::move(const Moved& moved) {
    update([&](SoundOrigin& origin) { origin.slot = moved(*origin.slot); });
}

void SoundOrigins::rename(const PresetSlot& slot, const std::string& name) {
    update([&](SoundOrigin& origin) {
        if (origin.slot != slot) return;
        origin.name = name;
        findByName(origin);
    });
}

void SoundOrigins::check() {
    update([](SoundOrigin& origin) {
        if (origin.file != fileOf(origin.slot)) origin.slot.reset();
    });
}

void SoundOrigins::findAgain() { update(findByName); }
