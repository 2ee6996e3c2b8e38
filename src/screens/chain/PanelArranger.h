#pragma once

#include "screens/chain/PanelMeasures.h"

/// Puts controls into the rooms of a panel.
class PanelArranger {
public:
    using Indexes = std::vector<std::size_t>;

    PanelArranger(const std::vector<PanelControl>& controls, bool compact);

    /// One block: what is tall at a side, all else in rows of equal cells. Turns pages when there
    /// is too much.
    void arrange(QRectF room, int rows, double maxKnob);
    /// Cards for what repeats with a number, the rest below them. False when nothing does.
    bool arrangeCards(QRectF room);

    PanelLayout layout;

private:
    struct Group {
        QString title;
        Indexes members;
    };

    Indexes controlsThat(bool (*match)(Control)) const;
    QRectF placeTall(const Indexes& tall, QRectF room, bool alone);
    void placeRows(const Indexes& which, QRectF room, int rows, double maxKnob, int page = -1);
    std::vector<Group> groups(Indexes& rest) const;
    int headOf(const Group& group) const;
    void placeCard(const Group& group, QRectF place, int page);
    void placeShared(const Indexes& shared, QRectF room);

    const std::vector<PanelControl>& m_controls;
    const PanelMeasures& m_measures;
    const bool m_compact;
};
