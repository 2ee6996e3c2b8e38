#pragma once

#include <cstdlib>
#include <string>
#include <vector>

#include "core/text/NeutralLocale.h"
#include "support/python.h"

/// The numbers that a text begins with, as C or Python print them.
inline std::vector<double> numbersIn(const std::string& text) {
    const NeutralLocale locale;
    std::vector<double> values;
    char* end = nullptr;
    for (const char* at = text.c_str();; at = end) {
        const double value = std::strtod(at, &end);
        if (end == at) return values;
        values.push_back(value);
    }
}

/// What numpy (np) or scipy.signal (sg) makes of an expression, all numbers in a row.
inline std::vector<double> numpy(const std::string& expression) {
    const bool usesScipy = expression.find("sg.") != std::string::npos;
    return numbersIn(python(std::string("import numpy as np\n") +
                            (usesScipy ? "import scipy.signal as sg\n" : "") +
                            "print(*(float(x).hex() for x in np.ravel(" + expression + ")))"));
}

inline std::vector<float> toFloats(const std::vector<double>& values) {
    return {values.begin(), values.end()};
}
