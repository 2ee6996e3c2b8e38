/*
 * Checks the address with isWebPage() before the desktop gets it.
 */
#include "app/desktop/openInBrowser.h"

#include <QDesktopServices>

void openInBrowser(const QUrl& url) {
    if (isWebPage(url)) QDesktopServices::openUrl(url);
}
