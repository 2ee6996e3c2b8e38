/*
 * Ties the properties of one block to the stage that plays it. Writing "#n", "isActive" or "bpm"
 * passes through innerSet to the stage first and then to the stored properties, while reading a
 * parameter or "isActive" asks the stage, so the stage has the last word. The JSON form lists the
 * parameters by number, and for three ids also a block of binary data as an array of floats, whose
 * place and number depend on the id.
 */
#include "packs/documents/BlockModel.h"

#include <cmath>
#include <stdexcept>

#include "core/standardOutput.h"
#include "core/text/formatWide.h"
#include "core/text/numbers.h"
#include "packs/documents/blockTypes.h"

namespace {

constexpr int kFirstOfMatching = 100;  // number 0 is taken by the data
constexpr int kMatchingFloats = 2048;

bool isParameter(const std::string& key) { return key.starts_with('#'); }
// Text after the # that is no number gives -1, which get() answers with nothing.
int indexIn(const std::string& key) { return parseInteger(key.substr(1)).value_or(-1); }

/// Whether the document lists the block's data before its parameters.
bool beginsWithData(const std::string& id) {
    return id == "olvex.toneMatching" || id == "olvex.CabAMCombine";
}
bool endsWithData(const std::string& id) { return id == "olvex.IRLoader"; }

Json::Value entry(int id, const Json::Value& value) {
    Json::Value made;
    made["id"] = id;
    made["value"] = value;
    return made;
}

}  // namespace

std::shared_ptr<BlockModel> BlockModel::createBlockWithId(const std::string& id, OlvexType type) {
    try {
        // An id without an effect, or a key that the stage refuses, arrives here as
        // invalid_argument and becomes null, so callers must check.
        return std::shared_ptr<BlockModel>(new BlockModel(id, effectKeyOf(id, type)));
    } catch (const std::invalid_argument& error) {
        printOut("*** invalid argument: %s\n", error.what());
        return nullptr;
    }
}

BlockModel::BlockModel(const std::string& id, const std::string& key)
    : QKModel(QKValues{{"selected", "false"}}), m_core(key) {
    silentSet("id", id);
}

std::string BlockModel::propertyNameForParamIndex(int index) {
    return std::string("#").append(std::to_string(index));
}

std::string BlockModel::paramValueStringForIndex(int index) {
    return toUtf8(m_core.GetParameterText(index));
}

bool BlockModel::shouldDeactivate() const {
    return id() == "olvex.noisegate" || id() == "olvex.reverb";
}

QKValue BlockModel::get(const std::string& path) const {
    if (path == "isActive") return m_core.active.load();
    if (!isParameter(path)) return QKModel::get(path);
    const int index = indexIn(path);
    if (index < 0 || index >= m_core.GetParameterCount()) return {};
    return m_core.GetParameter(index);
}

void BlockModel::innerSet(const std::string& key, const QKValue& from, const QKValue& to) {
    if (isParameter(key)) {
        m_core.SetParameter(indexIn(key), static_cast<float>(numberIn(to.plain())));
    } else if (key == "isActive") {
        // A gate or reverb is switched off even when "isActive" is set to true.
        boolIn(to.plain()) && !shouldDeactivate() ? m_core.ActivateFx() : m_core.Deactivate();
    } else if (key == "bpm") {
        m_core.GetEffect()->setTempo(static_cast<float>(numberIn(to.plain())));
    }
    QKModel::innerSet(key, from, to);
}

Json::Value BlockModel::serializeToJson() const {
    Json::Value json = serializeJsonProperties({"isActive", "selected", "id", "name"});
    // The stage of such a block is off, so its own state would save false over what the document
    // said.
    if (shouldDeactivate()) json["isActive"] = m_originActiveState;
    Json::Value& params = json["params"] = Json::arrayValue;
    const int count = m_core.GetParameterCount();
    if (beginsWithData(id())) params.append(entry(0, binaryData()));
    for (int i = 0; i < count; ++i) {
        // With three parameters, a block that begins with data is written as 0 (data), 100, 1, 2:
        // its first parameter moves to 100 because the data holds 0. Other blocks are written as
        // 0, 1, 2.
        const int number = i == 0 && beginsWithData(id()) ? kFirstOfMatching : i;
        params.append(entry(number, m_core.GetParameter(i)));
    }
    // The data takes the first number after the parameters, so with five of them, 0 to 4, it gets
    // 5.
    if (endsWithData(id())) params.append(entry(count, binaryData()));
    return json;
}

Result<void> BlockModel::deserializeJson(const Json::Value& json) {
    const Json::Value& params = member(json, "params");
    const bool hasData = beginsWithData(id()) || endsWithData(id());
    for (Json::ArrayIndex i = 0; params.isArray() && i < params.size(); ++i) {
        const Json::Value& value = member(params[i], "value");
        int index = toInt(numberIn(member(params[i], "id")));
        // Data is told from a parameter by being an array, whatever its number.
        if (hasData && value.isArray()) {
            setBinaryData(value);
            continue;
        }
        // These once were commands, not values.
        if (id() == "olvex.toneMatching" && index > kFirstOfMatching && index < 105) continue;
        // Undoes the shift that serializeToJson makes. It has to come after the check above, which
        // lets 100 through and drops 101 to 104.
        if (beginsWithData(id()) && index == kFirstOfMatching) index = 0;
        setParamValueTo(static_cast<float>(numberIn(value)), index);
    }
    if (auto read = deserialize(json, {"isActive", "selected", "name"}, *this); !read) return read;
    // Read from the JSON, not from get(), which would answer false for a gate or reverb.
    m_originActiveState = boolIn(member(json, "isActive"));
    return {};
}

Json::Value BlockModel::binaryData() const {
    DSPLib::MultiChannelFx& effect = *m_core.GetEffect();
    const int32_t bytes = effect.getBinaryDataSize(0);
    std::vector<float> floats(static_cast<std::size_t>(bytes) / sizeof(float));
    // The stage is asked only if its size is a whole number of floats: 10 bytes make two floats,
    // which hold 8, so the numbers stay zero.
    if (floats.size() * sizeof(float) == static_cast<std::size_t>(bytes) && !floats.empty()) {
        effect.getBinaryData(0, floats.data(), bytes);
    }
    Json::Value numbers(Json::arrayValue);
    for (const float one : floats) numbers.append(one);
    return numbers;
}

void BlockModel::setBinaryData(const Json::Value& numbers) {
    std::vector<float> floats;
    for (const Json::Value& one : numbers) {
        const auto number = static_cast<float>(numberIn(one));
        // Infinity and NaN become silence before they can reach the stage.
        floats.push_back(std::isfinite(number) ? number : 0.0f);
    }
    // Shorter data is filled up with zeros and longer data is cut, so this stage gets 2048 floats,
    // or 8192 bytes, whatever the document holds.
    if (id() == "olvex.toneMatching") floats.resize(kMatchingFloats);
    m_core.GetEffect()->setBinaryData(0, floats.data(),
                                      static_cast<int32_t>(floats.size() * sizeof(float)));
}
