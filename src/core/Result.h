#pragma once

#include <cerrno>
#include <string>
#include <system_error>
#include <utility>
#include <variant>

/// Why something could not be done, in words a player understands.
struct Failure {
    std::string reason;
};

/// Why a call of the system has failed, the last one or that with this number.
inline Failure systemFailure(int error = errno) { return {std::generic_category().message(error)}; }

/// A value, or the reason why there is none.
template <class T>
class [[nodiscard]] Result {
public:
    Result(T value) : m_content(std::in_place_index<0>, std::move(value)) {}
    Result(Failure failure) : m_content(std::in_place_index<1>, std::move(failure)) {}

    explicit operator bool() const noexcept { return m_content.index() == 0; }
    T& operator*() { return std::get<0>(m_content); }
    const T& operator*() const { return std::get<0>(m_content); }
    T* operator->() { return &std::get<0>(m_content); }
    const T* operator->() const { return &std::get<0>(m_content); }
    const std::string& error() const { return std::get<1>(m_content).reason; }

private:
    std::variant<T, Failure> m_content;
};

/// Done, or the reason why not.
template <>
class [[nodiscard]] Result<void> {
public:
    Result() = default;
    Result(Failure failure) : m_failure(std::move(failure)), m_done(false) {}

    explicit operator bool() const noexcept { return m_done; }
    const std::string& error() const { return m_failure.reason; }

private:
    Failure m_failure;
    bool m_done = true;
};
