#pragma once

#include <QPointF>
#include <cmath>

/// Tells a swipe that begins on a control from a push of the control, which goes up or down. Times
/// are in seconds.
class Sidestep {
public:
    /// After so many pixels sideways it is a swipe; 0: never.
    void begin(QPointF at, double now, double gone = 48.0) {
        m_start = at;
        m_startTime = now;
        m_gone = gone;
        m_leaves = gone > 0.0 ? Leaves::Perhaps : Leaves::No;
    }
    void stay() { m_leaves = Leaves::No; }

    /// The finger is here now, and belongs to the control.
    bool stays(QPointF at, double now) {
        const double across = std::abs(at.x() - m_start.x()), up = std::abs(at.y() - m_start.y());
        if (m_leaves == Leaves::Perhaps) {
            if (now - m_startTime > 0.25 && across < 4.0) stay();  // who rests first doesn't swipe
            if (up > 0.75 * across + 3.0)
                stay();
            else if (across >= m_gone)
                m_leaves = Leaves::Yes;
        }
        return m_leaves == Leaves::No;
    }
    bool hasLeft() const { return m_leaves == Leaves::Yes; }

private:
    enum class Leaves { No, Perhaps, Yes } m_leaves = Leaves::No;
    QPointF m_start;
    double m_startTime = 0.0;
    double m_gone = 0.0;
};
