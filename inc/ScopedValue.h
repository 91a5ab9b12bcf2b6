// Gives a variable another value for the length of a scope, however the scope is left.
#pragma once
#include <utility>

template <class T>
class ScopedValue {
public:
    ScopedValue(T& variable, T value) : variable_(variable), before_(std::exchange(variable, std::move(value))) {}
    ScopedValue(const ScopedValue&) = delete;
    ScopedValue& operator=(const ScopedValue&) = delete;
    ~ScopedValue() { variable_ = std::move(before_); }

private:
    T& variable_;
    T before_;
};
