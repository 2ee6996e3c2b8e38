#pragma once

#include <QObject>
#include <QStringList>
#include <functional>

#include "app/presets/PresetPlaces.h"

/// The banks on the four tabs, of which one is shown, and in that a page and the focus: the slot
/// that the preset events go on from.
class ShownPresets : public QObject {
    Q_OBJECT
    /// Of the bank that is shown.
    Q_PROPERTY(PresetPlaces* places READ places CONSTANT)
    Q_PROPERTY(QStringList tabs READ tabs NOTIFY banksChanged)
    Q_PROPERTY(QString bank READ bank NOTIFY banksChanged)
    Q_PROPERTY(bool isFactory READ isFactory NOTIFY banksChanged)
    Q_PROPERTY(int tab READ tab WRITE showTab NOTIFY banksChanged)
    /// Four places each, from 0 to 7.
    Q_PROPERTY(int page READ page WRITE showPage NOTIFY pageChanged)
    /// Which of the four places of the page hold a preset that can be played.
    Q_PROPERTY(QList<bool> playable READ playable NOTIFY playableChanged)
    /// -1 when the focus isn't in this bank.
    Q_PROPERTY(int focused READ focused NOTIFY focusedChanged)

public:
    explicit ShownPresets(IFxDescriptorProvider& effects);

    PresetPlaces* places() { return &m_places; }
    QStringList tabs() const;
    QString bank() const { return QString::fromStdString(m_places.bank()); }
    bool isFactory() const;
    int tab() const { return m_tab; }
    int page() const { return m_page; }
    QList<bool> playable() const;
    int focused() const { return indexHere(m_focus); }
    const std::optional<PresetSlot>& focus() const { return m_focus; }

    void showTab(int tab);
    /// False if the bank is on none.
    bool showTabOf(const std::string& bank);
    /// Tells "PresetPageChanged", also when the page is the same or there is none such.
    void showPage(int page);
    /// Shows this slot, if its bank is on a tab.
    void focusOn(const PresetSlot& slot);
    /// The page stays, as foot switches choose within it.
    void setFocus(const std::optional<PresetSlot>& slot);

    // A number is a place of the bank that is shown, for what happens at once. Whoever asks first
    // and acts later keeps a PresetSlot: a foot switch may have brought another bank by then.

    Q_INVOKABLE PresetSlot at(int place) const { return {m_places.bank(), place}; }
    Q_INVOKABLE PresetSlot placeIn(const QString& bank, int place) const {
        return {bank.toStdString(), place};
    }

    /// Those of the tabs first.
    Q_INVOKABLE QStringList banks() const;
    /// "2B Small Hours", or "2C" when empty: the slots of any bank.
    Q_INVOKABLE QStringList placesOf(const QString& bank) const;
    void setBank(const QString& bank, int tab);
    /// Shows the tab that has it. Where none has, it takes the place of the bank that is shown, but
    /// not of the factory's.
    Q_INVOKABLE void openBank(const QString& bank);

signals:
    void banksChanged();
    void pageChanged();
    void playableChanged();
    void focusedChanged();

protected:
    /// -1 if it isn't in this bank.
    int indexHere(const std::optional<PresetSlot>& slot) const;
    /// Where its preset went.
    void moveFocus(const std::function<PresetSlot(const PresetSlot&)>& moved);
    /// Gives each tab a bank that there is.
    void fillTabs();
    void showFocus();

private:
    void restoreFocus();
    int tabOf(const std::string& bank) const;
    void showBank(const std::string& bank);

    PresetPlaces m_places;
    int m_tab = 0;
    int m_page = 0;
    std::optional<PresetSlot> m_focus;
};
