/*
 * Loads presets from XML into a signal path and writes them back, with small test effects whose
 * descriptors come from a local provider. Most tests build a text with entry and preset, load it
 * and compare chain(), which shows names, switches, values and the selected effect in one string.
 * Others compare the effect pointers, to see which effects were kept instead of made anew. The
 * last test leaves the provider aside and takes every effect of the registry through a save and a
 * load.
 */
#include "engine/presets/SigPathPresetHelper.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "buildPaths.h"
#include "core/files/files.h"
#include "core/text/formatWide.h"
#include "effects/registry.h"
#include "engine/EngineFx.h"
#include "engine/chain/SoundFlowModel.h"
#include "support/TempHome.h"
#include "support/shell.h"

namespace {

/// A user-built amp: one effect for all its life.
class AmpPack : public TestDescriptor<GainFx> {
public:
    AmpPack() : TestDescriptor(L"my amp", L"Amp") {}
    // Hands out the same member at each call, so whoever gets it must not delete it, and two
    // places in a chain can't both have one of their own.
    CFx* CreateFx() override { return &m_fx; }
    // This is the text a preset names as descriptor; the id of the pack itself goes into ampId, as
    // in kPack.
    std::wstring GetTypeName() override { return L"OlvexAmp"; }

private:
    CFx m_fx{this, std::make_unique<DSPLib::MultiChannelFx>(make<GainFx>)};
};

class Provider : public IFxDescriptorProvider {
public:
    IFxDescriptor* FindDescriptor(const std::string& id) override {
        for (IFxDescriptor* one : all) {
            // Compares whole ids, case included, and gives null for one it doesn't know.
            if (toUtf8(one->GetId()) == id) return one;
        }
        return nullptr;
    }

private:
    TestDescriptor<GainFx> drive{L"Drive"}, fuzz{L"Fuzz"}, plexi{L"Plexi", L"Amp"};
    TestDescriptor<CrossFx> echo{L"Echo", L"DLY"}, hall{L"Hall", L"RVB"};
    AmpPack pack;
    const std::vector<IFxDescriptor*> all{&drive, &fuzz, &plexi, &echo, &hall, &pack};
};

// Without a parameter this still writes an empty Parameter element. That one counts as index 0
// with value 0, so an entry("Plexi") shows up as "Plexi+ 0 0.5" and not with the default of 1.
std::string entry(const std::string& descriptor, const std::string& parameter = "") {
    return "<Fx active='YES' descriptor='" + descriptor + "'><Parameters><Parameter " + parameter +
           "/></Parameters></Fx>";
}
std::string preset(const std::string& entries) {
    return "<VoxariPreset name='x'><Fxs>" + entries + "</Fxs></VoxariPreset>";
}
// Has no active attribute, so the amp is loaded switched off.
const std::string kPack = "<Fx descriptor='OlvexAmp' ampId='my amp'/>";

class SigPathPresetHelperTest : public testing::Test {
protected:
    /// Effects with their switches and values, the selected one in brackets.
    std::string chain() {
        std::string all;
        for (CFx& fx : path.Fxs()) {
            std::string one = fx.GetName() + (fx.active ? "+" : "-");
            for (int p = 0; p < fx.GetParameterCount(); ++p) {
                one += toUtf8(formatWide(L" %g", static_cast<double>(fx.GetParameter(p))));
            }
            all += &fx == path.SelectedFx() ? "[" + one + "]" : "(" + one + ")";
        }
        return all;
    }
    std::string save() {
        XmlDocument document("VoxariPreset");
        document.root().set("name", "Über <Gain>");
        helper.WritePreset(document.root());
        return document.text();
    }

    Provider provider;  // outlives the effects
    SigPath path;
    SigPathPresetHelper helper{&provider, &path};
};

}  // namespace

