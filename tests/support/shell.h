#pragma once

#include <sys/wait.h>

#include <cstdio>
#include <string>

/// One word for the shell, whatever is in it: the repository may lie in a folder "Rock'n'Roll 2".
inline std::string quoted(const std::string& text) {
    std::string word = "'";
    for (const char c : text) word += c == '\'' ? "'\\''" : std::string(1, c);
    return word + "'";
}

struct ShellAnswer {
    int status = -1;   // also of a command that crashed
    std::string text;  // what was printed
};

inline ShellAnswer runShell(const std::string& command) {
    ShellAnswer answer;
    std::FILE* const pipe = popen(command.c_str(), "r");
    for (int c; pipe && (c = std::fgetc(pipe)) != EOF;) answer.text += static_cast<char>(c);
    const int status = pipe ? pclose(pipe) : -1;
    if (WIFEXITED(status)) answer.status = WEXITSTATUS(status);
    return answer;
}
