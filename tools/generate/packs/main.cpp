// Writes the amps and pedals that the program ships, and tells how loud each of them is.

#include <algorithm>
#include <cstdio>

#include "core/threads/FlushDenormals.h"
#include "designs.h"
#include "measure/FxPlayer.h"
#include "measure/arguments.h"
#include "measure/guitar.h"
#include "measure/loudness.h"
#include "packs/documents/AmpModel.h"
#include "packs/documents/DistortionModel.h"
#include "packs/sound/ModelFx.h"
#include "packs/storage/PackWriter.h"

namespace {

using Model = std::shared_ptr<OlvexBaseModel>;

// Finds the first row with exactly this label and gives its index, since blocks take their
// parameters by number. fail() must not return: the callers use the index as that of a real row.
int parameterOf(BlockModel& block, const std::string& label, const Arguments& arguments) {
    const auto rows = block.core().GetEffect()->parameterRows();
    const auto found = std::ranges::find(rows, label, &ParamRow::label);
    if (found == rows.end()) arguments.fail(block.id() + " has no " + label);
    return static_cast<int>(found - rows.begin());
}

// Sets the listed parameters of a new block, appends it to the signal path and adds a knob to the
// panel for each control. Path and panel thus keep the order in which the design lists them.
void addBlock(OlvexBaseModel& model, const DesignedBlock& design, OlvexType type,
              const Arguments& arguments) {
    const auto block = BlockModel::createBlockWithId(design.id, type);
    if (!block) arguments.fail("there is no block " + design.id);
    for (const auto& [label, value] : design.settings) {
        block->setParamValueTo(value, parameterOf(*block, label, arguments));
    }
    block->set("name", "Untitled");
    block->set("isActive", design.isOn);
    model.sigPath().blocks().add(block);
    for (const std::string& label : design.controls) {
        const auto control = std::make_shared<ControlModel>();
        control->set("type", "knob");
        // The index is stored as text: a label in the third row becomes "2".
        control->set("paramID", std::to_string(parameterOf(*block, label, arguments)));
        Json::Value ids = design.id;
        // A pedal's knob names its block in an array, such as ["olvex.bdeq1"], where an amp's knob
        // holds the plain string "olvex.tonestack".
        if (type == OlvexType::Distortion) (ids = Json::arrayValue).append(design.id);
        control->set("indexID", ids);
        model.controlPanel().elements().add(control);
    }
}

Model build(const Design& design, const Arguments& arguments) {
    Model model;
    if (design.type == OlvexType::Amp) {
        model = std::make_shared<AmpModel>();
    } else {
        model = std::make_shared<DistortionModel>();
    }
    for (const DesignedBlock& block : design.blocks) {
        addBlock(*model, block, design.type, arguments);
    }
    // Comes after the loop, which is what puts the blocks and knobs into the model.
    model->controlPanel().set("showsKnobs", model->numberOfParameters());
    return model;
}

// Writes the three documents of a pack between begin() and finish(). The first step that fails
// hands its error back at once, so finish() is reached only when all steps before it succeeded.
Result<void> write(const Design& design, const OlvexBaseModel& model,
                   const std::filesystem::path& resources) {
    const bool isAmp = design.type == OlvexType::Amp;
    Json::Value meta;
    meta["id"] = design.id;
    meta["displayName"] = design.name;
    meta["description"] = "description for " + design.name;
    meta["kind"] = design.listing.kind;
    meta["figure"] = design.listing.figure;
    // For an amp this is its group plus 90; pedals leave it at 0.
    meta["StoreSortKey"] = design.listing.storeSortKey;
    meta["version"] = isAmp ? "2.0" : "1.0";
    PackWriter pack(
        resources /
        (isAmp ? "OlvexAmp/DefaultOlvexAmp" : "OlvexDistortion/DefaultOlvexDistortion") /
        design.id);
    if (auto begun = pack.begin({}); !begun) return begun;
    for (const auto& [name, document] :
         {std::pair{"meta.json", meta}, std::pair{"data.json", model.serializeToJson()},
          std::pair{"template.json", model.controlPanel().serializeToJson()}}) {
        if (auto written = pack.write(name, document); !written) return written;
    }
    if (isAmp) {
        if (auto tagged = pack.tag("com.corvanta.olvexamp.preinstalled"); !tagged) return tagged;
    }
    return pack.finish();
}

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, "voxari-packs RESOURCES");
    const std::string resources = arguments.next("the folder of the resources");
    arguments.end();
    const std::vector<float> guitar = testGuitar(44100.0f);
    // Stays in scope to the end of main(), around the playing of every design.
    const FlushDenormals flushed;
    for (const Design& design : designs()) {
        const Model model = build(design, arguments);
        if (const auto written = write(design, *model, resources); !written) {
            arguments.fail(written.error());
        }
        // Plays the same model that was just written, so the printed loudness belongs to the pack
        // on the disk.
        FxPlayer player(std::make_unique<ModelFx>(model));
        player.settle();
        const std::vector<float> sound = player.play({guitar}, 64)[0];
        std::printf("%s\t%.1f dB\n", design.name.c_str(), loudnessDb(sound));
    }
}
