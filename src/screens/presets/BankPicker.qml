import QtQuick
import Voxari

// Chooses a bank, or a place in one.
//   placesToo                 after the bank, one of its places
//   bankPicked(bank)          also on the way to a place
//   placePicked(slot, bank)
ChoiceMenu {
    id: root
    property bool placesToo: false
    property string bank
    signal bankPicked(string bank)
    signal placePicked(int slot, string bank)

    title: bank || "Bank"
    staysOpen: placesToo
    onAboutToShow: {
        bank = ""
        texts = Presets.banks()
        currentIndex = placesToo ? -1 : texts.indexOf(Presets.bank)
    }
    onPicked: (index) => {
        if (bank !== "") {
            placePicked(index, bank)
            return close()
        }
        const chosen = texts[index]
        bankPicked(chosen)
        if (!placesToo) return
        bank = chosen
        texts = Presets.placesOf(chosen)
    }
}
