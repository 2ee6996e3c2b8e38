/*
 * Loads the blocks of an amp or pedal from JSON, keeps the audio chain in step with them, and
 * writes them back. A factory turns each JSON element into a block or sets it aside with its
 * place, and saving puts those elements back among the played ones. Listeners on the block
 * collection pass every change on to the chain, so blocks have to be changed through that one
 * collection, which lives as long as the model. Reading finishes all that can fail before it
 * replaces the blocks.
 */
#include "packs/documents/SigPathModel.h"

#include <algorithm>

#include "core/events/notifications.h"
#include "model/presetMigration.h"
#include "packs/documents/reverbOrder.h"

namespace {

constexpr std::size_t kMostBlocks = 40;  // no player needs more, and no machine plays them

/// Whether a block's data was never filled.
bool hasOnlyZeros(const Json::Value& element) {
    const Json::Value& params = member(element, "params");
    if (!params.isArray()) return false;
    // Only the first parameter whose value is a list is judged. [0, 0] counts as never filled, [0,
    // 0.5] doesn't, and neither does an empty list.
    const auto data = std::ranges::find_if(
        params, [](const Json::Value& one) { return member(one, "value").isArray(); });
    if (data == params.end() || (*data)["value"].empty()) return false;
    return std::ranges::all_of((*data)["value"],
                               [](const Json::Value& one) { return numberIn(one) == 0.0; });
}

/// Makes the blocks of a document.
struct BlockFactory {
    OlvexType type;
    std::size_t made = 0;
    bool missedOne = false;
    std::shared_ptr<BlockModel> cabinet = nullptr;  // the last one
    Json::ArrayIndex place = 0;
    SigPathModel::Unplayed unplayed = {};

    // Has to see the elements in document order, since it counts the places itself. An object that
    // yields no block is kept for saving under its place; anything else that yields none is
    // dropped.
    QKValue operator()(const Json::Value& element) {
        QKValue block = make(element);
        if (!block && element.isObject()) unplayed[place] = element;
        ++place;
        return block;
    }

private:
    QKValue make(const Json::Value& element) {
        const std::string id = stringIn(member(element, "id"));
        if (id == "olvex.IRLoader") {
            // An inactive loader is left out without a word, as it added nothing to the sound; an
            // active one is reported.
            missedOne = missedOne || boolIn(member(element, "isActive"));
            return {};
        }
        const bool hasData = id == "olvex.toneMatching" || id == "olvex.CabAMCombine";
        // Unfilled data gives no block either, but doesn't count as missed, so the player isn't
        // told.
        if (hasData && hasOnlyZeros(element)) return {};
        const auto block = made < kMostBlocks ? BlockModel::createBlockWithId(id, type) : nullptr;
        missedOne = missedOne || !block;
        if (!block) return {};
        ++made;
        if (id == "olvex.cab") cabinet = block;
        return block;
    }
};

}  // namespace

void postPackNews(const char* title, const std::string& text) {
    postNotification({kPackNews, "", jsonObject({{"title", title}, {"text", text}})});
}

SigPathModel::SigPathModel(OlvexType type)
    : QKModel({{"blocks", std::make_shared<QKCollection>()},
               {"selPresetName", ""},
               {"olvexType", type == OlvexType::Amp ? "amp" : "distortion"}}),
      m_type(type),
      m_blocks(get("blocks").as<QKCollection>()) {
    mirrorBlocks();
}

void SigPathModel::mirrorBlocks() {
    const auto number = [](const QKValues& arguments, const char* name) {
        return arguments.at(name).plain().asInt();
    };
    const auto coreOf = [](const QKValue& item) { return &item.as<BlockModel>()->core(); };
    // The collection is created once and never swapped, so these listeners hold for the model's
    // whole life. The chain gets bare pointers to the cores; the blocks themselves are owned by
    // shared pointers in the collection.
    m_mirror = {
        m_blocks->on("add",
                     [=, this](const auto&, const QKValues& what) {
                         m_sigPath.Insert(number(what, "index"), coreOf(what.at("item")));
                     }),
        m_blocks->on("remove",
                     [=, this](const auto&, const QKValues& what) {
                         m_sigPath.Remove(number(what, "index"));
                     }),
        m_blocks->on("exchange",
                     [=, this](const auto&, const QKValues& what) {
                         m_sigPath.Exchange(number(what, "index1"), number(what, "index2"));
                     }),
        m_blocks->on("reset",
                     [=, this](const auto&, const QKValues&) {
                         std::vector<qk::audioprocessor::AudioProcessor*> cores;
                         for (const QKValue& item : m_blocks->toArray()) {
                             cores.push_back(coreOf(item));
                         }
                         m_sigPath.Reset(cores);
                     }),
    };
}

std::shared_ptr<BlockModel> SigPathModel::findBlock(const std::string& id) const {
    for (const QKValue& item : m_blocks->toArray()) {
        if (auto block = item.as<BlockModel>(); block->id() == id) return block;
    }
    return nullptr;
}

Json::Value SigPathModel::serializeToJson() const {
    Json::Value json = m_type == OlvexType::Amp ? serializeJsonProperties({"noisegate", "blocks"})
                                                : serializeJsonProperties({"blocks"});
    Json::Value& items = json["blocks"]["items"];
    // The map runs from the lowest place up, so each insertion finds the earlier places already
    // filled. From A, X, B, Y with X and Y unplayed, A, B remains; X goes in at 1 and Y at 3,
    // which restores the list. If blocks were removed since, the place is cut to the end of the
    // list.
    for (const auto& [place, block] : m_unplayed) {
        items.insert(std::min(place, items.size()), block);
    }
    return json;
}

Result<void> SigPathModel::deserializeJson(const Json::Value& json) {
    // A copy, because the reverb may be moved in it. The places of unplayed blocks therefore refer
    // to the list after that move.
    Json::Value blocks = member(json, "blocks");
    std::string trouble;
    if (m_type == OlvexType::Amp) trouble = moveReverbBehindTransformer(blocks);
    // Handed over by reference, as its counts, cabinet and unplayed blocks are needed after the
    // reading.
    BlockFactory factory{m_type};
    QKCollection fresh;
    if (auto read = deserialize(blocks, fresh, std::ref(factory)); !read) return read;
    // The last step that can fail, and it sets the gate only on success. It has to stay ahead of
    // the reset, or a bad gate would leave new blocks beside the old one.
    if (auto read = readNoisegate(member(json, "noisegate")); !read) return read;
    m_blocks->reset(fresh.toArray());
    m_unplayed = std::move(factory.unplayed);
    if (factory.cabinet) set("selBlock", factory.cabinet);
    m_isWhole = trouble.empty() && !factory.missedOne;
    if (!trouble.empty()) postPackNews("Signal Path Error", trouble);
    if (factory.missedOne) {
        postPackNews("Unsupported Module",
                     "This preset contains unsupported module(s). It may sound different from the "
                     "original design.");
    }
    return {};
}

Result<void> SigPathModel::readNoisegate(const Json::Value& json) {
    if (m_type != OlvexType::Amp) return {};
    const auto gate = BlockModel::createBlockWithId("olvex.noisegate", m_type);
    // A missing gate is read from the default. The values go into a new block, so a failure
    // doesn't touch the one in use.
    auto read = gate->deserializeJson(json.isNull() ? defaultNoisegate() : json);
    if (read) set("noisegate", gate);
    return read;
}
