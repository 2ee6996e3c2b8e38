#pragma once

#include <QQuickImageProvider>
#include <filesystem>

/// Gives QML the covers that songs hold, as rounded squares. They are read off the main thread.
class CoverProvider : public QQuickImageProvider {
public:
    CoverProvider() : QQuickImageProvider(Image, ForceAsynchronousImageLoading) {}

    /// From then on the engine's images can have these addresses.
    static void addTo(QQmlEngine& engine);
    static QString addressOf(const std::filesystem::path& song);

    QImage requestImage(const QString& id, QSize* size, const QSize& wanted) override;
};
