/*
 * Does random things to presets and compares the controller with a simple model of what should
 * have come of them. The deeds act on the real objects and track the result in m_stored, the
 * presets by tab and slot, m_heard, the sound now playing, and m_kept, a replaced sound that can
 * be brought back. Whether a sound still belongs to a place is worked out anew by homeOf() and not
 * stored. load() decides what is kept, and carry() lets sounds follow presets that are moved or
 * renamed. check() compares both sides after each deed.
 */
#include <random>

#include "app/chain/FxTrial.h"
#include "app/presets/PresetsTest.h"
#include "core/events/PlayerNews.h"

namespace {

/// A player who does anything that presets allow, and knows what should come of it. Only two names
/// are given, so that a sound isn't found by its name alone.
class PresetTrialTest : public PresetsTest {
protected:
    struct Place {
        int tab, slot;
        auto operator<=>(const Place&) const = default;
    };
    /// A chain is known by the value of its one knob, which no other has.
    struct Preset {
        int value;
        std::string name;
        // save() puts a fresh number here. It can leave value and name as they were, and without
        // the number the old and the new preset would then compare equal.
        std::string labels = {};
        bool operator==(const Preset&) const = default;
    };
    using Presets = std::map<Place, Preset>;
    struct Sound {
        int value;
        Preset preset;                   // that it came from
        std::optional<PresetSlot> last;  // where that was when it was there last
        // The value at which the sound counts as unedited. An empty optional is unequal to any
        // number, so the sound then counts as edited.
        std::optional<int> unchanged;
        bool isEdited = true;  // when it was replaced; else its preset had gone
    };
    // Number 123 is written to the knob as 0.00123; check() divides and rounds to get it back.
    static constexpr double kStep = 1e-5;

    PresetTrialTest() {
        PlayerNews::sharedInstance().takeBack();  // of the test before
        for (const int tab : {1, 2}) {
            for (const int slot : {0, 1, 2, 4}) write({tab, slot}, {++m_last, anyName()});
            for (const int slot : {5, 9, 31}) presets->remove({slotOf({tab, slot})});
        }
        model.Clear();
        // With value and unchanged both 0 and no last place, the first load finds nothing worth
        // keeping.
        m_heard.unchanged = 0;
        presets->play(slotOf({1, 0}));
        loadFrom({1, 0});
    }

    int any(int count) { return int(m_dice() % unsigned(count)); }
    std::string anyName() { return any(2) ? "Clean" : "Lead"; }
    std::string newLabels() { return std::to_string(++m_last); }
    Place anyPlace() { return {1 + any(2), any(6)}; }
    // Asks for the bank that the tab has now, so the same Place gives another slot after
    // renameBank().
    static PresetSlot slotOf(const Place& place) { return {bankOfTab(place.tab), place.slot}; }
    XmlDocument documentOf(const Preset& preset) {
        const auto text = R"(<VoxariPreset name="%1"><Fxs><Fx descriptor="Plexi" active="true">)"
                          R"(<Parameters><Parameter index="5" value="%2"/></Parameters></Fx></Fxs>)"
                          "</VoxariPreset>";
        const QString value = QString::number(preset.value * kStep, 'f', 5);
        auto document =
            XmlDocument::parse(QString(text).arg(preset.name.c_str(), value).toStdString());
        return std::move(*document);
    }

    // What should come of it.

