/*
 * Mirrors the chain as a list of tiles and computes where each one stands. It observes the chain
 * and every effect in it; a change there updates m_tiles first, then arrange() rebuilds m_widths
 * and m_lefts, which run parallel to the tiles by index. What the player does with a tile goes to
 * SoundFlowController or the effect and doesn't touch the tiles: they change only when the
 * observer calls come in.
 */
#include "screens/chain/strip/ChainStrip.h"

#include <algorithm>
#include <cmath>

#include "screens/chain/strip/stripLayout.h"
#include "screens/faces/UIImageCache.h"

namespace {

// From this many controls on, an effect gets the wide tile of a cabinet.
constexpr int kRackControls = 9;

double widthOf(const EffectLook& look, int controls, bool compact) {
    // Asked first, so an amplifier has its own width however many controls it has.
    if (look.category == u"Amp") return compact ? 118.0 : 170.0;
    const bool wide = isCabinet(look.figure) || controls >= kRackControls;
    if (wide) return compact ? 84.0 : 118.0;
    return compact ? 72.0 : 96.0;
}

double minGap(bool compact) { return compact ? 14.0 : 10.0; }

}  // namespace

ChainStrip::ChainStrip(QObject* parent) : QAbstractListModel(parent) {
    CFxs& fxs = m_flow.model().Fxs();
    fxs.addObserver(this);
    // Effects that are already in the chain cause no insert call, so they are followed here.
    for (auto* fx : fxs.items()) m_tiles.push_back(follow(fx));
    arrange();
    connect(&m_flow, &SoundFlowController::selectedFxChanged, this, &ChainStrip::currentChanged);
    connect(&m_flow, &SoundFlowController::offersChanged, this,
            [] { UIImageCache::sharedInstance().readAllAgain(); });
    connect(&m_flow, &SoundFlowController::looksChanged, this, [this] {
        for (Tile& tile : m_tiles) tile.look = lookOf(*tile.fx);
        if (!m_tiles.empty()) emit dataChanged(index(0), index(rowCount() - 1));
    });
}

ChainStrip::~ChainStrip() {
    // The chain and its effects may outlive the strip and would go on calling it, so it leaves
    // both.
    m_flow.model().Fxs().removeObserver(this);
    for (const Tile& tile : m_tiles) tile.fx->removeObserver(this);
}

// Starts observing the effect, so whoever drops the tile must call removeObserver first. Each item
// of the chain has to be a CFx, as the cast doesn't check. An effect without a processor counts as
// having no controls and gets a tile by its look alone.
ChainStrip::Tile ChainStrip::follow(qk::audioprocessor::AudioProcessor* one) {
    auto* const fx = static_cast<CFx*>(one);
    fx->addObserver(this);
    DSPLib::MultiChannelFx* const effect = fx->GetEffect();
    return {fx, lookOf(*fx), effect ? controlsOf(effect->parameterRows()) : 0};
}

int ChainStrip::rowCount(const QModelIndex& parent) const {
    return parent.isValid() ? 0 : static_cast<int>(m_tiles.size());
}

QHash<int, QByteArray> ChainStrip::roleNames() const {
    return {{Key, "key"},           {Name, "name"},     {Kind, "kind"},
            {Category, "category"}, {Figure, "figure"}, {HasWindow, "hasWindow"},
            {Picture, "picture"},   {On, "on"},         {Note, "note"},
            {Left, "slotX"},        {Width, "wide"}};
}

QVariant ChainStrip::data(const QModelIndex& at, int role) const {
    if (!at.isValid()) return {};
    const auto row = static_cast<std::size_t>(at.row());
    const EffectLook& look = m_tiles[row].look;
    switch (role) {
        case Key: return look.key;
        case Name: return look.name;
        case Kind: return look.kind;
        case Category: return look.category;
        case Figure: return wordOf(look.figure);
        case HasWindow: return hasWindow(look.figure);
        case Picture: return look.picture;
        case On: return m_tiles[row].fx->active.load();
        case Note: return m_flow.noteOn(*m_tiles[row].fx);
        case Left: return m_lefts[row];
        case Width: return m_widths[row];
    }
    return {};
}

void ChainStrip::setRoom(qreal room) {
    // A binding that writes the same value again causes no new layout and no signal.
    if (room == m_room) return;
    m_room = room;
    arrange();
}

void ChainStrip::setCompact(bool compact) {
    if (compact == m_compact) return;
    m_compact = compact;
    arrange();
}

void ChainStrip::setGrowth(qreal growth) {
    if (growth == m_growth) return;
    m_growth = growth;
    arrange();
}

/// In whole pixels: by a rounding error, tiles that fill the room exactly would seem to scroll.
qreal ChainStrip::length() const {
    if (m_tiles.empty()) return 0.0;
    // The first gap is added again as the margin at the right end. Two tiles of 96 in a room of
    // 1192 have gaps of 333.33, so the sum is 762.67 + 96 + 333.33, rounded to 1192.
    return std::round(m_lefts.back() + m_widths.back() + m_lefts.front());
}

int ChainStrip::current() const { return placeOf(m_flow.selectedFx()); }

int ChainStrip::placeOf(CFx* fx) const {
    const auto found = std::ranges::find(m_tiles, fx, &Tile::fx);
    return found == m_tiles.end() ? -1 : static_cast<int>(found - m_tiles.begin());
}

