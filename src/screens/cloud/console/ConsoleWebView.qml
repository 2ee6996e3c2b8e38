import QtQuick
import QtWebChannel
import QtWebEngine
import Voxari

// The only file that imports WebEngine. The view stays on its page, which has no network and reads
// no file: its scripts are put into it from here.
WebEngineView {
    id: root
    required property HarvoCloudWebViewController controller
    required property url page

    Component.onCompleted: {
        const script = (sourceUrl, injectionPoint) => ({ sourceUrl, injectionPoint, worldId: WebEngineScript.MainWorld })
        userScripts.collection = [script("qrc:///qtwebchannel/qwebchannel.js", WebEngineScript.DocumentCreation),
                                  script(String(page).replace(/[^/]*$/, "console.js"), WebEngineScript.DocumentReady)]
        url = page
    }

    backgroundColor: Theme.stage
    webChannel: WebChannel { registeredObjects: [bridge] }
    settings {
        localContentCanAccessFileUrls: false
        localContentCanAccessRemoteUrls: false
        javascriptCanOpenWindows: false
        errorPageEnabled: false
        navigateOnDropEnabled: false
        unknownUrlSchemePolicy: WebEngineSettings.DisallowUnknownUrlSchemes
    }
    onNavigationRequested: (request) => {
        const isTapped = request.navigationType === WebEngineNavigationRequest.LinkClickedNavigation
        controller.mayNavigate(request.url, isTapped) ? request.accept() : request.reject()
    }
    onNewWindowRequested: (request) => controller.mayNavigate(request.requestedUrl, request.userInitiated)
    onContextMenuRequested: (request) => request.accepted = true
    onRenderProcessTerminated: Qt.callLater(controller.monitorLoftwaveConsoleReady)

    QtObject {
        id: bridge
        WebChannel.id: "bridge"

        function send(message) { return root.controller.receive(message, root.url) }
        function load(number, request) { root.controller.load(number, request, root.url) }
    }
}
