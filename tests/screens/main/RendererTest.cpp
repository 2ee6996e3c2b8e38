/*
 * Checks that hasGraphicsCard wants a render node: neither an empty folder nor card0 alone will
 * do.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>
#include <fstream>

#include "screens/main/chooseRenderer.h"

TEST(chooseRenderer, takesAFrameBufferForNoGraphicsCard) {
    const QTemporaryDir folder;
    const std::filesystem::path devices = folder.path().toStdString();
    EXPECT_FALSE(hasGraphicsCard(devices));
    std::filesystem::create_directory(devices / "dri");
    std::ofstream(devices / "dri/card0").close();
    EXPECT_FALSE(hasGraphicsCard(devices));
    // An empty file is enough, since the name is what counts.
    std::ofstream(devices / "dri/renderD128").close();
    EXPECT_TRUE(hasGraphicsCard(devices));
}
