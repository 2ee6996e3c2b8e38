/*
 * Carries a player's amp or pedal between the three JSON documents of its pack and the stages that
 * sound. Loading runs through deserializePack, which upgrades the documents, reads a new panel,
 * refills the one SigPathModel and then derives the rows and listeners from both. Controls find
 * their stages through drivenBy, on which values, rows and events rest. save, saveAs and
 * saveQuickPreset meet in write, which puts the folder together with a PackWriter. A digest of the
 * documents tells whether the pack on the disk is still the one that was read or saved.
 */
#include "packs/documents/OlvexBaseModel.h"

#include <algorithm>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "packs/storage/PackWriter.h"
#include "packs/storage/packId.h"

namespace fs = std::filesystem;

namespace {

Result<void> checkName(const std::string& name, const std::string& kind) {
    if (name.empty()) return Failure{"Please enter a name"};
    if (name.find_first_of("/\\") == name.npos) return {};
    return Failure{name + " is Invalid " + kind + " Name"};
}

/// The whole pack: {"meta", "data", "template"}.
Result<Json::Value> readPack(const fs::path& folder) {
    std::error_code ignored;
    if (!fs::is_directory(folder, ignored)) return Failure{"The pack does not exist"};
    Json::Value pack;
    for (const std::string part : {"meta", "data", "template"}) {
        auto document = readPackFile(folder / (part + ".json"));
        // Passed on as it is, so that the player learns the size is the trouble; other failures to
        // read look like a broken format.
        if (!document && document.error() == kPackTooLarge) return Failure{kPackTooLarge};
        if (!document || !document->isObject()) return Failure{"Invalid file format"};
        pack[part] = std::move(*document);
    }
    const bool isNamed = !stringIn(member(pack["meta"], "id")).empty() &&
                         !stringIn(member(pack["meta"], "displayName")).empty();
    const bool hasPanel = member(pack["template"], "elements").isObject();
    if (!isNamed || !hasPanel) return Failure{"Invalid file format"};
    return pack;
}

/// Of the documents that readPack reads.
std::size_t digestOf(const fs::path& folder) {
    std::string all;
    for (const char* name : {"meta.json", "data.json", "template.json"}) {
        if (const auto text = readWhole(folder / name, kMostFileBytes)) all += *text;
        // The zero marks where a document ends: without it, "ab" and "c" would give the same text
        // as "a" and "bc". An unreadable document adds the zero alone.
        all += '\0';
    }
    return std::hash<std::string>()(all);
}

/// Its icon and its backgrounds; a pedal has one for each of its panels.
Result<void> copyPictures(const fs::path& from, PackWriter& to) {
    for (const std::string& name : namesIn(from, ".png")) {
        // The names come without their ending: "icon" passes, and so does whatever ends in
        // "background". Other pictures stay behind.
        if (name != "icon" && !name.ends_with("background")) continue;
        if (auto copied = to.copy(from / (name + ".png")); !copied) return copied;
    }
    return {};
}

// Stands in for a control without a stage, so that the rows keep the numbering of the controls.
constexpr ParamRow kNothing = {.label = "", .initial = 0.0f, .control = Control::Hidden};

}  // namespace

// The SigPathModel made here stays for the life of the document. Loading changes what is in it, so
// a reference from sigPath() outlasts a load, while one from controlPanel() may not, as the panel
// is replaced.
OlvexBaseModel::OlvexBaseModel(const Kind& kind, const OlvexAmpPack& pack, QKValues more)
    : QKModel(std::move(more)),
      m_kind(kind),
      m_pack(pack),
      m_sigPath(std::make_shared<SigPathModel>(kind.type)) {
    silentSet("sigPath", m_sigPath);
}

Result<void> OlvexBaseModel::loadWithPack(const fs::path& folder) {
    const auto pack = readPack(folder);
    return pack ? loadWithPreset(*pack) : Failure{pack.error()};
}

