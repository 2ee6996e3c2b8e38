/*
 * Runs serial, parallel and exclusive groups with small child nodes and checks the sound, the
 * messages to observers and which child is on. Node makes each child's part visible as a factor in
 * the output, and Spy puts all messages into one string so that their order counts too. The groups
 * are given plain pointers to nodes which the tests own. In the exclusive group, activity
 * listeners tie the switches of the children together.
 */
#include "engine/graph/AudioProcessorGroup.h"

#include <gtest/gtest.h>

#include <sstream>

#include "EngineFx.h"
#include "engine/graph/ExclusiveAudioProcessorGroup.h"

using namespace qk::audioprocessor;

namespace {

/// Writes its input times `gain`, plus the side chain; or nothing at all.
class Node : public AudioProcessor {
public:
    explicit Node(std::string name, float gain = 0.0f) : m_name(std::move(name)), m_gain(gain) {}
    int Process(const ProcessBuffers& buffers) noexcept override {
        // 0 reports that nothing was written, and the outputs stay untouched. It is also the
        // default gain, for tests in which only the name matters.
        if (m_gain == 0.0f) return 0;
        for (int32_t c = 0; c < buffers.channels; ++c) {
            AutoBuffer& out = buffers.outputs[c];
            // The copy comes first because the loop takes its length from `out`, which Player
            // empties before each run.
            copyBuffer(buffers.inputs[c], out);
            for (int32_t i = 0; i < out.size; ++i) {
                out.buffer()[i] *= m_gain;
                if (buffers.sideChainInputs) {
                    out.buffer()[i] += buffers.sideChainInputs[c].buffer()[i];
                }
            }
        }
        return 1;
    }
    std::string GetName() override { return m_name; }
    void SetFormat(const SystemParam&, uint32_t mask) override { masks.push_back(mask); }
    std::vector<uint32_t> masks;

private:
    std::string m_name;
    float m_gain;
};

struct Spy : IVectorObserver<AudioProcessor*> {
    void OnItemWillInsert(int i, AudioProcessor* p) override { log << "will" << i << p->GetName(); }
    void OnItemInserted(int i, AudioProcessor* p) override { log << " in" << i << p->GetName(); }
    void OnItemReplaced(int i, AudioProcessor* p) override { log << " re" << i << p->GetName(); }
    void OnItemRemoved(int i, AudioProcessor* p) override { log << " out" << i << p->GetName(); }
    void OnItemsExchanged(int i, int j) override { log << " swap" << i << j; }
    std::ostringstream log;
};

}  // namespace

TEST(AudioProcessorGroup, runsChildrenByItsRule) {
    // Gains of the children, 0 for one that writes nothing; input 1 on the left, 10 on the right.
    // In series each child also adds the input of the group.
    const struct {
        std::vector<float> gains;
        float serial, parallel;
    } kCases[] = {
        {{}, 1.0f, 1.0f},     {{0, 0}, 1.0f, 1.0f},          {{0, 3, 0}, 4.0f, 3.0f},
        {{3, 2}, 9.0f, 5.0f}, {{3, 0, 2, 0.5f}, 5.5f, 5.5f},
    };
    // For {3, 2} the series gives 1 * 3 + 1 = 4, then 4 * 2 + 1 = 9; the other order would give
    // 10. In parallel it is 3 + 2 = 5. A sum of 1 means that no child wrote and Player returned
    // the input.
    for (const auto& [gains, serialSum, parallelSum] : kCases) {
        SCOPED_TRACE(testing::Message() << gains.size() << " children");
        // Pointers, so that the nodes stay in place while the vector grows. Declared before the
        // groups, they also outlive them.
        std::vector<std::unique_ptr<Node>> nodes;
        SerialAudioProcessorGroup serial;
        ParallelAudioProcessorGroup parallel;
        for (const float gain : gains) {
            nodes.push_back(std::make_unique<Node>("N", gain));
            serial.Insert(0, nodes.back().get());
            parallel.Insert(0, nodes.back().get());
        }
        // Inserting at 0 has reversed the children; exchanging from both ends restores the order
        // of the table. The parallel group stays reversed, as a sum doesn't depend on it.
        for (std::size_t i = 0; i < gains.size() / 2; ++i) {
            serial.Exchange(static_cast<int>(i), static_cast<int>(gains.size() - 1 - i));
        }
        Player player;
        player.play(serial, {{1}, {10}});
        EXPECT_FALSE(player.wrote) << "it isn't active";
        serial.Activate();
        parallel.Activate();
        EXPECT_EQ(player.play(serial, {{1, 1}, {10, 10}})[1], std::vector(2, 10 * serialSum));
        EXPECT_EQ(player.wrote, serialSum != 1.0f);
        EXPECT_EQ(player.play(parallel, {{1, 1}, {10, 10}})[0], std::vector(2, parallelSum));
        EXPECT_EQ(player.wrote, parallelSum != 1.0f);
    }
}

