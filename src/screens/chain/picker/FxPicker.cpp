/*
 * Lists the effects of one category that may replace the selected one, and tries them through the
 * trial that SoundFlowController holds. begin() starts the trial and fills the list; from then on
 * displayCategory() refills it, and pick() and bringBack() do nothing without a trial.
 * categoryChanged also announces current and forAmp, which is why it is emitted after a try even
 * though the category stays the same.
 */
#include "screens/chain/picker/FxPicker.h"

#include <algorithm>

#include "app/chain/pickerOrder.h"

FxPicker::FxPicker(QObject* parent) : QAbstractListModel(parent) {
    connect(&m_flow, &SoundFlowController::offersChanged, this, [this] {
        // Before the first begin() there is no category, and so nothing to refill.
        if (!m_category.isEmpty()) displayCategory(m_category);
    });
    connect(&m_flow, &SoundFlowController::looksChanged, this, [this] {
        // Looks are renewed in place, so the rows keep their order and a view its position until
        // the category is displayed again.
        for (Offer& offer : m_offers) offer.look = lookOf(*offer.descriptor);
        if (!m_offers.empty()) emit dataChanged(index(0), index(rowCount() - 1));
    });
}

int FxPicker::rowCount(const QModelIndex& parent) const {
    return parent.isValid() ? 0 : static_cast<int>(m_offers.size());
}

QHash<int, QByteArray> FxPicker::roleNames() const {
    return {{Key, "key"},       {Name, "name"},       {Kind, "kind"},        {Category, "category"},
            {Figure, "figure"}, {Picture, "picture"}, {Controls, "controls"}};
}

QVariant FxPicker::data(const QModelIndex& at, int role) const {
    if (!at.isValid()) return {};
    const EffectLook& look = m_offers[static_cast<std::size_t>(at.row())].look;
    switch (role) {
        case Key: return look.key;
        case Name: return look.name;
        case Kind: return look.kind;
        case Category: return look.category;
        case Figure: return wordOf(look.figure);
        case Picture: return look.picture;
        case Controls: {
            // Amplifiers show a window in place of dots.
            IFxDescriptor& descriptor = *m_offers[static_cast<std::size_t>(at.row())].descriptor;
            if (look.category == u"Amp") return 0;
            // A negative count means that the look names none, so the descriptor is asked instead.
            return look.controls < 0 ? controlsOf(descriptor) : look.controls;
        }
    }
    return {};
}

int FxPicker::current() const {
    CFx* const fx = m_flow.selectedFx();
    // Compares descriptors, not effects: a row stands for a kind of effect, of which the chain may
    // hold one. With nothing selected no row matches, which gives -1.
    const auto found = std::ranges::find_if(m_offers, [fx](const Offer& offer) {
        return fx && offer.descriptor == fx->GetDescriptor();
    });
    return found == m_offers.end() ? -1 : static_cast<int>(found - m_offers.begin());
}

bool FxPicker::begin() {
    CFx* const fx = m_flow.selectedFx();
    if (!fx) return false;
    m_flow.beginTrial();
    IFxCategory* category = fx->GetDescriptor()->GetCategory();
    // Set before displayCategory(), whose signal also makes QML read forAmp.
    m_forAmp = isAmp(*fx->GetDescriptor());
    displayCategory(category ? QString::fromStdWString(category->GetName()) : "FILT");
    return true;
}

void FxPicker::followSelection() {
    // A trial that still belongs to the selected place goes on; another begin() would refill the
    // list and start over.
    if (!m_flow.trial() || !m_flow.trial()->isHere()) begin();
}

void FxPicker::displayCategory(const QString& name) {
    beginResetModel();
    m_category = name;
    m_offers.clear();
    // An unknown name leaves the list empty, but the reset is still completed and announced.
    if (FxCategory* category = m_flow.model().Manager().FindCategory(name.toStdString())) {
        for (IFxDescriptor* one : category->GetDescriptors()) {
            m_offers.push_back({one, lookOf(*one)});
        }
    }
    const auto order = [](const Offer& offer) {
        return pickerKey(offer.look.storeSortKey, offer.look.figure, offer.look.kind,
                         offer.look.name);
    };
    // Offers with equal keys keep the order in which the category lists them.
    std::ranges::stable_sort(m_offers, {}, order);
    endResetModel();
    emit categoryChanged();
}

void FxPicker::pick(int row) {
    CFx* const old = m_flow.selectedFx();
    FxTrial* const trial = m_flow.trial();
    if (!old || !trial || row < 0 || row >= rowCount()) return;
    IFxDescriptor& offer = *m_offers[static_cast<std::size_t>(row)].descriptor;
    // Holds both ways: an amplifier can't take the place of another effect, nor the reverse.
    if (isAmp(offer) != isAmp(*old->GetDescriptor())) return;
    trial->put(offer);
    emit categoryChanged();
}

void FxPicker::bringBack() {
    if (!m_flow.trial()) return;
    m_flow.trial()->bringBack();
    emit categoryChanged();
}
