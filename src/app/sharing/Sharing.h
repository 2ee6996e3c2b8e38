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

public:
    Sharing(Cloud& cloud, SamplerFiles& loops, LaunchUrls& launchUrls, const AppParts& app);

    FacebookManager* social() { return &m_social; }
    SoundCloudUploader* upload() { return &m_upload; }
    ImageShackApi& images() { return m_images; }

    /// That of the uploaded track, to the clipboard.
    Q_INVOKABLE bool copyLink();

private:
    void joinSocial(Cloud& cloud, SettingsCode& settings);
    void joinUpload(SamplerFiles& loops, SettingsCode& settings);

    FacebookManager m_social;
    SoundCloudUploader m_upload;
    ImageShackApi m_images;
    Registration m_hostSetting;
};
