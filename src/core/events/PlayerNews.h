#pragma once

#include <deque>
#include <functional>
#include <list>
#include <string>

#include "core/events/Observers.h"

/// Messages to the player that need no answer, each in one line, such as "The settings file was
/// damaged. The last good copy is used." The top bar and the head of the stage show them one after
/// the other, each for a while and never in a dialog. Main thread, from the start of main() on.
class PlayerNews {
public:
    static PlayerNews& sharedInstance();

    /// Nothing if the same line is shown or waits already.
    void tell(const std::string& line);
    /// What it was about has gone, whether it was shown by then or not.
    void withdraw(const std::string& line);
    /// Why a press did nothing, or what the new sound lacks. It is shown at once, in place of the
    /// last answer.
    void answer(const std::string& line);
    /// It has been overtaken, as by the next sound.
    void dropAnswer();
    /// The one to show now; "" if there is none.
    std::string line() const { return m_lines.empty() ? "" : m_lines.front(); }
    /// It was shown for long enough.
    void next();

    /// A way back, such as "Bring back the unsaved sound". It is a button in the top bar for as
    /// long as the result is kept.
    [[nodiscard]] Registration offer(const std::string& line, std::function<void()> takeBack);
    /// The newest; "" if there is none.
    std::string offered() const { return m_offers.empty() ? "" : m_offers.back().line; }
    /// The player has tapped it.
    void takeBack();

    Observers<> changed;  // the line to show, or what is offered

private:
    struct Offer {
        std::string line;
        std::function<void()> takeBack;
    };

    std::deque<std::string> m_lines;
    bool m_isAnswer = false;  // the first
    std::list<Offer> m_offers;
};

inline void tellPlayer(const std::string& line) { PlayerNews::sharedInstance().tell(line); }
inline void answerPlayer(const std::string& line) { PlayerNews::sharedInstance().answer(line); }
inline void dropAnswer() { PlayerNews::sharedInstance().dropAnswer(); }
