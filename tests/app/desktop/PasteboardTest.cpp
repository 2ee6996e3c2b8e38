#include "app/desktop/Pasteboard.h"

#include <gtest/gtest.h>

#include "core/files/files.h"
#include "support/TempHome.h"

TEST(Pasteboard, aNamedOneIsAFolderThatIsReplacedWhole) {
    Pasteboard board = Pasteboard::named("clips");
    std::vector<PasteboardItem> items = {{"info", "about"}};
    std::vector<std::string> blocks;
    for (int i = 1; i <= 11; ++i) items.push_back({"raw", blocks.emplace_back(i, 'x')});
    ASSERT_TRUE(board.setItems(items));
    EXPECT_EQ(*readWhole(tempHome.path / "pasteboards/clips/2/raw", 9), "xx");

    EXPECT_FALSE(board.setItems({{"raw", "new"}, {"../escape", ""}}));
    EXPECT_EQ(Pasteboard::named("clips").allData("raw"), blocks);
    ASSERT_TRUE(board.setItems({{"raw", "new"}}));
    EXPECT_EQ(board.allData("raw"), std::vector<std::string>{"new"});
    EXPECT_FALSE(board.has("info"));
}

TEST(Pasteboard, theGeneralOneKeepsBytesByType) {
    const std::string bytes("\0\xff", 2);
    ASSERT_TRUE(Pasteboard::general().setItems({{"audio/wav", bytes}}));
    EXPECT_EQ(Pasteboard::general().data("audio/wav"), bytes);
    EXPECT_FALSE(Pasteboard::general().data("image/png"));
}
