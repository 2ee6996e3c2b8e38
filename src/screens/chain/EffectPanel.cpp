/*
 * Presents the visible parameters of the selected effect to QML as a list, with the place of each
 * control. follow takes up a newly selected effect, copies its table, builds the rows and has them
 * arranged; data then reads values live from the effect. A change made here goes to the effect
 * through `turn`, and the view hears of it when the effect reports back as observed. m_rows points
 * into m_table and runs parallel to the cells of m_layout, so the three have to be renewed
 * together.
 */
#include "screens/chain/EffectPanel.h"

#include <QRegularExpression>
#include <algorithm>
#include <cmath>
#include <optional>

#include "core/EventManager.h"

namespace {
constexpr char kVolumeEvent[] = "SigPath.VolumePedal.Volume";
constexpr char kWahEvent[] = "SigPath.Wah.Volume";
constexpr char kWhammyEvent[] = "SigPath.Whammy.Volume";

/// What a switch's text says of itself, as "ON" or "Boost Off" does.
std::optional<bool> saysOn(const QString& text) {
    // Only the last word counts: "Boost Off" is off. Texts that end otherwise give no answer,
    // which callers must tell from "off".
    const QString word = text.section(' ', -1).toLower();
    if (word == u"on") return true;
    if (word == u"off") return false;
    return std::nullopt;
}

/// Of tables that were put together from the same rows.
bool isSame(const ParamRow& a, const ParamRow& b) {
    // Ranges and stops are compared by address, not by content: equal numbers stored elsewhere
    // make the tables differ.
    return a.label == b.label && a.control == b.control && a.text == b.text && a.given == b.given &&
           a.range.data() == b.range.data() && a.stops.data() == b.stops.data();
}
}  // namespace

EffectPanel::EffectPanel(QObject* parent) : QAbstractListModel(parent) {
    connect(&m_flow, &SoundFlowController::selectedFxChanged, this, &EffectPanel::follow);
    connect(&m_flow, &SoundFlowController::defaultsChanged, this, [this] {
        if (!m_rows.empty()) emit dataChanged(index(0), index(rowCount() - 1), {Default});
    });
    connect(&m_flow, &SoundFlowController::looksChanged, this, [this] {
        if (!m_descriptor) return;
        m_look = lookOf(*m_descriptor);
        emit effectChanged();
    });
    // Something may be selected already, and no signal would tell of it.
    follow();
}

EffectPanel::~EffectPanel() {
    // The handlers hold `this` and must not outlive it; the same goes for the observer below.
    forgetPedals();
    if (m_fx) m_fx->removeObserver(this);
}

/// While a preset is applied nothing is selected; the panel waits for what comes.
void EffectPanel::follow() {
    if (m_fx) m_fx->removeObserver(this);
    m_fx = m_flow.selectedFx();
    // Rows, table and descriptor stay as they were, so the same kind of effect can be taken up
    // again without a reset. Until then data and setValue stop at the missing m_fx.
    if (!m_fx) return;
    m_fx->addObserver(this);
    DSPLib::MultiChannelFx* const effect = m_fx->GetEffect();
    const auto table = effect ? effect->parameterRows() : std::span<const ParamRow>();
    const bool isAlike =
        m_fx->GetDescriptor() == m_descriptor && std::ranges::equal(table, m_table, isSame);
    // Only values can differ, so the view keeps its controls. The pedals' handler stays valid,
    // too, as its row is the same.
    if (isAlike) {
        if (!m_rows.empty()) emit dataChanged(index(0), index(rowCount() - 1));
        emit onChanged();
        return;
    }
    beginResetModel();
    m_descriptor = m_fx->GetDescriptor();
    m_look = lookOf(*m_descriptor);
    m_editor = editorOf(*m_descriptor);
    // The copy must be complete before rows are made, since they keep pointers into it.
    m_table.assign(table.begin(), table.end());
    m_rows.clear();
    int parameter = 0;
    for (const ParamRow& row : m_table) {
        // Hidden parameters get no row but still count: with the second of three hidden, the rows
        // hold parameters 0 and 2.
        if (row.control != ::Control::Hidden) m_rows.push_back({parameter, &row});
        ++parameter;
    }
    // Before the reset ends, because the view then asks for cells at once.
    arrange();
    endResetModel();
    // Needs the new rows and the new look, from which it picks the event.
    listenToPedals();
    emit effectChanged();
    emit foldsChanged();
    emit onChanged();
    emit arranged();
}

