#include "app/packs/handOver.h"

#include <QClipboard>
#include <QGuiApplication>

#include "app/desktop/Pasteboard.h"
#include "core/files/files.h"
#include "packs/exchange/Packer.h"

namespace {
constexpr std::uintmax_t kMostArchiveBytes = 65 << 20;
}

const Packer* packerOfUrl(const QUrl& url) {
    for (const Packer* packer : {&DistortionPacker, &AmpPacker}) {
        const bool isFile =
            url.isLocalFile() &&
            url.path().endsWith(QString('.') + packer->extension, Qt::CaseInsensitive);
        const bool isLaunch = url.scheme().startsWith("dedevezi") && url.query() == packer->action;
        if (isFile || isLaunch) return packer;
    }
    return nullptr;
}

std::optional<std::string> takeDataInPasteboardByUrl(const Packer& packer, const QUrl& url) {
    if (url.query() != packer.action || !url.hasFragment()) return {};
    Pasteboard copy = Pasteboard::named(packer.pasteboardType);
    std::optional<std::string> data;
    // What Voxari put there itself is the amp as it went out, not as it comes back.
    if (!QGuiApplication::clipboard()->ownsClipboard()) {
        data = Pasteboard::general().data(packer.pasteboardType);
    }
    if (!data || data->empty()) data = copy.data(packer.pasteboardType);
    copy.clear();
    return data;
}

Result<void> exportPackWithId(const Packer& packer, const std::string& id, const AppScheme& to) {
    const auto archive = packer.packWithId(id);
    const auto data = archive ? readWhole(*archive, kMostArchiveBytes) : Failure{archive.error()};
    if (!data) return Failure{data.error()};
    Pasteboard boards[] = {Pasteboard::named(packer.pasteboardType), Pasteboard::general()};
    for (Pasteboard& board : boards) {
        if (auto put = board.setItems({{packer.pasteboardType, *data}}); !put) return put;
    }
    if (to.open(QString("?%1#general").arg(packer.action))) return {};
    for (Pasteboard& board : boards) board.clear();
    return Failure{"The other program could not be started."};
}
