#pragma once

#include "screens/chain/layout/CellGrid.h"
#include "screens/chain/layout/panelLayout.h"

/// Puts controls and meters into the room of a panel. Each way of arranging them starts anew.
class PanelArranger {
public:
    /// Knobs are larger than the design's by `growth`.
    PanelArranger(const PanelContent& content, const PanelMeasures& measures, double growth);

    bool hasTall() const { return !m_tall.empty(); }
    bool hasCards() const;

    /// Meters at the top, what is tall at a side, all else in the number of rows that gives the
    /// largest knobs, or is nearest to the one preferred. False when it doesn't fit.
    bool arrangeRows(QRectF room, int mostRows, double maxKnob, int preferredRows = 0);
    /// What the last arrangeRows took of its room.
    double usedHeight() const { return m_usedHeight; }
    /// The same with the least knobs, on as many pages as it takes.
    void arrangePages(QRectF room);
    /// Cards, on pages if need be, and the rest below them. False when there are none, or one
    /// doesn't fit a page.
    bool arrangeCards(QRectF room);

    PanelLayout layout;

private:
    using Indexes = std::vector<std::size_t>;
    struct Group;
    struct Deck;

    void startAnew();
    double grown(double knob) const;
    /// The least widths of the cells.
    std::vector<double> needsOf(const Indexes& which) const;
    double needOf(std::size_t control) const;
    /// Both return the room that is left.
    QRectF placeMeters(const Indexes& meters, QRectF room);
    QRectF placeTall(QRectF room, double forOthers);
    void placeGrid(const Indexes& which, const CellGrid& grid, const QRectF& room, int page = -1);
    void addPages(const Indexes& which, const QRectF& room);

    std::vector<Group> groups(Indexes& shared, Indexes& sharedMeters);
    double headWidthOf(const Group& group) const;
    double innerWidthOf(const Group& group, int rows) const;
    double leastWidthOf(const Group& group, int rows) const;
    std::optional<Deck> deckFor(const std::vector<Group>& all, QSizeF room) const;
    bool placeDeck(const std::vector<Group>& all, const Indexes& shared, QRectF room);
    double placeCards(const std::vector<Group>& all, const Deck& deck, QRectF room);
    void placeCard(const Group& group, const CellGrid& grid, const QRectF& place, int page);
    std::optional<int> rowsOfShared(const Indexes& shared, double width) const;
    void placeShared(Indexes shared, QRectF room, int rows);
    bool stackLists(Indexes& shared, QRectF& room);

    const PanelContent& m_content;
    const PanelMeasures& m_measures;
    double m_growth;
    Indexes m_tall;  // treadles and faders, which need the height of the whole panel
    Indexes m_others;
    std::vector<double> m_textNeeds;  // of each control, without its label
    double m_usedHeight = 0.0;
};

/// In the panel's lettering of so many pixels.
double textWidth(const QString& text, int size);
