#pragma once

#include <QTest>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "support/TempHome.h"

/// Shell scripts that come first on the path, in place of the desktop's programs.
class StandInPrograms {
public:
    StandInPrograms() {
        std::filesystem::create_directory(folder);
        setenv("PATH", (folder.string() + ":" + m_path).c_str(), 1);
    }
    /// Waits for the scripts' ends: the QProcess of a mail lives for as long as its program runs.
    ~StandInPrograms() {
        std::ifstream started(folder / ".pids");
        for (std::string pid; started >> pid;) {
            (void)QTest::qWaitFor([&pid] { return !std::filesystem::exists("/proc/" + pid); });
        }
        setenv("PATH", m_path.c_str(), 1);
        std::filesystem::remove_all(folder);
    }
    StandInPrograms(const StandInPrograms&) = delete;
    StandInPrograms& operator=(const StandInPrograms&) = delete;

    /// The script runs inside the folder.
    void add(const std::string& name, const std::string& script) const {
        std::ofstream(folder / name) << "#!/bin/sh\ncd " << folder << "\necho $$ >> .pids\n"
                                     << script << "\n";
        std::filesystem::permissions(folder / name, std::filesystem::perms::owner_all);
    }

    const std::filesystem::path folder = tempHome.path / "programs";

private:
    const std::string m_path = std::getenv("PATH");
};