Result<void> OlvexBaseModel::loadWithPreset(const Json::Value& pack) {
    if (!pack.isObject()) return Failure{"Invalid file format"};
    // Comes before the properties are set, so a pack that can't be read leaves the id and name as
    // they were.
    if (auto read = deserializePack(pack); !read) return read;
    const Json::Value& meta = pack["meta"];
    // With "2.0" as the version of the kind, a pack of 1.0 is now called 2.0, as its content was
    // upgraded; one that is equal or newer keeps its own.
    const bool wasUpgraded = numberIn(member(meta, "version")) < numberIn(m_kind.version);
    set("ampId", stringIn(member(meta, "id")));
    set("ampName", OlvexAmpPack::nameIn(meta));
    set("version", wasUpgraded ? m_kind.version : stringIn(member(meta, "version")));
    return {};
}

Result<void> OlvexBaseModel::loadWithDictionary(const Json::Value& data) {
    // Wraps the data as a pack of the current version around the panel in use, so that it takes
    // the same way in as a pack from the disk.
    const Json::Value pack = jsonObject({{"meta", jsonObject({{"version", m_kind.version}})},
                                         {"data", data},
                                         {"template", controlPanel().serializeToJson()}});
    if (auto read = deserializePack(pack); !read) return read;
    set("ampId", stringIn(member(data, "id")));
    set("ampName", stringIn(member(data, "displayName")));
    return {};
}

Result<void> OlvexBaseModel::loadWithId(const std::string& id) {
    auto read = loadWithPack(m_pack.folderOf(id));
    // Set on success too, so that the trouble of an earlier load doesn't linger.
    m_loadFailure = read ? "" : read.error();
    if (!read) {
        const bool isAmp = m_kind.type == OlvexType::Amp;
        std::string name = m_pack.nameOf(id);
        // The pack may be gone or unreadable. Then the name from an earlier load serves, and after
        // that a general one, so that the message never begins with an empty name.
        if (name.empty()) name = ampName();
        if (name.empty()) name = isAmp ? "One of your amplifiers" : "One of your pedals";
        postPackNews("Not loaded", name + ": " + m_loadFailure);
        return read;
    }
    controlPanel().set("iconImage", m_pack.pictureOf(id, "icon.png").string());
    const std::string background = m_pack.backgroundFile(controlPanel().getStr("panelStyle"));
    controlPanel().set("backgroundImage", m_pack.pictureOf(id, background).string());
    set("ampId", id);  // the folder counts: a copied pack must not save itself over the first
    set("isCustomOrDownloaded", isCustom() || isDownloaded() ? 1 : 0);
    // Taken last, because deserializePack clears the digest.
    m_packDigest = digestOf(m_pack.folderOf(id));
    return {};
}

bool OlvexBaseModel::isPackUnchanged() const {
    // Without a digest, as after a rename or a load from elsewhere, this is false: an empty
    // optional equals no number.
    return m_packDigest == digestOf(m_pack.folderOf(ampId()));
}

std::string OlvexBaseModel::trouble() const {
    // What counts is whether there are blocks, not the last load: after a failed reload the former
    // stages still play, and there is no trouble to tell.
    if (m_sigPath->blocks().length() > 0) return "";
    return m_loadFailure.empty() ? "Invalid file format" : m_loadFailure;
}

Result<Json::Value> OlvexBaseModel::panelIn(const fs::path& folder) const {
    auto pack = readPack(folder);
    if (pack) pack = upgraded(*pack);
    return pack ? (*pack)["template"] : pack;
}

std::map<int, std::string> OlvexBaseModel::turnedAtFirst() const {
    const auto first = readPackFile(m_pack.folderOf(ampId()) / kFirstPanel);
    const auto panel = newPanel();
    // A pack without this file, or with one that isn't a panel, gives an empty map. The panel read
    // here is a passing one, and the one in use isn't touched.
    if (!first || !panel->deserializeJson(*first)) return {};
    return panel->turned();
}

