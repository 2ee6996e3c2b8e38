#pragma once

#include <cstdio>
#include <stdexcept>
#include <string>
#include <vector>

/// What numpy (np) or scipy.signal (sg) makes of an expression, all numbers in a row.
inline std::vector<double> numpy(const std::string& expression) {
    const bool usesScipy = expression.find("sg.") != std::string::npos;
    const std::string command = std::string("/usr/bin/python3 -c 'import numpy as np\n") +
                                (usesScipy ? "import scipy.signal as sg\n" : "") +
                                "print(*(float(x).hex() for x in np.ravel(" + expression + ")))'";
    std::FILE* const pipe = popen(command.c_str(), "r");
    std::vector<double> values;
    for (double value; pipe && std::fscanf(pipe, "%la", &value) == 1;) values.push_back(value);
    if (!pipe || pclose(pipe) != 0) throw std::runtime_error("numpy refused " + expression);
    return values;
}

inline std::vector<float> toFloats(const std::vector<double>& values) {
    return {values.begin(), values.end()};
}
