#include <gtest/gtest.h>

#include <QImage>
#include <set>

#include "screens/faces/FaceProvider.h"
#include "screens/faces/figures.h"

namespace {
constexpr const char* kWords[] = {"overdrive",  "distortion", "fuzz",   "boost",     "gate",
                                  "compressor", "equaliser",  "wah",    "chorus",    "phaser",
                                  "tremolo",    "rotary",     "delay",  "ping-pong", "hall",
                                  "spring",     "plate",      "octave", "flanger",   "something"};

FaceRequest tile(const QString& key, const QString& word, const QString& category = "STOMP") {
    FaceRequest request;
    request.key = key;
    request.figure = word;
    request.category = category;
    request.size = {96, 122};
    return request;
}
}  // namespace

TEST(Faces, neighboursJoinToOneString) {
    for (const char* word : kWords) {
        const Figure figure = findFigure(QString(word));
        for (int effect = 0; effect < 20; ++effect) {
            Seed seed(QByteArray::number(effect));
            const WaveShape shape = shapeOf(figure, seed);
            EXPECT_EQ(displacement(figure, shape, 0.0, 0.0, 0), 0.0) << word;
            EXPECT_EQ(displacement(figure, shape, 1.0, 0.0, 0), 0.0) << word;
            double farthest = 0.0;
            for (double x = 0.0; x <= 1.0; x += 0.004) {
                farthest = std::max(farthest, std::abs(displacement(figure, shape, x, 0.0, 0)));
            }
            EXPECT_GT(farthest, 0.2) << word << ' ' << effect;   // a wave that can be seen...
            EXPECT_LT(farthest, 1.35) << word << ' ' << effect;  // ...and stays below the name
        }
    }
}

TEST(Faces, keepAHundredDrivesApart) {
    std::set<QByteArray> faces;
    for (int effect = 0; effect < 100; ++effect) {
        const QImage face =
            FaceProvider::face(tile("drive" + QString::number(effect), "overdrive"));
        faces.insert(
            QByteArray(reinterpret_cast<const char*>(face.constBits()), face.sizeInBytes()));
    }
    EXPECT_EQ(faces.size(), 100u);
}

TEST(Faces, areTheSameForEverAndSharpOnDenseScreens) {
    FaceRequest request = tile("FxWarm", "overdrive");
    const QImage first = FaceProvider::face(request);
    request.pixelRatio = 2.0;
    const QImage dense = FaceProvider::face(request);
    EXPECT_EQ(dense.size(), QSize(192, 244));
    request.pixelRatio = 1.0;
    EXPECT_EQ(FaceProvider::face(request), first);
    // Stored pictures and the player's memory depend on the hash: FNV-1a, then SplitMix64.
    EXPECT_DOUBLE_EQ(Seed("FxWarm").next(), 0.6258504504739393);
}
