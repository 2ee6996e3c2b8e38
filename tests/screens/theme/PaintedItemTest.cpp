#include "screens/Scene.h"
#include "screens/theme/PaintedItem.h"

namespace {

class Picture : public PaintedItem {
public:
    using PaintedItem::PaintedItem;
    void paint(QPainter*) override { ++painted; }
    int painted = 0;
};

}  // namespace

TEST(PaintedItem, isPaintedOnlyWhileItIsSeen) {
    Scene scene("Item { }", {200, 200});
    Picture picture(&scene.root());
    picture.setSize({100, 100});
    ASSERT_TRUE(QTest::qWaitFor([&] { return picture.painted == 1; }));
    scene.root().setVisible(false);  // the screen that it is on
    for (int change = 0; change < 3; ++change) {
        picture.update();
        scene.view().grabWindow();  // draws a frame
    }
    EXPECT_EQ(picture.painted, 1);
    scene.root().setVisible(true);
    scene.view().grabWindow();
    EXPECT_EQ(picture.painted, 2);
}
