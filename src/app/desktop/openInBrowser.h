#pragma once

#include <QUrl>

/// Whether an address from outside may be opened: only pages of the web.
inline bool isWebPage(const QUrl& url) {
    return url.isValid() && !url.host().isEmpty() &&
           (url.scheme() == "http" || url.scheme() == "https");
}

/// In the player's browser. Does nothing for any other address.
void openInBrowser(const QUrl& url);
