/*
 * Describes four switches with a single scene, and takes from a preference whether they count as
 * connected. The state is read afresh on each query, so the observer only has to pass a change on
 * as connectionChanged.
 */
#pragma once

#include "control/accessories/Accessory.h"
#include "core/AppPreference.h"

/// Page turners, with the ports "1" to "4". They are keyboards: the application taps the ports.
class AirTurnAccessory : public Accessory {
public:
    AirTurnAccessory()
        : Accessory("AirTurn",
                    {{"1", "Port 1: Up"},
                     {"2", "Port 2: Left"},
                     {"3", "Port 3: Down"},
                     {"4", "Port 4: Right"}},
                    1) {
        initScene();
    }
    bool isConnected() const override { return settingOf<bool>(kSetting); }

private:
    static constexpr char kSetting[] = "Main.AirTurnEnable";

    AppBoolSettingObserver m_enabled{[this](bool) { connectionChanged.call(); }, kSetting, false,
                                     false};
};
