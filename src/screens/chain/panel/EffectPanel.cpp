/*
 * Gives QML the selected effect as a list model with one row for each visible parameter, plus
 * properties for its looks, meters and layout. follow() takes over a newly selected effect and
 * fills m_rows and m_content; arrange() turns m_content and the room into m_layout. Row i,
 * m_content.controls[i] and m_layout.cells[i] belong to the same control, so the three must change
 * together. Edits go to the effect, and refresh() then tells the views which rows differ from it,
 * called by the observer and, while the panel is shown, by a timer.
 */
#include "screens/chain/panel/EffectPanel.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int kPollMs = 100;

/// Of tables that were put together from the same rows.
bool isSame(const ParamRow& a, const ParamRow& b) {
    // Range and stops are compared by address, not by content: equal numbers at another address
    // count as a change.
    return a.label == b.label && a.control == b.control && a.text == b.text && a.given == b.given &&
           a.range.data() == b.range.data() && a.stops.data() == b.stops.data();
}

/// The roles in which two states differ.
QList<int> differences(const ControlState& a, const ControlState& b) {
    QList<int> roles;
    if (a.stops != b.stops) roles << EffectPanel::Stops;
    if (a.entries != b.entries) roles << EffectPanel::Texts;
    if (a.value != b.value) roles << EffectPanel::Value << EffectPanel::Position;
    if (a.text != b.text) roles << EffectPanel::ValueText;
    if (a.isLit != b.isLit) roles << EffectPanel::Lit;
    return roles;
}
}  // namespace

EffectPanel::EffectPanel(QObject* parent) : QAbstractListModel(parent) {
    connect(&m_flow, &SoundFlowController::selectedFxChanged, this, &EffectPanel::follow);
    connect(&m_flow, &SoundFlowController::defaultsChanged, this, [this] {
        tellAll({Default, DefaultPosition});
    });
    connect(&m_flow, &SoundFlowController::looksChanged, this, [this] {
        if (!m_fx) return;
        m_look = lookOf(*m_fx);
        emit effectChanged();
        emit onChanged();
    });
    // The properties figure and hasWindow are told by figureChanged, so a new effect has to raise
    // it too.
    connect(this, &EffectPanel::effectChanged, this, &EffectPanel::figureChanged);
    m_poll.setInterval(kPollMs);
    connect(&m_poll, &QTimer::timeout, this, [this] {
        refresh();
        readMeters();
    });
    arrange();
    follow();
}

EffectPanel::~EffectPanel() {
    if (m_fx) m_fx->removeObserver(this);
}

void EffectPanel::setShown(bool shown) {
    if (shown == isShown()) return;
    shown ? m_poll.start() : m_poll.stop();
    if (shown) refresh();
    emit shownChanged();
}

/// While a preset is applied nothing is selected; the panel waits for what comes.
void EffectPanel::follow() {
    if (m_fx) m_fx->removeObserver(this);
    m_fx = m_flow.selectedFx();
    // The old rows, table and layout stay in place, so the panel keeps its controls until the next
    // selection.
    if (!m_fx) return;
    m_fx->addObserver(this);
    const auto table = effect() ? effect()->parameterRows() : std::span<const ParamRow>();
    const std::vector<int> oldOrder = std::exchange(m_order, panelOrderOf(*m_fx, table.size()));
    // With the same descriptor, order and rows the controls stay where they are, and a refresh
    // with the new presets is enough. Otherwise the whole model is reset.
    if (m_fx->GetDescriptor() == m_descriptor && m_order == oldOrder &&
        std::ranges::equal(table, m_table, isSame)) {
        refresh();
        tellAll({Default, DefaultPosition});
        emit onChanged();
        return;
    }
    // The order counts: takeRows() asks hasWindow(), which reads m_look, and arrange() needs the
    // controls and meters that both take calls collect. Until endResetModel() rows and cells don't
    // match, so nothing may read them in between.
    beginResetModel();
    m_descriptor = m_fx->GetDescriptor();
    m_look = lookOf(*m_fx);
    m_editor = editorOf(*m_descriptor);
    takeRows(table);
    takeMeters();
    arrange();
    endResetModel();
    emit effectChanged();
    emit onChanged();
    emit arranged();
    emit readingsChanged();
}

