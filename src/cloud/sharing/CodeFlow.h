#pragma once

#include <QAbstractOAuthReplyHandler>
#include <QNetworkAccessManager>
#include <QOAuth2AuthorizationCodeFlow>

#include "cloud/sharing/OAuthSignIn.h"

/// One run of Qt's authorisation code flow, with PKCE (RFC 7636) added. Its request for the token
/// goes through HttpClient, whose rules Qt's own would not follow.
class CodeFlow {
public:
    /// `redeemed` gets the reply of the token's address, unless the flow is deleted first.
    CodeFlow(const OAuthProvider& provider, HttpClient& http, HttpClient::Done redeemed);

    /// The page on which the player agrees.
    QUrl begin();
    QString state() const { return m_flow.state(); }
    /// Takes the query that the browser returned with, and asks for the token.
    void redeem(const QVariantMap& answer) { emit m_return->callbackReceived(answer); }

private:
    std::unique_ptr<QNetworkAccessManager> m_network;
    std::unique_ptr<QAbstractOAuthReplyHandler> m_return;
    QOAuth2AuthorizationCodeFlow m_flow;
};