void EffectPanel::arrange() {
    std::vector<PanelControl> controls;
    for (const Row& row : m_rows) {
        controls.push_back({QString::fromUtf8(row.param->label), row.param->control});
    }
    // The form depends on the number of rows, the category and m_compact, so a change of any of
    // them has to come through here.
    m_form = panelForm(m_rows.size(), m_look.category == u"Amp", m_compact);
    m_layout = arrangePanel(controls, m_form, m_size, m_compact);
}

void EffectPanel::setCompact(bool compact) {
    if (compact == m_compact) return;
    m_compact = compact;
    emit foldsChanged();
    // The size is the same, but the controls must be arranged anew for the other form.
    setSize(QSizeF(m_size));
}

void EffectPanel::setSize(QSizeF size) {
    m_size = size;
    arrange();
    if (!m_rows.empty()) {
        // Label is among them because the arrangement supplies the text, too.
        emit dataChanged(index(0), index(rowCount() - 1),
                         {Label, Place, Diameter, Page, IsHead, IsBeside});
    }
    emit arranged();
}

bool EffectPanel::isTall() const {
    return std::ranges::any_of(m_rows,
                               [](const Row& row) { return isTallControl(row.param->control); });
}

QVariantList EffectPanel::cards() const {
    QVariantList all;
    for (const PanelCard& card : m_layout.cards) {
        all << QVariantMap{{"title", card.title},
                           {"place", card.place},
                           {"page", card.page},
                           {"member", static_cast<int>(card.member)}};
    }
    return all;
}

int EffectPanel::rowCount(const QModelIndex& parent) const {
    // A list has no children; only the invalid root has rows.
    return parent.isValid() ? 0 : static_cast<int>(m_rows.size());
}

QHash<int, QByteArray> EffectPanel::roleNames() const {
    return {{Label, "label"},         {Control, "control"}, {Value, "value"},
            {ValueText, "valueText"}, {Lit, "lit"},         {Default, "defaultValue"},
            {From, "from"},           {To, "to"},           {Stops, "stops"},
            {Texts, "texts"},         {Place, "place"},     {Diameter, "diameter"},
            {Page, "page"},           {IsHead, "isHead"},   {IsBeside, "isBeside"},
            {Awake, "awake"}};
}

QVariant EffectPanel::data(const QModelIndex& at, int role) const {
    // Rows outlive the effect while a preset is applied, so a view may still ask.
    if (!at.isValid() || !m_fx) return {};
    const Row& row = m_rows[static_cast<std::size_t>(at.row())];
    const PanelCell& cell = m_layout.cells[static_cast<std::size_t>(at.row())];
    switch (role) {
        case Label: return cell.label;
        case Control: return static_cast<int>(row.param->control);
        case Value: return m_fx->GetParameter(row.parameter);
        case ValueText: return shortTextOf(row);
        case Lit: return isLit(at.row());
        case Default: return m_flow.defaultParameter(*m_fx, row.parameter);
        case From: return row.param->range.front();
        case To: return row.param->range.back();
        case Stops: return stopsOf(row);
        case Texts: return textsOf(row);
        case Place: return cell.place;
        case Diameter: return cell.knob;
        case Page: return cell.page;
        case IsHead: return cell.isHead;
        case IsBeside: return cell.isBeside;
        // `toggle` is the row of the switch this control depends on; below 0 there is none and it
        // stays awake.
        case Awake: return cell.toggle < 0 || isLit(cell.toggle);
    }
    return {};
}

QString EffectPanel::textOf(const Row& row) const {
    return QString::fromStdWString(m_fx->GetParameterText(row.parameter));
}

/// As it stands below the control, whose label says what it belongs to.
QString EffectPanel::shortTextOf(const Row& row) const {
    // Cuts a remark in brackets at the end: "Fast (2x)" becomes "Fast". A text that is nothing but
    // a remark stays, as something must stand before it.
    static const QRegularExpression remark("(?<=\\S)\\s*\\(.*\\)$");
    QString text = textOf(row).remove(remark);
    // "-3.0 dB" is shown as "-3.0".
    if (row.param->control == ::Control::Fader) return text.remove("dB").trimmed();
    if (row.param->control != ::Control::Switch) return text;
    // Those with two voices name them.
    const QString label = QString::fromUtf8(row.param->label).section(' ', -1);
    // saysOn counts as true here when it has an answer at all, even "off". With the label "Stereo
    // Linked", both "Linked" and "Unlinked" are plain as well and become On or Off; "Jazz" would
    // stay.
    const bool isPlain = row.param->text == ::text::tenths || saysOn(text) || text == label ||
                         text == "Un" + label.toLower();
    if (!isPlain) return text;
    // The text decides where it says on or off; otherwise the position does.
    return saysOn(text).value_or(isAtLastStop(row)) ? "On" : "Off";
}

