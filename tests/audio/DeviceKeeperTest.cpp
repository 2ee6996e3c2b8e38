/*
 * Plays a random evening of cards coming and going, recordings and changed settings, and checks
 * that QKAudioIO keeps or finds the right device. Evening holds its own record of what is plugged
 * in, chosen and lost by a take, and compares what plays with it. Time is simulated: until() moves
 * the clock on, polls the player, lets the fake devices play and judges any change. After each
 * event the sound must settle within a limit.
 */
#include <gtest/gtest.h>

#include <random>

#include "FakeAudio.h"
#include "audio/io/QKAudioIO.h"

namespace {

using namespace std::chrono_literals;
using enum GuitarPlace;

/// What may be there, and how good it is: less is better.
struct Device {
    DeviceInfo info;
    int worth;
};
const std::vector<Device> kDevices{
    {{"pulse", "Desktop", true, {.path = SoundPath::Desktop}}, 4},
    {{"built-in", "Built-in card"}, 3},
    {{"headset", "Headset", false, {.place = Headset}}, 2},
    {{"slow jack", "A server with the built-in card", true}, 3},
    {{"usb 1", "An interface", false, {.place = Interface}}, 1},
    {{"jack", "A server with an interface", true, {.place = Interface}}, 1},
    {{"usb 2", "Another interface", false, {.place = Interface}}, 1},
};

/// Cards and servers come and go, tools record, settings change.
class Evening {
public:
    Evening() {
        audio->endsWhenPulled = true;
        io.set({{QKAudioIO::kFadeInTime, 0.0}, {QKAudioIO::kFadeOutTime, 0.01}});
        // The callback holds this, so an Evening must stay where it was made.
        io.isRecording = [this] { return isRecording; };
        // Every second device is there at first: pulse, headset, usb 1 and usb 2.
        for (std::size_t i = 0; i < kDevices.size(); i += 2) plug(kDevices[i].info.id);
        io.fadeIn();
    }
    int any(int count) { return std::uniform_int_distribution(0, count - 1)(m_random); }
    // The 7 is the length of kDevices and must change with it.
    const std::string& anyDevice() { return kDevices[static_cast<std::size_t>(any(7))].info.id; }

    /// In, or out.
    void plug(const std::string& id) {
        const bool isOpen = id == io.getStr(QKAudioIO::kDevice);
        // Asked before the list changes. The first device lost in a take is kept, and later losses
        // don't replace it.
        if (isOpen && isRecording && m_lostByTake == "") m_lostByTake = id;
        if (m_there.erase(id) == 0) m_there.insert(id);
        std::vector<DeviceInfo> all;
        for (const Device& one : kDevices) {
            if (m_there.contains(one.info.id)) all.push_back(one.info);
        }
        audio->plugIn(all);
    }
    void toggleRecording() {
        isRecording = !isRecording;
        m_lostByTake = "";
    }
    void toggleOtherProgram() { audio->otherProgram = !audio->otherProgram; }
    void choose(const std::string& id) {
        // Must be asked before preferDevice() changes the preference, as it decides whether the
        // sound stops and starts around that call.
        const bool stays = io.staysWith(id);
        m_chosen = id;
        m_lostByTake = "";
        if (!stays) io.fadeOutAndStop();
        io.preferDevice(id);
        // A new choice may lead to a worse device, so judge() gets nothing to compare it with.
        m_last = stays ? m_last : "";
        if (!stays) io.fadeIn();
    }
    /// What plays; "" while nothing does.
    std::string played() const { return io.isPlaying() ? io.getStr(QKAudioIO::kDevice) : ""; }
    /// Whether it comes back after a moment: neither the player nor a take wants another.
    bool isWanted(const std::string& id) const {
        return m_lostByTake == "" && (id == m_chosen || !m_there.contains(m_chosen));
    }
    /// The take goes on with the device that it lost, if that is there; else the best one plays.
    bool isWell() const {
        const std::string now = played();
        if (m_there.empty()) return true;
        if (now == "" || now == m_chosen) return now != "";
        // In a take a lesser device is fine, unless the lost one is back and still isn't played.
        if (isRecording) return !m_there.contains(m_lostByTake);
        if (audio->otherProgram) return true;
        return std::ranges::none_of(m_there,
                                    [&](const std::string& id) { return worth(id) < worth(now); });
    }

