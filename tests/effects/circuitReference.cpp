/*
 * Writes an effect's circuit as lines of text, lets a Python script calculate the sound from them,
 * and measures how far the effect's own sound lies from the result. Writer turns the stages and
 * the present controls into numbers; calculate() sends them to the script together with the input
 * and reads back one line of samples per circuit. Descriptions and answers are matched by position
 * alone, so callers keep their recordings in the order of the descriptions. Stages depend on
 * g_sampleRate, which has to be the same for describing as for playing.
 */
#include "circuitReference.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <fstream>
#include <sstream>

#include "buildPaths.h"
#include "dsp/cabinets/CabSim.h"
#include "dsp/resampling/FiltAliasing.h"
#include "dsp/sampleRate.h"
#include "measure/FxPlayer.h"
#include "measure/guitar.h"
#include "support/numpy.h"

namespace {

// All the work is done in the constructor, and text() only hands out the result. The design is
// held by reference and must outlive the writer.
class Writer {
public:
    Writer(IFxCommon& fx, const CircuitDesign& design, std::initializer_list<Stage> after)
        : m_design(design) {
        // The values are read first, since every stage written below looks up its controls in
        // them. An index found in the design is used directly as an index here, so both must count
        // the controls alike.
        for (int i = 0; i < fx.getParameterCount(); ++i) m_values.push_back(fx.getParameter(i));
        // Nine significant digits are enough to give back any float exactly.
        m_text.precision(9);
        m_text << "circuit " << g_sampleRate << '\n';
        for (const Stage& stage : design.chain) write(stage);
        // Without this, a last section that is off would also silence the stages that come after
        // the chain.
        m_sectionRuns = true;
        for (const Stage& stage : after) write(stage);
    }
    std::string text() const { return m_text.str(); }

private:
    // The kind is used as an index, so the names must stand in the order of Stage::Kind, and a new
    // kind needs its entry at the same place. An empty name means that the kind writes no line of
    // its own.
    static const char* nameOf(Stage::Kind kind) {
        // clang-format off
        constexpr const char* kNames[] = {
            "", "", "",
            "OnePoleHighPass", "OnePoleLowPass", "DcBlock", "DcPole",
            "Peak", "LowPass", "HighPass", "LowShelf", "HighShelf",
            "Knob", "Taper", "Tone", "Sag", "Cabinet", "Gain",
            "Up", "Down", "AntiAlias", "Triode", "PushPull", "PowerTube",
            "KeepDry", "Blend",
            "BandPass", "Diodes", "SteepClipper", "Limit", "ShiftedClipper", "Mix", "Gate",
            "KnobBeside", "Tube", "PowerTubes", "PedalClipper",
            "SoftKnee", "RoundClipper", "BiasShift", "Offset", "Rectifier", "Squarer", "OctaveUp", "Paths", "Path",
        };
        // clang-format on
        return kNames[static_cast<int>(kind)];
    }
    // A condition on a control that the design does not have counts as met.
    bool runs(const Condition& condition) const {
        const int control = m_design.find(condition.control);
        return control < 0 || condition.test(m_values[control]) == condition.wanted;
    }
    StageNumbers numbersOf(const Stage& stage) const {
        StageNumbers numbers;
        for (std::size_t i = 0; i < numbers.size(); ++i) {
            const int control = m_design.find(stage.amounts[i].control);
            numbers[i] = stage.amounts[i].at(control < 0 ? 0.0f : m_values[control], g_sampleRate);
        }
        // The rule comes after the amounts and sees all the controls, so it can work from numbers
        // that are already filled in.
        if (stage.rule) stage.rule(m_values, numbers);
        return numbers;
    }
    // Writes the stages inside a row before the line of the stage that holds them, by calling
    // itself. A path whose first number is 0 is left out together with its row.
    void write(const Stage& stage) {
        const StageNumbers numbers = numbersOf(stage);
        if (stage.kind == Stage::Kind::Path && numbers[0] == 0.0f) return;
        if (stage.kind == Stage::Kind::Paths) m_text << "Fork 0\n";
        for (std::size_t i = 0; i < stage.rowLength; ++i) write(stage.row[i]);
        if (stage.kind == Stage::Kind::Section) {
            m_sectionRuns = runs(stage.runs);
            // A section that is off is replaced by a plain gain, turned from dB into a factor: -6
            // dB gives 0.501. The stages after it stay silent until a section that runs.
            if (!m_sectionRuns) m_text << "Gain " << std::pow(10.0, numbers[0] / 20.0) << '\n';
        }
        if (!*nameOf(stage.kind) || !m_sectionRuns || !runs(stage.runs)) return;
        m_text << nameOf(stage.kind);
        for (const float number : numbers) m_text << ' ' << number;
        writeData(stage, numbers);
        m_text << '\n';
    }
    void writeData(const Stage& stage, const StageNumbers& numbers) {
        std::vector<float> data;
        // The second number picks the table. Some knobs have tables of their own for 32000 Hz;
        // with others the band edges slide with the rate, so that 1000 Hz at 44100 becomes 725.6
        // Hz at 32000.
        if (stage.kind == Stage::Kind::Knob || stage.kind == Stage::Kind::KnobBeside) {
            const GainKnobTable* tables = stage.tables.usual;
            if (g_sampleRate == 32000.0f && stage.tables.at32000) tables = stage.tables.at32000;
            const float slide = stage.tables.slides ? g_sampleRate / 44100.0f : 1.0f;
            for (const BandPoint& p : tables[static_cast<int>(numbers[1])]) {
                data.insert(data.end(),
                            {p.low, p.middle, p.high, p.lowerHz * slide, p.upperHz * slide});
            }
        } else if (stage.kind == Stage::Kind::Cabinet) {
            // Sends a single 1 through the cabinet to get its impulse response, which is written
            // out sample by sample. The length must be at least 1 for that sample to have a place.
            CabSim cabinet;
            cabinet.setCabinet(static_cast<int>(numbers[0]));
            cabinet.setLength(static_cast<int>(numbers[1]));
            data.resize(static_cast<std::size_t>(numbers[1]));
            data[0] = 1.0f;
            cabinet.process(data.data(), data.data(), static_cast<int>(data.size()));
        } else if (stage.kind == Stage::Kind::AntiAlias) {
            data = FiltAliasing().taps();
        } else if (stage.kind == Stage::Kind::SoftKnee) {
            data = {stage.envelope.attackSeconds, stage.envelope.releaseSeconds};
        } else if (stage.kind == Stage::Kind::Triode) {
            // The curve for a stage that names no tube. The values are written without names, so
            // their order must be kept.
            constexpr TubeShape k12AX7 = {-0.61768f,   0.83328f,    0.47988397f, -1.7458496f,
                                          -1.4632617f, 0.82414556f, 1.0662631f};
            const TubeShape& t = stage.tube ? *stage.tube : k12AX7;
            data = {t.clipLow, t.clipHigh, t.c0, t.c1, t.c2, t.c3, t.c4};
        } else if (stage.kind == Stage::Kind::Diodes) {
            constexpr DiodeShape kUsual = {0.0f,          0.5f,       -0.14147711f,
                                           0.0011872788f, 0.2602066f, -0.0825595f};
            const DiodeShape& d = stage.diodes ? *stage.diodes : kUsual;
            data = {d.n0, d.n1, d.n2, d.d0, d.d1, d.d2};
        }
        for (const float number : data) m_text << ' ' << number;
    }