Result<void> OlvexBaseModel::deserializePack(const Json::Value& given) {
    const auto current = upgraded(given);
    if (!current) return Failure{current.error()};
    const Json::Value& pack = *current;
    // The template is read into a panel of its own before the stages are touched, so a bad one
    // returns with the old sound intact. The stages come next, as the last step that can fail;
    // everything below relies on both.
    const auto panel = newPanel();
    if (auto read = panel->deserializeJson(pack["template"]); !read) return read;
    const Json::Value& sigPath = member(pack["data"], "sigPath");
    if (auto read = m_sigPath->deserializeJson(sigPath); !read) return read;
    m_originalBlocks = member(member(sigPath, "blocks"), "items");
    // Comparisons and waiting values belong to the blocks and controls of the former pack. Kept,
    // they would be applied to new ones that happen to have the same id or index.
    m_bypassed.clear();
    m_waiting.clear();
    m_packDigest.reset();
    set("controlPanel", panel);
    // Both ask drivenBy, so the new panel and the new blocks have to be in place.
    buildRows();
    followStages();
    return {};
}

Result<void> OlvexBaseModel::save() {
    if (!m_pack.isUserPack(ampId())) {
        return Failure{"Preset " + ampName() +
                       " has been deleted, please save as new to create another preset"};
    }
    // Another pedal of the same pack may have renamed it.
    const std::string name = m_pack.nameOf(ampId());
    // The name on the disk wins over the one in this document, which serves only if the pack has
    // none.
    return write(ampId(), name.empty() ? ampName() : name, false);
}

Result<void> OlvexBaseModel::saveWithCompletion(
    const std::function<void(const fs::path&)>& completion) {
    auto saved = save();
    // Not called after a failure; the caller learns of that from the result.
    if (saved && completion) completion(m_pack.userFolderOf(ampId()));
    return saved;
}

Result<void> OlvexBaseModel::validateName(const std::string& name) {
    return checkName(name, "Amp");
}

Result<void> OlvexBaseModel::validatePresetName(const std::string& name) {
    return checkName(name, "Preset");
}

Result<std::string> OlvexBaseModel::saveAs(const std::string& name) {
    const std::string id = newPackId();
    // The document keeps its own "ampId", so a later save() still goes to the old pack. Whoever
    // wants to go on with the new one loads it by the id returned.
    auto written = write(id, name, true, m_kind.userTag);
    if (!written) return Failure{written.error()};
    return id;
}

Result<std::string> OlvexBaseModel::saveQuickPreset(const std::string& id) {
    if (!id.empty() && !m_pack.isUserPack(id)) return Failure{"The pack does not exist"};
    const std::string into = id.empty() ? newPackId() : id;
    // Pictures are copied only into a new pack; one that exists keeps those it has.
    if (auto written = write(into, ampName(), id.empty()); !written) {
        return Failure{written.error()};
    }
    return into;
}

Result<std::string> OlvexBaseModel::saveWithData(const Json::Value& data, Json::Value meta,
                                                 const Json::Value& panel,
                                                 const std::string& backgroundUrl,
                                                 const std::string& tag) const {
    // The tag becomes the name of a file in the pack, hence the check by safeName.
    if (!meta.isObject() || (!tag.empty() && !safeName(tag))) return Failure{"Invalid file format"};
    const std::string id = newPackId();
    meta["id"] = id;
    if (!backgroundUrl.empty()) meta["backgroundURL"] = backgroundUrl;
    PackWriter writer(m_pack.userFolderOf(id));
    // Starts from an empty folder, as nothing of this document goes into the pack. After the first
    // failure the other steps are skipped, and the writer takes its work folder away.
    Result<void> done = writer.begin({});
    if (done) done = writer.write("data.json", data);
    if (done) done = writer.write("template.json", panel);
    if (done) done = writer.write("meta.json", meta);
    if (done && !tag.empty()) done = writer.tag(tag);
    if (done) done = writer.finish();
    if (!done) return Failure{done.error()};
    return id;
}

