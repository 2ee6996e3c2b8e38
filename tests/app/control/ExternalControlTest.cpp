#include <gtest/gtest.h>

#include <QTest>
#include <QWindow>

#include "app/MainController.h"
#include "app/control/ExternalControl.h"
#include "app/presets/PresetController.h"
#include "audio/FakeAudio.h"
#include "core/EventManager.h"
#include "effects/registry.h"
#include "support/TempHome.h"

class ExternalControlTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(controller.start());
        controller.chain->restoreStatus();
        controller.presets->setBank("Factory", controller.presets->tab());
    }

    EventManager& events = EventManager::sharedInstance();
    MainController controller{std::make_shared<FakeAudio>()};
};

TEST_F(ExternalControlTest, whatIsAnnouncedAgreesWithTheChainAndCabinetsStayOn) {
    std::map<std::string, bool> lights;
    std::vector<Registration> following;
    for (const std::string category : {"FILT", "STOMP", "MOD", "DLY", "RVB"}) {
        const std::string name = "SigPath.ToggleFx." + category;
        lights[name] = false;
        following.push_back(events.registerCallbackHandler(
            [&lights, name](const Json::Value& on) { lights[name] = on.asBool(); }, name));
    }
    const auto cabinetsOn = [&] {
        return std::ranges::count_if(controller.engine.chain().Fxs().items(), [](auto* fx) {
            const EffectEntry* entry = findEffect(fx->GetName());
            return entry && entry->cabinet == CabinetRole::Is && fx->active;
        });
    };
    const auto check = [&] {
        QTest::qWait(1);
        for (const auto& [name, on] : lights)
            EXPECT_EQ(events.valueForEventDescriptor(name), on) << name;
    };
    for (int slot = 0; slot < 32; slot += 5) {
        controller.presets->play(slot);
        ASSERT_EQ(controller.presets->sounding(), slot);
        check();
        const auto before = cabinetsOn();
        events.fireEventDescriptor("SigPath.ToggleFx.FILT");
        EXPECT_EQ(cabinetsOn(), before);
        check();
    }
}

TEST_F(ExternalControlTest, aPageTurnerStepsOnceAlsoWhenHeld) {
    controller.control->accessories.airTurn.scene.assignEventDescriptor("Preset.NextPreset", "3");
    controller.presets->play(0);
    QWindow window;
    for (const bool isOn : {true, false}) {
        AppPreference::setBoolValue(isOn, "Main.AirTurnEnable");
        for (const bool repeats : {false, true, true}) {
            QKeyEvent key(QEvent::KeyPress, Qt::Key_PageDown, {}, {}, repeats);
            QCoreApplication::sendEvent(&window, &key);
        }
        EXPECT_EQ(controller.presets->sounding(), 1);
    }
}

TEST_F(ExternalControlTest, theWatchChoosesPresetsOnlyFromBanksAndStaysInRange) {
    const QKWatchService service = watchCommands(controller);
    const auto ask = [&](const char* kind, const std::string& group, const std::string& id,
                         const Json::Value& fields) {
        Json::Value answer;
        service.handleIncomingRequest({kind, "GROUP_" + group, "WATCH_CMDID_" + id, fields},
                                      [&](const auto& reply) { answer = reply.fields; });
        return answer;
    };
    ask("QKUniversalCmd", "PRESET", "SELECT_PRESET_IN_BANK",
        jsonObject({{"kGeneralInt", 9}, {"kGeneralString", "Factory"}}));
    ask("QKUniversalCmd", "PRESET", "SELECT_PRESET_IN_BANK",
        jsonObject({{"kGeneralInt", 2}, {"kGeneralString", "Factory/../Factory"}}));
    EXPECT_EQ(controller.presets->sounding(), 9);
    EXPECT_EQ(ask("QKStringCommand", "PRESET", "GET_PRESETS_OF_BANK",
                  jsonObject({{"stringValue", ".."}}))["array"]
                  .size(),
              32u);
    const Json::Value huge = jsonObject({{"kGeneralFloat", 1e6}});
    EXPECT_EQ(ask("QKFloatGeneralCmd", "VRILLPLAYER", "SET_VRILLSPEEDUP", huge)["kGeneralFloat"],
              2.0);
    EXPECT_TRUE(ask("QKFloatGeneralCmd", "VRILLPLAYER", "SETBPM", huge).isNull());
}
