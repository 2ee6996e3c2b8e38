/*
 * Keeps a queue of lines whose front is the one to show and, apart from it, a list of offers whose
 * last entry counts. Observers of `changed` learn when to read line() and offered() again. An
 * answer jumps the queue, and m_isAnswer marks that the front is one.
 */
#include "core/events/PlayerNews.h"

#include <algorithm>
#include <utility>

#include "core/debugOutput.h"

PlayerNews& PlayerNews::sharedInstance() {
    static PlayerNews news;
    return news;
}

void PlayerNews::tell(const std::string& line) {
    if (line.empty() || std::ranges::count(m_lines, line) > 0) return;
    debugOutput(__FILE__, __LINE__, "Told the player: %s", line.c_str());
    m_lines.push_back(line);
    // Only a line that lands in an empty queue alters what is shown.
    if (m_lines.size() == 1) changed.call();
}

void PlayerNews::withdraw(const std::string& line) {
    const auto found = std::ranges::find(m_lines, line);
    if (found == m_lines.end()) return;
    found == m_lines.begin() ? next() : void(m_lines.erase(found));
}

void PlayerNews::answer(const std::string& line) {
    // With answer A shown before B, a new answer C gives C, B: A is dropped and B waits on.
    if (std::exchange(m_isAnswer, true)) m_lines.pop_front();
    m_lines.push_front(line);
    changed.call();
}

void PlayerNews::dropAnswer() {
    if (m_isAnswer) next();
}

Registration PlayerNews::offer(const std::string& line, std::function<void()> takeBack) {
    debugOutput(__FILE__, __LINE__, "Offered to the player: %s", line.c_str());
    const auto offer = m_offers.insert(m_offers.end(), {line, std::move(takeBack)});
    changed.call();
    // List iterators stay valid while other offers come and go.
    return {&*offer, [this, offer](void*) {
                m_offers.erase(offer);
                changed.call();
            }};
}

void PlayerNews::takeBack() {
    if (m_offers.empty()) return;
    const auto takeBack = m_offers.back().takeBack;  // which lets go of it
    takeBack();
}

void PlayerNews::next() {
    if (m_lines.empty()) return;
    m_isAnswer = false;
    m_lines.pop_front();
    changed.call();
}
