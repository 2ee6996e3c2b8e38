/*
 * Renames a file by tapping its row, with a real folder, its controller and the FileManager on a
 * screen. Selecting a row while editing opens a field with the old name selected, and Return hands
 * the new name to renameName. That function moves the file or refuses, and the list has to show
 * what came of it.
 */
#include <gtest/gtest.h>

#include "app/files/FileManagerController.h"
#include "core/files/files.h"
#include "screens/Scene.h"
#include "support/TempHome.h"

TEST(FileManager, aTapRenamesWhileEditingIfTheOwnerAgrees) {
    const auto folder = tempHome.path / "managed";
    std::filesystem::create_directory(folder);
    for (const char* name : {"a.caf", "b.CAF", "c.wav"}) ASSERT_TRUE(writeWhole(folder / name, ""));
    FileManagerController manager(folder, ".caf", nullptr);
    // The owner's say: "n" is refused before the disk is touched, any other name is moved with the
    // controller's own paths.
    manager.renameName = [&](const std::string& name, const std::string& to) -> Result<void> {
        if (to == "n") return Failure{"No."};
        return moveFile(manager.pathForName(name), manager.pathForName(to));
    };
    Scene scene(R"(Item {
        id: root
        width: 1280; height: 800
        FileManager { id: files; manager: given }
        Component.onCompleted: Dialogs.host = root
        function edit() { files.open(); files.contentItem.editing = true }
    })",
                {1280, 800}, {{"given", QVariant::fromValue(&manager)}});
    QMetaObject::invokeMethod(&scene.root(), "edit");
    // Of the three files just a.caf counts: the ending is compared with its case, so b.CAF is left
    // out.
    ASSERT_EQ(manager.list()->count(), 1u);

    // The key that is typed, then the name expected after it. The second round starts from "y" and
    // is refused, so "y" stays.
    for (const auto& [key, shown] : {std::pair('y', "y"), std::pair('n', "y")}) {
        manager.list()->select(0);
        // The old name must be selected before a key is sent, or the letter would be added to it
        // instead of replacing it.
        ASSERT_TRUE(QTest::qWaitFor([&] {
            const QQuickItem* const focused = scene.view().activeFocusItem();
            return focused && !focused->property("selectedText").toString().isEmpty();
        }));
        QTest::keyClick(&scene.view(), key);
        QTest::keyClick(&scene.view(), Qt::Key_Return);
        EXPECT_EQ(manager.list()->source().at(0).items.at(0).text, shown);
    }
    EXPECT_TRUE(exists(folder / "y.caf"));
}
