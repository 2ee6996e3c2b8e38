#pragma once

#include <set>
#include <vector>

#include "control/accessories/AccessoryScene.h"

struct AccessoryControl {
    std::string name;           // in the scene
    std::string label;          // for the player
    bool isContinuous = false;  // a pedal or a knob, not a switch
};

/// A source of presses with a scene. Made after the tools have registered their events. Main
/// thread.
class Accessory {
public:
    virtual ~Accessory() = default;

    virtual bool isConnected() const = 0;
    /// A switch goes down or up, under a foot or on the screen. It fires on its way down, unless
    /// it is firing already: a button may lead to itself.
    void setDown(const std::string& control, bool isDown);
    void tap(const std::string& control);
    /// A message of a switch that says when it is let go. Each that says "down" is a press, also
    /// where the release before it was lost.
    void receiveSwitch(const std::string& control, bool isDown);
    /// A pedal or a knob, from 0 to 1.
    void move(const std::string& control, float level);

    bool isDown(const std::string& control) const { return m_down.contains(control); }
    float level(const std::string& control) const;
    /// While the switch of an action is held, or while the event of any other is on.
    bool isLit(const std::string& control) const;
    /// Kept for the next start.
    void chooseScene(int index);

    const std::string kind;
    const std::vector<AccessoryControl> controls;
    const int sceneCount;
    AccessoryScene scene{kind};

    /// Anything that its screen shows.
    Observers<> changed;
    Observers<> connectionChanged;
    Observers<std::string> pressed;

protected:
    Accessory(std::string kind, std::vector<AccessoryControl> controls, int sceneCount);
    /// With the scene that was chosen last.
    void initScene();
    void releaseAll();
    virtual Json::Value paramOfPress(const std::string& /*descriptor*/) const { return {}; }

private:
    std::string sceneSetting() const { return "Accessory." + kind + ".SceneIndex"; }

    std::set<std::string> m_down;
    std::set<std::string> m_firing;
    std::map<std::string, float> m_levels;
    Registration m_scene = scene.changed.add([this] { changed.call(); });
};
