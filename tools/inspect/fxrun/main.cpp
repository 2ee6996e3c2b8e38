// Runs one effect over a file, or tells what effects and parameters there are.

#include <cmath>
#include <cstdio>
#include <utility>
#include <vector>

#include "core/files/files.h"
#include "core/text/formatWide.h"
#include "core/threads/FlushDenormals.h"
#include "dsp/sampleRate.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"
#include "measure/arguments.h"
#include "media/wav.h"

namespace {

constexpr char kUsage[] =
    "fxrun [--rate HZ] [--block N] [--tempo BPM] [--set INDEX=VALUE]... [--data ID=FILE]..."
    " [--at SECONDS:INDEX=VALUE]... KEY IN.wav OUT.wav"
    " | fxrun --list | fxrun --describe KEY";

struct Settings {
    int rateHz = 0;  // 0: that of the file
    int block = 64;
    float tempo = 60.0f;
    std::vector<std::pair<int, float>> values;
    std::vector<std::pair<int, std::string>> data;  // by id, the bytes of a file
    std::vector<FxPlayer::Turn> turns;
};

void printKeys() {
    for (const std::string& key : listEffectKeys()) {
        const EffectEntry& entry = *findEffect(key);
        int32_t channels = 1;
        entry.create()->getChannelType(&channels);
        std::printf("%s\t%s\t%s\t%d\n", entry.key, keyOf(entry.category), entry.name, channels);
    }
}

const char* nameOf(Control control) {
    constexpr const char* kNames[] = {"knob",  "centred knob", "stepped knob", "switch", "list",
                                      "fader", "treadle",      "read-out",     "hidden"};
    static_assert(std::size(kNames) == static_cast<std::size_t>(Control::Hidden) + 1);
    return kNames[static_cast<std::size_t>(control)];
}

void describe(IFxCommon& fx) {
    const auto rows = fx.parameterRows();
    for (int32_t i = 0; i < fx.getParameterCount(); ++i) {
        const bool inTable = static_cast<std::size_t>(i) < rows.size();
        const std::string label = inTable ? rows[i].label : toUtf8(fx.getParameterName(i));
        std::printf("%d\t%s\t%g\t%s\t%s\n", i, label.c_str(), fx.getParameter(i),
                    toUtf8(fx.getParameterText(i)).c_str(),
                    nameOf(inTable ? rows[i].control : Control::Knob));
    }
}

/// "3=text": the index and the text. `form` says what was expected.
std::pair<int, std::string> indexedIn(const std::string& text, const std::string& form,
                                      const Arguments& arguments) {
    const std::size_t sign = text.find('=');
    if (sign == std::string::npos) arguments.fail("not " + form + ": " + text);
    const float index = arguments.number(text.substr(0, sign));
    if (!(index >= 0.0f && index < 1000.0f) || index != std::floor(index)) {
        arguments.fail("not an index: " + text);
    }
    return {static_cast<int>(index), text.substr(sign + 1)};
}

/// "3=0.5": the parameter and its value.
std::pair<int, float> valueIn(const std::string& text, const Arguments& arguments) {
    const auto [index, value] = indexedIn(text, "INDEX=VALUE", arguments);
    return {index, arguments.number(value)};
}

/// "1.5:3=0.5": the time, the parameter and its value.
FxPlayer::Turn turnIn(const std::string& text, const Arguments& arguments) {
    const std::size_t colon = text.find(':');
    if (colon == std::string::npos) arguments.fail("not SECONDS:INDEX=VALUE: " + text);
    const float seconds = arguments.number(text.substr(0, colon));
    if (!(seconds >= 0.0f)) arguments.fail("not a time: " + text);
    const auto [index, value] = valueIn(text.substr(colon + 1), arguments);
    return {seconds, index, value};
}

/// "0=neck.bin": the id and the bytes of the file.
std::pair<int, std::string> dataIn(const std::string& text, const Arguments& arguments) {
    constexpr std::uintmax_t kLargest = 1 << 26;
    const auto [id, file] = indexedIn(text, "ID=FILE", arguments);
    const auto bytes = readWhole(file, kLargest);
    if (!bytes) arguments.fail(bytes.error());
    return {id, *bytes};
}

void requireEffect(const std::string& key, const Arguments& arguments) {
    if (!findEffect(key)) arguments.fail("no effect has the key " + key);
}

FxPlayer makePlayer(const std::string& key, const Settings& settings, const Arguments& arguments) {
    FxPlayer player(key, settings.block);
    player.fx().setTempo(settings.tempo);
    const auto requireParameter = [&](int index) {
        if (index < player.fx().getParameterCount()) return;
        arguments.fail(key + " has no parameter " + std::to_string(index));
    };
    for (const FxPlayer::Turn& turn : settings.turns) requireParameter(turn.index);
    for (const auto& [index, value] : settings.values) {
        requireParameter(index);
        player.fx().setParameter(index, value);
    }
    for (const auto& [id, bytes] : settings.data) {
        if (!player.fx().setBinaryData(id, bytes.data(), static_cast<int32_t>(bytes.size()))) {
            arguments.fail(key + " refuses the data " + std::to_string(id));
        }
    }
    player.settle();
    return player;
}

Sound run(const std::string& key, const Sound& in, const Settings& settings,
          const Arguments& arguments) {
    const FlushDenormals flush;
    const int rateHz = settings.rateHz ? settings.rateHz : in.rateHz;
    g_sampleRate = static_cast<float>(rateHz);
    FxPlayer player = makePlayer(key, settings, arguments);
    Sound out{rateHz, player.play(in.channels, settings.block, settings.turns)};
    if (player.channels() == 1 && in.channels.size() > 1) {
        FxPlayer right = makePlayer(key, settings, arguments);
        out.channels.push_back(right.play({in.channels[1]}, settings.block, settings.turns)[0]);
    }
    return out;
}

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, kUsage);
    Settings settings;
    while (const auto option = arguments.nextOption()) {
        if (*option == "--list") {
            arguments.end();
            printKeys();
            return 0;
        }
        if (*option == "--describe") {
            const std::string key = arguments.next("a key");
            arguments.end();
            requireEffect(key, arguments);
            describe(*createEffect(key));
            return 0;
        }
        if (*option == "--rate") {
            settings.rateHz = arguments.wholeNumber(8000, 384000);
        } else if (*option == "--block") {
            settings.block = arguments.wholeNumber(1, 65536);
        } else if (*option == "--tempo") {
            settings.tempo = arguments.number();
            if (!(settings.tempo > 0.0f)) arguments.fail("the tempo must be above 0");
        } else if (*option == "--set") {
            settings.values.push_back(valueIn(arguments.next("INDEX=VALUE"), arguments));
        } else if (*option == "--at") {
            settings.turns.push_back(turnIn(arguments.next("SECONDS:INDEX=VALUE"), arguments));
        } else if (*option == "--data") {
            settings.data.push_back(dataIn(arguments.next("ID=FILE"), arguments));
        } else {
            arguments.fail("unknown option " + *option);
        }
    }
    const std::string key = arguments.next("a key");
    const std::string from = arguments.next("a file to read");
    const std::string to = arguments.next("a file to write");
    arguments.end();
    requireEffect(key, arguments);

    const auto in = readWav(from);
    if (!in) arguments.fail(in.error());
    const auto written = writeWav(to, run(key, *in, settings, arguments));
    if (!written) arguments.fail(written.error());
}
