// What the console's page may ask of the program.
#include <QJsonDocument>

#include "app/MainController.h"
#include "app/sharing/Sharing.h"
#include "cloud/presets/categories.h"
#include "cloud/presets/presetActions.h"
#include "core/AppPreference.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/formats/json.h"
#include "screens/cloud/console/HarvoCloudWebViewController.h"

namespace {

// The preference that says whether the present login has been counted. It is set by a login in the
// page or by the first report of an existing one, and unset when the page clears the credential.
constexpr char kCredentialCheck[] = "loftwave credential check";

FacebookManager& social() { return *mainController().sharing->social(); }

// Only the beginning counts, and in lower case: "facebook12" gives "FB", "Facebook12" gives
// "Email".
std::string wayOfLogIn(const QString& username) {
    return username.startsWith("facebook") ? "FB" : "Email";
}

// Makes a Command of an action that returns nothing. Its empty result lets receive() answer
// undefined instead of an object.
template <class Action>
LoftwaveUtil::Command unanswered(Action action) {
    return [action](const QJsonObject& param) {
        action(param);
        return std::nullopt;
    };
}

}  // namespace

// The names are the page's side of the bridge: a message with a name that isn't entered here is
// only logged as not supported. The functions capture this, which is possible because m_util is a
// member and goes with the controller.
void HarvoCloudWebViewController::addCommands() {
    auto& commands = m_util.commands;
    commands["init"] = [this](auto&) { return init(); };
    commands["loggedInCredential"] = [this](auto&) { return loggedInCredential(); };
    commands["trace"] = unanswered([this](auto& param) { trace(param); });
    commands["preview"] = unanswered([this](auto& param) { preview(param["data"].toString()); });
    commands["categorize"] = unanswered([this](auto& param) {
        // Kept until presetSelected() brings the slot. Another "categorize" before that replaces
        // it.
        m_currentPresetData = param["data"];
        emit slotWanted();
    });
    commands["fbLogin"] = unanswered([](auto&) { social().login(); });
    commands["setLoggedInCredential"] =
        unanswered([this](auto& param) { setLoggedInCredential(param); });
    commands["clearLoggedInCredential"] = unanswered([this](auto&) {
        m_cloud.account.clearLoggedInCredential();
        // Lets the next login be counted again.
        AppPreference::setBoolValue(false, kCredentialCheck);
    });
    commands["loftwaveConsoleReady"] = unanswered([this](auto&) { loftwaveConsoleReady(); });
    commands["showLoading"] = unanswered([this](auto&) { setLoading(true); });
    commands["hideLoading"] = unanswered([this](auto&) { setLoading(false); });
    commands["alert"] =
        unanswered([this](auto& param) { emit alert("", param["message"].toString()); });
}

// Gives the page what it needs to build itself. The lists fetched ahead are the base of the reply,
// so "featured" and "popular" are there only if they have already come.
QJsonObject HarvoCloudWebViewController::init() {
    if (m_focusing) setLoading(true);
    QJsonArray categories;
    for (const char* category : kPresetCategories) categories += category;
    QJsonObject reply = m_fetchedAhead;
    reply["device"] = m_device;
    reply["host"] = m_loader->api();
    reply["categories"] = categories;
    const auto style = readWhole(resourcePath() / "Loftwave/console.css", 1 << 20);
    // "style" and "social" are optional: an unreadable style sheet or a missing social login
    // leaves out the key and doesn't fail the reply.
    if (style) reply["style"] = QString::fromStdString(*style);
    if (social().isOffered()) reply["social"] = social().buttonText();
    return reply;
}

void HarvoCloudWebViewController::loftwaveConsoleReady() {
    // Otherwise the timer would run out and load a working page again. A message that comes after
    // the controller has given up still makes it ready.
    m_healthMonitor.stop();
    m_state = State::Ready;
    setLoading(false);
    postNotification({"loftwaveConsoleReady", "", {}});
}

void HarvoCloudWebViewController::trace(const QJsonObject& param) {
    // ConsoleUsage takes Json::Value, so the Qt object goes through text to the other library.
    const auto json = parseJson(QJsonDocument(param).toJson().toStdString());
    if (!json) return;
    const Json::Value &message = member(*json, "message"), &details = member(*json, "param");
    // Keeps the rule of ConsoleUsage::trace(), which looks up members in the details: an array or
    // a number is dropped along with its message.
    if (message.isString() && (details.isNull() || details.isObject())) {
        m_usage.trace(message.asString(), details);
    }
}

/// A preset that comes after the player has left must not change his sound.
void HarvoCloudWebViewController::preview(const QString& text) {
    if (!m_focusing) return;
    // A refused preset is neither played nor counted; the player sees the reason.
    if (const auto checked = checkedPreset(m_cloud, text); !checked) {
        return emit alert("Cloud", QString::fromStdString(checked.error()));
    }
    postNotification({"LoadPreset", "", jsonObject({{"presetData", text.toStdString()}})});
    m_usage.event("LoftwavePreviewPreset");
}

// Second half of "categorize", once the player has chosen a slot. The preset isn't forgotten
// afterwards, so another call can store it in another slot.
void HarvoCloudWebViewController::presetSelected(int slot, const QString& bank) {
    m_usage.event("Loftwave_preset is ready to be downloaded");
    const QJsonObject preset = m_currentPresetData.toObject();
    // The cache gets the whole record even if the slot can't be written; the slot gets only its
    // "preset_data".
    m_cloud.cache.updatePreset(preset);
    const auto written =
        storeInSlot(m_cloud, preset["preset_data"].toString(), {bank.toStdString(), slot});
    if (!written) return emit alert("Cloud", QString::fromStdString(written.error()));
    // Counted only after the write, unlike the event at the top, which counts the attempt.
    m_usage.event("LoftwaveDownloadPreset");
    emit stored();
}

void HarvoCloudWebViewController::setLoggedInCredential(const QJsonObject& param) {
    const CloudCredential credential{param["username"].toString(), param["password"].toString(),
                                     param["fullname"].toString()};
    if (credential.username.isEmpty()) return;
    m_cloud.account.setLoggedInCredential(credential);
    // Only the way of logging in is reported, not the name.
    m_usage.event("LoftwaveLogin_" + wayOfLogIn(credential.username));
    // Keeps loggedInCredential() from counting the same login a second time.
    AppPreference::setBoolValue(true, kCredentialCheck);
}

QJsonObject HarvoCloudWebViewController::loggedInCredential() {
    const auto& credential = m_cloud.account.loggedInCredential();
    // A credential without a password counts as none. The page then gets {}, not undefined.
    if (!credential || credential->password.isEmpty()) return {};
    // True for a login that the page didn't make itself. It is counted at the first question, and
    // later ones skip this.
    if (!AppPreference::boolValueOf(kCredentialCheck, false)) {
        m_usage.event("LoftwaveIsLoggedIn_" + wayOfLogIn(credential->username));
        AppPreference::setBoolValue(true, kCredentialCheck);
    }
    return {{"username", credential->username}, {"password", credential->password}};
}
