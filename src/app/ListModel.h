#pragma once

#include <QAbstractListModel>
#include <QStringList>
#include <functional>
#include <optional>
#include <set>
#include <vector>

/// What a list shows of one thing.
struct ListItem {
    QString id;  // for whoever made the list
    QString text;
    QString detail = {};
    QString icon = {};
    QString mark = {};  // an icon at the end: "check", "right"
    bool canEdit = true;
    QString secondLine = {};
    QString face = {};     // a name: the row begins with the face that is computed from it
    QString picture = {};  // the address of an image, which takes the face's place once it is read

    bool operator==(const ListItem&) const = default;
};

struct ListSection {
    std::vector<ListItem> items;
    QString headerTitle = {};
    QString footerTitle = {};
    QString indexTitle = {};
};

/// The place of an item: its section, and its row in there.
struct ListPlace {
    std::size_t section;
    std::size_t row;

    bool operator==(const ListPlace&) const = default;
};

/// A list in sections, which can be searched, and whose items can be deleted and moved. Headers,
/// footers and the index along its side appear once it is long enough to need them.
///
/// For a view, its rows are headers, items and footers from the top.
class ListModel : public QAbstractListModel {
    Q_OBJECT
    Q_PROPERTY(QString searchText MEMBER m_searchText WRITE setSearchText NOTIFY changed)
    Q_PROPERTY(QString countText READ countText NOTIFY changed)
    Q_PROPERTY(QStringList indexTitles READ indexTitles NOTIFY changed)
    Q_PROPERTY(bool allowSearching MEMBER allowSearching NOTIFY changed)
    Q_PROPERTY(bool allowRemoving MEMBER allowRemoving NOTIFY changed)
    Q_PROPERTY(bool allowMoving MEMBER allowMoving NOTIFY changed)

public:
    enum Role {
        KindRole = Qt::UserRole,
        TextRole,
        DetailRole,
        IconRole,
        MarkRole,
        CanEditRole,
        SecondLineRole,
        FaceRole,
        PictureRole
    };
    enum Kind { Header, Item, Footer };  // "header", "item", "footer"
    enum class Show { Always, FromThreshold, Never };
    /// What the text that is looked for must be.
    enum class Search { Start, StartOfWord, End, EndOfWord, Part, PartWithoutAccents };

    using QAbstractListModel::QAbstractListModel;

    // Set before the list is loaded.
    bool allowSearching = true;
    bool allowRemoving = false;
    bool allowMoving = false;
    bool showCountInFooter = true;
    std::size_t indexThreshold = 50;
    std::size_t sectionHeaderThreshold = 20;
    std::size_t sectionFooterThreshold = 20;
    Show indexType = Show::FromThreshold;
    Show sectionHeaderType = Show::FromThreshold;
    Show sectionFooterType = Show::FromThreshold;
    Search searchType = Search::StartOfWord;
    QString searchHeaderTitle;  // above what was found, if not empty
    QString countLabelTextSingular = "Item";
    QString countLabelTextPlural = "Items";

    // Told of what the player does. All are optional.
    std::function<void(const ListItem&)> didSelectObject;
    /// False keeps the item; without this it goes.
    std::function<bool(const ListItem&)> mayRemoveItem;
    std::function<void(ListPlace)> didRemoveItem;
    std::function<void(ListPlace from, ListPlace to)> movedRow;
    /// Whether a section goes with its last item; without this it does.
    std::function<bool(std::size_t section)> canRemoveSection;
    std::function<void(std::size_t section)> didRemoveSection;

    void loadTable(std::vector<ListItem> items);
    void loadTable(std::vector<ListSection> sections);
    const std::vector<ListSection>& source() const { return m_source; }
    /// Of all items, found or not.
    std::size_t count() const;
    /// Of the item with that id.
    std::optional<ListPlace> placeOf(const QString& id) const;
    /// Past the end of its section, it becomes the last there.
    void insertRowObject(ListItem item, ListPlace place);
    void insertSection(ListSection section, std::size_t at);
    /// Each place counts in the list as those before have left it. A section that becomes empty
    /// goes too, if canRemoveSection allows it.
    void removeRows(const std::vector<ListPlace>& places);
    /// All places count in the list as it is now.
    void removeSections(const std::set<std::size_t>& sections);

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& at, int role) const override;
    QHash<int, QByteArray> roleNames() const override;
    QString countText() const;
    QStringList indexTitles() const;
    void setSearchText(const QString& text);

    Q_INVOKABLE void select(int row);
    /// Nothing is deleted or moved while the list is searched.
    Q_INVOKABLE void remove(int row);
    /// The item at `from` goes where `to` is now, into another section too.
    Q_INVOKABLE void move(int from, int to);
    /// The first row of an entry of the index.
    Q_INVOKABLE int rowOfIndex(int entry) const;

signals:
    void changed();

private:
    struct Row {
        Kind kind;
        ListPlace place;
        ListItem item;  // of headers and footers, the text alone

        bool looksLike(const Row& other) const { return kind == other.kind && item == other.item; }
    };

    bool isShown(Show type, std::size_t threshold) const;
    bool matches(const ListItem& item, const QString& needle) const;
    std::vector<Row> rows() const;
    std::vector<Row> found(const QString& needle) const;
    ListPlace placeAt(int from, int to) const;
    const Row* editableRow(int row) const;
    void removeIfEmpty(std::size_t section);
    void refresh();

    std::vector<ListSection> m_source;
    QString m_searchText;
    std::vector<Row> m_rows;  // as the view has them
};
