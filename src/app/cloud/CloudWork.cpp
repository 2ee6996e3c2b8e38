#include "app/cloud/CloudWork.h"

QObject* CloudWork::begin(const QString& title) {
    cancel();
    m_context = std::make_unique<QObject>();
    m_title = title;
    emit changed();
    return m_context.get();
}

void CloudWork::end(const QString& note) {
    if (m_context) m_context.release()->deleteLater();  // its callback is still running
    cancel();
    if (!note.isEmpty()) emit noted(note);
}

void CloudWork::cancel() {
    m_context.reset();
    if (!std::exchange(m_title, {}).isEmpty()) emit changed();
}
