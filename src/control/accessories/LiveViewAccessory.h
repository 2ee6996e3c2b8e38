#pragma once

#include "control/accessories/Accessory.h"

/// The ten buttons of the stage. Each is an event, too, so that a pedal can press it.
class LiveViewAccessory : public Accessory {
public:
    static constexpr char kButtonPrefix[] = "LiveViewBtn.";

    LiveViewAccessory();
    ~LiveViewAccessory() override;
    bool isConnected() const override { return true; }

private:
    Json::Value paramOfPress(const std::string& descriptor) const override;
};
