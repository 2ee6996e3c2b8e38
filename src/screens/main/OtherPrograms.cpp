#include "screens/main/OtherPrograms.h"

namespace {

const char* sentenceFor(const OtherProgram& program) {
    if (!program.sendsSound) return "%1 takes Voxari's sound.";
    if (!program.takesSound) return "%1 sends its sound through the chain, in place of the guitar.";
    return "%1 sends its sound through the chain, in place of the guitar, and takes it back.";
}

}  // namespace

OtherPrograms::OtherPrograms(QObject* parent) : QObject(parent) {
    m_tick = mainController().tick.changed.add([this] {
        auto now = mainController().engine.audioIO().otherPrograms();
        if (now == m_programs) return;
        m_programs = std::move(now);
        emit changed();
    });
}

QString OtherPrograms::names() const {
    QStringList all;
    for (const OtherProgram& program : m_programs) all += QString::fromStdString(program.name);
    return all.join(", ");
}

QString OtherPrograms::description() const {
    QStringList all;
    for (const OtherProgram& program : m_programs)
        all += QString(sentenceFor(program)).arg(program.name.c_str());
    return all.join('\n');
}