    const CircuitDesign& m_design;
    std::vector<float> m_values;
    bool m_sectionRuns = true;
    std::ostringstream m_text;
};

}  // namespace

std::string describe(IFxCommon& fx, const CircuitDesign& design,
                     std::initializer_list<Stage> after) {
    return Writer(fx, design, after).text();
}

std::vector<std::vector<double>> calculate(const std::string& descriptions,
                                           const std::vector<float>& sound,
                                           const std::string& script) {
    // Other processes run tests like this one at the same time.
    const std::string file = testing::TempDir() + "circuits" + std::to_string(getpid()) + ".txt";
    // The name holds the process number, so tests that run side by side do not overwrite each
    // other's input.
    std::ofstream to(file);
    to << "sound";
    // Hexadecimal floats carry the samples over without rounding.
    for (const float sample : sound) to << ' ' << std::hexfloat << sample;
    to << '\n' << descriptions;
    // Closing writes out what is still buffered, before the shell opens the file.
    to.close();
    const std::string folder = quoted(VOXARI_SOURCE_DIR);
    // The file goes in as standard input and the tonestack tables as an argument. With -B Python
    // leaves no compiled files in the source folder.
    const auto [status, text] =
        runShell("/usr/bin/python3 -B " + folder + "/tests/effects/" + script + " " + folder +
                 "/src/dsp/amp/tonestackTables.inc < " + quoted(file));
    // Does not stop the function, so the file is still removed after a failed run.
    EXPECT_EQ(status, 0);
    std::remove(file.c_str());
    std::vector<std::vector<double>> answers;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) answers.push_back(numbersIn(line));
    return answers;
}

