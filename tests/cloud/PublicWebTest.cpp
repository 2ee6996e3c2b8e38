/*
 * Checks which addresses count as public and that PublicWeb asks no private host except the
 * configured service. The first tests call isPublic() on plain and embedded addresses; the last
 * one fetches through two local servers, one as the service and one as a private device that must
 * not hear anything.
 */
#include "cloud/PublicWeb.h"

#include <QNetworkInterface>

#include "cloudSupport.h"

namespace {

TEST(PublicWeb, knowsTheAddressesOfThisMachineAndItsNetwork) {
    for (const char* address :
         {"127.0.0.1", "127.8.8.8", "0.0.0.0", "10.1.2.3", "172.31.0.1", "192.168.178.1",
          "169.254.1.1", "100.64.0.1", "224.0.0.251", "255.255.255.255", "::", "::1", "fe80::1",
          "fd12::1", "ff02::fb", "::ffff:127.0.0.1", "::ffff:192.168.0.1"}) {
        EXPECT_FALSE(isPublic(QHostAddress(address))) << address;
    }
    for (const QHostAddress& own : QNetworkInterface::allAddresses()) {
        EXPECT_FALSE(isPublic(own)) << qPrintable(own.toString());
    }
    for (const char* address : {"9.9.9.9", "172.32.0.1", "2620:fe::fe", "::ffff:9.9.9.9"}) {
        EXPECT_TRUE(isPublic(QHostAddress(address))) << address;
    }
}

TEST(PublicWeb, judgesAGatewaysAddressByWhereItLeads) {
    for (const char* address : {"::127.0.0.1", "::192.168.0.1", "64:ff9b::10.0.0.1",
                                "64:ff9b:1::9.9.9.9", "2002:c0a8:1::1", "fec0::1"}) {
        EXPECT_FALSE(isPublic(QHostAddress(address))) << address;
    }
    for (const char* address : {"64:ff9b::9.9.9.9", "2002:909:909::1"}) {
        EXPECT_TRUE(isPublic(QHostAddress(address))) << address;
    }
}

TEST(PublicWeb, asksNoPrivateHostButTheService) {
    ScriptedServer service, router;
    setHost(service.url());
    PublicWeb web;
    const auto fetched = [&](const QString& address) {
        std::optional<HttpReply> reply;
        QObject context;
        web.fetch(address, &context, [&](const HttpReply& got) { reply = got; });
        EXPECT_TRUE(eventually([&] { return reply.has_value(); }));
        return reply->body;
    };
    const QString port = ':' + QString::number(router.serverPort()) + "/reboot";
    for (const char* host : {"127.0.0.1", "localhost", "2130706433", "[::ffff:127.0.0.1]"}) {
        EXPECT_EQ(fetched("http://" + (host + port)), "") << host;
        service.reply(302, "", "Location: http://" + (host + port).toUtf8() + "\r\n");
        EXPECT_EQ(fetched(service.url() + "/picture"), "") << host;
    }
    EXPECT_EQ(fetched("file:///etc/hostname"), "");
    EXPECT_TRUE(router.requests.isEmpty());

    // The service is private here too, yet a redirect that stays on it has to be followed.
    service.reply(302, "", "Location: /pictures/1\r\n");
    service.reply(200, "picture");
    EXPECT_EQ(fetched(service.url() + "/picture"), "picture");
    EXPECT_TRUE(service.requests.last().startsWith("GET /pictures/1 "));
}

}  // namespace