TEST(AudioProcessorGroup, tellsObserversAndGivesNewChildrenItsFormat) {
    Spy spy;  // is told when the group dies
    SerialAudioProcessorGroup group;
    Node a("A"), b("B"), c("C");
    group.addObserver(&spy);
    group.format.tempo = 99.0f;
    testing::internal::CaptureStdout();
    group.Insert(0, &a);
    const std::string printed = testing::internal::GetCapturedStdout();
    EXPECT_EQ(printed, "ADD A\n\n        (-)Serial group \n          (-)A \nA ADDED\n");
    group.Insert(1, &b);
    // Exchanging a child with itself must not be reported: the log has no "swap11".
    group.Exchange(1, 1);
    group.Exchange(0, 1);
    group.Replace(0, &c, false);
    group.Remove(1);
    EXPECT_EQ(spy.log.str(), "will0A in0Awill1B in1B swap01 re0C out1A");
    EXPECT_EQ(c.format.tempo, 99.0f);
    // Replace gave C the format of the group once, with everything marked as changed. Node only
    // notes the mask, so an override of SetFormat needn't store the format for `format` to be
    // filled.
    EXPECT_EQ(c.masks, (std::vector<uint32_t>{kAllChanged}));
    SystemParam faster;
    faster.tempo = 180.0f;
    group.PushFormat(faster, kTempoChanged);
    EXPECT_EQ(c.format, faster);
    EXPECT_EQ(c.masks.back(), kTempoChanged);
}

TEST(AudioProcessor, callsListenersInOrder) {
    Node node("N");
    std::string heard;
    // Only the addresses serve, as keys. Listeners run by the address of their owner, then in the
    // order they were added: 'a' comes first though it was added second.
    int owners[2];
    node.AddActiveStatusListener([&] { heard += 'b'; }, &owners[1]);
    node.AddActiveStatusListener([&] { heard += 'a'; }, &owners[0]);
    node.AddActiveStatusListener([&] { heard += 'c'; }, &owners[1]);
    node.Activate();
    // Listeners are called again even though the node is already active.
    node.Activate();
    EXPECT_EQ(heard, "abcabc");
    EXPECT_TRUE(node.RemoveActiveStatusListeners(&owners[1]));
    EXPECT_FALSE(node.RemoveActiveStatusListeners(&owners[1]));
    node.Deactivate();
    EXPECT_EQ(heard, "abcabca");
}

// Steps: +A switches A on, -A off, iA inserts it at the end, rA removes it, AB puts B in A's place.
TEST(ExclusiveAudioProcessorGroup, keepsOneChildOn) {
    // Being on and being selected are separate. In "iA iB iC +C -C" C stays selected while off,
    // unless another is to be chosen, and then B comes on. In "iA iB +B BC" B is replaced by C: B
    // stays on outside the group, C is off and nothing is selected. A node that is already on when
    // it enters, as in "iA iB +B +C AC", takes over and switches B off.
    const struct {
        bool chooseAnother;
        const char* steps;
        const char* on;        // of all four nodes
        const char* selected;  // "-": none
    } kCases[] = {
        {false, "iA iB iC", "", "-"},         {false, "+A iA +B iB iC", "B", "B"},
        {false, "iA iB iC +C +A", "A", "A"},  {false, "iA iB iC +C -C", "", "C"},
        {true, "iA iB iC +C -C", "B", "B"},   {true, "iA iB iC +B -A", "B", "B"},
        {true, "iA +A -A", "", "A"},          {true, "iA iB +B -B -A", "B", "B"},
        {false, "iA iB +B rB +A", "AB", "A"},  // B left while it was on
        {false, "iA iB +B BC", "B", "-"},     {false, "iA iB +B +C BC", "BC", "C"},
        {false, "iA iB +B +C AC", "C", "C"},  {false, "iA iB +B +C AC +B", "B", "B"},
    };
    for (const auto& [chooseAnother, steps, on, selected] : kCases) {
        SCOPED_TRACE(steps);
        Node nodes[] = {Node("A"), Node("B"), Node("C"), Node("D")};
        ExclusiveAudioProcessorGroup group;
        group.autoChooseAnotherWhenActiveOneBecomeInactive = chooseAnother;
        const auto place = [&](AudioProcessor& node) {
            return static_cast<int>(std::ranges::find(group.items(), &node) -
                                    group.items().begin());
        };
        std::istringstream all(steps);
        for (std::string step; all >> step;) {
            // The second letter is the node acted on; in a step such as "BC" it is the newcomer,
            // and the first names the child to be replaced. Commands are signs or small letters,
            // so they can't be mistaken for nodes.
            Node& node = nodes[step[1] - 'A'];
            switch (step[0]) {
                case '+': node.Activate(); break;
                case '-': node.Deactivate(); break;
                case 'i': group.Insert(static_cast<int>(group.items().size()), &node); break;
                case 'r': group.Remove(place(node)); break;
                default: group.Replace(place(nodes[step[0] - 'A']), &node, true);
            }
        }
        std::string active;
        for (Node& node : nodes) active += node.active ? node.GetName() : "";
        EXPECT_EQ(active, on);
        EXPECT_EQ(group.selected() ? group.selected()->GetName() : "-", selected);
        // The nodes outlive the group, so whatever is registered under its address is taken off
        // them while it still exists.
        for (Node& node : nodes) node.RemoveActiveStatusListeners(&group);
    }
}
