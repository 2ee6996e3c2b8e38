/*
 * Keeps each tab's bank as a string in the app's preferences: tab 2 uses
 * "SoundFlow.Preset.Tab.2.BankName", and a missing one reads as "".
 */
#include "engine/presets/bankTabs.h"

#include "core/AppPreference.h"

namespace {

std::string settingOf(int tab) {
    return "SoundFlow.Preset.Tab." + std::to_string(tab) + ".BankName";
}

}  // namespace

std::string bankOfTab(int tab) { return AppPreference::stringValueOf(settingOf(tab), ""); }

void setBankOfTab(const std::string& bank, int tab) {
    AppPreference::setStringValue(bank, settingOf(tab));
}
