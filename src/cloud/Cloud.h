#pragma once

#include "cloud/HarvoApiReachability.h"
#include "cloud/account/HarvoRegistrationManager.h"

class IFxDescriptorProvider;

/// All that shares presets, joined. Making it opens no connection and no keyring. Main thread.
///
/// http/ has the rules for every request to an outside service; account/ the log-in, and secrets,
/// each for one address; presets/ pages of records, and what a player does with a shared preset.
/// Every callback comes with a context object, and deleting that cancels the request.
struct Cloud {
    /// `known` are the effects that a chain can play here.
    explicit Cloud(IFxDescriptorProvider& known, std::unique_ptr<Keyring> secrets = systemKeyring())
        : effects(known), keyring(std::move(secrets)) {
        QObject::connect(&api, &HarvoApiImpl::unanswered, &reachability,
                         &HarvoApiReachability::check);
    }

    /// The comment that the player is writing on a preset, kept until it is sent.
    QString& draft(const QString& presetId) {
        return m_drafts[HarvoApiImpl::hostSetting() + ' ' + presetId];
    }

    IFxDescriptorProvider& effects;
    std::unique_ptr<Keyring> keyring;
    HarvoApiImpl api;
    HarvoApiReachability reachability;
    HarvoCloudBufferingManager cache;
    HarvoRegistrationManager account{api, cache, *keyring};

private:
    QHash<QString, QString> m_drafts;
};