TEST_F(SigPathPresetHelperTest, anotherProgramReadsWhatIsSavedAndTheChainComesBack) {
    ASSERT_TRUE(helper.LoadPresetFromText(preset(entry("Drive", "index='0' value='0.25'") + kPack +
                                                 entry("Echo", "index='1' value='-12'"))));
    // Picks the third effect by hand, so that the selection has to come back from the file too.
    path.SetSelectedFx(path.Fxs().At(2), 0);
    const std::string before = chain();
    EXPECT_EQ(before, "(Drive+ 0.25 0.5)(my amp- 1 0.5)[Echo+ 1 -12]");

    const std::string written = tempHome.path / "written", copied = tempHome.path / "copied";
    ASSERT_TRUE(writeWhole(written, save()));
    // The script gets both paths, and the test goes on with the second one only. What is loaded
    // below has thus passed through another XML library.
    ASSERT_EQ(runShell("/usr/bin/python3 " + quoted(VOXARI_SOURCE_DIR) +
                       "/tests/engine/check_preset.py " + quoted(written) + " " + quoted(copied))
                  .status,
              0);
    const std::vector effects = path.Fxs().items();
    ASSERT_TRUE(helper.LoadPresetFile(copied));
    EXPECT_EQ(chain(), before);
    EXPECT_EQ(path.Fxs().items(), effects) << "the same chain needs no new effects";
    // With the chain empty there is nothing to take over, so this time the file alone has to bring
    // back the values.
    path.Clear();
    ASSERT_TRUE(helper.LoadPresetFile(copied));
    EXPECT_EQ(chain(), before);
    EXPECT_TRUE(helper.PresetContainsOlvexAmp(copied, "my amp"));
    // Drive is in the preset, but not as an amp pack.
    EXPECT_FALSE(helper.PresetContainsOlvexAmp(copied, "Drive"));
}

TEST_F(SigPathPresetHelperTest, entriesTakeOverThePlacesOfTheirCategory) {
    helper.LoadPresetFromText(preset(entry("Echo") + entry("Drive") + entry("Hall")));
    const std::vector before = path.Fxs().items();
    const auto names = [&](const std::string& entries) {
        EXPECT_TRUE(helper.LoadPresetFromText(preset(entries)));
        std::string all;
        for (auto* fx : path.Fxs().items()) all += fx->GetName() + " ";
        return all;
    };
    // The drive moves to the front, the echo makes room for it, the hall is gone.
    EXPECT_EQ(names(entry("Drive") + entry("Echo")), "Drive Echo ");
    // The same two objects in a new order: entry by entry, an effect of the wanted kind is taken
    // over from the old chain.
    EXPECT_EQ(path.Fxs().items(), std::vector({before[1], before[0]}));
    // The fuzz comes in for the drive, the unknown entry is skipped, and the echo is still the
    // first one made.
    EXPECT_EQ(names(entry("Fuzz") + entry("Unknown") + entry("Echo")), "Fuzz Echo ");
    EXPECT_EQ(path.Fxs().At(1), before[0]);
    // An amp pack stands in the chain once, whoever asks for it, and outlives its places.
    EXPECT_EQ(names(entry("Plexi") + kPack + kPack), "Plexi my amp ");
    EXPECT_EQ(names(kPack + entry("Plexi")), "my amp Plexi ");
    EXPECT_EQ(names(entry("Plexi")), "Plexi ");
    EXPECT_EQ(names(entry("Drive") + kPack), "Drive my amp ");
    EXPECT_EQ(path.SelectedFx(), path.Fxs().At(1)) << "the amp is selected by default";
    EXPECT_EQ(names(""), "");
}

TEST_F(SigPathPresetHelperTest, whatPlaysIsLeftAloneUntilThePresetIsApplied) {
    const std::string turned =
        "<Fx descriptor='OlvexAmp' ampId='my amp'><Parameters>"
        "<Parameter index='0' value='0.25'/></Parameters></Fx>";
    helper.LoadPresetFromText(preset(kPack));
    // The pack is one object for both chains, the playing one and the prepared one. Its new value
    // therefore has to wait for ApplyPreset, or it would be heard at once.
    auto ready = helper.PreparePreset(*XmlDocument::parse(preset(entry("Plexi") + turned)));
    EXPECT_EQ(chain(), "[my amp- 1 0.5]");
    helper.ApplyPreset(std::move(*ready));
    EXPECT_EQ(chain(), "(Plexi+ 0 0.5)[my amp- 0.25 0.5]");
}

