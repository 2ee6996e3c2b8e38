"""Reads a preset as any other program would, checks its form, and writes a copy of its own."""
import sys
import xml.etree.ElementTree as ElementTree

source, target = sys.argv[1:]
assert open(source, encoding="utf-8").read().startswith('<?xml version="1.0" encoding="UTF-8"?>')
root = ElementTree.parse(source).getroot()
assert root.tag == "VoxariPreset" and root.get("name") == "Über <Gain>", root.attrib

fxs = root.findall("Fxs/Fx")
assert [list(fx.attrib.items()) for fx in fxs] == [
    [("active", "true"), ("selected", "false"), ("descriptor", "Drive")],
    [("active", "false"), ("selected", "false"), ("descriptor", "OlvexAmp"), ("ampId", "my amp")],
    [("active", "true"), ("selected", "true"), ("descriptor", "Echo")],
], [fx.attrib for fx in fxs]
values = [[(p.get("index"), p.get("value")) for p in fx.find("Parameters")] for fx in fxs]
assert values[0] == [("0", "0.250000"), ("1", "0.500000")], values
assert values[2][1] == ("1", "-12.000000"), values

ElementTree.ElementTree(root).write(target, encoding="utf-8")
