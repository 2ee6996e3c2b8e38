#pragma once

/// What an effect is that may send sound to a second branch, or hear one. A chain has none, and
/// what was sent there would be lost.
class SecondBranch {
public:
    virtual void setHasSecondBranch(bool has) noexcept = 0;

protected:
    ~SecondBranch() = default;
};
