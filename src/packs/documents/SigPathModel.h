#pragma once

#include "model/QKCollection.h"
#include "packs/documents/BlockModel.h"
#include "packs/sound/SigPathImpl.h"

/// Something about a pack that the player should know: {"title": ..., "text": ...}.
inline constexpr char kPackNews[] = "PackNews";
void postPackNews(const char* title, const std::string& text);

/// The blocks of a user-built amp or pedal, and the chain of stages that plays them: what changes
/// here changes there. Properties: "blocks", "selBlock", "olvexType" ("amp" or "distortion") and,
/// for amps, "noisegate".
class SigPathModel : public QKModel {
public:
    /// Blocks by their places in the document.
    using Unplayed = std::map<Json::ArrayIndex, Json::Value>;

    explicit SigPathModel(OlvexType type);

    qk::olvex::SigPathImpl& sigPath() { return m_sigPath; }
    /// Off, the sound passes; the blocks keep their own states.
    void setActive(bool on) { on ? m_sigPath.Activate() : m_sigPath.Deactivate(); }
    bool isActive() const { return m_sigPath.active; }
    QKCollection& blocks() const { return *m_blocks; }
    /// The first with this id, or null.
    std::shared_ptr<BlockModel> findBlock(const std::string& id) const;

    Json::Value serializeToJson() const override;
    /// Blocks that nobody can play make no sound, and the player is told; saved, they are still
    /// there. What can't be read leaves everything as it was.
    Result<void> deserializeJson(const Json::Value& json) override;
    /// False if the player was told of something then.
    bool isWhole() const { return m_isWhole; }

private:
    void mirrorBlocks();
    Result<void> readNoisegate(const Json::Value& json);

    const OlvexType m_type;
    const std::shared_ptr<QKCollection> m_blocks;
    Unplayed m_unplayed;
    bool m_isWhole = true;
    qk::olvex::SigPathImpl m_sigPath;
    std::vector<Registration> m_mirror;
};
