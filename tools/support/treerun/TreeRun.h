#pragma once

#include <cstdint>
#include <cstdio>

#include "audio/render/AudioGraph.h"
#include "engine/graph/BufferBank.h"
#include "media/wav.h"
#include "treerun/steps.h"

/// Plays the program's tree of processors as fast as it can, on one thread that is main thread and
/// audio thread by turns. A file stands for what the chain gives, and another takes what comes out.
/// Elements are added to audioElements() before one is made.
class TreeRun {
public:
    /// Reads [--rate 44100|32000] [--block N] [--in IN.wav] --to OUT.wav, and builds the tree. From
    /// here on, only `print` reaches the standard output.
    explicit TreeRun(Arguments& arguments);

    template <class Processor>
    Processor& processor(const std::string& id) {
        auto* const found = dynamic_cast<Processor*>(m_graph->audioProcessorOfId(id));
        if (!found) m_arguments.fail("the audio graph has no \"" + id + "\"");
        return *found;
    }
    AudioGraph& graph() { return *m_graph; }
    int rateHz() const { return m_format.sampleRate; }
    /// How many frames have come out.
    int64_t frame() const { return static_cast<int64_t>(m_out.frames()); }

    /// Reads the rest of the command line as steps, plays them and writes OUT.wav. "block" and
    /// "quit" are known already; `words` may say what else "quit" does, and may add "kill".
    void play(StepWords words);
    /// One line: FRAME, a tab and the text. By default the frame is that of the next block.
    void print(const std::string& text) { print(frame(), text); }
    void print(int64_t frame, const std::string& text);

    // The main thread's work, and waiting for other threads. All are optional.
    std::function<void()> beforeBlock;
    std::function<void()> afterBlock;
    std::function<void()> beforeStep;
    std::function<void()> afterStep;

private:
    void readOptions();
    void readInput(const std::string& file);
    void buildTree();
    void setBlock(int frames);
    void playBlock();

    Arguments& m_arguments;
    SystemParam m_format{
        .sampleRate = 44100, .channels = 2, .tempo = 120.0f, .routeType = RouteClass::Usb};
    std::string m_to;
    Sound m_in;
    Sound m_out;
    std::FILE* m_lines = nullptr;  // the standard output as it was; open until the program ends
    std::unique_ptr<AudioGraph> m_graph;
    BufferBank m_inputs;
    BufferBank m_outputs;
};
