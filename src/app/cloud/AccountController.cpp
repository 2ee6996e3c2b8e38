#include "app/cloud/AccountController.h"

#include "app/settings/maskedSettings.h"
#include "cloud/presets/presetActions.h"
#include "core/AppPreference.h"

namespace {

constexpr char kEMail[] = "Registration.EMail";
constexpr char kFullName[] = "Registration.SignUp.FullName";
constexpr char kPassword[] = "Registration.Password";
constexpr char kConfirmation[] = "Registration.PasswordConfirm";

/// Keyboards on the screen add a space after a word that they complete.
QString typed(const char* key) {
    return QString::fromStdString(AppPreference::stringValueOf(key, "")).trimmed();
}

QString typedPassword(const char* key) { return QString::fromStdString(maskedSettings()[key]); }

void forgetPasswords() {
    for (const char* key : {kPassword, kConfirmation}) maskedSettings().erase(key);
}

std::string addressHint() {
    if (HarvoApiImpl::hostSetting().isEmpty()) return "Your band's, such as studio.local:8443";
    const auto address = HarvoApiImpl::address();
    return address ? "Where presets are shared" : address.error();
}

}  // namespace

AccountController::AccountController(Cloud& cloud, ContentSwitcher& content, SettingsCode& settings)
    : m_cloud(cloud), m_content(content) {
    connect(&cloud.account, &HarvoRegistrationManager::changed, this, &AccountController::changed);
    connect(&cloud.account, &HarvoRegistrationManager::alert, this, &AccountController::alert);
    // Queued: whoever asked hears of the refusal next, and may then wait for the log-in.
    connect(&cloud.account, &HarvoRegistrationManager::loggedOutByService, this,
            &AccountController::offerLogIn, Qt::QueuedConnection);
    connect(&cloud.account, &HarvoRegistrationManager::plainOffered, this,
            &AccountController::plainOffered);
    m_observers = {
        observeNotification("POST_LOGGED_IN_CREDENTIAL", [this](auto&) { finishLogIn(); }),
        observeNotification("DismissWelcomeView", [this](auto&) { dismissWelcomeView(); }),
        content.changed.add([this] {
            if (m_content.current().id != kSettingsScreen) m_screenBeforeSettings = -1;
        })};
    addRows(settings);
    followStartSettings();
}

void AccountController::addRows(SettingsCode& settings) {
    const auto guest = [this] { return !isLoggedIn(); };
    const auto member = [this] { return isLoggedIn(); };
    const auto keyringHint = [this] {
        return m_cloud.account.isKept()
                   ? ""
                   : "No keyring keeps your password: the log-in lasts until the program ends";
    };
    settings[kCloudServiceHost] = {
        .detail = addressHint, .text = [] { return HarvoApiImpl::hostSetting().toStdString(); }};
    settings["Registration.ShowLogIn"] = {.isShown = guest, .tapped = [this] { logIn(); }};
    settings["Registration.ShowSignUp"] = {.isShown = guest, .tapped = [this] { signUp(); }};
    settings["Registration.LoggedInAs"] = {.isShown = member,
                                           .detail = keyringHint,
                                           .text = [this] { return fullName().toStdString(); }};
    settings["Registration.ChangeUserImage"] = {.isShown = member,
                                                .tapped = [this] { emit pictureWanted(); }};
    settings["Registration.LogOut"] = {.isShown = member,
                                       .tapped = [this] { emit logOutWanted(); }};
}

void AccountController::followStartSettings() {
    if (settingOf<bool>("Cloud.ClearCredentialAtStart")) {
        m_cloud.account.clearLoggedInCredentialWithNotification();
    }
    if (settingOf<bool>("Cloud.ShowLoginAtStart") && hasService()) {
        loggedInCredentialOrPromptUser(this, [] {});
    }
}

bool AccountController::hasService() const { return bool(HarvoApiImpl::address()); }

bool AccountController::isLoggedIn() const {
    return m_cloud.account.loggedInCredential().has_value();
}

QString AccountController::fullName() const {
    return m_cloud.account.loggedInCredential().value_or(CloudCredential()).fullname;
}

void AccountController::usePlainAddress() {
    const QString address = m_cloud.api.connectionFault().plainAddress;
    if (address.isEmpty()) return;  // a later request has found something else
    AppPreference::setStringValue(address.toStdString(), kCloudServiceHost);
    AppPreference::announce(kCloudServiceHost);
}

bool AccountController::checkService() {
    if (hasService()) return true;
    emit alert("Cloud", HarvoApiImpl::hostSetting().isEmpty()
                            ? "Please enter the address of a service first, in Settings, Account."
                            : QString::fromStdString(addressHint()));
    return false;
}

// The prompt and the forms

