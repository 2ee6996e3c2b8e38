/*
 * Fires each event that the picker offers at a running MainController with fake audio, and checks
 * that it changes the tool it belongs to. The table kTools pairs events with tools, and state()
 * takes a snapshot with one entry per tool name. For each event, prepare() brings the program to a
 * known state, then fireChanges() compares the tool's entry before and after. The table and the
 * picker must match in both directions, so a new event has to be entered here as well.
 */
#include <gtest/gtest.h>

#include <QTest>

#include "app/MainController.h"
#include "app/control/ExternalControl.h"
#include "app/looper/SamplerController.h"
#include "app/presets/PresetController.h"
#include "app/song/VrillController.h"
#include "audio/FakeAudio.h"
#include "control/eventTree.h"
#include "core/events/EventManager.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "media/library/MusicItem.h"
#include "media/wav.h"
#include "practice/disk/SampleFile.h"
#include "practice/looper/takeFiles.h"
#include "support/TempHome.h"

namespace {

/// A tool, and the events of the picker that change something of it.
struct Tool {
    // Also the key of the tool's entry in state(); the two have to be spelled alike.
    const char* name;
    std::vector<const char*> events;
};
const Tool kTools[] = {
    {"preset",
     {"Preset.NextPreset", "Preset.PrevPreset", "Preset.ChangeToPagePreset1",
      "Preset.ChangeToPagePreset2", "Preset.ChangeToPagePreset3", "Preset.ChangeToPagePreset4"}},
    {"page", {"Preset.NextPresetPage", "Preset.PrevPresetPage"}},
    {"chain",
     {"SigPath.ToggleSelectedFx", "SigPath.ToggleFx.NG", "SigPath.ToggleFx.FILT",
      "SigPath.ToggleFx.STOMP", "SigPath.ToggleFx.MOD", "SigPath.ToggleFx.DLY",
      "SigPath.ToggleFx.RVB", "SigPath.ToggleFx.Amp", "SigPath.FxParam.Wah",
      "SigPath.FxParam.VolumePedal", "SigPath.FxParam.PitchPedal", "SigPath.Wah.Volume",
      "SigPath.VolumePedal.Volume", "SigPath.Whammy.Volume"}},
    {"song",
     {"VrillPlayer.TogglePlay", "VrillPlayer.Speed+", "VrillPlayer.Speed-", "VrillPlayer.Pitch+",
      "VrillPlayer.Pitch-", "VrillPlayer.Volume+", "VrillPlayer.Volume-"}},
    {"looper", {"Sampler.ToggleRecord", "Sampler.TogglePlay", "Sampler.ToggleDub", "Sampler.Undo"}},
    {"metronome",
     {"Metronome.Toggle", "Metronome.TapTempo", "LiveViewBtn.0", "LiveViewBtn.1", "LiveViewBtn.2",
      "LiveViewBtn.3", "LiveViewBtn.4", "LiveViewBtn.5", "LiveViewBtn.6", "LiveViewBtn.7",
      "LiveViewBtn.8", "LiveViewBtn.9"}},
    {"screen", {"Tuner.Toggle"}},
    {"volume", {"Main.Volume"}},
};

// The three pedal effects come first, because fireChanges opens the panels of places 0 to 2 for a
// pedal.
constexpr char kChain[] = R"(<VoxariPreset><Fxs><Fx descriptor="Ulvo2.CryWah"/>
    <Fx descriptor="Ulvo2.Volume"/><Fx descriptor="Whammy"/><Fx descriptor="Ulvo2.TS9"/>
    <Fx descriptor="Plexi"/><Fx descriptor="Ulvo2.Delay"/><Fx descriptor="Ulvo2.DigitalReverb"/>
    </Fxs></VoxariPreset>)";

class EveryEvent : public testing::Test {
protected:
    void SetUp() override {
        // 88200 frames at 44100 per second are two seconds of a constant 0.5, used both as the
        // song and as the loop.
        const auto file = cachePath() / "sound.wav";
        ASSERT_TRUE(writeWav(file, {44100, {std::vector(88200, 0.5f)}}));
        ASSERT_TRUE(importTake(file, "Loop", 44100, 120.0f));
        ASSERT_TRUE(main.start());
        main.presets->setBank("Factory", main.presets->tab());
        main.song->loader()->importSong(MusicItem::read(file));
        // The import ends with the song playing, and nothing may be measured before that.
        ASSERT_TRUE(QTest::qWaitFor([this] { return main.song->isPlaying(); }, 30000));
        // A live view button does only what is assigned to it. With the metronome on all ten, each
        // of them changes the metronome's entry.
        for (int button = 0; button < 10; ++button) {
            main.control->accessories.liveView.scene.assignEventDescriptor(
                "Metronome.Toggle", "LiveViewBtn." + std::to_string(button));
        }
    }

