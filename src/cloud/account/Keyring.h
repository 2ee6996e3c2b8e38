#pragma once

#include <QObject>
#include <functional>
#include <memory>

/// Where passwords and tokens are kept. An item belongs to one address, so that it never goes to
/// another. Jobs run in the background and in the order given; they call back on the main thread,
/// unless `context` has gone.
class Keyring {
public:
    struct Item {
        QString address;
        QString key;
    };

    virtual ~Keyring() = default;
    /// An empty text if there is none. A locked keyring answers the same: never delete on it.
    virtual void read(const Item& item, QObject* context, std::function<void(QString)> done) = 0;
    virtual void write(const Item& item, const QString& secret, QObject* context,
                       std::function<void(bool kept)> done) = 0;
    virtual void remove(const Item& item, QObject* context,
                        std::function<void(bool gone)> done) = 0;
};

/// The desktop's, through QtKeychain. Where there is none, nothing is kept.
std::unique_ptr<Keyring> systemKeyring();
