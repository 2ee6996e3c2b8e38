#pragma once

#include <filesystem>

/// Whether one of the device files below `devices` is a graphics card that can draw.
bool hasGraphicsCard(const std::filesystem::path& devices = "/dev");

/// Without a graphics card OpenGL would be emulated, at ten times the cost of Qt Quick's software
/// renderer, so that one draws. A backend that the environment names wins.
bool isDrawnInSoftware();
/// Called before the first window is made.
void chooseRenderer();
