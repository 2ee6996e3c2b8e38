/*
 * Registers two effect types, one for amps and one for distortions, with the functions that draw
 * them, list their tile actions, order their controls and turn them. A look is put together from
 * files: the panel template gives the panel style and the number of controls, the listing gives
 * kind, figure and sort key. The background picture comes from the pack, or is requested while the
 * look goes out with the pack's icon or none. Once such a picture arrives, looksChanged() is
 * emitted so that looks can be asked for anew.
 */
#include "screens/packs/PackFaces.h"

#include "app/chain/SoundFlowController.h"
#include "app/packs/PackExchange.h"
#include "app/packs/packDeletion.h"
#include "core/text/formatWide.h"
#include "dsp/math/toInt.h"
#include "effects/amps/ampGroups.h"
#include "engine/presets/PresetEntry.h"
#include "packs/OlvexModelTable.h"
#include "screens/packs/Undo.h"
#include "screens/packs/packIcon.h"

namespace {

/// As a step that can be taken back.
void turnAsStep(CFx& fx, int parameter, float value) {
    // This is null for the later changes of a drag, which are then set without being recorded.
    UndoManager* const undo = Undo::sharedInstance().managerFor(fx, parameter);
    OlvexModelTable::modelOf(&fx)->setParameterAtIndex(parameter, value, undo);
}

// The actions hold the pack by reference, so they must not be run after the descriptor is gone. An
// amp can get both entries, a pedal at most "Delete".
std::vector<TileAction> tileActions(IFxDescriptor& pack) {
    std::vector<TileAction> actions;
    if (isAmpPack(&pack)) {
        actions.push_back({"Edit", [&] { packExchange().openInOlvex(toUtf8(pack.GetId())); }});
    }
    if (isDeletablePack(pack)) {
        actions.push_back({"Delete", [&] { packExchange().askToDelete(pack); }, true});
    }
    return actions;
}

std::vector<int> controlsInOrder(CFx& fx) {
    return OlvexModelTable::modelOf(&fx)->controlPanel().elementsInOrder();
}

/// The first of the addresses that a pack gives for its picture.
QUrl addressIn(const Json::Value& meta) {
    // A list that is missing or empty falls back on the single address: with "backgroundURLs" as
    // [] the value of "backgroundURL" is taken. StrictMode leaves a malformed address invalid
    // instead of mending it.
    const Json::Value& all = member(meta, "backgroundURLs");
    const Json::Value& one = all.isArray() && !all.empty() ? all[0] : member(meta, "backgroundURL");
    return QUrl(QString::fromStdString(stringIn(one)), QUrl::StrictMode);
}

/// How the picker shows what the player has built.
Json::Value ownListing(bool isAmp) {
    // The keys are the ones that lookOf() reads from a shipped pack's meta, so both sources pass
    // through the same code there.
    Json::Value listing;
    listing["kind"] = isAmp ? "Your amplifier" : "Your pedal";
    listing["figure"] = wordOf(isAmp ? ampFigure(kPlayersAmps) : Figure::Overdrive);
    listing["StoreSortKey"] = isAmp ? kPlayersAmps : 0;
    return listing;
}

}  // namespace

PackFaces::PackFaces() {
    // The look function keeps a reference to the packs and a pointer to this object, so both must
    // outlive the registered type.
    const auto add = [this](const wchar_t* typeName, const OlvexAmpPack& packs) {
        EffectType type;
        type.look = [&](IFxDescriptor& one) { return lookOf(packs, toUtf8(one.GetId())); };
        type.editor = "PackEditor.qml";
        type.actions = tileActions;
        type.turn = turnAsStep;
        type.order = controlsInOrder;
        addEffectType(typeName, std::move(type));
    };
    add(L"OlvexAmp", OlvexAmpPack::amps());
    add(L"OlvexDistortion", OlvexAmpPack::distortions());
    QObject::connect(&m_pictures, &PackPictures::arrived, &m_pictures,
                     [] { emit soundFlowController().looksChanged(); });
}

// Amps and distortions are told apart by which of the two collections was passed, that is by its
// address and not by the id.
EffectLook PackFaces::lookOf(const OlvexAmpPack& packs, const std::string& id) {
    const bool isAmp = &packs == &OlvexAmpPack::amps();
    // Without a readable template the null value stands in, so that the lookups below still have
    // something to search.
    const auto panel = readPackFile(packs.folderOf(id) / "template.json");
    const Json::Value& look = panel ? *panel : Json::Value::nullSingleton();
    QString name = QString::fromStdString(packs.nameOf(id));
    if (name.isEmpty()) name = "Damaged";
    // What the program ships says what it is; the player's copy may be older.
    const Json::Value listing =
        packs.isShipped(id) ? OlvexAmpPack::metaIn(packs.factoryFolder() / id) : ownListing(isAmp);
    return {.key = QString::fromStdString(id),
            .name = name,
            .kind = QString::fromStdString(stringIn(member(listing, "kind"))),
            .category = isAmp ? "Amp" : "STOMP",
            .figure = figureNamed(stringIn(member(listing, "figure"))),
            .picture =
                QString::fromStdString(pictureOf(packs, id, stringIn(member(look, "panelStyle")))),
            .controls = static_cast<int>(member(member(look, "elements"), "items").size()),
            .storeSortKey = toInt(numberIn(member(listing, "StoreSortKey")))};
}

std::string PackFaces::pictureOf(const OlvexAmpPack& packs, const std::string& id,
                                 const std::string& panelStyle) {
    const std::string name = OlvexAmpPack::backgroundFile(panelStyle);
    // A background in the pack wins. Only a player's pack asks the web for one, and fetch()
    // doesn't wait, so this call goes on to the icon. The download is saved under the same file
    // name that was looked for here.
    const std::string background = packs.pictureOf(id, name);
    if (!background.empty()) return background;
    if (packs.isUserPack(id)) {
        m_pictures.fetch(addressIn(OlvexAmpPack::metaIn(packs.folderOf(id))),
                         QString::fromStdString(packs.userFolderOf(id) / name));
    }
    // An icon that drawIcon() made is refused: it is itself a drawing of this look, and would end
    // up as a picture inside the next one.
    const std::string icon = packs.pictureOf(id, "icon.png");
    return cameWithPack(QString::fromStdString(icon)) ? icon : "";
}
