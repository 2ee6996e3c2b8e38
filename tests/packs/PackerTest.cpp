/*
 * Exports packs as archives and imports them again, with archives made by Python so that the
 * reader is tested against another writer. An import has two steps, unpacking an archive and then
 * taking in what was unpacked, and the fixture's import() joins them. Tests compare the files the
 * player has, the names and ids given, or the sound a pack makes. The later tests cover sharing
 * pedals, finding packs across kinds, and the order of knobs.
 */
#include "packs/exchange/Packer.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <map>

#include "core/files/folders.h"
#include "core/text/formatWide.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"
#include "packs/PackArchives.h"
#include "packs/documents/AmpModel.h"
#include "packs/documents/DistortionModel.h"
#include "packs/exchange/packArchive.h"
#include "packs/sound/ModelFx.h"
#include "support/SmallDisk.h"

namespace fs = std::filesystem;

namespace {

using Names = std::vector<std::string>;

// The player's folder outlives a single test, so packs are cleared before and after each one. A
// test that needs the shipped amps calls prepareFolder() itself.
class PackerTest : public testing::Test {
protected:
    PackerTest() { forget(); }
    ~PackerTest() override { forget(); }

    static void forget() {
        fs::remove_all(OlvexAmpPack::amps().folder());
        fs::remove_all(OlvexAmpPack::distortions().folder());
    }
    static Result<std::string> import(const fs::path& archive, const Packer& packer = AmpPacker,
                                      ReplaceOption option = ReplaceOption::Replace) {
        // An archive that fails here never reaches the second step, and its reason is passed on.
        // On success the result is the id under which the pack was stored.
        if (auto done = packer.importWithZipPath(archive); !done) return Failure{done.error()};
        return packer.processAnyImported(option);
    }
    /// All that the player has, and what an archive may have put beside it.
    static std::map<fs::path, std::string> documents() {
        // Maps each path to its full content, so comparing two maps shows added, lost and changed
        // files alike.
        std::map<fs::path, std::string> all;
        for (const auto& file : fs::recursive_directory_iterator(docPath())) {
            if (file.is_regular_file()) all[file] = *readWhole(file, 1 << 30);
        }
        return all;
    }
    static std::vector<float> soundOf(const std::string& id, std::vector<float> input) {
        const auto model = std::make_shared<AmpModel>();
        EXPECT_TRUE(model->loadWithId(id));
        FxPlayer player(std::make_unique<ModelFx>(model));
        // The player must settle before it plays, or two runs of the same pack could not be
        // compared sample for sample.
        player.settle();
        return player.play({input}, 64)[0];
    }

    const OlvexAmpPack& amps = OlvexAmpPack::amps();
};

}  // namespace

TEST_F(PackerTest, anAmpThatIsExportedDeletedAndImportedSoundsTheSame) {
    amps.prepareFolder();
    AmpModel shipped;
    ASSERT_TRUE(shipped.loadWithId(amps.ids().front()));
    const std::string id = *shipped.saveAs("Mine");
    // The archive must not follow this link out of the pack. It is absent from the four names
    // expected below.
    fs::create_symlink("/etc/passwd", amps.folderOf(id) / "link.json");
    std::vector<float> guitar = testGuitar(44100.0f);
    // One second at 44100 Hz.
    guitar.resize(44100);
    const std::vector<float> before = soundOf(id, guitar);
    // If the amp left the sound as it is, the comparison at the end would prove nothing.
    ASSERT_NE(before, guitar);

    const auto archive = AmpPacker.packWithId(id);
    ASSERT_TRUE(archive);
    // testzip() gives None when all checksums hold, and the list keeps just the names whose
    // content equals the file in the folder. So the expected line covers both names and bytes.
    EXPECT_EQ(python("import zipfile\nz = zipfile.ZipFile(\"" + archive->string() +
                     "\")\nprint(z.testzip(), *[n for n in sorted(z.namelist()) if z.read(n) == "
                     "open(\"" +
                     amps.folderOf(id).string() + "/\" + n, \"rb\").read()])"),
              "None com.corvanta.olvexamp.user data.json meta.json template.json\n");
    EXPECT_EQ(fileNamesInZip(*archive).size(), 4u);
    EXPECT_EQ(*dataOfFile("meta.json", *archive),
              *readWhole(amps.folderOf(id) / "meta.json", 9999));

    ASSERT_TRUE(amps.remove(id));
    // With the copy gone, exactly the shipped packs are left, so the sound compared below comes
    // from the archive.
    EXPECT_EQ(namesIn(amps.folder()), namesIn(amps.factoryFolder()));
    ASSERT_TRUE(import(*archive));
    EXPECT_EQ(soundOf(id, guitar), before);
}

