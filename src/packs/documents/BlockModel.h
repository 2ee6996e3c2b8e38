#pragma once

#include "model/QKModel.h"
#include "packs/sound/BlockImpl.h"

/// What a player can build. Each kind has its own stages behind the same ids.
enum class OlvexType { Amp, Distortion };

/// One block in the document of a user-built amp or pedal, and the stage that makes its sound.
/// Properties: "id", "name", "isActive", "selected" ("true" or "false"), "bpm", and "#0", "#1"...
/// for the parameters. Whatever is set there is heard at once.
class BlockModel : public QKModel {
public:
    /// Null when no effect plays this id.
    static std::shared_ptr<BlockModel> createBlockWithId(const std::string& id, OlvexType type);

    qk::olvex::BlockImpl& core() { return m_core; }
    std::string id() const { return getStr("id"); }
    std::string description() const override { return id(); }

    static std::string propertyNameForParamIndex(int index);
    float paramValueForIndex(int index) const { return getFloat(propertyNameForParamIndex(index)); }
    void setParamValueTo(float value, int index, UndoManager* undo = nullptr) {
        set(propertyNameForParamIndex(index), value, undo);
    }
    std::string paramValueStringForIndex(int index);
    /// What the stage measures while it plays, such as whether a supply sags.
    int32_t realtimeDataSizeOfIndex(int32_t index) {
        return m_core.GetEffect()->realtimeDataSize(index);
    }
    bool realtimeDataOfIndex(int32_t index, void* buffer, int32_t size) {
        return m_core.GetEffect()->getRealtimeData(index, buffer, size);
    }

    /// Noise gates and reverbs are kept in the document, but never run.
    bool shouldDeactivate() const;

    /// Nothing for a parameter that the stage doesn't have.
    QKValue get(const std::string& path) const override;
    Json::Value serializeToJson() const override;
    Result<void> deserializeJson(const Json::Value& json) override;

private:
    BlockModel(const std::string& id, const std::string& key);

    void innerSet(const std::string& key, const QKValue& from, const QKValue& to) override;
    Json::Value binaryData() const;
    void setBinaryData(const Json::Value& numbers);

    mutable qk::olvex::BlockImpl m_core;
    bool m_originActiveState = false;  // what the document says of a block that never runs
};
