/*
 * Checks the pictures that stand for effects, first as bare curves, then as finished images. A
 * seed made from an effect's key shapes the curve that its figure allows, and FaceProvider paints
 * the result for a request. The tests want curves that meet at the edges of tiles, pictures that
 * differ by key alone, and the same pixels whenever the same request returns.
 */
#include <gtest/gtest.h>

#include <QImage>
#include <set>

#include "screens/faces/FaceProvider.h"
#include "screens/faces/figures.h"

namespace {
FaceRequest tile(const QString& key) {
    FaceRequest request;
    request.key = key;
    request.figure = Figure::Overdrive;
    request.category = "STOMP";
    request.size = {96, 122};
    return request;
}
}  // namespace

TEST(Faces, neighboursJoinToOneString) {
    // Other has to stay the last figure, since one that came after it would go untested.
    for (int i = 0; i <= static_cast<int>(Figure::Other); ++i) {
        const auto figure = static_cast<Figure>(i);
        const char* const word = wordOf(figure);
        const Drawing drawing = drawingOf(figure);
        for (int effect = 0; effect < 20; ++effect) {
            Seed seed(QByteArray::number(effect));
            const WaveShape shape = shapeOf(drawing, seed);
            // Exactly zero at both ends, for any figure and seed: the right end of one tile then
            // meets the left end of the next without a step.
            EXPECT_EQ(displacement(drawing, shape, 0.0, 0.0, 0), 0.0) << word;
            EXPECT_EQ(displacement(drawing, shape, 1.0, 0.0, 0), 0.0) << word;
            double farthest = 0.0;
            for (double x = 0.0; x <= 1.0; x += 0.004) {
                farthest = std::max(farthest, std::abs(displacement(drawing, shape, x, 0.0, 0)));
            }
            EXPECT_GT(farthest, 0.2) << word << ' ' << effect;   // a wave that can be seen...
            EXPECT_LT(farthest, 1.35) << word << ' ' << effect;  // ...and stays below the name
        }
    }
}

TEST(Faces, keepAHundredDrivesApart) {
    std::set<QByteArray> faces;
    for (int effect = 0; effect < 100; ++effect) {
        // The requests differ in nothing but the key, so two equal pictures would mean that the
        // key has too little influence.
        const QImage face = FaceProvider::face(tile("drive" + QString::number(effect)));
        // The set gets its own copy of the pixels, as the image is gone after this round.
        faces.insert(
            QByteArray(reinterpret_cast<const char*>(face.constBits()), face.sizeInBytes()));
    }
    EXPECT_EQ(faces.size(), 100u);
}

TEST(Faces, areTheSameForEverAndSharpOnDenseScreens) {
    FaceRequest request = tile("FxWarm");
    const QImage first = FaceProvider::face(request);
    request.pixelRatio = 2.0;
    const QImage dense = FaceProvider::face(request);
    EXPECT_EQ(dense.size(), QSize(192, 244));
    // Back to the first density after the dense picture was made: 192 x 244 pixels must not be
    // handed out for a request of 96 x 122.
    request.pixelRatio = 1.0;
    EXPECT_EQ(FaceProvider::face(request), first);
    // Stored pictures and the player's memory depend on the hash: FNV-1a, then SplitMix64.
    EXPECT_DOUBLE_EQ(Seed("FxWarm").next(), 0.6258504504739393);
}
