import QtQuick
import Voxari

// Leads the player through a bug report, wherever its button was tapped.
Connections {
    property var work: null

    function finishWork() {
        if (work) work.close()
        work = null
    }
    function onCollecting() { work = Dialogs.progress("Collecting information") }
    function onPacked(contents) {
        finishWork()
        Dialogs.confirm("Report a fault", contents, "Write the mail", () => BugReport.showReportMail())
    }
    function onFailed(title, text) {
        finishWork()
        Dialogs.alert(title, text)
    }

    target: BugReport
}
