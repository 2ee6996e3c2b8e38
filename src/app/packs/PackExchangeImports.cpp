#include <algorithm>

#include "app/chain/FxTrial.h"
#include "app/packs/PackExchange.h"
#include "app/packs/handOver.h"
#include "app/services/OutsideServices.h"
#include "core/debugOutput.h"
#include "core/events/PlayerNews.h"
#include "packs/OlvexModelTable.h"
#include "packs/exchange/Packer.h"

bool PackExchange::import(const QUrl& url) {
    const Packer* const packer = packerOfUrl(url);
    if (!packer) return false;
    if (packer == &AmpPacker) m_usage.logEvent("ImportOLVEXAMP", {}, "OLVEXIntegration");
    m_arrivals.push_back({packer, takeDataInPasteboardByUrl(*packer, url), url.path()});
    importArrivals();
    return true;
}

void PackExchange::importArrivals() {
    while (!m_asking && !m_arrivals.empty()) {
        const Arrival arrival = std::move(m_arrivals.front());
        m_arrivals.pop_front();
        unpack(arrival);
    }
}

void PackExchange::unpack(const Arrival& arrival) {
    const Packer& packer = *arrival.packer;
    if (!arrival.data && arrival.file.isEmpty()) return refuse("No pack was handed over.");
    const auto unpacked = arrival.data ? packer.importWithZipData(*arrival.data)
                                       : packer.importWithZipPath(arrival.file.toStdString());
    if (!unpacked) return refuse(unpacked.error());
    // A launch URL is the way back from editing, and replaces the player's own pack at once.
    const std::string id = packer.idOfNewlyImported();
    const bool mustAsk = !arrival.data || packer.packs().isShipped(id);
    if (!mustAsk || !packer.wouldChangePack()) return store(arrival, ReplaceOption::Replace);
    m_asking = arrival;
    emit replaceAsked(QString::fromStdString(packer.packs().nameOf(id)));
}

void PackExchange::replace() { answer(ReplaceOption::Replace); }
void PackExchange::keepBoth() { answer(ReplaceOption::KeepBoth); }
void PackExchange::cancelImport() { answer({}); }

void PackExchange::answer(std::optional<ReplaceOption> option) {
    const auto arrival = std::exchange(m_asking, {});
    if (!arrival) return;
    option ? store(*arrival, *option) : arrival->packer->discardImported();
    importArrivals();
}

void PackExchange::store(const Arrival& arrival, ReplaceOption option) {
    const Packer& packer = *arrival.packer;
    const PackKnobs knobs = arrival.data ? PackKnobs::Follow : PackKnobs::Stay;
    m_troubles.emplace();
    const auto id = packer.processAnyImported(option);
    if (id) &packer == &AmpPacker ? loadOlvexAmp(*id, knobs) : loadOlvexDistortion(*id);
    const auto troubles =
        std::exchange(m_troubles, {}).value_or(std::map<std::string, std::string>());
    if (!id) return refuse(id.error());
    for (const auto& [title, text] : troubles) {
        emit troubleFound(QString::fromStdString(title), QString::fromStdString(text));
    }
}

void PackExchange::followNews(const Json::Value& news) {
    const std::string text = news["text"].asString();
    m_troubles ? void(m_troubles->emplace(news["title"].asString(), text)) : answerPlayer(text);
}

void PackExchange::refuse(const std::string& reason) {
    debugOutput(__FILE__, __LINE__, "A pack was not imported: %s", reason.c_str());
    if (reason == kNeedsUpdate) {
        emit failed("Voxari needs an update", kNeedsUpdate, "Update",
                    AppScheme{"dedevezi"}.storePage());
    } else {
        emit failed("Not imported", QString::fromStdString(reason));
    }
}

void PackExchange::loadOlvexAmp(const std::string& id, PackKnobs knobs) {
    IFxDescriptor* const amp = OlvexModelTable(m_chain.model().Manager()).addAmp(id);
    if (!amp) return refuse("An amplifier and a pedal can't have the same id.");
    if (m_chain.trial()) m_chain.trial()->bringBack();  // it may be the one that gave way
    if (!m_chain.currentAmpIs(*amp) && m_chain.currentAmp()) {
        emit m_chain.replacing();  // the player may want the sound of before
        m_chain.selectFx(m_chain.currentAmp());
        m_chain.pickWithDescriptor(*amp);
        emit m_chain.replaced();
        emit m_chain.offersChanged();
    } else {
        reloadInChain(amp, knobs);
    }
    m_chain.saveStatus();
    emit ampOpened();
}

void PackExchange::loadOlvexDistortion(const std::string& id) {
    IFxDescriptor* const pedal = OlvexModelTable(m_chain.model().Manager()).addDistortion(id);
    if (!pedal) return refuse("An amplifier and a pedal can't have the same id.");
    reloadInChain(pedal, PackKnobs::Stay);
    m_isWaitingPedalOn = !m_chain.selectedFx() || m_chain.selectedFx()->active;
    setWaitingPedal(id);
}

/// The effects of one pack, or of all that have changed: reading anew fades the sound out.
void PackExchange::reloadInChain(IFxDescriptor* only, PackKnobs knobs) {
    dropAnswer();  // a pack that was damaged may be whole now
    const CFxs& fxs = m_chain.model().Fxs();
    for (int place = 0; place < fxs.Count(); ++place) {
        if (only && fxs.At(place)->GetDescriptor() != only) continue;
        const OlvexBaseModel* const open = OlvexModelTable::modelOf(fxs.At(place));
        if (!only && open && open->isPackUnchanged()) continue;
        m_chain.reloadPack(place, knobs);
    }
    emit m_chain.offersChanged();
}

QString PackExchange::waitingPedal() const {
    if (m_waitingPedal.empty()) return {};
    return QString::fromStdString(OlvexAmpPack::distortions().nameOf(m_waitingPedal));
}

void PackExchange::setWaitingPedal(const std::string& id) {
    if (id.empty() && m_waitingPedal.empty()) return;
    m_waitingPedal = id;
    emit waitingPedalChanged();
}

bool PackExchange::placeWaitingPedal(int place) {
    const CFxs& fxs = m_chain.model().Fxs();
    IFxDescriptor* const pedal = m_chain.model().Manager().FindDescriptor(m_waitingPedal);
    if (!pedal || place < 0 || place >= fxs.Count()) return false;
    if (isAmp(*fxs.At(place)->GetDescriptor())) return false;
    cancelWaitingPedal();
    // One that is there already was read anew, and its knobs belong to the sound.
    const bool isThere = fxs.At(place)->GetDescriptor() == pedal;
    if (!isThere) m_chain.replaceFx(place, *pedal, m_isWaitingPedalOn);
    m_chain.selectFx(fxs.At(place));
    return true;
}
