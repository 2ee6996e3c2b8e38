/*
 * Makes the sharing, log-in and upload objects of the app known to QML by name: Sharing is a
 * singleton taken from the main controller, and the other two types can't be created there.
 */
#pragma once

#include "app/sharing/Sharing.h"
#include "screens/main/appTypes.h"

struct SharingForQml {
    Q_GADGET
    QML_FOREIGN(Sharing)
    QML_NAMED_ELEMENT(Sharing)
    QML_SINGLETON

public:
    static Sharing* create(QQmlEngine*, QJSEngine*) { return lentToQml(*mainController().sharing); }
};

struct SocialLogInForQml {
    Q_GADGET
    QML_FOREIGN(FacebookManager)
    QML_NAMED_ELEMENT(SocialLogIn)
    QML_UNCREATABLE("It is Sharing.social.")
};

struct AudioUploadForQml {
    Q_GADGET
    QML_FOREIGN(SoundCloudUploader)
    QML_NAMED_ELEMENT(AudioUpload)
    QML_UNCREATABLE("It is Sharing.upload.")
};
