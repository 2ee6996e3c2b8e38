#pragma once

#include "cloud/sharing/FacebookManager.h"
#include "cloud/sharing/ImageShackApi.h"
#include "cloud/sharing/SoundCloudUploader.h"

class MainController;

/// Joins the social log-in and the uploads to the browser, the launch addresses, the rows of the
/// settings, the looper and the usage reports. Main thread.
class Sharing : public QObject {
    Q_OBJECT
    Q_PROPERTY(FacebookManager* social READ social CONSTANT)
    Q_PROPERTY(SoundCloudUploader* upload READ upload CONSTANT)
    /// False when the desktop names no program for our scheme, by which the upload's sign-in ends.
    Q_PROPERTY(bool canBrowserReturn MEMBER m_canBrowserReturn NOTIFY desktopAnswered)

public:
    /// After the looper and the cloud were made.
    explicit Sharing(MainController& main);

    FacebookManager* social() { return &m_social; }
    SoundCloudUploader* upload() { return &m_upload; }
    ImageShackApi& images() { return m_images; }

    /// That of the uploaded track, to the clipboard.
    Q_INVOKABLE bool copyLink();

signals:
    void desktopAnswered();

private:
    void joinSocial(MainController& main);
    void joinUpload(MainController& main);
    void askDesktop();

    FacebookManager m_social;
    SoundCloudUploader m_upload;
    ImageShackApi m_images;
    bool m_canBrowserReturn = true;
    Registration m_hostSetting;
};
