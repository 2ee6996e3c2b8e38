#pragma once

#include "cloud/HarvoApiReachability.h"
#include "cloud/account/HarvoRegistrationManager.h"

/// All that shares presets, joined. Making it opens no connection and no keyring. Main thread.
struct Cloud {
    explicit Cloud(std::unique_ptr<Keyring> secrets = systemKeyring())
        : keyring(std::move(secrets)) {
        QObject::connect(&api, &HarvoApiImpl::unanswered, &reachability,
                         &HarvoApiReachability::check);
    }

    std::unique_ptr<Keyring> keyring;
    HarvoApiImpl api;
    HarvoApiReachability reachability;
    HarvoCloudBufferingManager cache;
    HarvoRegistrationManager account{api, cache, *keyring};
};
