#include "app/presets/SoundOrigins.h"

#include <tuple>

#include "core/files/files.h"
#include "core/text/numbers.h"

namespace {

/// "" without a file.
std::string fileOf(const std::optional<PresetSlot>& slot) {
    const PresetManager& manager = PresetManager::defaultManager();
    if (!slot) return {};
    const auto text =
        readWhole(manager.filePathOfPresetNumber(slot->index, slot->bank), kMostPresetBytes);
    return text ? *text : "";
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
}

SoundOrigin SoundOrigin::readFrom(const XmlElement& root) {
    const int index = parseInteger(root.attribute("slot").value_or("")).value_or(-1);
    SoundOrigin origin{PresetSlot{root.attribute("bank").value_or(""), index},
                       root.attribute("name").value_or("")};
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
