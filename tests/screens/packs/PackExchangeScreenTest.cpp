#include "app/MainController.h"
#include "app/chain/SoundFlowController.h"
#include "audio/FakeAudio.h"
#include "packs/PackArchives.h"
#include "screens/Scene.h"
#include "screens/findItem.h"
#include "screens/packs/PackFaces.h"

TEST(PackExchangeScreen, aPedalIsPlacedAndAnAmpIsDeleted) {
    constexpr char kPedal[] = "00000000-0000-4000-8000-0000000000AA";
    std::filesystem::remove_all(OlvexAmpPack::amps().userFolderOf(kPackId));
    const auto audio = std::make_shared<FakeAudio>();
    MainController app(audio);
    ASSERT_TRUE(app.start());
    const RunningCard card(audio);
    SoundFlowModel& model = app.chain->model();
    const PackFaces faces;
    model.Clear();
    for (const char* id : {"Plexi", "Ulvo2.MemoryMan"}) {
        model.Fxs().Insert(model.Fxs().Count(), model.Manager().FindDescriptor(id)->CreateFx());
    }
    model.SelectDefaultFx();
    Scene scene("MainScreen { anchors.fill: parent }");
    QQuickItem& window = *scene.view().contentItem();
    const auto tap = [&](const char* property, const QString& value) {
        ASSERT_TRUE(QTest::qWaitFor([&] { return find(window, property, value); }, 30000))
            << qPrintable(value);
        giveTime(500);  // things find their places, and this is no double tap
        QQuickItem* const item = find(window, property, value);
        scene.tap(item->mapToScene(item->boundingRect().center()).toPoint());
    };
    const auto open = [&](const std::filesystem::path& file) {
        app.launchUrls.open(QUrl::fromLocalFile(file.c_str()));
    };

    open(makeArchive("a.olvexamp", R"(panel["elements"]["items"] *= 12)"));
    tap("text", "Got it");  // it has no reverb, which is told once
    app.chain->selectFx(model.Fxs().At(1));
    open(makeArchive("a.olvexdistortion", std::string("meta[\"id\"] = \"") + kPedal + '"'));
    const QString hint = "Tap the effect that \"Guest\" shall replace";
    tap("key", kPackId);
    EXPECT_TRUE(find(window, "text", hint));
    tap("key", "Ulvo2.MemoryMan");
    EXPECT_FALSE(find(window, "text", hint));
    EXPECT_EQ(model.Fxs().At(1)->GetName(), kPedal);

    tap("key", kPackId);
    tap("key", kPackId);
    tap("text", "Delete");
    ASSERT_TRUE(QTest::qWaitFor([&] { return find(window, "text", "Delete Olvex Amp"); }));
    ASSERT_TRUE(app.chain->loadPresetFromDocument(app.chain->currentPreset()));
    EXPECT_FALSE(find(window, "text", "Delete Olvex Amp"));  // it may be in use no more
    // In the small window its twelve knobs fold the chain, whose chips have the menu then.
    for (const auto& [answer, isSmall] : {std::pair{"Cancel", false}, {"Delete", true}}) {
        if (isSmall) scene.view().resize(800, 480);
        EXPECT_TRUE(
            QTest::qWaitFor([&] { return bool(find(window, "folded", "true")) == isSmall; }));
        EXPECT_EQ(app.chain->currentAmpId(), kPackId);
        tap("key", kPackId);
        tap("text", "Delete");
        tap("text", answer);
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return app.chain->currentAmpId() != kPackId; }, 30000));
    EXPECT_FALSE(OlvexAmpPack::amps().isUserPack(kPackId));
    EXPECT_TRUE(OlvexAmpPack::distortions().remove(kPedal));
}
