#include "app/packs/AppScheme.h"

#include <QProcess>
#include <memory>

#include "app/desktop/openInBrowser.h"
#include "core/AppPreference.h"
#include "packs/exchange/Packer.h"

AppScheme AppScheme::ampDesign() {
    return {QString::fromStdString(
        AppPreference::stringValueOf("Olvex.AmpDesignScheme", "corvantaolvex"))};
}

QUrl AppScheme::storePage() const {
    const QUrl page(QString::fromStdString(
        AppPreference::stringValueOf("StorePage." + scheme.toStdString(), "")));
    return isWebPage(page) ? page : QUrl();
}

bool AppScheme::open(const QString& rest) const {
    return QProcess::startDetached("xdg-open", {scheme + "://" + rest});
}

void askExportTargets(const Packer& packer, QObject* context,
                      std::function<void(std::vector<ExportTarget>)> answer) {
    const auto targets = std::make_shared<std::vector<ExportTarget>>(
        std::vector<ExportTarget>{{{"devedezir"}, 11}, {{"dedevezi"}, 12}, {{"vantle"}, 22}});
    const auto unanswered = std::make_shared<std::size_t>(targets->size());
    for (std::size_t i = 0; i < targets->size(); ++i) {
        (*targets)[i].program.supportsApp(packer.extension, context, [=](bool accepts) {
            (*targets)[i].accepts = accepts;
            if (--*unanswered == 0) answer(*targets);
        });
    }
}