Result<void> OlvexBaseModel::write(const std::string& id, const std::string& name, bool isNew,
                                   const char* tag) {
    if (auto checked = validateName(name); !checked) return checked;
    const fs::path folder = m_pack.userFolderOf(id);
    PackWriter writer(folder);
    // Carries over what isn't written below, such as tags, pictures and the levels of an amp. For
    // a new id the folder doesn't exist yet, and nothing is carried over.
    if (auto begun = writer.begin(folder); !begun) return begun;
    // Starts from the old meta.json, so that members unknown here survive the save.
    Json::Value meta = OlvexAmpPack::metaIn(folder);
    meta["id"] = id;
    meta["displayName"] = m_pack.freeName(name, id);
    meta["version"] = m_kind.version;
    if (!meta.isMember("description")) meta["description"] = "description for " + name;
    for (const auto& [file, document] :
         {std::pair{"data.json", storedForm()},
          std::pair{"template.json", controlPanel().serializeToJson()},
          std::pair{"meta.json", meta}}) {
        if (auto written = writer.write(file, document); !written) return written;
    }
    if (tag) {
        if (auto tagged = writer.tag(tag); !tagged) return tagged;
    }
    if (isNew) {
        // The pictures come from the pack that this document was loaded from, which is still
        // "ampId" and not the new id.
        if (auto copied = copyPictures(m_pack.folderOf(ampId()), writer); !copied) return copied;
    }
    auto finished = writer.finish();
    // Only for the document's own pack. After saveAs the digest must go on describing the pack
    // that this document belongs to.
    if (finished && id == ampId()) m_packDigest = digestOf(folder);
    return finished;
}

/// A comparison that is still going on isn't part of the amp.
Json::Value OlvexBaseModel::storedForm() const {
    Json::Value document = serializeToJson();
    for (Json::Value& block : document["sigPath"]["blocks"]["items"]) {
        const auto bypassed = m_bypassed.find(stringIn(member(block, "id")));
        // A block that was on before the comparison is now off, and would be saved as off. One
        // that was off already needs no change.
        if (bypassed != m_bypassed.end() && bypassed->second) block["isActive"] = true;
    }
    return document;
}

Result<void> OlvexBaseModel::rename(const std::string& name) {
    if (auto checked = validateName(name); !checked) return checked;
    if (auto renamed = m_pack.rename(ampId(), name); !renamed) return renamed;
    set("ampName", m_pack.nameOf(ampId()));
    m_packDigest.reset();  // another pedal of the same pack may have saved the rest
    return {};
}

Result<void> OlvexBaseModel::remove() {
    if (!m_pack.isUserPack(ampId())) return Failure{"The pack does not exist"};
    return m_pack.remove(ampId());
}

Json::Value OlvexBaseModel::obtainParamsWithBlock(const std::string& id) const {
    for (const Json::Value& block : m_originalBlocks) {
        if (member(block, "id") == id) return block;
    }
    return Json::objectValue;
}

OlvexBaseModel::Driven OlvexBaseModel::drivenBy(int index) const {
    if (index < 0 || index >= numberOfParameters()) return {};
    const ControlModel& control = controlPanel().element(static_cast<std::size_t>(index));
    for (const std::string& id : control.blockIds()) {
        auto block = m_sigPath->findBlock(id);
        // A block must be there and have the parameter. If a control names two blocks and turns
        // parameter 7, a first block with five parameters is passed over, as get() answers
        // nothing, and a second with nine is taken.
        if (block && block->get(BlockModel::propertyNameForParamIndex(control.parameter()))) {
            return {block, control.parameter()};
        }
    }
    return {};
}

