/*
 * Gathers facts on the main thread, packs them in a background job, and opens a mail with a copy
 * of the archive attached. createAttachFile() first takes a snapshot into Facts, so the job needs
 * neither the settings nor the audio object. writeReport() then writes each text twice, as a loose
 * file and as an entry of the archive. showReportMail() builds nothing itself: it attaches what
 * the last finished run left behind.
 */
#include "app/help/BugReporter.h"

#include <map>

#include "app/DspBuildInfo.h"
#include "app/desktop/mail.h"
#include "app/help/deviceInformation.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/formats/plist.h"
#include "core/formats/zip.h"

namespace fs = std::filesystem;

namespace {

constexpr char kIdentifier[] = "voxari";
constexpr char kLog[] = "application.log";
constexpr const char* kSecretKeys[] = {"HarvoCloudUserCredential", "Registration.Password",
                                       "Registration.PasswordConfirm"};
// Goes to the player through packed(). It has to name what reportFiles() gathers, so a new kind of
// fact needs a word here too.
constexpr char kContents[] =
    "The report holds your settings without passwords, the log of this run, Voxari's version, "
    "your user name, and a description of this computer: name, model, processor, memory, disk, "
    "system, sound device and network address.";

/// What only the main thread may read.
struct Facts {
    Json::Value settings;
    Json::Value program;
    Json::Value sound;
};

// Removes the keys from a copy, so the live settings keep them. Each key is one whole member name,
// dots included, not a path into nested objects. A further setting that must stay out of the
// report needs its key in kSecretKeys.
Json::Value settingsWithoutSecrets() {
    Json::Value settings = AppPreference::file().values();
    for (const char* key : kSecretKeys) settings.removeMember(key);
    return settings;
}

Json::Value programInformation() {
    const DspBuildInfo build = getDspBuildInfo();
    return jsonObject({{"CFBundleIdentifier", kIdentifier},
                       {"CFBundleDisplayName", "Voxari"},
                       {"CFBundleVersion", build.version},
                       {"CFBundleShortVersionString", build.version},
                       {"Revision", build.revision},
                       {"BuildTime", build.buildDate + " " + build.buildTime},
                       {"QtVersion", qVersion()}});
}

/// By name.
std::map<std::string, std::string> reportFiles(const Facts& facts) {
    Json::Value device = deviceInformation();
    // The sound facts go in flat beside those of the device; a key that both had would end with
    // the sound's value.
    for (const std::string& key : facts.sound.getMemberNames()) device[key] = facts.sound[key];
    std::map<std::string, std::string> files = {
        {std::string(kIdentifier) + ".plist", formatPlist(facts.settings)},
        {"Info.plist", formatPlist(facts.program)},
        {"DeviceInfo.plist", formatPlist(device)},
        {"BundleInfo.txt", formatJson(jsonObject({{"bundleIdentifier", kIdentifier},
                                                  {"infoDictionary", facts.program}}))},
    };
    // A log that can't be read is left out, and the report is made without it.
    if (auto log = readWhole(docPath() / kLog, 256 << 20)) files[kLog] = std::move(*log);
    return files;
}

/// A mail shows an attachment under the name of its file.
fs::path attachment() { return tmpPath() / "debugInfo.zip"; }

// The first step that fails ends the report and hands back its reason. The attachment is copied
// last, after finish(), so it comes only from a completed archive.
Result<void> writeReport(const Facts& facts) {
    const fs::path folder = tmpPath() / "report";
    std::error_code ignored;  // writing tells the reason
    // Otherwise files of an earlier report, such as a log that this one lacks, would stay in the
    // folder.
    fs::remove_all(folder, ignored);
    fs::create_directory(folder, ignored);
    ZipWriter archive(BugReporter::attachFileName());
    for (const auto& [name, content] : reportFiles(facts)) {
        if (auto written = writeWhole(folder / name, content, Readers::OwnerOnly); !written)
            return written;
        if (auto added = archive.add(name, content); !added) return added;
    }
    if (auto finished = archive.finish(); !finished) return finished;
    return copyFile(BugReporter::attachFileName(), attachment());
}

}  // namespace

fs::path BugReporter::attachFileName() { return tmpPath() / "reportAttach.zip"; }

void BugReporter::createAttachFile() {
    // A second press during the job emits nothing; the running job still reports its own end.
    if (m_job.isRunning()) return;
    emit collecting();
    // Read before the job starts, because these sources belong to the main thread. The job's
    // function holds its own copy of the facts, which outlives this call.
    const Facts facts{settingsWithoutSecrets(), programInformation(), soundInformation(m_audioIO)};
    m_job.start([facts](const auto&) { return writeReport(facts); },
                [this](const Result<void>& written) {
                    if (written) return emit packed(kContents);
                    emit failed("The report could not be written", written.error().c_str());
                });
}

void BugReporter::showReportMail() {
    const Mail mail{.to = AppPreference::stringValueOf("BugReport.Address", ""),
                    .subject = mailTitle,
                    .body = "Bug Description:\n\nReproduce Steps:\n",
                    .attachment = attachment()};
    composeMail(mail, this, [this](const Result<void>& opened) {
        if (opened) return;
        const std::string where = "\n\nThe report lies in " + attachFileName().string();
        emit failed("No mail was opened", QString::fromStdString(opened.error() + where));
    });
}
