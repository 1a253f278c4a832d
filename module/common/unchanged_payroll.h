#pragma once

#include <QStringList>
#include <any>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/runtime/text.h"

class TXQuery;

// While one exists, the calling thread takes the stored payroll as unchanged: what the engine has read once of
// settings, definitions and totals isn't read again. For whoever calculates the same month many times over, or many
// employees, and writes nothing but payroll lines between.
//
// Who names his employees writes nothing of theirs at all: what RowsOf selects of one of them is read for those after
// him, too, since each statement is a way to the server and back.
class UnchangedPayroll {
public:
    UnchangedPayroll();
    // Goes through all these rows in their order; they stand on the first one then.
    explicit UnchangedPayroll(TXQuery& employees);
    explicit UnchangedPayroll(QStringList employees);  // so few that they are read all at once
    ~UnchangedPayroll();
    UnchangedPayroll(const UnchangedPayroll&) = delete;
    UnchangedPayroll& operator=(const UnchangedPayroll&) = delete;

    // What `read` answers; only the first time for a key and the current company while there is one.
    template <typename Read>
    static auto Once(const QString& key, Read read) -> decltype(read()) {
        if (!outermost_) return read();
        Values& kept = KeptValuesOfCompany();
        const auto found = kept.find(key);
        if (found != kept.end()) return std::any_cast<decltype(read())>(found->second);
        auto value = read();
        kept.emplace(key, value);
        return value;
    }

private:
    friend class RowsOf;
    struct Selected;  // the rows of a select, by employee
    using Values = std::unordered_map<QString, std::any>;

    static Values& KeptValuesOfCompany();
    static std::shared_ptr<Selected> Select(const QString& employee, const QString& select, bool hasLines);
    bool IsReadInBlock(const QString& key);
    std::shared_ptr<Selected> SelectBlock(const QString& select) const;

    static thread_local UnchangedPayroll* outermost_;
    static thread_local UnchangedPayroll* run_;  // that has employees

    std::map<QString, Values> values_;    // by company
    UnchangedPayroll* before_ = nullptr;  // the run within which this one is another
    const TXQuery* rows_ = nullptr;
    QStringList employees_;
    std::vector<QString> keys_;   // of the employees
    size_t first_ = 0, end_ = 0;  // of those who are read together
    QString last_;                // without a run, whose rows are kept
    std::unordered_map<QString, std::shared_ptr<Selected>> selected_;
};

// The rows that a select has of one employee:
//
//     for (const TXQuery& row : RowsOf(number, Sql(u"SELECT … FROM PUAN WHERE %1", month.Condition()))) …
//
// It names him as the conditions of an EmployeeMonth do, and has his SICILNO among its columns. For a run it is sent
// with the numbers of many: whatever it joins, sums or orders must keep employees apart.
class RowsOf {
public:
    // Without payroll lines they are kept, too, for whoever writes only lines between two calculations of his month.
    enum Contents { MayHaveLines, WithoutLines };
    RowsOf(const QString& employee, const QString& select, Contents contents = MayHaveLines);

    bool IsEmpty() const { return places_.empty(); }
    // The first column of the first row.
    double Number(double withoutRow = 0) const;
    QString Text() const;

    class Position {
    public:
        Position(const RowsOf& rows, size_t place) : rows_(rows), place_(place) {}
        const TXQuery& operator*() const { return rows_.Row(place_); }
        void operator++() { ++place_; }
        bool operator!=(const Position& other) const { return place_ != other.place_; }

    private:
        const RowsOf& rows_;
        size_t place_;
    };
    Position begin() const { return {*this, 0}; }
    Position end() const { return {*this, places_.size()}; }

private:
    const TXQuery& Row(size_t place) const;
    QStringList Texts() const;

    std::shared_ptr<UnchangedPayroll::Selected> selected_;
    std::vector<int> places_;  // his rows among those of the select
};