float OlvexBaseModel::getParameterAtIndex(int index) const {
    const Driven driven = drivenBy(index);
    // The stage comes before a waiting value, so an old entry in m_waiting can't hide what is
    // heard. Without either, the value is 0.
    if (driven.block) return driven.block->paramValueForIndex(driven.parameter);
    const auto waiting = m_waiting.find(index);
    return waiting == m_waiting.end() ? 0.0f : waiting->second;
}

bool OlvexBaseModel::hasValueAtIndex(int index) const {
    return drivenBy(index).block || m_waiting.contains(index);
}

void OlvexBaseModel::setParameterAtIndex(int index, float value, UndoManager* undo) {
    if (index < 0 || index >= numberOfParameters()) return;
    // Kept so that the control shows what was set although nothing sounds. It isn't part of what
    // is saved, and the next load drops it.
    if (!drivenBy(index).block) m_waiting[index] = value;
    const ControlModel& control = controlPanel().element(static_cast<std::size_t>(index));
    // Unlike reading, which takes the first stage, this goes to all the blocks that the control
    // names, with the same undo manager.
    for (const std::string& id : control.blockIds()) {
        if (auto block = m_sigPath->findBlock(id)) {
            block->setParamValueTo(value, control.parameter(), undo);
        }
    }
}

void OlvexBaseModel::buildRows() {
    std::vector<ParamRow> rows;
    for (int i = 0; i < numberOfParameters(); ++i) {
        const Driven driven = drivenBy(i);
        // Without a stage the span is empty, so the test below fails even for parameter 0 and the
        // control gets kNothing.
        const auto all = driven.block ? driven.block->core().GetEffect()->parameterRows()
                                      : std::span<const ParamRow>();
        const auto parameter = static_cast<std::size_t>(driven.parameter);
        rows.push_back(parameter < all.size() ? all[parameter] : kNothing);
        rows.back().card = nullptr;  // the cards of a stage are not those of the pack
        if (!controlPanel().shows(static_cast<std::size_t>(i))) {
            rows.back().control = Control::Hidden;
        }
    }
    m_rows = std::move(rows);
}

void OlvexBaseModel::followStages() {
    // The old registrations carry the indexes of the former controls, so they go before new ones
    // are made.
    m_stages.clear();
    for (int i = 0; i < numberOfParameters(); ++i) {
        const Driven driven = drivenBy(i);
        if (!driven.block) continue;
        // Listens to the stage, not to setParameterAtIndex, so a change made straight on the block
        // is told too. Only the first stage of a control is followed, which gives one event where
        // several stages turn together.
        m_stages.push_back(
            driven.block->onPropertyChange(BlockModel::propertyNameForParamIndex(driven.parameter),
                                           [this, i](const auto&, const auto&) {
                                               trigger("parameter", {{"index", i}});
                                           }));
    }
}

void OlvexBaseModel::setupBlockWithID(const std::string& id, bool bypass) {
    const auto block = m_sigPath->findBlock(id);
    if (!block) return;
    // try_emplace keeps the first answer. If a block that is on gets bypassed twice, the second
    // call finds it off but still remembers true, and ending the comparison turns it on again. A
    // block that was off stays off throughout.
    const bool wasOn = m_bypassed.try_emplace(id, block->getBool("isActive")).first->second;
    block->set("isActive", wasOn && !bypass);
    // Forgotten once the comparison ends, so that the next one starts from the state of that time.
    if (!bypass) m_bypassed.erase(id);
}

void OlvexBaseModel::setBypassSettings(const Json::Value& settings) {
    for (const QKValue& item : m_sigPath->blocks().toArray()) {
        const std::string id = item.as<BlockModel>()->id();
        // A block that the settings don't name is left as it is. With null no block is skipped,
        // and each one reads "bypass" as false, which ends its comparison.
        if (!settings.isNull() && member(settings, id).isNull()) continue;
        setupBlockWithID(id, boolIn(member(member(settings, id), "bypass")));
    }
}
