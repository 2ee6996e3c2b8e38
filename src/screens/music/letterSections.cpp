/*
 * Sorts list items by a simplified form of their text and cuts the sorted row into sections, one
 * for each first letter.
 */
#include "screens/music/letterSections.h"

#include <map>

namespace {

QString sortKey(const QString& text) {
    // Form KD splits a letter from its accent, which then is removed as a mark: "é" becomes "E".
    QString key = text.normalized(QString::NormalizationForm_KD).toUpper();
    return key.removeIf([](QChar letter) { return letter.isMark(); });
}

}  // namespace

std::vector<ListSection> letterSections(std::vector<ListItem> items) {
    // False sorts before true, so items without a letter come last. Items with equal keys stay in
    // the order they came in.
    std::multimap<std::pair<bool, QString>, ListItem> sorted;
    for (ListItem& item : items) {
        const QString key = sortKey(item.text);
        const bool hasLetter = !key.isEmpty() && key[0] >= u'A' && key[0] <= u'Z';
        sorted.emplace(std::pair(!hasLetter, key), std::move(item));
    }
    std::vector<ListSection> sections;
    for (auto& [key, item] : sorted) {
        const QString letter = key.first ? "#" : key.second.left(1);
        // Equal letters are neighbours after sorting, so comparing with the last section is
        // enough.
        if (sections.empty() || sections.back().indexTitle != letter) {
            sections.push_back({.items = {}, .headerTitle = letter, .indexTitle = letter});
        }
        sections.back().items.push_back(std::move(item));
    }
    return sections;
}
