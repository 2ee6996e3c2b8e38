/*
 * Runs an audio graph without a sound device, from a WAV file or silence into another WAV file.
 * The constructor reads the options, then sets up the output and builds the graph; play() takes
 * timed steps and renders block after block until each is due. The frames gathered in m_out serve
 * as the clock: their number is the place to read from in the input and the time the graph is
 * told.
 */
#include "treerun/TreeRun.h"

#include <unistd.h>

#include <cmath>

#include "audio/render/audioElements.h"
#include "core/files/folders.h"
#include "core/threads/FlushDenormals.h"
#include "dsp/sampleRate.h"

namespace {

constexpr int kShortestBlock = 32;
constexpr int kLongestBlock = 256;

/// Stands for the chain: what comes in is what it gives.
class Wire : public qk::audioprocessor::AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override {
        for (int32_t c = 0; c < buffers.channels; ++c) {
            copyBuffer(buffers.inputs[c], buffers.outputs[c]);
        }
        return 1;
    }
    std::string GetName() override { return "Wire"; }
};

}  // namespace

TreeRun::TreeRun(Arguments& arguments) : m_arguments(arguments) {
    readOptions();
    // Needs the options, which set the rate; the two channels start empty.
    m_out = {rateHz(), {{}, {}}};
    // The copy has to be made before stdout is sent to /dev/null. From then on only what goes
    // through m_lines reaches the caller, and anything else printed to stdout, while the tree is
    // built or played, is dropped.
    m_lines = fdopen(dup(STDOUT_FILENO), "w");
    if (!m_lines || !std::freopen("/dev/null", "w", stdout)) arguments.fail("can't print");
    buildTree();
}

void TreeRun::readOptions() {
    std::optional<std::string> in;
    while (const auto option = m_arguments.nextOption()) {
        if (*option == "--rate") {
            m_format.sampleRate = m_arguments.wholeNumber(32000, 44100);
        } else if (*option == "--block") {
            m_format.bufferFrames = m_arguments.wholeNumber(kShortestBlock, kLongestBlock);
        } else if (*option == "--in") {
            in = m_arguments.next("a file to read");
        } else if (*option == "--to") {
            m_to = m_arguments.next("a file to write");
        } else {
            m_arguments.fail("unknown option " + *option);
        }
    }
    // The range above lets 40000 pass, so the two rates that count are checked here.
    if (rateHz() != 44100 && rateHz() != 32000) m_arguments.fail("the rate is 44100 or 32000");
    if (m_to.empty()) m_arguments.fail("--to OUT.wav is missing");
    // Only after the loop, since --in may stand before --rate and the file is checked against the
    // final rate.
    if (in) readInput(*in);
}

void TreeRun::readInput(const std::string& file) {
    auto sound = readWav(file);
    if (!sound) m_arguments.fail(sound.error());
    if (sound->rateHz != rateHz() || sound->channels.size() > 2) {
        m_arguments.fail(file + " must have one or two channels at the tree's rate");
    }
    m_in = std::move(*sound);
}

void TreeRun::buildTree() {
    // Set before the graph is made, so that whatever reads it during the setup finds the tree's
    // rate.
    g_sampleRate = static_cast<float>(rateHz());
    audioElements()["AGSoundFlow"] = [] { return new Wire; };
    auto graph = AudioGraph::graphFromXmlDocPath(resourcePath() / "AudioGraph.xml");
    if (!graph) m_arguments.fail(graph.error());
    m_graph = std::move(*graph);
    m_graph->root().createAndSetupAudioProcessor()->PushFormat(m_format, kAllChanged);
}

void TreeRun::setBlock(int frames) {
    // The next playBlock() sizes its buffers by this, so graph and buffers change together between
    // two blocks.
    m_format.bufferFrames = frames;
    m_graph->root().processor().PushFormat(m_format, kFramesChanged);
}

void TreeRun::play(StepWords words) {
    // Does nothing itself, but its time counts: a quit at 2 s makes play() render up to there.
    words.emplace("quit", plainWord([] {}));
    words.emplace("block", wholeNumberWord(kShortestBlock, kLongestBlock,
                                           [this](int frames) { setBlock(frames); }));
    for (const Step& step : readSteps(m_arguments, words)) {
        // 0.1 s is frame 4410, though the product is a little more.
        const double due = std::ceil(step.seconds * rateHz() - 1e-6);
        while (static_cast<double>(frame()) < due) playBlock();
        // Steps act between blocks only. With 256 frames from the start on, one due at frame 4410
        // waits for 18 blocks and acts at 4608. One whose time has passed acts at once.
        if (beforeStep) beforeStep();
        step.action();
        if (afterStep) afterStep();
    }
    if (const auto written = writeWav(m_to, m_out); !written) m_arguments.fail(written.error());
}

void TreeRun::playBlock() {
    if (beforeBlock) beforeBlock();
    // Taken before the output grows, as it stands for the start of this block.
    const std::size_t start = m_out.frames();
    for (std::size_t c = 0; c < 2; ++c) {
        m_inputs[c].resize(m_format.bufferFrames);
        m_outputs[c].resize(m_format.bufferFrames);
        // A channel the graph doesn't write to is then silent instead of repeating the last block.
        std::ranges::fill(m_outputs[c].span(), 0.0f);
        for (std::size_t at = start; float& sample : m_inputs[c].span()) {
            // One input channel feeds both sides. Past the end of the input comes silence, and the
            // modulo isn't reached.
            sample = at < m_in.frames() ? m_in.channels[c % m_in.channels.size()][at++] : 0.0f;
        }
    }
    {
        // Lives only as long as Process(), so the hooks run outside it.
        const FlushDenormals flushed;
        const AudioTimeStamp time{.sampleTime = static_cast<double>(start)};
        m_graph->root().processor().Process({.channels = 2,
                                             .inputs = m_inputs.data(),
                                             .outputs = m_outputs.data(),
                                             .timeStamp = &time});
    }
    for (std::size_t c = 0; c < 2; ++c) {
        std::ranges::copy(m_outputs[c].span(), std::back_inserter(m_out.channels[c]));
    }
    // Comes after the copy, so the hook finds this block already in m_out.
    if (afterBlock) afterBlock();
}

void TreeRun::print(int64_t frame, const std::string& text) {
    std::fprintf(m_lines, "%lld\t%s\n", static_cast<long long>(frame), text.c_str());
    std::fflush(m_lines);  // a run may be killed
}