void expectAsCalculated(const std::vector<std::string>& keys,
                        std::string (*describeFx)(IFxCommon& fx)) {
    struct Played {
        std::string name;
        std::vector<float> heard;
    };
    for (const float rate : {44100.0f, 32000.0f}) {
        g_sampleRate = rate;
        const std::vector<float> guitar = testGuitar(rate);
        // The chord begins 14.5 s into the guitar at either rate: sample 639450 at 44100 Hz,
        // 464000 at 32000 Hz.
        const auto chord = guitar.begin() + static_cast<int>(14.5f * rate);
        const std::vector<float> sound(chord, chord + 8192);
        const std::vector<float> silence(static_cast<std::size_t>(rate));
        std::string descriptions;
        std::vector<Played> played;
        for (const std::string& key : keys) {
            for (const bool turned : {false, true}) {
                FxPlayer player(key);
                IFxCommon& fx = player.fx();
                for (int i = 0; turned && i < fx.getParameterCount(); ++i) {
                    // Moves a control from 0 to 1, from 1 to 0.1 and from 0.5 to 0.55, so one that
                    // begins near 0.53 hardly moves.
                    fx.setParameter(i, 1.0f - 0.9f * fx.getParameter(i));
                }
                const std::string description = describeFx(fx);
                // Skips before either list has grown, which keeps the two in step.
                if (description.empty()) continue;
                player.settle();
                player.play({silence}, 32);  // some bands take their time
                descriptions += description;
                played.push_back({key + (turned ? ", turned" : ""), player.play({sound}, 64)[0]});
            }
        }
        const auto expected = calculate(descriptions, sound);
        ASSERT_EQ(expected.size(), played.size());
        for (std::size_t i = 0; i < played.size(); ++i) {
            EXPECT_LT(differenceDb(played[i].heard, expected[i]), -90.0)
                << played[i].name << " at " << rate;
        }
    }
    g_sampleRate = 44100.0f;
}

// Compares energies over the length of what was expected, so the recording must be at least as
// long. A recording that is 1.001 times the expected sound gives -60 dB, and an exact match gives
// minus infinity, which passes any upper limit. If silence is expected, the result is infinite or
// not a number, and the checks above fail.
double differenceDb(const std::vector<float>& heard, const std::vector<double>& expected) {
    double apart = 0.0, whole = 0.0;
    for (std::size_t i = 0; i < expected.size(); ++i) {
        apart += std::pow(heard[i] - expected[i], 2);
        whole += std::pow(expected[i], 2);
    }
    return 10.0 * std::log10(apart / whole);
}
