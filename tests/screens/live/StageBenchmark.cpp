#include "audio/JackServer.h"
#include "control/JackController.h"
#include "screens/live/StageTest.h"

/// From a controller's port to the event's handler, while each message has the stage drawn anew:
///   test_screens --gtest_also_run_disabled_tests --gtest_filter=*latencyOfMidi
TEST_F(StageTest, DISABLED_latencyOfMidi) {
    constexpr std::size_t kMessages = 2000;
    const JackServer server(48000, 128);
    JackController pedal("pedal");
    AppPreference::setBoolValue(true, "Midi.Enabled");
    accessories().midi.setAssignments({{7, "Stopwatch"}, {7, "Main.Volume"}});
    controller.content.switchToId(kLiveScreen);
    scene->view().resize(1280, 800);
    controller.control->midi.open();

    std::vector<double> ms;
    QEventLoop loop;
    EventManager::sharedInstance().addEventHandler(
        [&](const auto&, const Json::Value& fired) {
            const auto value = static_cast<std::size_t>(qRound(127 * fired["value"].asFloat()));
            const auto taken = std::chrono::steady_clock::now() - pedal.sentAt[value].load();
            ms.push_back(std::chrono::duration<double, std::milli>(taken).count());
            if (ms.size() == kMessages) loop.quit();
        },
        {}, "Stopwatch");
    // On a thread of its own, since a foot doesn't wait for the window to be idle.
    std::jthread foot([&](const std::stop_token& stop) {
        for (uint8_t step = 0; !stop.stop_requested(); ++step) {
            std::this_thread::sleep_for(std::chrono::milliseconds(30));
            if (pedal.sent.size() == 0) pedal.send(7, step % 100);
        }
    });
    loop.exec();
    EventManager::sharedInstance().removeEventHandler("Stopwatch");
    std::ranges::sort(ms);
    std::printf("median %.2f ms, 99 %% within %.2f ms, longest %.2f ms\n", ms[kMessages / 2],
                ms[kMessages * 99 / 100], ms.back());
}