    std::string describe() const {
        std::string text = "plays \"" + played() + "\", chosen \"" + m_chosen + "\"";
        if (isRecording) text += ", records, lost \"" + m_lostByTake + "\"";
        if (audio->otherProgram) text += ", is recorded";
        for (const std::string& id : m_there) text += ", " + id;
        return text;
    }

    template <class Condition>
    bool until(const Condition& isSo, std::chrono::seconds limit) {
        // A step is 20 ms of simulated time, so 9 s take at most 450 polls. The clock is a member
        // and runs on from call to call. Judging at each step also catches a wrong device that
        // plays for just a moment.
        for (const auto end = m_now + limit; m_now < end && !isSo(); m_now += 20ms) {
            io.poll(m_now);
            audio->playWhileDevicesChange(0.5f);
            judge();
        }
        return isSo();
    }
    void pass(int seconds) {
        until([] { return false; }, std::chrono::seconds(seconds));
    }

private:
    int worth(const std::string& id) const {
        const auto isIt = [&id](const Device& one) { return one.info.id == id; };
        // The chosen device beats the whole list. Any other id must be in kDevices, as the result
        // of the search is used unchecked.
        return id == m_chosen ? 0 : std::ranges::find_if(kDevices, isIt)->worth;
    }
    /// A device that is still there gives way to none but a better one, and in the midst of a take,
    /// of ours or of another program, to none but that which ours lost.
    void judge() {
        const std::string now = played();
        const bool isTakes = now == m_lostByTake && m_there.contains(now);
        // Once the lost device plays again the take has what it wants, so the mark goes before the
        // early return below.
        if (isTakes) m_lostByTake = "";
        if (now == "" || now == m_last) return;
        if (m_there.contains(m_last) && (isRecording || audio->otherProgram)) {
            EXPECT_TRUE(isTakes) << now << " in place of " << m_last;
        } else if (m_there.contains(m_last)) {
            // Strictly better: going from usb 1 to jack, both worth 1, would be a needless break
            // in the sound.
            EXPECT_LT(worth(now), worth(m_last)) << now << " in place of " << m_last;
        }
        m_last = now;
    }

    std::shared_ptr<FakeAudio> audio = std::make_shared<FakeAudio>();
    QKAudioIO io{audio};
    std::set<std::string> m_there;
    bool isRecording = false;
    std::string m_lostByTake;
    std::string m_chosen;
    std::string m_last;
    // Without --gtest_shuffle the seed is the same on each run, and so is the order of events.
    std::mt19937 m_random{static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())};
    QKAudioIO::Clock::time_point m_now = QKAudioIO::Clock::now();
};

/// Another evening: --gtest_shuffle --gtest_random_seed=N.
TEST(DeviceKeeper, theSoundStaysWithTheCardThatIsPlayed) {
    Evening evening;
    for (int event = 0; event < 40 && !testing::Test::HasFailure(); ++event) {
        const std::string played = evening.played();
        SCOPED_TRACE(testing::Message() << "event " << event << " while it plays " << played);
        // Plugging a random device has three numbers of the seven, 3 to 5, and also gets 2 when
        // nothing plays.
        const int kind = evening.any(7);
        if (kind == 0) {
            evening.toggleRecording();
        } else if (kind == 6) {
            evening.toggleOtherProgram();
        } else if (kind == 1) {
            evening.choose(evening.any(2) ? "" : evening.anyDevice());
        } else if (kind == 2 && played != "") {  // a loose plug
            // Must be asked before the plug is pulled, since plug() may note the device as lost by
            // a take and so change the answer.
            const bool isWanted = evening.isWanted(played);
            evening.plug(played);
            evening.pass(1);
            evening.plug(played);
            if (isWanted) {
                EXPECT_TRUE(evening.until([&] { return evening.played() == played; }, 9s));
            }
        } else {
            evening.plug(evening.anyDevice());
        }
        evening.pass(1 + evening.any(12));
        EXPECT_TRUE(evening.until([&] { return evening.isWell(); }, 30s)) << evening.describe();
    }
}

}  // namespace
