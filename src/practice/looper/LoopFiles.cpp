#include "practice/looper/LoopFiles.h"

#include "practice/looper/takeFiles.h"

Result<void> LoopFiles::open(const Take& take) {
    m_take = take;
    m_layer = 0;
    m_file.emplace(takePath(), SampleFile::Mode::Update);
    if (keepUndoIfItFits(take)) m_undoFile.emplace(undoPath(), SampleFile::Mode::Update);
    m_differs.assign(take.packets(), true);
    return result();
}

void LoopFiles::read(int packet, LoopSlot& into) {
    m_file->read(m_take.offsetOf(packet), partOf(packet, into.sound));
    into.undo = into.sound;
    into.layer = m_layer;
    if (!m_undoFile) return;
    m_undoFile->read(m_take.offsetOf(packet), partOf(packet, into.undo));
    m_differs[packet] = into.undo != into.sound;
}

void LoopFiles::write(const LoopChange& change) {
    if (change.packet == LoopChange::kUndo) {
        if (m_undoFile) copyDifferences(*m_undoFile, *m_file);
        return;
    }
    if (std::exchange(m_layer, change.layer) != change.layer) beginLayer();
    if (!m_undoFile) return;
    m_file->write(m_take.offsetOf(change.packet), partOf(change.packet, change.sound));
    m_differs[change.packet] = true;
}

void LoopFiles::replace(int packet, const LoopSlot& slot, int lastLayer) {
    m_file->write(m_take.offsetOf(packet), partOf(packet, slot.sound));
    if (!m_undoFile) return;
    m_undoFile->write(m_take.offsetOf(packet),
                      partOf(packet, slot.layer == lastLayer ? slot.undo : slot.sound));
}

/// The undo file catches up with the take. Meanwhile it has no valid head, so after a crash nobody
/// takes it for a loop.
void LoopFiles::beginLayer() {
    const SamplerFileHead head = m_take.head(), none = {};
    if (!m_undoFile) {
        m_undoFile.emplace(undoPath(), SampleFile::Mode::Create);
        m_undoFile->resize(offsetOfFrame(m_take.frames()));
    }
    m_undoFile->write(0, std::as_bytes(std::span(&none, 1)));
    copyDifferences(*m_file, *m_undoFile);
    m_undoFile->write(0, std::as_bytes(std::span(&head, 1)));
    const auto copied = m_undoFile->result();
    if (copied) return removeTake(replacedTakePath());
    if (m_refusal) m_refusedLayer = m_layer;
    m_refusal = Failure{"There is no room for another layer: " + copied.error()};
    m_undoFile.reset();
    removeTake(undoPath());
    m_differs.assign(m_differs.size(), true);
}

void LoopFiles::copyDifferences(SampleFile& from, SampleFile& to) {
    Packet packet;
    for (int at = 0; at < m_take.packets(); ++at) {
        if (!m_differs[at]) continue;
        const auto part = partOf(at, packet);
        from.read(m_take.offsetOf(at), part);
        if (!from.result()) return;
        to.write(m_take.offsetOf(at), part);
        m_differs[at] = false;
    }
}

Result<void> LoopFiles::result() const { return m_file ? m_file->result() : Result<void>(); }

Result<void> LoopFiles::close() {
    const auto written = result(), layered = takeRefusal();
    m_file.reset();
    m_undoFile.reset();
    return written ? layered : written;
}