TEST_F(SigPathPresetHelperTest, whatIsNoPresetLeavesTheChainAlone) {
    helper.LoadPresetFromText(preset(entry("Drive", "index='0' value='0.25'")));
    const std::string before = chain();
    const std::string whole = save();
    std::string crowd;
    for (int i = 0; i < 1000; ++i) crowd += entry("Hall");
    // In turn: no text, a preset cut in half, another root element, something left over after the
    // end, and a thousand effects. Each goes in as text and as a file and must fail before the
    // chain is touched.
    for (const std::string& text :
         {std::string(), whole.substr(0, whole.size() / 2), "<Other>" + entry("Hall") + "</Other>",
          preset(entry("Hall")) + "<", preset(crowd)}) {
        EXPECT_FALSE(helper.LoadPresetFromText(text)) << text.substr(0, 80);
        ASSERT_TRUE(writeWhole(tempHome.path / "broken", text));
        EXPECT_FALSE(helper.LoadPresetFile(tempHome.path / "broken"));
        EXPECT_EQ(chain(), before);
    }
    EXPECT_FALSE(helper.LoadPresetFile(tempHome.path / "missing"));
}

TEST_F(SigPathPresetHelperTest, entriesAndValuesBeginAtTheFirstOfTheirName) {
    // Hall comes before the first Fx and is skipped, but from there on an element of another name
    // counts too, so Pedal loads a hall. Parameters work alike: Note is skipped, index 1 gets
    // 0.25, and Other, which has no index, sets parameter 0 to 0.75.
    EXPECT_TRUE(helper.LoadPresetFromText(
        preset("<Hall/><Fx descriptor='Drive'><Parameters><Note value='7'/>"
               "<Parameter index='1' value='0.25'/><Other value='0.75'/></Parameters></Fx>"
               "<Pedal descriptor='Hall'/>")));
    EXPECT_EQ(chain(), "[Drive- 0.75 0.25](Hall- 1 0.5)");
}

TEST_F(SigPathPresetHelperTest, hostileValuesDoNoHarm) {
    // What is not finite as a float becomes 0, so 1e300 does while 1e30 stays. Values aren't
    // limited to a range, and text after a number is ignored. A missing value or index counts as
    // 0. An index that no parameter has changes nothing, which leaves the default 1; 2147483648 is
    // one more than a 32-bit int can hold.
    const std::pair<const char*, const char*> kCases[] = {
        {"index='0' value='nan'", "0 0.5"},
        {"index='0' value='-inf'", "0 0.5"},
        {"index='0' value='1e300'", "0 0.5"},
        {"index='0' value='1e30'", "1e+30 0.5"},
        {"index='0' value='-5'", "-5 0.5"},
        {"index='0' value='0.5x'", "0.5 0.5"},
        {"index='0'", "0 0.5"},
        {"value='0.75'", "0.75 0.5"},
        {"index='-1' value='7'", "1 0.5"},
        {"index='2147483648' value='7'", "1 0.5"},
        {"index='99999999999' value='7'", "1 0.5"},
    };
    for (const auto& [parameter, expected] : kCases) {
        // Without this the drive of the case before would be taken over, along with its values.
        path.Clear();
        ASSERT_TRUE(helper.LoadPresetFromText(preset(entry("Drive", parameter))));
        EXPECT_EQ(chain(), std::string("[Drive+ ") + expected + "]") << parameter;
    }
}

TEST(Presets, bringBackEveryValueOfEveryEffect) {
    SoundFlowModel model;
    SigPathPresetHelper helper(&model.Manager(), &model);
    std::minstd_rand random;
    testing::internal::CaptureStdout();
    for (const std::string& key : listEffectKeys()) {
        SCOPED_TRACE(key);
        model.Fxs().Insert(0, model.Manager().FindDescriptor(key)->CreateFx());
        CFx& fx = *model.Fxs().At(0);
        for (int i = 0; i < fx.GetParameterCount(); ++i) {
            fx.SetParameter(i, static_cast<float>(random() % 1001) / 1000.0f);
        }
        std::vector<float> values;
        // Read back and not remembered from the draw, so that what the effect made of a value is
        // what has to return.
        for (int i = 0; i < fx.GetParameterCount(); ++i) values.push_back(fx.GetParameter(i));
        XmlDocument document("VoxariPreset");
        helper.WritePreset(document.root());
        // Destroys the effect, so fx must not be used from here on. The loaded values have to
        // arrive in a new one.
        model.Clear();
        ASSERT_TRUE(helper.LoadPreset(document));
        for (int i = 0; i < model.Fxs().At(0)->GetParameterCount(); ++i) {
            EXPECT_NEAR(model.Fxs().At(0)->GetParameter(i), values[i], 1e-6f) << "parameter " << i;
        }
        model.Clear();
    }
    testing::internal::GetCapturedStdout();
}