    std::optional<Place> homeOf(const Sound& sound) const {
        // Place and content must both fit: a copy elsewhere is no home, and neither is the old
        // slot once another preset is written there.
        for (const auto& [place, preset] : m_stored) {
            if (slotOf(place) == sound.last && preset == sound.preset) return place;
        }
        return {};
    }
    void load(Sound sound) {
        // Judged before m_heard is replaced. An edited sound is kept, and so is one whose preset
        // has gone; one from preview() has no last place and so can't be gone. If something is
        // kept already, an unedited sound can't push out an edited one, and a tried one that
        // hasn't been changed since pushes out nothing.
        const bool isOnlyTried = m_isTried && m_heard.value == m_successor;
        const bool isGone = m_heard.last && !homeOf(m_heard);
        m_heard.isEdited = m_heard.value != m_heard.unchanged;
        const bool isWorth = !m_kept || (!isOnlyTried && (m_heard.isEdited || !m_kept->isEdited));
        if ((m_heard.isEdited || isGone) && isWorth) m_kept = m_heard;
        m_heard = std::move(sound);
        m_successor = m_heard.value;
        m_isTried = false;
    }
    void loadFrom(const Place& place) {
        const Preset preset = m_stored.at(place);
        load({preset.value, preset, slotOf(place), preset.value});
    }
    std::vector<Sound*> sounds() {
        return m_kept ? std::vector{&m_heard, &*m_kept} : std::vector{&m_heard};
    }
    /// Whatever `act` does to the presets, and where they go: each sound goes with its own.
    void carry(const std::function<void()>& act, const std::map<Place, Place>& ways = {}) {
        std::map<Sound*, Place> homes;
        // The homes are looked up before act(), since a renamed bank or preset wouldn't match
        // afterwards. act() must not empty m_kept, because a pointer may lead into it.
        for (Sound* const sound : sounds()) {
            if (const auto home = homeOf(*sound)) homes[sound] = *home;
        }
        act();
        const auto now = [&](const Place& place) {
            return ways.contains(place) ? ways.at(place) : place;
        };
        // Built in a second map, so that shifted presets don't overwrite one another.
        Presets after;
        for (const auto& [place, preset] : m_stored) after[now(place)] = preset;
        m_stored = after;
        for (const auto& [sound, home] : homes) {
            sound->last = slotOf(now(home));
            sound->preset = m_stored.at(now(home));
        }
    }

    // What the player does.