    /// From here, any event has something to do.
    void prepare() {
        // Slot 9 is not on page 0, so each of the four page buttons leads to another preset, and
        // there are neighbours on both sides.
        main.presets->play(9);
        main.presets->showPage(0);
        // Comes after play(), which loads a chain of its own and would replace this one.
        ASSERT_TRUE(main.chain->loadPresetFromDocument(*XmlDocument::parse(kChain)));
        // The looper has to be idle before its files are exchanged underneath it.
        main.looper->stop();
        ASSERT_TRUE(QTest::qWaitFor([this] { return main.looper->isIdle(); }, 30000));
        ASSERT_TRUE(copyFile(takePath(), undoPath()));
        // Makes the undo file differ from the take by 0.1 in its first frame. Undoing then shows
        // in loopSample(), while two equal files would hide it.
        const float other = loopSample() + 0.1f;
        SampleFile(undoPath(), SampleFile::Mode::Update).write(offsetOfFrame(0), {&other, 1});
    }

    static float loopSample() {
        float sample = 0.0f;
        SampleFile(takePath(), SampleFile::Mode::Read).read(offsetOfFrame(0), {&sample, 1});
        return sample;
    }

    // Only the entry of the event's own tool is compared, so a song that plays on or a looper that
    // moves doesn't count for another tool.
    Json::Value state() {
        const auto list = [](std::initializer_list<Json::Value> values) {
            Json::Value all;
            for (const Json::Value& value : values) all.append(value);
            return all;
        };
        Json::Value chain;
        for (CFx& fx : main.engine.chain().Fxs()) {
            // All switches and parameters go in, so it doesn't matter which effect an event
            // reaches.
            chain.append(fx.active.load());
            for (int i = 0; i < fx.GetParameterCount(); ++i) chain.append(fx.GetParameter(i));
        }
        CMetronomeImpl& metronome = main.practice->metronome;
        const SamplerController& looper = *main.looper;
        VrillController& song = *main.song;
        return jsonObject({
            {"preset", main.presets->sounding()},
            {"page", main.presets->page()},
            {"chain", chain},
            {"song", list({song.isPlaying(), song.speed()->value(), song.pitch()->value(),
                           song.volume()->value()})},
            {"looper",
             list({looper.isArmed(), looper.isPlaying(), looper.isOverdubbing(), loopSample()})},
            {"metronome", list({metronome.isActive(), metronome.getTempo()})},
            {"screen", main.content.current().id},
            {"volume", main.volume.value()},
        });
    }

    bool fireChanges(const std::string& event, const char* tool) {
        EventManager& events = EventManager::sharedInstance();
        const Json::Value before = state()[tool];
        const bool isPedal = events.detailOfEventDescriptor(event).type() == "float";
        const bool isTap = event == "Metronome.TapTempo";
        // The foot moves on by 0.01 with each pedal event, 0.133 being the first, so it never
        // sends a position twice. A repeated one could leave the chain as it is.
        const Json::Value param = isPedal ? jsonObject({{"value", m_foot += 0.01}}) : Json::Value();
        // Some pedals move only the effect whose panel is open: one of the first three.
        for (int place = 0; place < (isPedal ? 3 : isTap ? 2 : 1); ++place) {
            main.chain->selectFx(main.engine.chain().Fxs().At(place));
            events.fireEventDescriptor(event, param);
            // A tempo needs the time between two taps: 300 ms make 60 / 0.3 = 200 beats per
            // minute.
            if (isTap) QTest::qWait(300);
        }
        // Some changes arrive only through the event loop, so the state is read again until it
        // differs or 30 seconds are over.
        return QTest::qWaitFor([&] { return state()[tool] != before; }, 30000);
    }

    MainController main{std::make_shared<FakeAudio>()};

private:
    double m_foot = 0.123;  // the next chain begins where it stands
};

}  // namespace

TEST_F(EveryEvent, ofThePickerChangesItsTool) {
    // Starts with all that the picker offers and loses each event that was tried. An erase that
    // returns 0 means that the event isn't offered or stands in the table twice.
    std::set<std::string> offered;
    for (const Json::Value& folder : eventsOfTypes({"toggle", "action", "float"})) {
        for (const Json::Value& leaf : folder["children"]) offered.insert(leaf["id"].asString());
    }
    for (const auto& [tool, events] : kTools) {
        for (const char* event : events) {
            // Needed before each event, since the one before has moved presets, switches or the
            // looper.
            prepare();
            EXPECT_TRUE(fireChanges(event, tool)) << event;
            EXPECT_EQ(offered.erase(event), 1u) << event << " isn't offered";
        }
    }
    // What is left is offered but not in the table. The message is built only on failure, when the
    // set has a first element.
    EXPECT_TRUE(offered.empty()) << *offered.begin();
}
