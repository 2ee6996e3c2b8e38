// Plays a song through the tree of processors, without window or sound card, or lists a folder as
// the music library does. A STEP is SECONDS:WORD or SECONDS:WORD=VALUE, in rising order:
//
//   play  pause  seek=SECONDS  speed=FACTOR  pitch=SEMITONES  volume=0..1
//   loop=A,B (seconds)  loop=all  loop=off  block=N  quit (the last)
//
// It prints FRAME, "playing" or "stopped", POSITION and LENGTH, all in frames: after each step,
// when the song ends, and every 0.1 s while it plays.

#include <cmath>

#include "core/text/numbers.h"
#include "media/library/MusicLibrary.h"
#include "song/CVrillModel.h"
#include "treerun/TreeRun.h"

namespace {

constexpr char kUsage[] =
    "songrun [--rate 44100|32000] [--block N] [--in IN.wav] --to OUT.wav SONG STEP... "
    "or songrun --library FOLDER";
constexpr double kAny = 1e9;  // the model has its own bounds

void listLibrary(Arguments& arguments) {
    arguments.nextOption();
    const std::filesystem::path folder = arguments.next("a folder");
    arguments.end();
    std::error_code error;
    if (!is_directory(folder, error)) arguments.fail("no folder: " + folder.string());
    for (const MusicItem& song : MusicLibrary::read(folder).songs) {
        std::printf("%s\t%s\t%s\t%.3f\t%s\n", song.title.c_str(), song.artist.c_str(),
                    song.albumTitle.c_str(), song.playbackDuration, song.file.c_str());
    }
}

class SongRun : public CVrillModelObserver {
public:
    explicit SongRun(Arguments& arguments) : m_arguments(arguments) { m_song.addObserver(this); }
    ~SongRun() override { m_song.removeObserver(this); }

    void play() {
        m_song.loadSong(m_arguments.next("a song"));
        catchUp();
        if (!m_song.hasSong()) m_arguments.fail("no song");
        m_run.beforeBlock = [this] {
            if (m_song.active && !m_song.isFed()) m_song.waitForReadAhead();
        };
        m_run.afterBlock = [this] { afterBlock(); };
        // So each step finds the ring full, as it is in life, and the same steps give the same
        // sound.
        m_run.beforeStep = [this] { catchUp(); };
        m_run.afterStep = [this] { report(); };
        m_run.play(words());
    }

private:
    void OnSongOpened(const Result<void>& opened) override {
        if (!opened) m_arguments.fail(opened.error());
    }
    void catchUp() {
        m_song.waitForReadAhead();
        if (m_song.isLoading()) m_song.poll();
    }
    void afterBlock() {
        if (!m_song.active) return;
        m_song.poll();
        const int64_t tenth = m_run.frame() * 10 / m_run.rateHz();
        if (!m_song.active || tenth > m_reportedTenth) report();
    }
    void report() {
        m_reportedTenth = m_run.frame() * 10 / m_run.rateHz();
        m_run.print((m_song.active ? "playing\t" : "stopped\t") +
                    std::to_string(m_song.getPosition()) + '\t' +
                    std::to_string(m_song.getSongLength()));
    }
    int frameAt(double seconds) const { return toInt(std::ceil(seconds * m_run.rateHz() - 1e-6)); }

    StepAction loopStep(const StepValue& value) {
        SongLoop loop{value.text() != "off", 0, m_song.getSongLength()};
        if (value.text() != "off" && value.text() != "all") {
            const auto [from, to] = value.pair();
            loop = {true, frameAt(from.number(0.0, kAny)), frameAt(to.number(0.0, kAny))};
        }
        return [this, loop] { m_song.setLoop(loop.isOn, loop.start, loop.end); };
    }
    StepWord knob(void (CVrillModel::*set)(float)) {
        return numberWord(-kAny, kAny, [this, set](double to) { (m_song.*set)(float(to)); });
    }
    StepWords words() {
        return {
            {"play", plainWord([this] { m_song.play(); })},
            {"pause", plainWord([this] { m_song.pause(); })},
            {"seek",
             numberWord(-kAny, kAny, [this](double to) { m_song.setPosition(frameAt(to)); })},
            {"speed", knob(&CVrillModel::setSpeed)},
            {"pitch", knob(&CVrillModel::setPitch)},
            {"volume", knob(&CVrillModel::setVolume)},
            {"loop", [this](const StepValue& value) { return loopStep(value); }},
        };
    }

    Arguments& m_arguments;
    TreeRun m_run{m_arguments};
    CVrillModel& m_song = m_run.processor<CVrillModel>("vrill");
    int64_t m_reportedTenth = 0;
};

}  // namespace

int main(int count, char** texts) {
    Arguments arguments(count, texts, kUsage);
    if (count > 1 && std::string_view(texts[1]) == "--library") {
        listLibrary(arguments);
        return 0;
    }
    addSongElement();
    SongRun(arguments).play();
}
