#pragma once

#include <QColor>
#include <QObject>
#include <QStringView>

/// The colours of everything on screen. Full light marks the one thing that sounds now.
namespace palette {
// clang-format off
inline constexpr QRgb stage = 0xFF0F0D12;  // background
inline constexpr QRgb floor = 0xFF1A1720;  // bars, cards, lists
inline constexpr QRgb riser = 0xFF26222E;  // buttons, popovers
inline constexpr QRgb edge  = 0xFF3A3445;  // chosen place in a list, hairlines
inline constexpr QRgb rule  = 0xFF726980;  // slider tracks, frames that carry meaning
inline constexpr QRgb light = 0xFFFFE9BF;  // the string, the pick, live things, values
inline constexpr QRgb glow  = 0xFF5B4334;  // surface of something switched on or chosen
inline constexpr QRgb text  = 0xFFF7ECDB;  // names, labels
inline constexpr QRgb soft  = 0xFFBDB1A4;  // second lines, controls of an effect that is off
inline constexpr QRgb faint = 0xFF8D837F;  // empty places
inline constexpr QRgb ink   = 0xFF1C1418;  // lettering on light
inline constexpr QRgb rec   = 0xFFFF5240;  // recording, deleting
inline constexpr QRgb recFill = 0xFFC92E21;
inline constexpr QRgb good  = 0xFF63E39A;  // in tune, level
inline constexpr QRgb warn  = 0xFFFFB02E;  // level near the top
// clang-format on
}  // namespace palette

/// The colours of one category of effects, from the lip below a slab to small lettering on it.
struct Enamel {
    Q_GADGET
    Q_PROPERTY(QColor deep MEMBER deep CONSTANT)
    Q_PROPERTY(QColor ground MEMBER ground CONSTANT)
    Q_PROPERTY(QColor mid MEMBER mid CONSTANT)
    Q_PROPERTY(QColor form MEMBER form CONSTANT)
    Q_PROPERTY(QColor line MEMBER line CONSTANT)
    Q_PROPERTY(QColor pale MEMBER pale CONSTANT)

public:
    QColor deep, ground, mid, form, line, pale;
};

/// "NG", "FILT", "STOMP", "MOD", "DLY" or "RVB"; anything else gets the lacquer of the amplifiers.
Enamel enamelOf(QStringView category);
