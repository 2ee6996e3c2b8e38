#include "app/control/watchCommands.h"

#include "app/MainController.h"
#include "app/presets/PresetController.h"
#include "app/song/VrillController.h"
#include "core/events/EventManager.h"
#include "core/text/numbers.h"
#include "song/CVrillModel.h"

namespace {

using Request = const WatchCommand&;
using Ack = const WatchServer::Ack&;

constexpr char kBool[] = "kGeneralBOOL", kFloat[] = "kGeneralFloat", kText[] = "kGeneralString";

/// Adds the commands of one group.
struct Group {
    void operator()(const std::string& id, WatchServer::Handler handler) const {
        service.add(name, "WATCH_CMDID_" + id, std::move(handler));
    }
    QKWatchService& service;
    const char* name;
};

bool boolOf(Request request) { return boolIn(member(request.fields, kBool)); }
float floatOf(Request request) {
    return static_cast<float>(numberIn(member(request.fields, kFloat)));
}

WatchCommand boolReply(const std::string& id, bool value) {
    return {"QKBoolGeneralCmd", "", id, jsonObject({{kBool, value}})};
}
WatchCommand floatReply(Request request, float value) {
    return {"QKFloatGeneralCmd", "", request.cmdID, jsonObject({{kFloat, value}})};
}
WatchCommand listReply(Request request, const std::vector<std::string>& texts) {
    Json::Value list(Json::arrayValue);
    for (const std::string& text : texts) list.append(text);
    return {"QKArrayCommand", "", request.cmdID, jsonObject({{"array", list}})};
}

void fire(const char* descriptor, const Json::Value& param = {}) {
    EventManager::sharedInstance().fireEventDescriptor(descriptor, param);
}

void addMetronome(const Group& add, PracticeTools& practice) {
    IMetronome& metronome = practice.metronome;
    const auto tellStatus = [&metronome](Request, Ack ack) {
        ack(boolReply("WATCH_CMDID_GET_ACTIVATE_STATUS", metronome.isActive()));
    };
    add("SETBPM", [&metronome](Request request, Ack ack) {
        if (request.fields.isMember(kFloat)) metronome.setTempo(floatOf(request));
        ack(floatReply(request, metronome.getTempo()));
    });
    add("GET_ACTIVATE_STATUS", tellStatus);
    add("SET_ACTIVATE_STATUS", [&practice, tellStatus](Request request, Ack ack) {
        practice.switchMetronome(boolOf(request));
        if (!boolOf(request)) practice.metronome.setBeatPosition(0.0f);
        tellStatus(request, ack);
    });
}

void addPresets(const Group& add, MainController& controller) {
    const PresetManager& banks = PresetManager::defaultManager();
    add("GET_BANKS",
        [&banks](Request request, Ack ack) { ack(listReply(request, banks.orderedBankList())); });
    add("GET_PRESETS_OF_BANK", [&banks](Request request, Ack ack) {
        if (request.className != "QKStringCommand") return;
        const std::string bank = stringIn(member(request.fields, "stringValue"));
        ack(listReply(request, banks.isValidExistingBank(bank)
                                   ? banks.orderedPresetsInBank(bank)
                                   : std::vector<std::string>(PresetManager::kSlots)));
    });
    add("SELECT_PRESET_IN_BANK", [&banks, &controller](Request request, Ack ack) {
        if (request.className != "QKUniversalCmd") return;
        ack({"QKBaseCommand", "", request.cmdID});
        const PresetSlot slot{stringIn(member(request.fields, kText)),
                              toInt(numberIn(member(request.fields, "kGeneralInt")))};
        if (banks.isValidExistingBank(slot.bank) && banks.presetExistWithIndex(slot))
            controller.presets->play(slot);
    });
}

void addTuner(const Group& add, TunerModel& tuner) {
    add("SET_ACTIVATE_STATUS", [&tuner](Request request, Ack) {
        const bool isOn = boolOf(request);
        if (isOn != tuner.active) {
            tuner.listenAnew();
            fire("Tuner.Toggle", jsonObject({{"value", isOn}}));
        }
        isOn ? tuner.Activate() : tuner.Deactivate();
    });
    add("GET_TUNER_VALUE", [&tuner](Request request, Ack ack) {
        const TunerReading reading = tuner.stringReading();
        const char* const note = reading.hz > 0.0f ? kNoteNames[reading.note] : "";
        ack({"QKUniversalCmd", "", request.cmdID,
             jsonObject({{kFloat, reading.cents}, {kText, note}})});
    });
}

/// The watch speaks in the model's units, and the knob follows the model.
void addSongKnob(const Group& add, SongKnob* knob, CVrillModel& model,
                 float (CVrillModel::*get)() const, void (CVrillModel::*set)(float), float least,
                 float most) {
    const auto tell = [&model, get](Request request, Ack ack) {
        ack(floatReply(request, (model.*get)()));
    };
    const auto turn = [=, &model](Request request, Ack ack) {
        if (request.fields.isMember(kFloat))
            (model.*set)(std::clamp(floatOf(request), least, most));
        tell(request, ack);
        emit knob->turned();
    };
    const std::string name = knob->label().toUpper().toStdString();
    add("GET_VRILL" + name, tell);
    add("SET_VRILL" + name + "UP", turn);
    add("SET_VRILL" + name + "DOWN", turn);
}

void addSong(const Group& add, VrillController& song) {
    add("GET_VRILLACTIVATE",
        [&song](Request request, Ack ack) { ack(boolReply(request.cmdID, song.isPlaying())); });
    add("SET_VRILLACTIVATE", [&song](Request request, Ack ack) {
        if (song.hasSong() && song.isPlaying() != boolOf(request)) fire("VrillPlayer.TogglePlay");
        ack(boolReply(request.cmdID, song.isPlaying()));
    });
    addSongKnob(add, song.speed(), song.model, &CVrillModel::speed, &CVrillModel::setSpeed, 0.25f,
                2.0f);
    addSongKnob(add, song.volume(), song.model, &CVrillModel::volume, &CVrillModel::setVolume, 0.0f,
                1.0f);
}

}  // namespace

QKWatchService watchCommands(MainController& controller) {
    QKWatchService service;
    addMetronome({service, "GROUP_METRONOME"}, *controller.practice);
    addPresets({service, "GROUP_PRESET"}, controller);
    addTuner({service, "GROUP_TUNER"}, controller.practice->tuner);
    addSong({service, "GROUP_VRILLPLAYER"}, *controller.song);
    return service;
}