void EffectPanel::takeRows(std::span<const ParamRow> table) {
    // Rows point into m_table, so it may be refilled only together with them.
    m_table.assign(table.begin(), table.end());
    m_rows.clear();
    m_content.controls.clear();
    m_content.hasWindow = hasWindow();
    for (const int parameter : m_order) {
        const ParamRow& row = m_table[static_cast<std::size_t>(parameter)];
        // Left out of rows and controls alike, which keeps their indices equal: with the order 0,
        // 1, 2 and parameter 1 hidden, row 1 is parameter 2. The leading :: is needed because
        // Control is also a role of this class.
        if (row.control == ::Control::Hidden) continue;
        m_rows.push_back({parameter, &row, controlState(*effect(), parameter, row)});
        m_content.controls.push_back({row.label, row.control, row.card, row.isCardHead,
                                      likelyTexts(*effect(), parameter, row)});
    }
}

void EffectPanel::takeMeters() {
    m_meters = effect() ? effect()->meterRows() : std::span<const MeterRow>();
    m_readings.assign(m_meters.size(), {});
    m_content.meters.clear();
    for (const MeterRow& meter : m_meters) {
        m_content.meters.push_back({meter.label, ::Control::ReadOut, meter.card});
    }
}

void EffectPanel::refresh() {
    // The effect is asked for again before each row, so the loop ends if a listener to dataChanged
    // leaves the panel without one.
    for (int i = 0; effect() && i < rowCount(); ++i) {
        Row& row = m_rows[static_cast<std::size_t>(i)];
        ControlState now = controlState(*effect(), row.parameter, *row.param);
        const QList<int> roles = differences(row.state, now);
        if (roles.empty()) continue;
        row.state = std::move(now);
        emit dataChanged(index(i), index(i), roles);
        // The other cells of the card take Awake from this row's light, so they have to be told
        // although their own state is unchanged.
        if (row.param->isCardHead && roles.contains(Lit)) tellAll({Awake});
    }
    if (!effect()) return;
    // Another address or length means that the effect now has other meters. They are part of the
    // layout, so everything is placed again, but the parameter rows stay and no reset is needed.
    if (const auto meters = effect()->meterRows();
        meters.data() != m_meters.data() || meters.size() != m_meters.size()) {
        takeMeters();
        rearrange();
        emit readingsChanged();
    }
    if (const Figure figure = figureOf(*m_fx, m_look); figure != m_look.figure) {
        m_look.figure = figure;
        emit figureChanged();
    }
    if (const QString now = note(); now != m_note) {  // the amp was switched
        m_note = now;
        emit onChanged();
    }
}

/// An effect that is off measures nothing, and would keep its last reading.
void EffectPanel::readMeters() {
    std::vector<MeterReading> now;
    for (const MeterRow& meter : m_meters) {
        // isOn() is also false without an effect, so effect() is dereferenced only while one is
        // followed.
        now.push_back(isOn() ? readMeter(*effect(), meter) : MeterReading());
    }
    if (now == m_readings) return;
    m_readings = std::move(now);
    emit readingsChanged();
}

void EffectPanel::arrange() {
    // The second measure is the height with the chain folded: with the first values 401 + 136 =
    // 537.
    m_layout = arrangePanel(m_content, {m_size, m_size.height() + m_foldGain, m_compact});
}

void EffectPanel::rearrange() {
    arrange();
    tellAll({Label, Place, Diameter, Page, IsHead, IsBeside, Awake});
    emit arranged();
}

void EffectPanel::tellAll(const QList<int>& roles) {
    // Without rows the last index would be -1, which is no valid range.
    if (!m_rows.empty()) emit dataChanged(index(0), index(rowCount() - 1), roles);
}

QVariantList EffectPanel::cards() const {
    QVariantList all;
    for (const PanelCard& card : m_layout.cards) {
        all << QVariantMap{{"title", card.title},
                           {"place", card.place},
                           {"page", card.page},
                           {"toggle", card.toggle}};
    }
    return all;
}

QVariantList EffectPanel::meters() const {
    QVariantList all;
    for (const PanelCell& cell : m_layout.meters) {
        all << QVariantMap{{"label", cell.label}, {"place", cell.place}, {"page", cell.page}};
    }
    return all;
}

