#pragma once

#include "packs/PackFiles.h"
#include "support/python.h"

/// An archive as another program makes it, with Python's zipfile. It holds a pack with two knobs,
/// of which the second stands at 0.25. `before` is Python that may change `meta`, `data` and
/// `panel`, and add entries to the open archive `z`; `after` may change its bytes `b`.
inline std::filesystem::path makeArchive(const std::string& name, const std::string& before = "",
                                         const std::string& after = "") {
    const std::filesystem::path file = tempHome.path / name;
    Json::Value data = chain({block("olvex.eq1", "[{'id': 2, 'value': 0.25}]")});
    data["panelStyle"] = "default";
    writeText(tempHome.path / "parts.json",
              formatJson(jsonObject({{"data", data}, {"panel", twoKnobs()}})));
    python(
        "import json, os, warnings, zipfile\nwarnings.simplefilter(\"ignore\")\n"
        "os.chdir(\"" +
        tempHome.path.string() + "\")\nname = \"" + name +
        "\"\n"
        "meta = dict(id=\"" +
        kPackId +
        "\", displayName=\"Guest\", version=\"1.0\")\n"
        "if name.endswith(\"amp\"): meta[\"version\"] = \"2.0\"\n"
        "parts = json.load(open(\"parts.json\"))\n"
        "data, panel = parts[\"data\"], parts[\"panel\"]\n"
        "z = zipfile.ZipFile(name, \"w\", zipfile.ZIP_DEFLATED)\n" +
        before +
        "\n"
        "for n, d in (\"meta\", meta), (\"data\", data), (\"template\", panel):\n"
        "    if d: z.writestr(n + \".json\", json.dumps(d))\n"
        "z.close()\nb = bytearray(open(name, \"rb\").read())\n" +
        after +
        "\n"
        "open(name, \"wb\").write(b)");
    return file;
}
