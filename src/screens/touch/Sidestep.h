#pragma once

#include <QPointF>
#include <cmath>

/// Tells a swipe that begins on a control from a push of the control, which goes up or down.
class Sidestep {
public:
    void begin(QPointF at, bool mayLeave = true) {
        m_start = at;
        m_leaves = mayLeave ? Leaves::Perhaps : Leaves::No;
    }
    void stay() { m_leaves = Leaves::No; }

    /// The finger is here now, and belongs to the control.
    bool stays(QPointF at) {
        const double across = std::abs(at.x() - m_start.x()), up = std::abs(at.y() - m_start.y());
        if (m_leaves == Leaves::Perhaps && std::hypot(across, up) >= 4.0) {
            if (up > 0.5 * across)
                stay();
            else if (across >= kGone)
                m_leaves = Leaves::Yes;
        }
        return m_leaves == Leaves::No;
    }
    /// Straight sideways.
    bool hasLeft() const { return m_leaves == Leaves::Yes; }

private:
    static constexpr double kGone = 48.0;  // pixels
    enum class Leaves { No, Perhaps, Yes } m_leaves = Leaves::No;
    QPointF m_start;
};
