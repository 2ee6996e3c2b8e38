#pragma once

#include <QString>

class IFxDescriptor;

// Other programs show a pack by the picture "icon.png" in its folder. One that it came with stays,
// and fills its face; else that file holds the face that Voxari draws.

void drawIcon(IFxDescriptor& pack);
bool cameWithPack(const QString& icon);