TEST_F(PackerTest, hostileArchivesAreRefusedAndChangeNothing) {
    // A pedal owns this id. An amp that claims it is refused even though no amp has it.
    constexpr char kPedal[] = "00000000-0000-4000-8000-000000000001";
    writePack(OlvexAmpPack::distortions(), "1.0", chain({}), twoKnobs(), kPedal);
    writePack(amps, "2.0", chain({}), twoKnobs());
    // Some cases go just past a limit: 254 empty entries and the usual three documents make 257,
    // and the XML and PNG files are 16 MiB and one byte. The `after` edits strike ZIP fields: in
    // the first entry's header, byte 14 starts the checksum and 22 the unpacked size; in the
    // central directory they are 8 for the flags and 16 for the checksum. The last case changes
    // both checksums alike, so the headers agree and only the data contradicts them.
    const struct {
        // `reason` needs to be just a part of the error. It ties each case to its own check, so
        // that a refusal for another cause doesn't pass.
        const char *before, *after, *reason;
    } kCases[] = {
        {"meta = None", "", "meta.json"},
        {R"(del meta["id"])", "", "id"},
        {R"(meta["id"] = "../x")", "", "id"},
        {R"(meta["id"] = "00000000-0000-4000-8000-000000000001")", "", "same id"},
        {R"(meta["version"] = "2.1")", "", "update"},
        {R"(z.writestr("data.json", "{"))", "", "Invalid file format"},
        {R"(z.writestr("data.json", b"\xff"))", "", "UTF-8"},
        {R"(z.writestr("data.json", b"\"\xed\xa0\x80\""))", "", "UTF-8"},
        {R"(z.writestr("template.json", "{"))", "", "Invalid file format"},
        {R"(data["x"] = [[]] * 10**6)", "", "too large"},
        {R"(meta["x"] = json.loads("[" * 99 + "]" * 99))", "", "too large"},
        {R"(meta["x"] = "x" * 2**18)", "", "too much"},
        {R"(for i in range(254): z.writestr(str(i), ""))", "", "too much"},
        {R"(z.writestr("a.xml", b" " * (16 * 2**20 + 1)))", "", "too much"},
        {R"(z.writestr("a.png", bytes(16 * 2**20 + 1)))", "", "too much"},
        {R"(for i in range(4): z.writestr(f"{i}.png", bytes(16 * 2**20)))", "", "too much"},
        {R"(z.writestr("a.png", bytes(2**20)); z.filelist[0].file_size = 9)", "b[22:26] = 9,0,0,0",
         "damaged"},
        {"", "b = b[:-40]", "damaged"},
        {"", R"(b[b.find(b"PK\1\2") + 8] |= 1)", "encrypted"},
        {"", R"(b[14] ^= 1; b[b.find(b"PK\1\2") + 16] ^= 1)", "damaged"},
    };
    // Taken after both packs are written; each refusal must leave exactly this state.
    const auto untouched = documents();
    for (const auto& [before, after, reason] : kCases) {
        SCOPED_TRACE(std::string(before) + after);
        const auto imported = import(makeArchive("bad.olvexamp", before, after));
        ASSERT_FALSE(imported);
        EXPECT_NE(imported.error().find(reason), std::string::npos) << imported.error();
        EXPECT_TRUE(documents() == untouched);
    }
    // Opening a pipe for reading waits until somebody writes. The import must refuse it and not
    // hang.
    ASSERT_EQ(mkfifo((cachePath() / "pipe").c_str(), 0600), 0);
    EXPECT_FALSE(import(cachePath() / "pipe"));
    EXPECT_FALSE(import(makeArchive("a.olvexdistortion", R"(meta["version"] = "1.5"
meta["id"] = "00000000-0000-4000-8000-000000000001")"),
                        DistortionPacker));
}

TEST_F(PackerTest, onlyPlainNamesAreTakenAndMergedWithTheOldPack) {
    const fs::path pack = writePack(amps, "2.0", chain({}), twoKnobs());
    // The old pack has files the archive doesn't bring. They must survive the merge.
    writeText(pack / "background.png", "old");
    writeText(pack / "com.corvanta.olvexamp.user", "");
    writeText(pack / kFirstPanel, "oldest");
    // A leftover of an earlier import must not slip into this pack, and it has to be gone
    // afterwards.
    writeText(AmpPacker.importingFolder() / "left.json", "of another archive");
    const std::size_t count = documents().size();
    // None of the eight names in the loop may arrive: they have folders, double or leading dots, a
    // line break, capitals or no extension. The upper 16 bits of external_attr hold the Unix mode,
    // and 0o120777 marks a symbolic link. Of the two entries named icon.png, the first counts.
    ASSERT_TRUE(import(makeArchive("a.olvexamp", R"(
for n in "../up.json", "sub/a.json", "a\\b.json", "a..json", ".a.json", "a\n.json", "A.PNG", "tag":
    z.writestr(n, "1")
link = zipfile.ZipInfo("link.json")
link.external_attr = 0o120777 << 16
z.writestr(link, "/etc/passwd")
z.writestr("icon.png", "first")
z.writestr("icon.png", "second"))")));
    EXPECT_EQ(namesIn(pack), (Names{"background.png", "com.corvanta.olvexamp.user", "data.json",
                                    "icon.png", "meta.json", kFirstPanel, "template.json"}));
    EXPECT_EQ(*readWhole(pack / kFirstPanel, 99), "oldest");
    EXPECT_EQ(documents().size(), count);  // the icon came, the leftover went
    EXPECT_EQ(*readWhole(pack / "icon.png", 99), "first");
    EXPECT_EQ(amps.nameOf(kPackId), "Guest");

    const auto second = import(makeArchive("a.olvexamp"), AmpPacker, ReplaceOption::KeepBoth);
    EXPECT_NE(*second, kPackId);
    // The new id must stand in the meta data too, not just in the folder's name.
    EXPECT_EQ(OlvexAmpPack::metaIn(amps.folderOf(*second))["id"], *second);
}

TEST_F(PackerTest, everyPackHasANameOfItsOwnThatStays) {
    // The lambda hides the fixture's function of the same name, hence the full name inside.
    const auto import = [](const std::string& change, ReplaceOption option) {
        return *PackerTest::import(makeArchive("a.olvexamp", change), AmpPacker, option);
    };
    const std::string first = import("", ReplaceOption::Replace);
    const std::string copy = import("", ReplaceOption::KeepBoth);
    // The id starts with A in place of 6, so this is another pack that happens to have the same
    // name.
    const std::string strangers =
        import("meta['id'] = 'A' + meta['id'][1:]", ReplaceOption::Replace);
    EXPECT_EQ(amps.nameOf(first), "Guest");
    EXPECT_EQ(amps.nameOf(copy), "Guest 2");
    EXPECT_EQ(amps.nameOf(strangers), "Guest 3");
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(strangers));
    ASSERT_TRUE(model.rename("Guest"));
    // "Guest" and "Guest 2" are taken by other packs and "Guest 3" is its own, so the rename
    // succeeds and the name stays.
    EXPECT_EQ(model.ampName(), "Guest 3");
    EXPECT_EQ(amps.nameOf(*model.saveAs("Guest")), "Guest 4");

    // As earlier versions left them.
    for (const std::string& id : {first, copy}) writePack(amps, "2.0", chain({}), twoKnobs(), id);
    amps.prepareFolder();
    EXPECT_EQ(amps.nameOf(first), "Test");
    EXPECT_EQ(amps.nameOf(copy), "Test 2");
    ASSERT_TRUE(amps.remove(first));
    amps.prepareFolder();
    // The number stays although "Test" is free again; a name the player has seen doesn't change.
    EXPECT_EQ(amps.nameOf(copy), "Test 2");
}

TEST_F(PackerTest, aFullDiskLeavesTheOldPack) {
    const SmallDisk disk;
    if (!disk) GTEST_SKIP() << "mounting isn't allowed";
    // Only the packs lie on the small disk, while the archive is made outside it. The link can be
    // created because the fixture has removed the folder.
    fs::create_directory_symlink(disk.path, amps.folder());
    writePack(amps, "2.0", chain({}), twoKnobs());
    // Zeros shrink to almost nothing in the archive but need 99999 bytes once unpacked.
    EXPECT_FALSE(import(makeArchive("a.olvexamp", R"(z.writestr("z.png", bytes(99999)))")));
    EXPECT_EQ(amps.nameOf(kPackId), "Test");
    // Nothing half-written may stay beside the old pack.
    EXPECT_EQ(namesIn(disk.path), Names{kPackId});
}

TEST_F(PackerTest, aLongResponseIsPlayedInPart) {
    Json::Value cabinet = block("olvex.CabAMCombine", "[{'id': 0, 'value': []}]");
    const auto echoAt = [&](int tap) {
        // A single 1 among zeros delays the input by `tap` samples. All 9000 values are set on
        // each call, so no echo of the previous call remains.
        for (int i = 0; i < 9000; ++i) cabinet["params"][0]["value"][i] = i == tap ? 1 : 0;
        writePack(amps, "2.0", chain({cabinet}), twoKnobs());
        std::vector<float> input = testGuitar(44100.0f);
        input.resize(44100);
        return std::ranges::max(soundOf(kPackId, input));
    };
    // The first 8192 values are played: an echo at 8191 is heard and one at 8192 is practically
    // silent.
    EXPECT_LT(echoAt(8192), 0.01f * echoAt(8191));
}

TEST_F(PackerTest, aLongResponseIsStillThereAfterASave) {
    // The response has 1 + 99999 + 1 numbers. This data.json is written before the usual one, and
    // the first entry of a name counts.
    ASSERT_TRUE(import(makeArchive("a.olvexamp", R"(
items = data["sigPath"]["blocks"]["items"]
items[0].update(id="olvex.CabAMCombine", params=[dict(id=0, value=[-0.375] + [1 / 3] * 99999 + [0.5])])
z.writestr("data.json", json.dumps(data, separators=(",", ":"))))")));
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    ASSERT_TRUE(model.save());
    // The saved file must still be small enough to load, though thirds take many digits as text.
    EXPECT_TRUE(model.loadWithId(kPackId));
    // All 100001 numbers are expected back, far more than are played, so a save must not cut the
    // response to the part in use.
    EXPECT_EQ(python("import json\nd = json.load(open(\"" + amps.folderOf(kPackId).string() +
                     R"(/data.json"))
taps = d["sigPath"]["blocks"]["items"][0]["params"][0]["value"]
print(len(taps), taps[0], taps[-1]))"),
              "100001 -0.375 0.5\n");
}

TEST_F(PackerTest, anyNameBecomesOneThatCanBeSaved) {
    ASSERT_TRUE(import(
        makeArchive("a.olvexamp", R"(meta["displayName"] = "A/B" + chr(92) + "\u20ac" * 9999)")));
    AmpModel model;
    ASSERT_TRUE(model.loadWithId(kPackId));
    // The slash and the backslash become dashes, and the name ends after 200 characters: the four
    // of "A-B-" and 196 euro signs.
    EXPECT_EQ(model.ampName(), toUtf8(L"A-B-" + std::wstring(196, L'\u20AC')));
    EXPECT_EQ(amps.nameOf(kPackId), model.ampName());
    EXPECT_TRUE(model.save());
    // Its own name must be accepted for saving, or an imported pack could not be copied.
    EXPECT_TRUE(model.saveAs(model.ampName()));
}

TEST_F(PackerTest, aShareDictionaryMakesTheSamePedalAgain) {
    ASSERT_TRUE(import(makeArchive("a.olvexdistortion"), DistortionPacker));
    DistortionModel pedal, copy, quick, loose;
    ASSERT_TRUE(pedal.loadWithId(kPackId));
    pedal.setParameterAtIndex(1, 0.75f);
    // The turned knob must travel with the dictionary, so 0.75 is expected in the copy and not the
    // archive's 0.25.
    const Json::Value share = DistortionPacker.dataForShare(pedal);
    ASSERT_TRUE(copy.loadWithId(
        *pedal.saveWithData(share["distortionData"], share["metaData"], share["panelData"], "")));
    EXPECT_EQ(copy.ampName(), "Guest");
    EXPECT_EQ(copy.getParameterAtIndex(1), 0.75f);
    ASSERT_TRUE(quick.loadWithId(*pedal.saveQuickPreset()));
    EXPECT_EQ(quick.getParameterAtIndex(1), 0.75f);
    EXPECT_FALSE(quick.isCustom());
    // Loaded from the data alone, without a folder. The chain has just olvex.eq1; olvex.eq2 is
    // named by the panel but is no block of this pedal.
    ASSERT_TRUE(loose.loadWithDictionary(share["distortionData"]));
    EXPECT_TRUE(loose.hadBlockOriginally("olvex.eq1"));
    EXPECT_FALSE(loose.hadBlockOriginally("olvex.eq2"));
    // The knob stands at 0.75 by now. This gives the value the pack was loaded with.
    EXPECT_EQ(pedal.obtainParamsWithBlock("olvex.eq1")["params"][0]["value"], 0.25);

    pedal.setBypassSettings(json("{'olvex.eq1': {'bypass': true}}"));
    EXPECT_FALSE(pedal.sigPath().findBlock("olvex.eq1")->getBool("isActive"));
    // Empty settings end the bypass, so the block gets its former state back.
    pedal.setBypassSettings({});
    EXPECT_TRUE(pedal.sigPath().findBlock("olvex.eq1")->getBool("isActive"));
}

TEST_F(PackerTest, aPackIsFoundByItsKindAndItsId) {
    const OlvexAmpPack& delays = OlvexAmpPack::delays();
    DistortionModel pedal;
    EXPECT_EQ(pedal.loadWithId(kPackId).error(), "The pack does not exist");
    // The signal path has no blocks at all, and such a pack must still load and save.
    const fs::path pack = writePack(OlvexAmpPack::distortions(), "1.0",
                                    json("{'panelStyle': 'default', 'sigPath': {}}"), twoKnobs());
    ASSERT_TRUE(pedal.loadWithId(kPackId));
    fs::path saved;
    ASSERT_TRUE(pedal.saveWithCompletion([&](const fs::path& folder) { saved = folder; }));
    EXPECT_EQ(saved, pack);
    EXPECT_EQ(pedal.saveAs("a/b").error(), "a/b is Invalid Amp Name");

    // The pack is a distortion, yet `delays` finds its path, version and sort name by id. It still
    // doesn't count as a pack of that kind, as the line with hasFolder() shows.
    EXPECT_EQ(delays.metaJsonPathOf(kPackId), pack / "meta.json");
    EXPECT_EQ(delays.versionOf(kPackId), "1.0");
    EXPECT_FALSE(delays.hasFolder() || delays.hasFiles() || delays.isUserPack(kPackId));
    EXPECT_EQ(delays.sortNameOf(kPackId), "A.1");
    // The amps don't take the "A.1" of the pedal with this id but give a name of their own.
    EXPECT_EQ(amps.sortNameOf(kPackId), "VANTLE.000");
    EXPECT_EQ(amps.dataXmlPathOf("../x"), "");
}

TEST(PedalPanel, orderedKnobsTakeTheirPlacesAndTheOthersFillUp) {
    Json::Value panel = twoKnobs();
    Json::Value& items = panel["elements"]["items"];
    // Appends two copies of the first knob, so items 2 and 3 have the orders 4 and 1 while items 0
    // and 1 have none.
    for (const int order : {4, 1}) items.append(Json::Value(items[0]))["order"] = order;
    DistortionPanelModel model;
    ASSERT_TRUE(model.deserializeJson(panel));
    // Orders count from 1: item 3 takes the first place and item 2 the fourth. Items 0 and 1 fill
    // the places between in their own order.
    EXPECT_EQ(model.elementsInOrder(), (std::vector{3, 0, 1, 2}));
}
