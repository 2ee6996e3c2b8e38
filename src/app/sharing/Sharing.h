#pragma once

#include "app/AppParts.h"
#include "cloud/sharing/FacebookManager.h"
#include "cloud/sharing/ImageShackApi.h"
#include "cloud/sharing/SoundCloudUploader.h"

class LaunchUrls;
class SamplerFiles;

/// Joins the social log-in and the uploads to the browser, the launch addresses, the rows of the
/// settings, the looper and the usage reports. Main thread.
class Sharing : public QObject {
    Q_OBJECT
    Q_PROPERTY(FacebookManager* social READ social CONSTANT)
    Q_PROPERTY(SoundCloudUploader* upload READ upload CONSTANT)
    /// False when the desktop names no program for our scheme, by which the upload's sign-in ends.
    Q_PROPERTY(bool canBrowserReturn MEMBER m_canBrowserReturn NOTIFY desktopAnswered)

public:
    Sharing(Cloud& cloud, SamplerFiles& loops, LaunchUrls& launchUrls, const AppParts& app);

    FacebookManager* social() { return &m_social; }
    SoundCloudUploader* upload() { return &m_upload; }
    ImageShackApi& images() { return m_images; }

    /// That of the uploaded track, to the clipboard.
    Q_INVOKABLE bool copyLink();

signals:
    void desktopAnswered();

private:
    void joinSocial(Cloud& cloud, SettingsCode& settings);
    void joinUpload(SamplerFiles& loops, SettingsCode& settings);
    void askDesktop();

    FacebookManager m_social;
    SoundCloudUploader m_upload;
    ImageShackApi m_images;
    bool m_canBrowserReturn = true;
    Registration m_hostSetting;
};
