#pragma once

#include <QObject>
#include <filesystem>
#include <optional>

#include "app/chain/PresetSnapshot.h"
#include "app/chain/cabinetSwitch.h"
#include "core/Result.h"
#include "core/formats/xml.h"
#include "engine/chain/SoundFlowModel.h"
#include "engine/presets/MissingEffects.h"
#include "engine/presets/PresetEntry.h"
#include "engine/presets/PresetManager.h"

class FxTrial;
class SigPathPresetHelper;
class WorkingChain;
struct Notification;

/// What becomes of the cabinet behind an amp that is picked. It stays for a copy of the same amp.
enum class CabinetSwitch { Follows, Stays };

/// What becomes of the knobs of a pack that is read anew. They follow it where the player has
/// edited it elsewhere; in all other cases their values belong to the sound.
enum class PackKnobs { Stay, Follow };

/// Whatever the player does to the chain goes through here: selecting, replacing and moving
/// effects, loading and saving whole chains. The main controller owns the only one; anyone on
/// the main thread reaches it as soundFlowController(), and QML as SoundFlow.
class SoundFlowController : public QObject,
                            private ISigPathObserver,
                            private IVectorObserver<qk::audioprocessor::AudioProcessor*> {
    Q_OBJECT

public:
    explicit SoundFlowController(SoundFlowModel& model);
    ~SoundFlowController() override;

    SoundFlowModel& model() { return m_model; }

    // The chain. Places count from 0.

    CFx* selectedFx() const { return m_model.SelectedFx(); }
    int placeOf(CFx& fx) const;
    void selectFx(CFx* fx) { m_model.SetSelectedFx(fx, kTapped); }
    /// A cabinet stays off behind an amp that brings its own, and the player is told.
    static void switchFx(CFx& fx, bool on);
    /// Switches on what is off, and off what is on.
    static void toggleFx(CFx& fx) { switchFx(fx, !fx.active); }
    /// Two of the chain's events in the form of a notification: "SigPath.ToggleSelectedFx" with the
    /// "value" 1, and "SigPath.SetFxParameter", which turns only the first effect of that "FxId".
    void onNotify(const Notification& news);
    /// Why it is off, where that isn't the player's choice; else empty.
    QString noteOn(const CFx& fx) const;
    void exchangeFx(int first, int second);
    /// Puts a new effect in the place of the selected one, as that was: on or off. An amp
    /// switches the cabinet behind it.
    void pickWithDescriptor(IFxDescriptor& descriptor,
                            CabinetSwitch cabinet = CabinetSwitch::Follows);
    /// False for an amp pack that is in the chain: it has only one effect.
    bool isFree(IFxDescriptor& descriptor) const;
    /// The same for any place, whatever is selected, with the values of a new effect or others, and
    /// with all others as they are or as they were `before`. The descriptor is free.
    void replaceFx(int place, IFxDescriptor& descriptor, bool isOn,
                   CabinetSwitch cabinet = CabinetSwitch::Follows, const FxValues* values = nullptr,
                   const FxParts* before = nullptr);
    /// Reads the pack of the effect at this place anew, faded out. It may have other knobs by now.
    /// Other effects stay as they are.
    void reloadPack(int place, PackKnobs knobs);
    /// An effect with the values that it has when it is picked.
    static CFx* createFx(IFxDescriptor& descriptor);

    // Other effects in the place of the selected one, to compare them. Until one is chosen, the
    // sound counts as it was before: in its file, in presets, and for whether it was edited.

    /// Null if nothing is being tried.
    FxTrial* trial() const { return m_trial.get(); }
    /// Ends one in another place as leaveTrial does.
    void beginTrial();
    /// What is heard is chosen.
    void endTrial();
    /// What is heard stays, but wasn't chosen: it replaces the sound, as another preset would.
    void leaveTrial();
    /// As the sound counts in this place.
    FxValues chosen(CFx& fx) const;

    /// The first amp, or null.
    CFx* currentAmp();
    std::string currentAmpId();
    bool currentAmpIs(IFxDescriptor& descriptor);

    // Presets. What doesn't load leaves the chain as it is; what can't be saved leaves the old
    // file.

    Result<void> loadPreset(const PresetSlot& slot);
    /// A file that is in no slot.
    Result<void> loadPreset(const std::filesystem::path& file);
    Result<void> loadPresetFromDocument(const XmlDocument& document);
    /// Whether the chain is as this slot's preset has it. The selection doesn't count.
    bool isPlaying(const PresetSlot& slot) const;
    bool isPlaying(const XmlDocument& preset) const;
    Result<void> savePreset(const std::filesystem::path& file, const std::string& name,
                            const std::string& description, const std::string& category);
    /// The chain as a preset without a name.
    XmlDocument currentPreset() const { return document("", "", ""); }
    /// The same, and the values that its knobs return to.
    XmlDocument currentStatus() const;
    std::string currentStatusXMLString() const { return currentStatus().text(); }
    FxValues valuesOf(CFx& fx) const;
    /// The value that the loaded preset gave a parameter.
    float defaultParameter(CFx& fx, int parameter) const;
    /// From now on, those are the values that the chain has now.
    void updatePresetDefaultParameters();

    /// Adds those of a preset that has no others to the chain. False for any other.
    bool keepMissingEffectsOf(const XmlDocument& preset);

    // The working chain survives the program's end, and a crash: see WorkingChain.

    static std::filesystem::path currentStateFileName();
    static std::filesystem::path appDefaultFileName();
    void saveStatus();
    /// Once, at the start: the chain as it was, else the default preset, else any chain at all.
    void restoreStatus();

signals:
    void selectedFxChanged();
    /// Effects came, went or changed places.
    void chainChanged();
    /// An effect went, and with it all that was told of it.
    void fxGone();
    /// Names or pictures of effects are others now.
    void looksChanged();
    /// Packs came, went or have other files now. Followed by looksChanged.
    void offersChanged();

    // When a preset loads, these come in this order. After the first, its effects come to their
    // places, which the signals above tell of.

    /// Another sound is about to take the place of this one.
    void replacing();
    /// Knobs return to other values from now on.
    void defaultsChanged();
    /// Another sound has taken that place.
    void replaced(bool isChosen = true);
    /// Every place may hold another effect now.
    void presetLoaded();
    /// The preset names so many effects that aren't here. They come to their places as soon as they
    /// are.
    void effectsMissing(int count);
    /// The name may be "". At the start, cameBack follows or takes its place.
    void loadedFrom(const std::optional<PresetSlot>& slot, const std::string& name);

    /// The chain is no longer as it was, whoever changed it. At most every 2 s.
    void edited();
    /// The working chain is about to be written. What belongs to the sound, but to no preset, adds
    /// itself to the root, so that a power cut can't part them.
    void keeping(XmlElement root);
    /// The working chain came back, and this is what was added.
    void cameBack(XmlElement root);
    /// Something that the player must know, in a sentence.
    void failed(const QString& what);
    /// A preset that was asked for by "LoadPreset" doesn't load. A damaged one has no name.
    void presetFailed(const QString& name, const QString& why);

private:
    friend WorkingChain;

    void OnSelectedFxChanged(int reason) override;
    void OnItemReplaced(int place, qk::audioprocessor::AudioProcessor* fx) override;
    void OnItemInserted(int place, qk::audioprocessor::AudioProcessor* fx) override;
    void OnItemRemoved(int place, qk::audioprocessor::AudioProcessor* fx) override;
    void OnItemsExchanged(int first, int second) override;

    Result<void> load(const std::filesystem::path& file, const std::optional<PresetSlot>& slot);
    Result<void> apply(const XmlDocument& document);
    void put(ReadyPreset preset, const XmlDocument& document);
    void putArrived();
    SigPathPresetHelper presets() const;
    XmlDocument document(const std::string& name, const std::string& description,
                         const std::string& category) const;

    SoundFlowModel& m_model;
    PresetSnapshot m_defaults;
    MissingEffects m_missing;
    std::unique_ptr<FxTrial> m_trial;
    std::unique_ptr<WorkingChain> m_working;
};

SoundFlowController& soundFlowController();
