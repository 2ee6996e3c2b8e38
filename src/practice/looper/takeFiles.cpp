#include "practice/looper/takeFiles.h"

#include <algorithm>
#include <array>
#include <fstream>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "media/AudioFileReader.h"
#include "practice/exportSound.h"
#include "practice/looper/SamplerFileWritter.h"

namespace fs = std::filesystem;

namespace {

/// Writes an audio file as the next take.
Result<void> convert(const fs::path& file, int rateHz, float tempo, SamplerFileWritter writer) {
    auto reader = AudioFileReader::open(file, 0, rateHz);
    if (reader && (*reader)->getChannelCount() > 2) reader = AudioFileReader::open(file, 2, rateHz);
    if (!reader) return Failure{reader.error()};
    if ((*reader)->getLength() < kPacketFrames) return Failure{"The sound is too short."};
    writer.head.packetSize = kPacketFrames;
    writer.head.tempo = std::clamp(tempo, 40.0f, 400.0f);
    writer.head.beatsPerMeasure = 4;
    return writer.WriteStream(**reader, nextTakePath());
}

bool haveSameContent(const fs::path& one, const fs::path& other) {
    std::error_code error;
    if (fs::file_size(one, error) != fs::file_size(other, error) || error) return false;
    std::ifstream files[] = {std::ifstream(one), std::ifstream(other)};
    std::array<char, 65536> parts[2];
    do {
        for (int i = 0; i < 2; ++i) files[i].read(parts[i].data(), parts[i].size());
        const auto count = files[0].gcount();
        if (count != files[1].gcount() ||
            !std::equal(parts[0].begin(), parts[0].begin() + count, parts[1].begin())) {
            return false;
        }
    } while (files[0] && files[1]);
    return true;
}

/// Whether the next take can be the take. It is removed otherwise.
Result<void> checkNextTake(const Result<void>& written) {
    const auto take = written ? Take::of(nextTakePath()) : Failure{written.error()};
    if (take) return {};
    removeTake(nextTakePath());
    return Failure{take.error()};
}

/// After a change that went wrong: any take is better than none.
void restoreTake() {
    std::error_code error;
    for (const fs::path& file : {nextTakePath(), replacedTakePath()}) {
        if (!fs::exists(takePath(), error) && Take::of(file)) (void)moveFile(file, takePath());
    }
    removeTake(nextTakePath());
}

}  // namespace

fs::path takePath() { return libPath() / "Sampler.bin"; }
fs::path undoPath() { return libPath() / "Sampler.undo"; }
fs::path nextTakePath() { return libPath() / "Sampler.next"; }
fs::path replacedTakePath() { return libPath() / "Sampler.replaced"; }

void removeTake(const fs::path& file) {
    std::error_code error;
    fs::remove(file, error);
}

fs::path samplerDocPath() {
    const fs::path folder = docPath() / "SamplerDocuments";
    std::error_code error;  // whoever writes there will find out
    fs::create_directories(folder, error);
    return folder;
}

Result<fs::path> fullPathOfDoc(const std::string& name) {
    if (!safeName(name))
        return Failure{std::string("That can't be the name of a loop. ") + kNameAdvice};
    return samplerDocPath() / (name + ".sam");
}

Result<void> commitNextTake(const Result<void>& written) {
    if (const auto checked = checkNextTake(written); !checked) return checked;
    removeTake(undoPath());  // first, so that no crash leaves it beside another take
    removeTake(replacedTakePath());
    return moveFile(nextTakePath(), takePath());
}

Result<void> commitRecording() {
    if (const auto checked = checkNextTake({}); !checked) return checked;
    removeTake(undoPath());
    (void)moveFile(takePath(), replacedTakePath());  // there is none before the first recording
    const auto moved = moveFile(nextTakePath(), takePath());
    if (!moved) restoreTake();
    return moved;
}

void settleTakes() {
    if (Take::of(nextTakePath())) (void)commitRecording();
    restoreTake();
}

bool keepUndoIfItFits(const Take& take) {
    if (const auto undo = Take::of(undoPath()); undo && *undo == take) return true;
    removeTake(undoPath());
    return false;
}

Result<void> undoTake() {
    const auto take = Take::of(takePath());
    if (take && keepUndoIfItFits(*take)) return moveFile(undoPath(), takePath());
    if (!Take::of(replacedTakePath())) return take ? Result<void>() : Failure{take.error()};
    auto moved = moveFile(takePath(), nextTakePath());
    if (moved) moved = moveFile(replacedTakePath(), takePath());
    if (moved) moved = moveFile(nextTakePath(), replacedTakePath());
    if (!moved) restoreTake();
    return moved;
}

std::string nameOfTake() {
    for (const std::string& name : namesIn(samplerDocPath(), ".sam")) {
        if (haveSameContent(takePath(), samplerDocPath() / (name + ".sam"))) return name;
    }
    return "";
}

bool isTakeSaved() {
    std::error_code error;
    return !fs::exists(takePath(), error) || !nameOfTake().empty();
}

Result<void> loadTake(const fs::path& file) {
    if (const auto take = Take::of(file); !take) return Failure{take.error()};
    return commitNextTake(copyFile(file, nextTakePath()));
}

Result<void> saveTake(const std::string& name) {
    const auto file = fullPathOfDoc(name);
    if (!file) return Failure{file.error()};
    if (const auto take = Take::of(takePath()); !take) return Failure{take.error()};
    return copyFile(takePath(), *file);
}

Result<void> importTake(const fs::path& file, const std::string& name, int rateHz, float tempo,
                        const AudioFileWritter::Progress& progress) {
    const auto saved = fullPathOfDoc(name);
    if (!saved) return Failure{saved.error()};
    const auto written = convert(file, rateHz, tempo, {.progressBlock = progress});
    return commitNextTake(written ? copyFile(nextTakePath(), *saved) : written);
}

Result<void> pasteTake(const fs::path& file, int rateHz, float tempo, float gain,
                       const AudioFileWritter::Progress& progress) {
    return commitNextTake(
        convert(file, rateHz, tempo, {.outputVolumeMultiplier = gain, .progressBlock = progress}));
}

Result<void> exportTake(const fs::path& file, float gain,
                        const AudioFileWritter::Progress& progress) {
    if (const auto take = Take::of(takePath()); !take) return Failure{take.error()};
    const auto reader = SamplerFileReader::open(takePath());
    if (!reader) return Failure{reader.error()};
    (*reader)->closeLoop();
    return exportSound(**reader, file, gain, progress);
}
