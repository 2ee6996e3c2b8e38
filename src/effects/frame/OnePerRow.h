#pragma once

#include <cstddef>
#include <stdexcept>

/// A compile-time check for designs that keep a second table beside their rows. As a member of a
/// constexpr design, it stops the compiler when the two differ in length.
struct OnePerRow {
    constexpr OnePerRow(std::size_t rows, std::size_t entries) {
        if (rows != entries) throw std::length_error("every row needs exactly one entry");
    }
};
