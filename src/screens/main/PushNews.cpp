#include "screens/main/PushNews.h"

PushNews::PushNews(QObject* parent) : QObject(parent) {
    m_observer = m_push.shown.add([this](const PushMessage& message) {
        m_messages.push_back(message);
        emit shown(static_cast<int>(m_messages.size()) - 1, QString::fromStdString(message.title),
                   QString::fromStdString(message.content),
                   PushMessages::linkOf(message).isValid());
    });
}

void PushNews::answer(int message, bool isView) {
    m_push.answer(m_messages.at(static_cast<std::size_t>(message)), isView);
}
