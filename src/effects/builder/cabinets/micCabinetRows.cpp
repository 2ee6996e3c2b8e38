#include "effects/builder/cabinets/micCabinetRows.h"

#include "effects/builder/cabinets/ChannelLevel.h"

namespace {

std::wstring mute(float value, const wchar_t* whose) {
    return (value > 0.5f ? L"Mute" : L"Unmute") + std::wstring(whose);
}

}  // namespace

namespace micCabinet {

std::wstring backText(float value) { return value > 0.5f ? L"Close Back" : L"Open Back"; }
std::wstring masterText(float value) { return ChannelLevel::textAt(value) + L" (Master)"; }
std::wstring mic1Text(float value) { return ChannelLevel::textAt(value) + L" (Mic1)"; }
std::wstring mic2Text(float value) { return ChannelLevel::textAt(value) + L" (Mic2)"; }
std::wstring masterMuteText(float value) { return mute(value, L" (Master)"); }
std::wstring mic1MuteText(float value) { return mute(value, L" (Mic1)"); }
std::wstring mic2MuteText(float value) { return mute(value, L" (Mic2)"); }

}  // namespace micCabinet
