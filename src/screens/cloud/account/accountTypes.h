/*
 * Offers the application's existing account controller to QML as the singleton CloudAccount, and
 * makes CloudWork known there without a name of its own.
 */
#pragma once

#include "app/cloud/AccountController.h"
#include "screens/main/appTypes.h"

struct CloudAccountForQml {
    Q_GADGET
    QML_FOREIGN(AccountController)
    QML_NAMED_ELEMENT(CloudAccount)
    QML_SINGLETON

public:
    static AccountController* create(QQmlEngine*, QJSEngine*) {
        return lentToQml(*mainController().account);
    }
};

struct CloudWorkForQml {
    Q_GADGET
    QML_FOREIGN(CloudWork)
    QML_ANONYMOUS
};
