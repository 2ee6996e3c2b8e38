/*
 * Builds audio graphs from XML and looks at the processors that come out. It happens in two steps:
 * graphFromXml() checks the elements and makes the graph, and createAndSetupAudioProcessor() on
 * its root then makes the processors, which can be found by id only afterwards. Each element's
 * name is looked up in the table audioElements(), so a test can bring a factory of its own.
 */
#include "audio/render/AudioGraph.h"

#include <gtest/gtest.h>

#include "audio/render/audioElements.h"
#include "buildPaths.h"
#include "engine/chain/SoundFlowModel.h"
#include "engine/graph/CMonoToMultiAudioProcessorAdapter.h"
#include "engine/graph/ExclusiveAudioProcessorGroup.h"

namespace {

// Gives nullptr both for text that isn't XML and for elements that the graph refuses, so a test
// can't tell the two apart.
std::unique_ptr<AudioGraph> build(const std::string& text) {
    const auto document = XmlDocument::parse(text);
    if (!document) return nullptr;
    auto graph = AudioGraph::graphFromXml(document->root());
    if (!graph) return nullptr;
    (*graph)->root().createAndSetupAudioProcessor();
    return std::move(*graph);
}

TEST(AudioGraph, readsTheOneThatShips) {
    auto graph = AudioGraph::graphFromXmlDocPath(VOXARI_SOURCE_DIR "/resources/AudioGraph.xml");
    ASSERT_TRUE(graph) << graph.error();
    EXPECT_EQ((*graph)->audioProcessorOfId("soundFlow"), nullptr);  // not created yet
    (*graph)->root().createAndSetupAudioProcessor();
    EXPECT_TRUE(dynamic_cast<SoundFlowModel*>((*graph)->audioProcessorOfId("soundFlow")));
    EXPECT_EQ((*graph)->audioProcessorOfId("tuner"), nullptr);  // nobody brought one
}

TEST(AudioGraph, elementsJoinByTheirFactory) {
    const ProcessorFactory before = audioElements()["AGTuner"];
    audioElements()["AGTuner"] = audioElements()["AGBassBoost"];
    const auto graph = build(
        "<AGMonoToMultiAdapter disabled='1'>"
        "<AGTuner id='tuner' disabled='1'/></AGMonoToMultiAdapter>");
    // The table is shared by the whole process, so it is put back before the first check that
    // could leave the test early.
    audioElements()["AGTuner"] = before;
    ASSERT_TRUE(graph && graph->audioProcessorOfId("tuner"));
    EXPECT_FALSE(graph->audioProcessorOfId("tuner")->active);
}

TEST(AudioGraph, disabledIsAnyTextThatMeansYes) {
    // Leading blanks, a plus sign and zeros are passed over, so " +07" counts as yes because of
    // its 7, while "0" and "on" do not.
    const std::pair<const char*, bool> kCases[] = {
        {"YES", true}, {"true", true}, {"1", true}, {" +07", true},
        {"no", false}, {"0", false},   {"", false}, {"on", false},
    };
    for (const auto& [text, disabled] : kCases) {
        const auto graph = build("<AGBassBoost disabled='" + std::string(text) + "'/>");
        EXPECT_EQ(graph->root().processor().active, !disabled) << text;
    }
}

TEST(AudioGraph, theLastActiveChildRunsInAnExclusiveGroup) {
    const auto graph = build(R"(<AGExclusive autoChooseAnotherWhenActiveOneBecomeInactive="YES">
        <AGBassBoost id="a"/> <AGOutputStage id="same"/> <AGBassBoost id="same"/>
        <AGBassBoost id="d" disabled="YES"/></AGExclusive>)");
    auto* last = graph->audioProcessorOfId("same");
    EXPECT_EQ(last->GetName(), "BassBoost");  // the later one has the id
    EXPECT_TRUE(last->active);
    EXPECT_FALSE(graph->audioProcessorOfId("a")->active);
    // The group then has to choose another child, and takes "d" even though it was disabled in the
    // text.
    last->Deactivate();
    EXPECT_TRUE(graph->audioProcessorOfId("d")->active);
}

TEST(AudioGraph, refusesWhatCantBeBuilt) {
    // Among these are an unknown element inside a known one, an adapter with no child or with two
    // instead of exactly one, a tuner that has a child, and a tag that is never closed.
    for (const char* text :
         {"<AGItem/>", "<AGGroup/>", "<AGSerial><AGNothing/></AGSerial>", "<AGMonoToMultiAdapter/>",
          "<AGMonoToMultiAdapter><AGTuner/><AGTuner/></AGMonoToMultiAdapter>",
          "<AGTuner><AGTuner/></AGTuner>", "<AGSerial>"}) {
        EXPECT_EQ(build(text), nullptr) << text;
    }
    EXPECT_FALSE(AudioGraph::graphFromXmlDocPath("/nowhere.xml"));
}

}  // namespace
