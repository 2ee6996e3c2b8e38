/*
 * Keeps passwords in the desktop's keyring through QtKeychain. Each operation builds a job bound
 * to the item's address and key, connects its finish to the caller's callback and starts it;
 * errors are reduced to an empty text or false.
 */
#include "cloud/account/Keyring.h"

#include <qt6keychain/keychain.h>

namespace {

using namespace QKeychain;

/// A job deletes itself when it has finished.
template <class Kind, class Done>
Kind* makeJob(const Keyring::Item& item, QObject* context, Done done) {
    auto* const job = new Kind("Voxari:" + item.address);
    job->setKey(item.key);
    // Otherwise QtKeychain may write the secret to plain settings when it finds no keyring.
    job->setInsecureFallback(false);
    QObject::connect(job, &Job::finished, context, [job, done] { done(*job); });
    return job;
}

class SystemKeyring : public Keyring {
    void read(const Item& item, QObject* context, std::function<void(QString)> done) override {
        makeJob<ReadPasswordJob>(item, context, [done](const ReadPasswordJob& job) {
            done(job.error() ? QString() : job.textData());
        })->start();
    }
    void write(const Item& item, const QString& secret, QObject* context,
               std::function<void(bool)> done) override {
        auto* const job = makeJob<WritePasswordJob>(
            item, context, [done](const Job& written) { done(!written.error()); });
        job->setTextData(secret);
        job->start();
    }
    void remove(const Item& item, QObject* context, std::function<void(bool)> done) override {
        makeJob<DeletePasswordJob>(item, context, [done](const Job& job) {
            // An entry that was never there counts as gone, so removing twice succeeds.
            done(!job.error() || job.error() == EntryNotFound);
        })->start();
    }
};

}  // namespace

std::unique_ptr<Keyring> systemKeyring() { return std::make_unique<SystemKeyring>(); }