QVariantList EffectPanel::stopsOf(const Row& row) const {
    QVariantList stops;
    // An empty list tells the view that the control moves without steps.
    const bool isSmooth = row.param->control != ::Control::SteppedKnob &&
                          row.param->control != ::Control::List &&
                          row.param->control != ::Control::Switch;
    if (isSmooth) return stops;
    for (const float stop : row.param->choices()) stops << stop;
    return stops;
}

QStringList EffectPanel::textsOf(const Row& row) const {
    QStringList texts;
    if (row.param->control != ::Control::List) return texts;
    for (const float stop : row.param->choices()) {
        // Texts in tenths follow from the number alone; for others the effect is asked what it
        // would show at that stop, without being set to it.
        const bool isAsked = row.param->given != ::text::tenths;
        texts << QString::fromStdWString(
            isAsked ? m_fx->GetEffect()->getParameterText(row.parameter, stop)
                    : row.param->text(stop));
    }
    return texts;
}

void EffectPanel::setValue(int row, qreal value) {
    if (!m_fx) return;
    // Announces nothing itself: OnFxParameterValueChanged does, whoever made the change.
    turn(*m_fx, m_rows.at(static_cast<std::size_t>(row)).parameter, static_cast<float>(value));
}

/// Or nearer to it than to the first: some switches begin between their stops.
bool EffectPanel::isAtLastStop(const Row& row) const {
    if (!m_fx) return false;
    const float value = m_fx->GetParameter(row.parameter);
    const auto stops = row.param->choices();
    // With stops 0 and 1, a value of 0.7 is at the last and 0.3 at the first. Exactly halfway
    // counts as the first.
    return std::abs(value - stops.back()) < std::abs(value - stops.front());
}

/// Some switches are on at their first stop, as their text says.
bool EffectPanel::isLit(int row) const {
    const Row& shown = m_rows.at(static_cast<std::size_t>(row));
    return m_fx && saysOn(textOf(shown)).value_or(isAtLastStop(shown));
}

void EffectPanel::flip(int row) {
    const Row& shown = m_rows.at(static_cast<std::size_t>(row));
    // Goes by position and not by isLit: a switch that is on at its first stop would otherwise be
    // sent to where it already stands.
    setValue(row,
             isAtLastStop(shown) ? shown.param->choices().front() : shown.param->choices().back());
}

void EffectPanel::toggle() {
    if (m_fx) SoundFlowController::toggleFx(*m_fx);
}

void EffectPanel::OnFxActiveStateChanged(CFx*) { emit onChanged(); }

void EffectPanel::OnFxParameterValueChanged(CFx*, int parameter) {
    // The effect counts hidden parameters and the rows don't, so the number has to be looked up. A
    // hidden one has no row and changes nothing on the panel.
    const auto found = std::ranges::find(m_rows, parameter, &Row::parameter);
    if (found == m_rows.end()) return;
    const QModelIndex at = index(static_cast<int>(found - m_rows.begin()));
    emit dataChanged(at, at, {Value, ValueText, Lit});
    // Other controls may wake or sleep with this one, and their own values don't change, so all
    // rows are told.
    if (m_layout.cells[static_cast<std::size_t>(at.row())].isHead) {
        emit dataChanged(index(0), index(rowCount() - 1), {Awake});
    }
    // Sends the full text, with the unit and remark that shortTextOf leaves out.
    emit turned(QString::fromUtf8(found->param->label), textOf(*found));
}

/// Pedals on the floor move the plate that is shown.
void EffectPanel::listenToPedals() {
    // The old handler names a row of the previous table and has to go even if the new effect has
    // no treadle.
    forgetPedals();
    const auto found = std::ranges::find_if(
        m_rows, [](const Row& row) { return row.param->control == ::Control::Treadle; });
    if (found == m_rows.end()) return;
    const auto row = static_cast<int>(found - m_rows.begin());
    const char* event = m_look.figure == u"wah"    ? kWahEvent
                        : m_look.category == u"NG" ? kVolumeEvent
                                                   : kWhammyEvent;
    EventManager::sharedInstance().addEventHandler(
        [this, row](const Json::Value&, const Json::Value& fired) {
            // Takes the same way as a hand on the screen, so a type's own `turn` applies here,
            // too.
            setValue(row, numberIn(member(fired, "value")));
        },
        {}, event);
}

void EffectPanel::forgetPedals() {
    // Which of the three was chosen isn't stored, so all are removed.
    for (const char* event : {kVolumeEvent, kWahEvent, kWhammyEvent}) {
        EventManager::sharedInstance().removeEventHandler(event);
    }
}
