#include "effects/frame/ParamRow.h"

#include "core/formatWide.h"

namespace text {

std::wstring tenths(float value) { return formatWide(L"%1.1f", value * 10.0f); }
std::wstring onOff(float value) { return value > 0.5f ? L"ON" : L"OFF"; }
std::wstring offOn(float value) { return value < 0.5f ? L"ON" : L"OFF"; }

}  // namespace text
