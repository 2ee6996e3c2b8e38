#pragma once

#include <functional>
#include <optional>

#include "packs/documents/PanelModel.h"
#include "packs/documents/SigPathModel.h"
#include "packs/storage/OlvexAmpPack.h"

/// The document of an amp or a pedal that a player built, and its sound. Properties: "sigPath", a
/// SigPathModel; "controlPanel", a PanelModel; and once it is loaded "ampId", the id of its pack,
/// "ampName", what the player calls it, "version", and "isCustomOrDownloaded", 1 or 0.
///
/// When a parameter of the effect has a new value, whoever set it, there is the event "parameter"
/// with its "index".
///
/// What fails says why, and leaves the document, its sound and the packs on the disk as they were.
class OlvexBaseModel : public QKModel {
public:
    SigPathModel& sigPath() const { return *m_sigPath; }
    PanelModel& controlPanel() const { return *get("controlPanel").as<PanelModel>(); }
    std::string ampId() const { return getStr("ampId"); }
    std::string ampName() const { return getStr("ampName"); }
    std::string version() const { return getStr("version"); }

    /// Reads the pack anew. All blocks change at once: the chain is faded out, or this isn't in it.
    Result<void> loadWithId(const std::string& id);
    /// False if the player was told of something when its pack was read.
    bool isWhole() const { return m_loadFailure.empty() && m_sigPath->isWhole(); }
    /// Why it has no stages, and lets the sound pass; empty while it plays.
    std::string trouble() const;
    /// The same from any folder, without its pictures.
    Result<void> loadWithPack(const std::filesystem::path& folder);
    /// From the documents of a pack: {"meta", "data", "template"}.
    Result<void> loadWithPreset(const Json::Value& pack);
    /// From a document that also holds "id" and "displayName". The panel stays.
    Result<void> loadWithDictionary(const Json::Value& data);

    /// The panel alone of any pack.
    Result<Json::Value> panelIn(const std::filesystem::path& folder) const;
    /// What the controls turned before another version took the pack's place for the first time;
    /// empty until then. See PanelModel::turned.
    std::map<int, std::string> turnedAtFirst() const;

    /// Whether its pack still holds what this was read from, or last saved as.
    bool isPackUnchanged() const;

    /// Into its own pack.
    Result<void> save();
    /// Once it is saved, `completion` gets the pack's folder.
    Result<void> saveWithCompletion(
        const std::function<void(const std::filesystem::path&)>& completion);
    /// As a new pack of the player, and answers its id. This document stays what it is.
    Result<std::string> saveAs(const std::string& name);
    /// Into the player's pack of this id; without an id, into a new one that has no tag.
    Result<std::string> saveQuickPreset(const std::string& id = {});
    /// A new pack of this kind from its documents. The picture is fetched when it is first shown.
    Result<std::string> saveWithData(const Json::Value& data, Json::Value meta,
                                     const Json::Value& panel, const std::string& backgroundUrl,
                                     const std::string& tag = {}) const;
    Result<void> rename(const std::string& name);
    /// A name isn't empty, and has no slash.
    static Result<void> validateName(const std::string& name);
    static Result<void> validatePresetName(const std::string& name);
    /// Deletes the pack, unless the program ships it.
    Result<void> remove();

    bool isCustom() const { return m_pack.isTagged(ampId(), m_kind.userTag); }
    bool isDownloaded() const { return m_pack.isTagged(ampId(), m_kind.downloadTag); }

    /// The first block with this id as it was read; an empty object if there was none.
    Json::Value obtainParamsWithBlock(const std::string& id) const;
    bool hadBlockOriginally(const std::string& id) const {
        return !obtainParamsWithBlock(id).empty();
    }

    // The controls of the panel are the parameters of the effect, in their order.

    int numberOfParameters() const { return static_cast<int>(controlPanel().elements().length()); }
    float getParameterAtIndex(int index) const;
    /// False while the pack lacks the stage that a control turns, unless a value was set meanwhile.
    bool hasValueAtIndex(int index) const;
    /// Turns every stage that the control belongs to. With an undo manager, all can be taken back.
    void setParameterAtIndex(int index, float value, UndoManager* undo = nullptr);
    /// How a panel shows them, until the pack is read anew.
    std::span<const ParamRow> parameterRows() const { return m_rows; }

    /// The stage that a control turns, and which of its parameters.
    struct Driven {
        std::shared_ptr<BlockModel> block;
        int parameter;
    };
    /// The first one. Null when the control turns nothing.
    Driven drivenBy(int index) const;

    // The player compares: a block that is bypassed remembers whether it was on.

    void setupBlockWithID(const std::string& id, bool bypass);
    /// {ID: {"bypass": true}, ...}; null ends every comparison.
    void setBypassSettings(const Json::Value& settings);

protected:
    struct Kind {
        OlvexType type;
        const char* version;  // of the packs that it writes
        const char* userTag;
        const char* downloadTag;
    };
    OlvexBaseModel(const Kind& kind, const OlvexAmpPack& pack, QKValues more);

    /// A pack as it was read: {"meta", "data", "template"}.
    virtual Result<void> deserializePack(const Json::Value& pack);
    /// The same in the layout of today.
    virtual Result<Json::Value> upgraded(const Json::Value& pack) const { return pack; }
    virtual std::shared_ptr<PanelModel> newPanel() const = 0;

private:
    Result<void> write(const std::string& id, const std::string& name, bool isNew,
                       const char* tag = nullptr);
    Json::Value storedForm() const;
    void buildRows();
    void followStages();

    const Kind m_kind;
    const OlvexAmpPack& m_pack;
    const std::shared_ptr<SigPathModel> m_sigPath;
    std::string m_loadFailure;
    Json::Value m_originalBlocks;
    std::optional<std::size_t> m_packDigest;
    std::vector<ParamRow> m_rows;
    std::map<int, float> m_waiting;          // values whose stage isn't there
    std::map<std::string, bool> m_bypassed;  // whether they were on
    std::vector<Registration> m_stages;
};
