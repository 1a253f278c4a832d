#pragma once

#include <any>
#include <unordered_map>

#include "platform/runtime/text.h"

// While one exists, the calling thread takes the stored payroll as unchanged: what the engine has read once of
// settings, definitions, totals and employee-months isn't read again. For whoever calculates the same month many times
// over, or many employees, and writes nothing but payroll lines between.
class UnchangedPayroll {
public:
    UnchangedPayroll();
    ~UnchangedPayroll();
    UnchangedPayroll(const UnchangedPayroll&) = delete;
    UnchangedPayroll& operator=(const UnchangedPayroll&) = delete;

    // What `read` answers; only the first time for a key while there is one.
    template <typename Read>
    static auto Once(const QString& key, Read read) -> decltype(read()) {
        if (!kept_) return read();
        const auto found = kept_->find(key);
        if (found != kept_->end()) return std::any_cast<decltype(read())>(found->second);
        auto value = read();
        kept_->emplace(key, value);
        return value;
    }

private:
    using Values = std::unordered_map<QString, std::any>;
    static thread_local Values* kept_;

    Values values_;
    bool isOutermost_;
};
