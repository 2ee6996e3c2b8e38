import QtQuick
import Voxari

// Chooses a bank, or a place in one.
//   placesToo                 after the bank, one of its places
//   otherChoice               a row above the banks, if not empty; it answers with otherPicked()
//   bankTitle                 the title while the bank is chosen
//   bankPicked(bank)          also on the way to a place
//   placePicked(slot, bank)   the player has agreed to lose what was there
ChoiceMenu {
    id: root
    property bool placesToo: false
    property string otherChoice
    property string bankTitle: "Bank"
    property string bank
    signal otherPicked()
    signal bankPicked(string bank)
    signal placePicked(int slot, string bank)

    readonly property PresetDialogs losses: PresetDialogs {}

    title: bank || bankTitle
    closesItself: !placesToo
    onAboutToShow: {
        bank = ""
        texts = (otherChoice === "" ? [] : [otherChoice]).concat(Presets.banks())
        currentIndex = placesToo ? -1 : texts.indexOf(Presets.bank)
    }
    onPicked: (index) => {
        if (bank !== "") {
            const chosen = bank
            close()
            return losses.replace(Presets.placeIn(chosen, index), () => placePicked(index, chosen))
        }
        if (otherChoice !== "" && index === 0) {
            otherPicked()
            return close()
        }
        const chosen = texts[index]
        bankPicked(chosen)
        if (!placesToo) return
        bank = chosen
        texts = Presets.placesOf(chosen)
        showChoice()
    }
}
