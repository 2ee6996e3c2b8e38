#!/usr/bin/python3
"""Sends one request to a running Voxari, as a watch does, and tells the reply.

usage: watch.py GROUP COMMAND [VALUE...]

    watch.py METRONOME SETBPM 96
    watch.py METRONOME SET_ACTIVATE_STATUS true
    watch.py PRESET SELECT_PRESET_IN_BANK 5 Factory
"""
import os
import plistlib
import socket
import struct
import sys
from plistlib import UID


def number(text, kind=float):
    try:
        return kind(text)
    except ValueError:
        raise ValueError(f"{text} is no number.") from None


def record(command, values):
    """The class and the fields that carry these values."""
    if not values:
        return "QKBaseCommand", {}
    if len(values) == 2:
        return "QKUniversalCmd", {"kGeneralInt": number(values[0], int), "kGeneralString": values[1]}
    if command.endswith("_OF_BANK"):
        return "QKStringCommand", {"stringValue": values[0]}
    if "ACTIVATE" in command:
        return "QKBoolGeneralCmd", {"kGeneralBOOL": values[0].lower() in ("true", "on", "1")}
    return "QKFloatGeneralCmd", {"kGeneralFloat": number(values[0])}


def pack(group, command, name, fields):
    root = {}
    objects = ["$null", root]

    def add(value):
        objects.append(value)
        return UID(len(objects) - 1)

    def add_class(*line):
        return add({"$classname": line[0], "$classes": [*dict.fromkeys(line), "NSObject"]})

    for key, value in {"GroupName": group, "CmdID": command, **fields}.items():
        root[key] = add(value) if isinstance(value, str) else value
    root["kCustomDic"] = add({"NS.keys": [], "NS.objects": [],
                              "$class": add_class("NSMutableDictionary", "NSDictionary")})
    root["$class"] = add_class(name, "QKBaseCommand")
    archive = {"$archiver": "NSKeyedArchiver", "$version": 100000, "$top": {"root": UID(1)},
               "$objects": objects}
    data = plistlib.dumps(archive, fmt=plistlib.FMT_BINARY)
    return plistlib.dumps({"WATCH_COMMAND": data}, fmt=plistlib.FMT_BINARY)


def unpack(data):
    archive = plistlib.loads(data)

    def unfold(value):
        if isinstance(value, UID):
            return unfold(archive["$objects"][value.data])
        if not isinstance(value, dict):
            return value
        if "NS.keys" in value:
            return dict(zip(map(unfold, value["NS.keys"]), map(unfold, value["NS.objects"])))
        if "NS.objects" in value:
            return [unfold(one) for one in value["NS.objects"]]
        return value.get("$classname") or {key: unfold(one) for key, one in value.items()}

    return unfold(archive["$top"]["root"])


def socket_path():
    state = os.environ.get("XDG_STATE_HOME") or os.path.expanduser("~/.local/state")
    return os.path.join(os.environ.get("XDG_RUNTIME_DIR") or f"{state}/voxari", "voxari-watch")


def ask(payload):
    """The reply, or None: some commands have none."""
    with socket.socket(socket.AF_UNIX) as line:
        line.settimeout(10)
        line.connect(socket_path())
        line.sendall(struct.pack(">I", len(payload)) + payload)
        line.shutdown(socket.SHUT_WR)
        frames = line.makefile("rb")
        while head := frames.read(4):
            frame = plistlib.loads(frames.read(struct.unpack(">I", head)[0]))
            if "WATCH_COMMAND" in frame:
                return unpack(frame["WATCH_COMMAND"])
    return None


# By the reply's command.
SENTENCES = {
    "SETBPM": "The tempo is {number} BPM.",
    "GET_ACTIVATE_STATUS": "The click is {state}.",
    "GET_BANKS": "The banks are {names}.",
    "GET_PRESETS_OF_BANK": "The presets are {places}.",
    "SELECT_PRESET_IN_BANK": "Voxari loads this preset.",
    "GET_TUNER_VALUE": "The tuner hears {note}.",
    "SET_VRILLACTIVATE": "The song is {state}.",
    "GET_VRILLACTIVATE": "The song is {state}.",
    "SET_VRILLSPEEDUP": "The song's speed is {number}.",
    "SET_VRILLSPEEDDOWN": "The song's speed is {number}.",
    "GET_VRILLSPEED": "The song's speed is {number}.",
    "SET_VRILLVOLUMEUP": "The song's volume is {number}.",
    "SET_VRILLVOLUMEDOWN": "The song's volume is {number}.",
    "GET_VRILLVOLUME": "The song's volume is {number}.",
}


def sentence(reply):
    number, names = reply.get("kGeneralFloat", 0), reply.get("array", [])
    places = [f"{slot // 4 + 1}{'ABCD'[slot % 4]} {name}" for slot, name in enumerate(names) if name]
    note = reply.get("kGeneralString")
    return SENTENCES.get(reply["CmdID"].removeprefix("WATCH_CMDID_"), "Voxari is there.").format(
        number=f"{number:.4g}", state="on" if reply.get("kGeneralBOOL") else "off",
        names=", ".join(names), places=", ".join(places) or "none: the bank is empty",
        note=f"{note}, {abs(number):.0f} cents {'flat' if number < 0 else 'sharp'}" if note else "no string")


def request(group, command, *values):
    return ask(pack("GROUP_" + group, "WATCH_CMDID_" + command, *record(command, values)))


def check_place(bank, slot=None):
    """Voxari itself answers for a bank that isn't there as for an empty one."""
    if bank not in request("PRESET", "GET_BANKS")["array"]:
        raise ValueError(f"There is no bank {bank}.")
    names = request("PRESET", "GET_PRESETS_OF_BANK", bank)["array"]
    if slot is not None and not (0 <= slot < len(names) and names[slot]):
        raise ValueError(f"{bank} has no preset at place {slot}.")


def main(group, command, *values):
    group, command = group.removeprefix("GROUP_"), command.removeprefix("WATCH_CMDID_")
    if command == "GET_PRESETS_OF_BANK" and len(values) == 1:
        check_place(values[0])
    if command == "SELECT_PRESET_IN_BANK" and len(values) == 2:
        check_place(values[1], number(values[0], int))
    reply = request(group, command, *values)
    if reply:
        print(sentence(reply))
    elif (group, command) == ("TUNER", "SET_ACTIVATE_STATUS"):  # the only one that has no answer
        print("The tuner has been told.")
    else:
        sys.exit("watch.py: Voxari doesn't know this command, or not with these values.")


if __name__ == "__main__":
    if len(sys.argv) < 3:
        sys.exit(__doc__)
    try:
        main(*sys.argv[1:])
    except (FileNotFoundError, ConnectionError):
        sys.exit("watch.py: Voxari isn't running.")
    except OSError:
        sys.exit("watch.py: Voxari doesn't answer.")
    except ValueError as error:
        sys.exit(f"watch.py: {error}")
