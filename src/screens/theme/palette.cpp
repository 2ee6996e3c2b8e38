/*
 * Finds the six colours of an effect category in a fixed table.
 */
#include "screens/theme/palette.h"

namespace {
struct Row {
    const char16_t* category;
    // Written without alpha, which QColor doesn't take from a QRgb anyway: the results are opaque.
    QRgb deep, ground, mid, form, line, pale;
};

// clang-format off
constexpr Row kEnamels[] = {
    //          deep      ground    mid       form      line      pale
    {u"NG",    0x142A19, 0x25422B, 0x3B5C41, 0x476E53, 0x94C29C, 0xC6DBC9},
    {u"FILT",  0x432600, 0x623B02, 0x7F521A, 0x916426, 0xE5A65F, 0xEBCFB1},
    {u"STOMP", 0x480F06, 0x6C1F12, 0x8C3526, 0xA2462D, 0xFF8D76, 0xFDC5B9},
    {u"MOD",   0x3B1131, 0x5B214D, 0x783768, 0x8F4576, 0xED90D3, 0xF0C5E2},
    {u"DLY",   0x003031, 0x004A4B, 0x196465, 0x29767A, 0x6AC6C7, 0xB8DDDD},
    {u"RVB",   0x0E214C, 0x1C3672, 0x304F93, 0x455EA9, 0x84B2FF, 0xBFD5FF},
};
constexpr Row kLacquer =
    {u"Amp",   0x0B090D, 0x211C26, 0x322B38, 0x3A3445, 0xFDBD70, 0xBDB1A4};
// clang-format on
}  // namespace

Enamel enamelOf(QStringView category) {
    // Stays as it is if no row matches. The comparison is exact, so "stomp" gets the lacquer, too.
    Row found = kLacquer;
    for (const Row& row : kEnamels) {
        if (category == row.category) found = row;
    }
    // The order has to be that of the members of Enamel.
    return {found.deep, found.ground, found.mid, found.form, found.line, found.pale};
}
