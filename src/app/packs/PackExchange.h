#pragma once

#include <QObject>
#include <QUrl>
#include <deque>
#include <map>
#include <optional>

#include "core/events/notifications.h"

class AnalyticsService;
class IFxDescriptor;
class SoundFlowController;
struct Packer;
enum class PackKnobs;
enum class ReplaceOption;

/// Posted after the packs on the disk were replaced, as by a backup. All of them are registered,
/// and those in the chain are read anew if they have changed.
inline constexpr char kOlvexAmpRestore[] = "OlvexAmpRestoreNotification";
/// The row in the settings that opens the amp-design program.
inline constexpr char kOpenOlvexRow[] = "System.OpenOlvex";

/// Gives the chain the amps and pedals that players build, takes new ones from files and other
/// programs, hands amps to the design program, and deletes packs. Made before the chain is
/// restored, as that may hold some. The main controller owns the only one; anyone on the main
/// thread reaches it as packExchange(), and QML as Packs.
///
/// A program hands an amp over by putting the archive on the clipboard as "com.corvanta.olvexamp",
/// a copy into $XDG_DATA_HOME/pasteboards/TYPE/0/TYPE, and opening
/// dedevezi://?ReadOlvexAmp#general; for a pedal both say OlvexDistortion. The settings
/// "Olvex.AmpDesignScheme" and "StorePage.SCHEME" name the design program and where programs can be
/// had.
class PackExchange : public QObject {
    Q_OBJECT
    /// The name of the imported pedal that waits for a place in the chain; empty without one.
    Q_PROPERTY(QString waitingPedal READ waitingPedal NOTIFY waitingPedalChanged)

public:
    /// Both outlive this.
    PackExchange(SoundFlowController& chain, AnalyticsService& usage);
    ~PackExchange() override;

    /// False for an address that brings no pack. Packs are imported one after another.
    bool import(const QUrl& url);
    // The answers to replaceAsked.
    Q_INVOKABLE void replace();
    Q_INVOKABLE void keepBoth();
    Q_INVOKABLE void cancelImport();

    QString waitingPedal() const;
    /// The player tapped a place. False if no pedal waits, or an amp stands there.
    Q_INVOKABLE bool placeWaitingPedal(int place);
    Q_INVOKABLE void cancelWaitingPedal() { setWaitingPedal({}); }

    /// Saves an amp of the chain and hands it to the design program, if there is one.
    void openInOlvex(const std::string& id);
    void openOlvex();
    /// As the desktop last answered.
    bool canOpenOlvex() const { return m_canOpenOlvex; }
    void lookForOlvex();

    void askToDelete(IFxDescriptor& pack);
    /// The answer to deleteAsked.
    Q_INVOKABLE void deletePack(const QString& id);

signals:
    /// The import would change the pack of this name, and waits for an answer.
    void replaceAsked(const QString& name);
    void deleteAsked(const QString& id, const QString& title, const QString& text);
    void ampOpened();
    void waitingPedalChanged();
    /// What the player should know of the pack that has just come in. Whenever it is loaded later,
    /// the same is only a line among the player's news.
    void troubleFound(const QString& title, const QString& text);
    /// With a page, the player is offered a button `action` that leads there.
    void failed(const QString& title, const QString& text, const QString& action = {},
                const QUrl& page = {});

private:
    struct Arrival {
        const Packer* packer;
        std::optional<std::string> data;  // from the pasteboard
        QString file;                     // without that
    };

    void importArrivals();
    void unpack(const Arrival& arrival);
    void answer(std::optional<ReplaceOption> option);
    void store(const Arrival& arrival, ReplaceOption option);
    void followNews(const Json::Value& news);
    void refuse(const std::string& reason);
    void loadOlvexAmp(const std::string& id, PackKnobs knobs);
    void loadOlvexDistortion(const std::string& id);
    void reloadInChain(IFxDescriptor* only, PackKnobs knobs);
    void followRestore();
    void setWaitingPedal(const std::string& id);
    void exportAmp(const std::string& id);

    SoundFlowController& m_chain;
    AnalyticsService& m_usage;
    std::deque<Arrival> m_arrivals;
    std::optional<Arrival> m_asking;  // its pack waits for the player's answer
    std::string m_waitingPedal;
    bool m_isWaitingPedalOn = true;
    bool m_canOpenOlvex = false;
    std::optional<std::map<std::string, std::string>> m_troubles;  // texts by titles, while storing
    Registration m_restore, m_news;
};

PackExchange& packExchange();