void ChainStrip::arrange() {
    m_widths.clear();
    for (const Tile& tile : m_tiles) {
        // Rounded down so that the tiles have whole widths: 118 at a growth of 1.25 gives 147, not
        // 147.5.
        m_widths.push_back(std::floor(m_growth * widthOf(tile.look, tile.controls, m_compact)));
    }
    m_lefts = stripLayout(m_widths, m_room, minGap(m_compact));
    // The note goes along with the positions because it can depend on other effects in the chain,
    // not just on the tile's own.
    if (!m_tiles.empty()) emit dataChanged(index(0), index(rowCount() - 1), {Left, Width, Note});
    // Emitted for an empty chain too, since length and count hang on it.
    emit arranged();
}

void ChainStrip::select(int place) { m_flow.selectFx(m_tiles.at(static_cast<size_t>(place)).fx); }

void ChainStrip::switchOn(int place, bool on) {
    CFx* const fx = m_tiles.at(static_cast<std::size_t>(place)).fx;
    SoundFlowController::switchFx(*fx, on);
}

// Moves the tile by one place at most in each call. The caller has to continue with the place
// returned, as the old one may now belong to the neighbour.
int ChainStrip::drag(int place, qreal left) {
    const int next = reorderStep(m_widths, m_room, minGap(m_compact), place, left);
    m_flow.exchangeFx(place, next);
    return next;
}

void ChainStrip::lift(int place, qreal by) {
    const bool isOn = m_tiles.at(static_cast<std::size_t>(place)).fx->active;
    // The present state is passed in because in the middle of the way it decides: at 0.5 an effect
    // that is on stays on, and one that is off stays off.
    switchOn(place, dragToggle(by, isOn));
}

void ChainStrip::OnItemReplaced(int place, qk::audioprocessor::AudioProcessor* fx) {
    Tile& tile = m_tiles[static_cast<std::size_t>(place)];
    // Must come before the tile is overwritten, which loses the pointer to the old effect.
    tile.fx->removeObserver(this);
    tile = follow(fx);
    emit dataChanged(index(place), index(place));
    arrange();
}

void ChainStrip::OnItemWillInsert(int place, qk::audioprocessor::AudioProcessor*) {
    // Opens the insertion that OnItemInserted() closes with endInsertRows(). The two calls have to
    // come as a pair, with no other change of rows between them.
    beginInsertRows({}, place, place);
}

void ChainStrip::OnItemInserted(int place, qk::audioprocessor::AudioProcessor* fx) {
    m_tiles.insert(m_tiles.begin() + place, follow(fx));
    // Placeholders until arrange(). Views read the new row as soon as endInsertRows() is called,
    // and data() indexes both lists by row.
    m_widths.insert(m_widths.begin() + place, 0.0);
    m_lefts.insert(m_lefts.begin() + place, 0.0);
    endInsertRows();
    arrange();
}

void ChainStrip::OnItemRemoved(int place, qk::audioprocessor::AudioProcessor*) {
    beginRemoveRows({}, place, place);
    // The tile still holds the effect here; after the erase there would be nothing left to
    // unsubscribe from.
    m_tiles[static_cast<std::size_t>(place)].fx->removeObserver(this);
    m_tiles.erase(m_tiles.begin() + place);
    endRemoveRows();
    arrange();
}

void ChainStrip::OnItemsExchanged(int first, int second) {
    const auto [low, high] = std::minmax(first, second);
    // A model can only move rows, so an exchange is told as one or two moves. For A B C D with
    // places 1 and 3, the first move brings D to 1: A D B C.
    beginMoveRows({}, high, high, {}, low);
    std::rotate(m_tiles.begin() + low, m_tiles.begin() + high, m_tiles.begin() + high + 1);
    endMoveRows();
    if (high - low > 1) {
        // The second move takes B from 2 to the end: A D C B. Qt counts the destination as before
        // the move, hence high + 1. Neighbours are already exchanged by the first move.
        beginMoveRows({}, low + 1, low + 1, {}, high + 1);
        std::rotate(m_tiles.begin() + low + 1, m_tiles.begin() + low + 2,
                    m_tiles.begin() + high + 1);
        endMoveRows();
    }
    arrange();
    // The selected effect may be the same and yet stand at another place.
    emit currentChanged();
}

void ChainStrip::OnFxActiveStateChanged(CFx* fx) {
    const int place = placeOf(fx);
    emit dataChanged(index(place), index(place), {On});
    emit dataChanged(index(0), index(rowCount() - 1), {Note});  // an amp has one for its cabinet
}

void ChainStrip::OnFxParameterValueChanged(CFx* fx, int) {
    const int place = placeOf(fx);
    EffectLook& look = m_tiles[static_cast<std::size_t>(place)].look;
    const auto figure = figureOf(*fx, look);
    // Parameters change often while a knob is turned, so views are only told when the figure
    // really differs.
    if (figure == look.figure) return;
    look.figure = figure;
    emit dataChanged(index(place), index(place), {Figure});
}

void ChainStrip::OnFxFailed(CFx* fx) {
    emit broken(m_tiles[static_cast<std::size_t>(placeOf(fx))].look.name);
}
