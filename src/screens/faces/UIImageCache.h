#pragma once

#include <QCache>
#include <QImage>
#include <QObject>

/// Pictures that players gave their amps and pedals, read in the background and kept while there is
/// room. Main thread.
class UIImageCache : public QObject {
    Q_OBJECT

public:
    static UIImageCache& sharedInstance();

    /// Null until the file was read, and for one that is no picture.
    QImage imageNamed(const QString& file);
    /// The file has another picture now.
    void forget(const QString& file);
    /// Any file may have. What is shown stays until it was read anew.
    void readAllAgain();

    /// A picture from outside, never larger than a panel. Null for anything but PNG and JPEG, and
    /// for what would take too much memory. From any thread.
    static QImage decode(QIODevice& from);

signals:
    void loaded(const QString& file);

private:
    UIImageCache() = default;
    void read(const QString& file);

    static constexpr int kCostLimit = 12;
    QCache<QString, QImage> m_cache{kCostLimit};
};
