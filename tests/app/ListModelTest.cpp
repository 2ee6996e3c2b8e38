#include "app/ListModel.h"

#include <gtest/gtest.h>

namespace {

/// "Rock|Hard Rock" as items.
std::vector<ListItem> items(const QString& texts) {
    std::vector<ListItem> items;
    for (const QString& text : texts.split('|', Qt::SkipEmptyParts)) items.push_back({text, text});
    return items;
}

/// What a view shows, from the signals alone.
class Mirror {
public:
    explicit Mirror(ListModel& list) : m_list(list) {
        QObject::connect(&list, &ListModel::rowsInserted, [this](auto&, int first, int last) {
            for (int row = first; row <= last; ++row) m_texts.insert(row, textOf(row));
        });
        QObject::connect(&list, &ListModel::rowsRemoved, [this](auto&, int first, int last) {
            m_texts.remove(first, last - first + 1);
        });
    }
    QString texts() const { return m_texts.join('|'); }

private:
    QString textOf(int row) const {
        return m_list.data(m_list.index(row), ListModel::TextRole).toString();
    }
    ListModel& m_list;
    QStringList m_texts;
};

}  // namespace

TEST(ListModel, findsByTheRuleOfItsSearch) {
    using Search = ListModel::Search;
    struct Case {
        Search type;
        const char *text, *found;
    };
    constexpr Case kCases[] = {
        {Search::StartOfWord, "ro", "Rock|Hard Rock|Rockabilly Night"},
        {Search::StartOfWord, "  ", "Rock|Hard Rock|Metro|Rockabilly Night"},
        {Search::Start, "ROCK", "Rock|Rockabilly Night"},
        {Search::End, "rock", "Hard Rock"},
        {Search::EndOfWord, "billy", "Rockabilly Night"},
        {Search::Part, " tro ", "Metro"},
        {Search::Part, "jazz", ""},
    };
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.text);
        ListModel list;
        Mirror view(list);
        list.searchType = one.type;
        list.loadTable(
            {{.items = items("Rock|Hard Rock")}, {.items = items("Metro|Rockabilly Night")}});
        list.setSearchText(one.text);
        EXPECT_EQ(view.texts(), one.found);
    }
}

TEST(ListModel, headersAndIndexComeWithTheLength) {
    ListModel list;
    Mirror view(list);
    list.sectionHeaderThreshold = 3;
    list.indexThreshold = 4;
    list.loadTable({{items("a"), "A", "", "A"}, {items("b"), "B", "end", "B"}});
    EXPECT_EQ(view.texts(), "a|b");
    list.insertRowObject({"b2", "b2"}, {1, 99});
    EXPECT_EQ(view.texts(), "A|a|B|b|b2");
    EXPECT_TRUE(list.indexTitles().isEmpty());
    list.insertRowObject({"b0", "b0"}, {1, 0});
    EXPECT_EQ(list.indexTitles(), QStringList({"A", "B"}));
    EXPECT_EQ(list.rowOfIndex(1), 2);
    EXPECT_EQ(list.countText(), "4 Items");
    list.setSearchText("b");
    EXPECT_EQ(view.texts(), "b0|b|b2");
    EXPECT_TRUE(list.indexTitles().isEmpty());
}

TEST(ListModel, aSectionGoesWithItsLastItemUnlessItMustStay) {
    for (const bool stays : {false, true}) {
        ListModel list;
        Mirror view(list);
        QStringList told;
        list.allowRemoving = true;
        list.sectionHeaderType = ListModel::Show::Always;
        list.canRemoveSection = [stays](std::size_t) { return !stays; };
        list.didRemoveSection = [&](std::size_t section) {
            told += QString("section %1").arg(section);
        };
        list.didRemoveItem = [&](ListPlace place) { told += QString("row %1").arg(place.row); };
        list.loadTable({{items("a|a"), "A"}, {items("b"), "B"}});
        list.setSearchText("b");
        list.remove(0);  // not while it is searched
        list.setSearchText("");
        list.remove(3);  // a header
        list.remove(4);
        list.remove(2);
        EXPECT_EQ(view.texts(), stays ? "A|a|B" : "A|a");
        EXPECT_EQ(told.join(','), stays ? "row 0,row 1" : "section 1,row 0,row 1");
    }
}

TEST(ListModel, rowsAndSectionsGoByTheirPlaces) {
    ListModel list;
    Mirror view(list);
    list.loadTable({{items("a|b|c")}, {items("d")}, {items("e")}, {items("f")}});
    EXPECT_EQ(list.placeOf("e"), (ListPlace{2, 0}));
    EXPECT_EQ(list.placeOf("x"), std::nullopt);
    list.removeRows({{0, 0}, {0, 0}, {1, 0}, {1, 7}});  // the second section goes with "d"
    EXPECT_EQ(view.texts(), "c|e|f");
    list.removeSections({0, 2, 9});
    EXPECT_EQ(view.texts(), "e");
}

TEST(ListModel, itemsMoveWhereTheFingerLetsGo) {
    struct Case {
        int from, to;
        const char* after;
    };
    constexpr Case kCases[] = {
        {1, 2, "A|2|1|3|B|4|5"}, {1, 3, "A|2|3|1|B|4|5"}, {3, 1, "A|3|1|2|B|4|5"},
        {3, 4, "A|1|2|B|3|4|5"}, {5, 4, "A|1|2|3|4|B|5"}, {1, 6, "A|2|3|B|4|5|1"},
        {6, 0, "A|5|1|2|3|B|4"}, {2, 2, "A|1|2|3|B|4|5"}, {4, 1, "A|1|2|3|B|4|5"},
    };
    for (const auto& [from, to, after] : kCases) {
        SCOPED_TRACE(testing::Message() << from << " to " << to);
        ListModel list;
        Mirror view(list);
        list.allowMoving = true;
        list.sectionHeaderType = ListModel::Show::Always;
        list.loadTable({{items("1|2|3"), "A"}, {items("4|5"), "B"}});
        list.move(from, to);
        EXPECT_EQ(view.texts(), after);
    }
}

TEST(ListModel, movingTheLastItemAwayTakesItsSection) {
    ListModel list;
    Mirror view(list);
    std::vector<ListPlace> told;
    list.allowMoving = true;
    list.movedRow = [&](ListPlace from, ListPlace to) { told = {from, to}; };
    list.loadTable({{.items = items("a")}, {.items = items("b|c")}});
    list.move(0, 2);
    EXPECT_EQ(view.texts(), "b|c|a");
    EXPECT_EQ(told, std::vector<ListPlace>({{0, 0}, {1, 2}}));
    EXPECT_EQ(list.source().size(), 1u);
}