void AccountController::loggedInCredentialOrPromptUser(QObject* target,
                                                       std::function<void()> action) {
    m_cloud.account.whenKnown(target, [=, this] {
        if (isLoggedIn()) return action();
        m_cloud.account.setCompletionAction(target, action);
        showWelcomeView();
    });
}

void AccountController::showWelcomeView() {
    if (!checkService()) return;
    m_welcoming = true;
    emit promptChanged();
}

void AccountController::dismissWelcomeView() {
    if (!std::exchange(m_welcoming, false)) return;
    stayGuest();
    emit promptChanged();
}

void AccountController::stayGuest() {
    if (!isLoggedIn()) m_cloud.account.dropCompletionAction();
}

/// The form begins with the name that was logged in.
void AccountController::offerLogIn(const QString& username) {
    if (HarvoRegistrationManager::usernameOf(typed(kEMail)) != username) {
        AppPreference::setStringValue(username.toStdString(), kEMail);
    }
    emit logInWanted(m_cloud.account.hasCompletionAction());
}

void AccountController::showForm(const QString& file) {
    if (!checkService()) return;
    m_form = file;
    emit promptChanged();
}

void AccountController::closeForm() {
    forgetPasswords();
    if (std::exchange(m_form, {}).isEmpty()) return;
    if (!m_welcoming) stayGuest();  // else the welcome is shown again
    emit promptChanged();
}

void AccountController::submitForm() {
    const SignUpForm form{typed(kFullName), typed(kEMail), typedPassword(kPassword),
                          typedPassword(kConfirmation)};
    const bool hasEmail = !form.email.isEmpty();
    const auto answered = [hasEmail, this](int status, const QJsonValue&) {
        if (status == 401 && hasEmail) forgetPasswords();
        m_work.end(status == 200 ? "Logged in as: " + fullName() : "");
    };
    if (m_form == kLogInForm) {
        m_cloud.account.logIn(form.email, form.password, {m_work.begin("Logging In"), answered});
    } else if (!m_cloud.account.signUp(form, {m_work.begin("Signing Up"), answered})) {
        const bool areBothTyped = !form.password.isEmpty() && !form.confirmation.isEmpty();
        if (areBothTyped && form.password != form.confirmation) forgetPasswords();
        m_work.cancel();
    }
}

void AccountController::finishLogIn() {
    AppPreference::setStringValue("", kFullName);  // whoever signs up next is somebody else
    closeForm();
    dismissWelcomeView();
    leaveSettings();
    emit loggedIn();
}

void AccountController::logOut() {
    m_cloud.account.clearLoggedInCredentialWithNotification();
    leaveSettings();
}

void AccountController::showSettings() {
    m_screenBeforeSettings = m_content.current().id == kCloudScreen ? kCloudScreen : -1;
    emit settingsWanted();
}

void AccountController::leaveSettings() {
    if (m_content.current().id != kSettingsScreen) return;
    m_screenBeforeSettings < 0 ? m_content.goBack() : m_content.switchToId(m_screenBeforeSettings);
}

// Uploads

void AccountController::uploadPicture(const QByteArray& jpeg) {
    const auto answered = [this, jpeg](int status, const QJsonValue&) {
        m_work.end(status == 200 ? "Completed" : "");
        if (status == 401) {
            m_cloud.account.setCompletionAction(this, [this, jpeg] { uploadPicture(jpeg); });
        }
        if (status == 200) return m_cloud.account.loadUserInfo();
        if (status == 0 || status == 401) return m_cloud.account.handleLoftwaveError(status);
        emit alert("User Image", QString("Error occurred with response code: %1. Please check the "
                                         "Support Information in Settings.")
                                     .arg(status));
    };
    loggedInCredentialOrPromptUser(this, [=, this] {
        m_cloud.api.postUserImage(jpeg, {m_work.begin("Uploading Image"), answered});
    });
}

void AccountController::share(const std::filesystem::path& presetFile) {
    auto preset = PresetManager::defaultManager().openAsXmlDocAtPath(presetFile);
    if (!preset) return emit alert("Share Preset", "The saved preset can't be read.");
    share(std::make_shared<const XmlDocument>(std::move(*preset)));
}

void AccountController::share(const std::shared_ptr<const XmlDocument>& preset) {
    const auto answered = [preset, this](bool shared) {
        m_work.end(shared ? "Completed" : "");
        if (shared || isLoggedIn()) return;  // else the service has just logged him out
        m_cloud.account.setCompletionAction(this, [preset, this] { share(preset); });
    };
    loggedInCredentialOrPromptUser(this, [preset, answered, this] {
        sharePreset(m_cloud, *preset, {m_work.begin("Uploading Preset"), answered});
    });
}