QVariantList EffectPanel::readings() const {
    QVariantList all;
    for (const auto& [level, text] : m_readings) {
        all << QVariantMap{{"level", level}, {"text", text}};
    }
    return all;
}

int EffectPanel::rowCount(const QModelIndex& parent) const {
    return parent.isValid() ? 0 : static_cast<int>(m_rows.size());
}

QHash<int, QByteArray> EffectPanel::roleNames() const {
    return {{Label, "label"},
            {WholeLabel, "wholeLabel"},
            {Control, "control"},
            {Value, "value"},
            {Position, "position"},
            {ValueText, "valueText"},
            {Lit, "lit"},
            {Default, "defaultValue"},
            {DefaultPosition, "defaultPosition"},
            {Stops, "stops"},
            {Texts, "texts"},
            {Place, "place"},
            {Diameter, "diameter"},
            {Page, "page"},
            {IsHead, "isHead"},
            {IsBeside, "isBeside"},
            {Awake, "awake"}};
}

QVariant EffectPanel::data(const QModelIndex& at, int role) const {
    if (!at.isValid()) return {};
    const auto i = static_cast<std::size_t>(at.row());
    const auto& [parameter, param, state] = m_rows[i];
    const PanelCell& cell = m_layout.cells[i];
    const float preset = m_fx ? m_flow.defaultParameter(*m_fx, parameter) : state.value;
    switch (role) {
        case Label: return cell.label;
        case WholeLabel: return m_content.controls[i].wholeLabel();
        case Control: return static_cast<int>(param->control);
        case Value: return state.value;
        case Position: return param->travel().positionOf(state.value);
        case ValueText: return state.text;
        case Lit: return state.isLit;
        case Default: return preset;
        case DefaultPosition: return param->travel().positionOf(preset);
        case Stops: return QVariantList(state.stops.begin(), state.stops.end());
        case Texts: return state.entries;
        case Place: return cell.place;
        case Diameter: return cell.knob;
        case Page: return cell.page;
        case IsHead: return cell.isHead;
        case IsBeside: return cell.isBeside;
        // The toggle is a row number, and that row's light decides, not its value: a switch may be
        // lit at its first stop.
        case Awake: return cell.toggle < 0 || m_rows[cell.toggle].state.isLit;
    }
    return {};
}

void EffectPanel::setValue(int row, qreal value) {
    if (!m_fx) return;
    turn(*m_fx, m_rows.at(static_cast<std::size_t>(row)).parameter, static_cast<float>(value));
}

/// The way back to the preset's position gives its very value, without the rounding of the span.
void EffectPanel::setPosition(int row, qreal position) {
    if (!m_fx) return;
    const Row& shown = m_rows.at(static_cast<std::size_t>(row));
    const KnobSpan span = shown.param->travel();
    const auto at = static_cast<float>(position);
    const float preset = m_flow.defaultParameter(*m_fx, shown.parameter);
    // DefaultPosition hands out this same float, so narrowing it again loses nothing and == can
    // hold. The ends are left out: a preset from beyond the span sits there too, and then the
    // span's own end is set.
    const bool isPresets = at > 0.0f && at < 1.0f && at == span.positionOf(preset);
    setValue(row, isPresets ? preset : span.valueAt(at));
}

void EffectPanel::flip(int row) {
    const ControlState& state = m_rows.at(static_cast<std::size_t>(row)).state;
    // Needs at least one stop. With stops 0 and 1, a value of 0.4 is nearer to the first, so 1 is
    // set; from 0.8 it goes back to 0.
    setValue(row, state.isAtLastStop() ? state.stops.front() : state.stops.back());
}

void EffectPanel::toggle() {
    if (m_fx) SoundFlowController::toggleFx(*m_fx);
}

void EffectPanel::OnFxActiveStateChanged(CFx*) { emit onChanged(); }

/// One parameter may move others, and change their texts and stops.
void EffectPanel::OnFxParameterValueChanged(CFx*, int parameter) {
    // Must come first, so that turned() carries the new text. A hidden parameter has no row and
    // raises no turned(), but what it moved is still told.
    refresh();
    const auto found = std::ranges::find(m_rows, parameter, &Row::parameter);
    if (found == m_rows.end()) return;
    const auto row = static_cast<std::size_t>(found - m_rows.begin());
    emit turned(m_content.controls[row].wholeLabel(), found->state.text);
}
