/*
 * Adds the effects that are built from packs to the application. The constructor registers how
 * amps and distortions look, listens for news about packs and only then starts the table, so both
 * are in place by the time it runs.
 */
#include "screens/packs/PackEffects.h"

#include "app/MainController.h"
#include "core/formatWide.h"
#include "core/notifications.h"
#include "screens/chain/EffectLook.h"

namespace {

EffectType typeOf(const OlvexAmpPack& packs, const char* kind, const char* category) {
    // Keeps a reference to the packs and bare pointers to the texts, so all of them must outlive
    // it; the callers pass literals. The pack is read at each call, not once at registration.
    const auto look = [=, &packs](IFxDescriptor& descriptor) {
        const std::string id = toUtf8(descriptor.GetId());
        const auto panel = readPackFile(packs.folderOf(id) / "template.json");
        const QString name = QString::fromStdString(packs.nameOf(id));
        return EffectLook{
            .key = name,
            .name = name,
            .kind = kind,
            .category = category,
            .figure = "overdrive",
            .picture = QString::fromStdString(packs.pictureOf(id, "icon.png")),
            .controls =
                panel ? static_cast<int>(member(member(*panel, "elements"), "items").size()) : 0};
    };
    return {look, QStringLiteral("EffectEditor.qml"), {}, {}};
}

}  // namespace

PackEffects::PackEffects(FxDescriptorManager& manager) : table(manager) {
    addEffectType(L"OlvexAmp", typeOf(OlvexAmpPack::amps(), "Amplifier built of stages", "Amp"));
    addEffectType(L"OlvexDistortion",
                  typeOf(OlvexAmpPack::distortions(), "Pedal built of stages", "STOMP"));
    m_news = observeNotification(kPackNews, [](const Notification& what) {
        // Passes the text of the news on to the main controller for the player to see.
        mainController().news.call(what.info["text"].asString());
    });
    table.start();
}
