/*
 * Posts LoadPreset notifications and watches the first effect of the chain and the presetFailed
 * signal. A path wins over a text given with it, and a request that fails leaves the chain as it
 * was. The cases share one model, so each row's expected effect also rests on the rows before it.
 */
#include "app/chain/presetRequests.h"

#include <gtest/gtest.h>

#include <QSignalSpy>

#include "app/presets/PresetController.h"
#include "core/events/notifications.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/TempHome.h"

TEST(presetRequests, filesGoBeforeTextsAndFailuresAreTold) {
    SoundFlowModel model;
    SoundFlowController chain(model);
    const Registration following = followPresetRequests(chain);
    const PresetController presets(chain);
    const CurrentPreset& shown = presets.current;
    const QSignalSpy failures(&chain, &SoundFlowController::presetFailed);

    // Both calls save to the same file, so the text of the first has to be read back before the
    // second save overwrites it. Afterwards the text holds the amp and the file the gate, which
    // shows which of them was loaded.
    const auto preset = [&](const char* effect, const char* name) {
        model.Clear();
        model.Fxs().Insert(0, model.Manager().FindDescriptor(effect)->CreateFx());
        const std::filesystem::path file = docPath() / "asked.VoxariPreset";
        EXPECT_TRUE(chain.savePreset(file, name, "", ""));
        return *readWhole(file, 100000);
    };
    const std::string text = preset("Plexi", "From a text");
    preset("Noisegate", "From a file");

    const std::string file = docPath() / "asked.VoxariPreset";
    const std::tuple<std::string, std::string, const char*, int> kCases[] = {
        // path, text, first effect afterwards, failures so far
        {"", text, "Plexi", 0},          {file, text, "Noisegate", 0},
        {"", "<broken", "Noisegate", 1}, {"/gone", "", "Noisegate", 2},
        {"", "", "Noisegate", 2},
    };
    // An empty string leaves its key out altogether, so the last row posts neither and adds no
    // failure: the count stays at 2.
    for (const auto& [path, data, effect, failed] : kCases) {
        Json::Value info(Json::objectValue);
        if (!path.empty()) info["presetPath"] = path;
        if (!data.empty()) info["presetData"] = data;
        postNotification({"LoadPreset", "", info});
        EXPECT_EQ(model.Fxs().At(0)->GetName(), effect) << path << data;
        EXPECT_EQ(failures.count(), failed);
    }
    EXPECT_EQ(shown.property("name"), "From a file");
    EXPECT_EQ(shown.property("slot"), "");

    Json::Value unknown;
    unknown["presetData"] =
        R"(<VoxariPreset name="From 2040"><Fxs><Fx descriptor="Future"/></Fxs></VoxariPreset>)";
    // The preset is well formed but its only effect is unknown, and the failure carries the name
    // from the text.
    postNotification({"LoadPreset", "", unknown});
    EXPECT_EQ(failures.last().first(), "From 2040");
}