    void play() {
        const Place place = anyPlace();
        presets->showTab(place.tab);
        const bool byFoot = any(2);
        byFoot ? presets->changeTo(place.slot) : presets->play(place.slot);
        // An empty place loads nothing. changeTo() to the sound's own home leaves it as it is,
        // edits included, while play() loads the preset afresh.
        if (m_stored.contains(place) && !(byFoot && homeOf(m_heard) == place)) loadFrom(place);
    }
    void turn() {
        m_heard.value = ++m_last;
        model.Fxs().At(0)->SetParameter(5, float(m_last * kStep));
    }
    void wait() {
        flow.saveStatus();
        // Once the status is saved with an edit to the successor, the earlier sound is no longer
        // offered.
        if (m_heard.value != m_successor) m_kept.reset();
    }
    void save() {
        const Place place = anyPlace();
        const Preset saved{m_heard.value, anyName(), newLabels()};
        ASSERT_TRUE(presets->save(slotOf(place), saved.name.c_str(), {saved.labels}));
        m_stored[place] = saved;
        m_heard = {saved.value, saved, slotOf(place), saved.value};
    }
    void saveLate() {
        const XmlDocument earlier = flow.currentPreset();
        const Preset saved{m_heard.value, anyName(), newLabels()};
        play();
        const Place place = anyPlace();
        ASSERT_TRUE(presets->save(slotOf(place), saved.name.c_str(), {saved.labels}, &earlier));
        if (m_kept && m_kept->value == saved.value) m_kept.reset();
        // Looked up before m_stored changes. Saving over the home of the sound now playing loads
        // the new preset. Without a last place, load() doesn't take an unedited sound for gone and
        // doesn't keep it; an edited one is still kept.
        const bool isHeard = homeOf(m_heard) == place;
        const bool isUnchanged = m_heard.value == m_heard.unchanged;
        if (isHeard && isUnchanged) m_heard.last.reset();  // the player has given it up
        m_stored[place] = saved;
        if (isHeard) loadFrom(place);
    }
    void rename() {
        const Place place = anyPlace();
        if (!m_stored.contains(place)) return;
        const std::string name = anyName();
        carry([&] {
            presets->rename(slotOf(place), name.c_str());
            m_stored[place].name = name;
        });
    }
    void remove() {
        const Place place = anyPlace();
        if (m_stored.size() < 4) return;
        presets->remove({slotOf(place)});
        m_stored.erase(place);
    }
    void reorder() {
        const Place from = anyPlace();
        const int to = any(6), step = to > from.slot ? 1 : -1;
        std::map<Place, Place> ways{{from, {from.tab, to}}};
        // From slot 1 to 4, the ways are 1 to 4, 2 to 1, 3 to 2 and 4 to 3. With equal slots the
        // loop doesn't run.
        for (int slot = from.slot; slot != to; slot += step) {
            ways[{from.tab, slot + step}] = {from.tab, slot};
        }
        carry([&] { presets->reorder(slotOf(from), to); }, ways);
    }
    void transfer() {
        const Place from = anyPlace();
        if (!m_stored.contains(from)) return;
        Place to{1 + any(2), 0};
        while (m_stored.contains(to)) ++to.slot;
        // Beyond slot 5, anyPlace() wouldn't find the preset again.
        if (to.slot > 5) return;
        if (any(2)) {
            presets->copy({slotOf(from)}, to.tab);
            m_stored[to] = m_stored.at(from);
        } else {
            carry([&] { presets->move({slotOf(from)}, to.tab); }, {{from, to}});
        }
    }
    void renameBank() {
        carry([&] { presets->renameBank(1 + any(2), QString("Bank %1").arg(++m_last)); });
    }
    void preview() {
        const Preset preset{++m_last, anyName()};
        ASSERT_TRUE(flow.loadPresetFromDocument(documentOf(preset)));
        load({preset.value, preset, {}, preset.value});
    }
    void write(const Place& place, const Preset& preset) {
        const PresetSlot slot = slotOf(place);
        const auto file = manager().filePathOfPresetNumber(slot);
        ASSERT_TRUE(manager().saveAsXmlDoc(documentOf(preset), file));
        m_stored[place] = preset;
    }
    void download() {
        const Place place = anyPlace();
        write(place, {++m_last, anyName()});
        manager().postPresetChangeNotification(slotOf(place));
    }
    void bringBack() {
        PlayerNews::sharedInstance().takeBack();
        // m_kept is emptied before load() runs, so the sound that gives way can be kept in turn.
        if (m_kept) load(*std::exchange(m_kept, {}));
    }
    void restart() {
        wait();
        presets.emplace(flow);
        flow.restoreStatus();
        std::filesystem::remove(SoundFlowController::currentStateFileName());
        m_successor = m_heard.value;
        m_isTried = false;
        // Read before the loop clears unchanged. After a restart, a sound at home is measured
        // against its preset; one without a home stays unedited if it was so before.
        const bool isUnchanged = m_heard.value == m_heard.unchanged;
        for (Sound* const sound : sounds()) {
            sound->unchanged.reset();
            if (homeOf(*sound)) sound->unchanged = sound->preset.value;
        }
        if (isUnchanged && !m_heard.unchanged) m_heard.unchanged = m_heard.value;
        if (m_kept) m_kept->isEdited = true;  // that isn't stored
    }
    /// A backup that differs from what is here in some presets, but not in their names.
    void restore() {
        m_before = m_stored;
        m_tabsBefore = tabs();
        const auto backup = docPath() / "backup";
        std::filesystem::copy(manager().presetDir(), backup,
                              std::filesystem::copy_options::recursive);
        putBanks(backup, tabs());
        // A new value takes the home from a sound that came from there; the equal name must not
        // hide this.
        for (const auto& [place, preset] : m_before) {
            if (any(2)) write(place, {++m_last, preset.name});
        }
        postNotification({"PresetRestoreCompleteNotification", "", {}});
    }
    void bringBackBanks() {
        if (m_before.empty()) return;
        const Tabs now = tabs();
        // The present tabs go into m_tabsBefore, and the swap does the same with the presets, so a
        // second call leads back again. A sound whose preset returns to its slot is at home again.
        putBanks(replacedBanks(), std::exchange(m_tabsBefore, now));
        std::swap(m_stored, m_before);
    }
    /// Other effects in the place of the first, and one of the ways out of the picker.
    void pick() {
        flow.selectFx(model.Fxs().At(0));
        flow.beginTrial();
        const bool isFirst = model.Fxs().At(0)->GetName() == "Plexi";
        flow.trial()->put(*model.Manager().FindDescriptor(isFirst ? "Ulvo2.EvhOrrel" : "Plexi"));
        Sound tried = m_heard;
        tried.value = ++m_last;
        model.Fxs().At(0)->SetParameter(5, float(m_last * kStep));
        // wait() goes by m_heard, so a status saved during the trial must not count the tried
        // effect as an edit.
        if (any(2)) wait();
        // The tried effect stays as an edit, or leaveTrial() makes it the next sound and the
        // earlier one may be kept, or it is undone, in one case after a play or restart in
        // mid-trial.
        switch (any(4)) {
            case 0: m_heard = tried; break;
            case 1:
                flow.leaveTrial();
                load(tried);
                m_isTried = true;
                break;
            case 2: any(2) ? play() : restart(); [[fallthrough]];
            default:
                if (flow.trial()) flow.trial()->bringBack();
        }
        flow.endTrial();
    }

