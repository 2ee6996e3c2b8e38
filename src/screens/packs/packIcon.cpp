/*
 * Draws a pack's look into "icon.png" in its user folder and marks the file with a text inside the
 * PNG. By that mark cameWithPack() later tells a drawn icon, which may be replaced, from one that
 * came with the pack, which is kept.
 */
#include "screens/packs/packIcon.h"

#include <QFile>
#include <QImageReader>

#include "core/text/formatWide.h"
#include "packs/OlvexModelTable.h"
#include "screens/chain/EffectLook.h"
#include "screens/faces/FaceProvider.h"
#include "screens/faces/UIImageCache.h"
#include "screens/packs/PackPictures.h"

namespace {
constexpr char kDrawnBy[] = "Software", kVoxari[] = "Voxari";  // a text in the PNG file
}

void drawIcon(IFxDescriptor& pack) {
    const auto& kind = isAmpPack(&pack) ? OlvexAmpPack::amps() : OlvexAmpPack::distortions();
    const auto file = QString::fromStdString(kind.userFolderOf(toUtf8(pack.GetId())) / "icon.png");
    // A missing icon, or one drawn here before, passes this test and is drawn anew.
    if (cameWithPack(file)) return;
    const EffectLook look = lookOf(pack);
    FaceRequest face;
    face.key = look.key;
    face.category = look.category;
    face.figure = look.figure;
    face.size = {170, 122};
    face.headroom = 6;
    face.pixelRatio = 2;
    if (QFile background(look.picture); background.exists()) {
        face.picture = UIImageCache::decode(background);
    }
    QImage icon = FaceProvider::face(face);
    // The mark must be set before saving, as it is written along with the image. Without it the
    // next call would take this file for the pack's own.
    icon.setText(kDrawnBy, kVoxari);
    keepPicture(icon, file);
}

// A missing file counts as not having come with the pack; an existing one without the mark does.
bool cameWithPack(const QString& icon) {
    return QFile::exists(icon) && QImageReader(icon).text(kDrawnBy) != kVoxari;
}
