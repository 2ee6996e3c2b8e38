#include "cloud/PublicWeb.h"

#include <QHostInfo>
#include <QNetworkInterface>
#include <QTimer>
#include <QtEndian>

#include "cloud/HarvoApiImpl.h"

namespace {

bool isOfService(const QUrl& url) {
    const auto service = HarvoApiImpl::address();
    return service && url.scheme() == service->scheme() && url.host() == service->host() &&
           portOf(url) == portOf(*service);
}

/// With IPv6 above all, this machine and its neighbours have global addresses too.
bool isOnOwnNetwork(const QHostAddress& address) {
    for (const QNetworkInterface& port : QNetworkInterface::allInterfaces()) {
        for (const QNetworkAddressEntry& own : port.addressEntries()) {
            if (address.isInSubnet(own.ip(), own.prefixLength())) return true;
        }
    }
    return false;
}

/// The IPv4 address to which a gateway, or the system itself, takes what is sent to an IPv6 address
/// that holds one; else the address as it is.
QHostAddress destinationOf(const QHostAddress& address) {
    bool isV4 = false;
    const QHostAddress v4(address.toIPv4Address(&isV4));  // also that of ::ffff:10.0.0.1
    if (isV4) return v4;
    constexpr std::tuple<const char*, int, int> kHolders[] = {
        {"64:ff9b::", 96, 12}, {"2002::", 16, 2}, {"::", 96, 12}};  // NAT64, 6to4, "compatible"
    for (const auto& [subnet, bits, at] : kHolders) {
        if (!address.isInSubnet(QHostAddress(subnet), bits)) continue;
        return QHostAddress(qFromBigEndian<quint32>(address.toIPv6Address().c + at));
    }
    return address;
}

}  // namespace

struct PublicWeb::Errand {
    QUrl url;
    QObject* context;
    HttpClient::Done done;
    int redirectsLeft = 5;
};

bool isPublic(const QHostAddress& address) {
    const QHostAddress end = destinationOf(address);
    if (isOnOwnNetwork(address) || isOnOwnNetwork(end) || !end.isGlobal()) return false;
    constexpr std::pair<const char*, int> kPrivate[] = {
        {"0.0.0.0", 8},      {"10.0.0.0", 8}, {"100.64.0.0", 10},  {"172.16.0.0", 12},
        {"192.168.0.0", 16}, {"fc00::", 7},   {"64:ff9b:1::", 48}, {"fec0::", 10}};
    return std::ranges::none_of(kPrivate, [&end](const auto& subnet) {
        return end.isInSubnet(QHostAddress(subnet.first), subnet.second);
    });
}

void PublicWeb::fetch(const QUrl& from, QObject* context, const HttpClient::Done& done) {
    ask({from, context, done});
}

void PublicWeb::ask(const Errand& errand) {
    const QString host = errand.url.host();
    if (isOfService(errand.url)) return send(QNetworkRequest(errand.url), errand);
    if (errand.url.scheme() != "http" && errand.url.scheme() != "https")
        return askOneOf({}, errand);
    if (const QHostAddress address(host); !address.isNull()) return askOneOf({address}, errand);
    QHostInfo::lookupHost(host, errand.context, [=, this](const QHostInfo& found) {
        askOneOf(found.addresses(), errand);
    });
}

/// Connects to an address that was checked: looked up a second time, the name could lead elsewhere.
void PublicWeb::askOneOf(QList<QHostAddress> hosts, const Errand& errand) {
    hosts.removeIf([](const QHostAddress& host) { return !isPublic(host); });
    // IPv4 first: many a network has IPv6 that leads nowhere.
    const auto host = std::ranges::min_element(hosts, {}, &QHostAddress::protocol);
    if (host == hosts.end()) {
        return QTimer::singleShot(0, errand.context, [done = errand.done] { done({}); });
    }
    const QUrl named = errand.url.adjusted(QUrl::RemoveUserInfo);
    QUrl url = named;
    url.setHost(host->toString());
    QNetworkRequest request(url);
    request.setRawHeader("Host", named.authority(QUrl::FullyEncoded).toLatin1());
    request.setPeerVerifyName(named.host(QUrl::FullyEncoded));
    request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);  // it has no such header
    send(request, errand);
}

void PublicWeb::send(const QNetworkRequest& request, const Errand& errand) {
    http.send("GET", request, {}, errand.context, [=, this](const HttpReply& reply) {
        if (reply.redirect.isEmpty()) return errand.done(reply);
        Errand next = errand;
        next.url = errand.url.resolved(reply.redirect);
        const bool isLessSafe = errand.url.scheme() == "https" && next.url.scheme() == "http";
        if (isLessSafe || next.redirectsLeft-- == 0) return errand.done({});
        ask(next);
    });
}
