/*
 * Describes the machine from text files of the kernel, from Qt and from the C library, as flat
 * JSON objects. Small helpers fetch one fact each and turn an empty text or an unreadable number
 * into null, while those for disk and user leave out their keys if the system call fails. Nothing
 * is cached, so each call reads everything again. soundInformation() asks the audio object
 * instead, and gives either its trouble or its format.
 */
#include "app/help/deviceInformation.h"

#include <pwd.h>
#include <unistd.h>

#include <QDir>
#include <QNetworkInterface>
#include <QSysInfo>
#include <array>
#include <filesystem>
#include <fstream>

#include "audio/io/QKAudioIO.h"
#include "core/text/numbers.h"

namespace {

Json::Value textOrNull(const QString& text) {
    return text.isEmpty() ? Json::Value() : Json::Value(text.toStdString());
}

/// Of a file of the kernel: the first line, or what follows the colon in the line with that label.
QString lineOf(const char* file, std::string_view label = "") {
    // A file that can't be opened gives no lines, and so an empty text. With the label "MemTotal",
    // the line "MemTotal:   16384 kB" becomes "16384 kB". An empty label matches the first line,
    // which is kept whole.
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) {
        if (!line.starts_with(label)) continue;
        if (!label.empty()) line.erase(0, line.find(':') + 1);
        // c_str() ends the text at its first zero byte, which is how a device tree closes its
        // strings.
        return QString::fromUtf8(line.c_str()).trimmed();
    }
    return {};
}

// `unit` brings the number to bytes or hertz: 16384 with a unit of 1024 gives 16777216.
Json::Value countOrNull(const QString& text, double unit) {
    const auto number = parseNumber(text.toStdString());
    return number ? Json::Value(static_cast<Json::UInt64>(*number * unit)) : Json::Value();
}

/// A PC names itself in its firmware, a small board in its device tree.
QString modelName() {
    const QString name = lineOf("/sys/class/dmi/id/product_name");
    return name.isEmpty() ? lineOf("/proc/device-tree/model") : name;
}

// cpufreq counts in kHz, so 3600000 becomes 3600000000 Hz. Without it, the current clock in MHz
// from cpuinfo has to do, times a million.
Json::Value cpuFrequency() {
    const Json::Value most =
        countOrNull(lineOf("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"), 1e3);
    return most.isNull() ? countOrNull(lineOf("/proc/cpuinfo", "cpu MHz"), 1e6) : most;
}

// Takes the first wired or wireless card that has an address, and passes over other types such as
// loopback.
QString macaddress() {
    for (const QNetworkInterface& one : QNetworkInterface::allInterfaces()) {
        const bool isCard =
            one.type() == QNetworkInterface::Ethernet || one.type() == QNetworkInterface::Wifi;
        if (isCard && !one.hardwareAddress().isEmpty()) return one.hardwareAddress();
    }
    return {};
}

void addDisk(Json::Value& information) {
    std::error_code error;
    const auto disk = std::filesystem::space(QDir::homePath().toStdString(), error);
    if (error) return;
    information["totalDiskSpace"] = Json::UInt64{disk.capacity};
    information["freeDiskSpace"] = Json::UInt64{disk.available};
}

void addUser(Json::Value& information) {
    passwd entry{};
    passwd* user = nullptr;
    // The strings of `entry` lie in this buffer, so they must be copied before it goes. An entry
    // too long for it makes the call fail. A result of 0 with a null `user` means that there is no
    // such user.
    std::array<char, 4096> texts{};
    if (getpwuid_r(getuid(), &entry, texts.data(), texts.size(), &user) != 0 || !user) return;
    information["userName"] = textOrNull(user->pw_name);
    // This field may hold more after commas: "Full Name,Room 5" gives "Full Name".
    information["fullUserName"] = textOrNull(QString(user->pw_gecos).section(',', 0, 0));
}

}  // namespace

Json::Value deviceInformation() {
    const QString processor = QSysInfo::currentCpuArchitecture();
    const bool isPc = processor == "x86_64" || processor == "i386";
    Json::Value information = jsonObject({
        {"platform", textOrNull(processor)},
        {"hwmodel", textOrNull(lineOf("/proc/cpuinfo", "model name"))},
        {"platformString", isPc ? "iPad Simulator" : "Unknown iOS device"},
        {"platformType", isPc ? 3 : 0},  // the two families that readers of reports may meet
        {"cpuFrequency", cpuFrequency()},
        {"totalMemory", countOrNull(lineOf("/proc/meminfo", "MemTotal"), 1024)},
        {"userMemory", countOrNull(lineOf("/proc/meminfo", "MemAvailable"), 1024)},
        {"macaddress", textOrNull(macaddress())},
        {"model", textOrNull(modelName())},
        {"name", textOrNull(QSysInfo::machineHostName())},
        {"systemName", textOrNull(QSysInfo::prettyProductName())},
        {"systemVersion", textOrNull(QSysInfo::kernelVersion())},
    });
    addDisk(information);
    addUser(information);
    return information;
}

Json::Value soundInformation(const QKAudioIO& audioIO) {
    if (!audioIO.isPlaying()) return jsonObject({{"soundTrouble", audioIO.trouble()}});
    // May be unknown, which the report shows as null rather than false.
    const auto isRealtime = audioIO.isRealtime();
    return jsonObject({
        {"soundDevice", audioIO.openDevice().name},
        {"soundRate", audioIO.deviceFormat().rateHz},
        {"soundPeriod", audioIO.deviceFormat().frames},
        {"soundRealtime", isRealtime ? Json::Value(*isRealtime) : Json::Value()},
    });
}