    void check() {
        const SoundOrigin& origin = presets->current.value();
        EXPECT_EQ(std::lround(model.Fxs().At(0)->GetParameter(5) / kStep), m_heard.value);
        EXPECT_EQ(origin.name, m_heard.preset.name);
        const auto home = homeOf(m_heard);
        EXPECT_EQ(origin.slot, home ? std::optional(slotOf(*home)) : std::nullopt);
        EXPECT_TRUE(!origin.slot || origin.slot == presets->focus());
        EXPECT_EQ(PlayerNews::sharedInstance().offered() != "", m_kept.has_value());
    }

    // turn is listed twice among the 18 entries, so it comes up twice as often as another deed.
    struct Deed {
        const char* name;
        void (PresetTrialTest::*act)();
    };
    // clang-format off
    static constexpr Deed kDeeds[] = {
        {"play", &PresetTrialTest::play},          {"turn", &PresetTrialTest::turn},
        {"wait", &PresetTrialTest::wait},          {"turn", &PresetTrialTest::turn},
        {"save", &PresetTrialTest::save},          {"save late", &PresetTrialTest::saveLate},
        {"rename", &PresetTrialTest::rename},      {"rename bank", &PresetTrialTest::renameBank},
        {"remove", &PresetTrialTest::remove},      {"reorder", &PresetTrialTest::reorder},
        {"transfer", &PresetTrialTest::transfer},  {"download", &PresetTrialTest::download},
        {"preview", &PresetTrialTest::preview},    {"bring back", &PresetTrialTest::bringBack},
        {"restart", &PresetTrialTest::restart},    {"restore", &PresetTrialTest::restore},
        {"pick", &PresetTrialTest::pick},          {"banks back", &PresetTrialTest::bringBackBanks},
    };
    // clang-format on

    std::mt19937 m_dice{unsigned(testing::UnitTest::GetInstance()->random_seed())};
    int m_last = 0;
    Presets m_stored, m_before;
    Tabs m_tabsBefore;
    Sound m_heard{};
    std::optional<Sound> m_kept;
    // The value of m_heard at its last load or restart; a different value now means an edit since
    // then.
    int m_successor = 0;
    bool m_isTried = false;  // the successor, without a choice
};

}  // namespace

/// For other rolls of the dice: --gtest_shuffle --gtest_repeat=1000
TEST_F(PresetTrialTest, everySoundStaysWhatItIsAndBelongsWhereItsPresetIs) {
    std::string done;
    // Stops at the first failure, because later deeds would build on a state that no longer
    // agrees; done then lists the way there.
    for (int count = 0; count < 200 && !HasFailure(); ++count) {
        const Deed& deed = kDeeds[any(std::size(kDeeds))];
        done += std::string(deed.name) + ", ";
        (this->*deed.act)();
        check();
    }
    EXPECT_FALSE(HasFailure()) << done;
}
