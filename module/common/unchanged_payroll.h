#pragma once

#include <QStringList>
#include <any>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/runtime/text.h"

class TXQuery;

// While such an object exists, the calling thread treats the stored payroll as unchanged: settings, definitions and
// totals that the engine has read once are not read again. It is for code that calculates one month many times, or many
// employees, and writes nothing but payroll lines in between.
//
// With a list of employees, not even their lines may be written: RowsOf then reads the rows of many employees at once,
// since each statement is a round trip to the server.
class UnchangedPayroll {
public:
    UnchangedPayroll();
    // Reads the employee numbers from all rows and goes back to the first. The caller then steps through these rows.
    explicit UnchangedPayroll(TXQuery& employees);
    explicit UnchangedPayroll(QStringList employees);  // for so few employees that they are read all at once
    ~UnchangedPayroll();
    UnchangedPayroll(const UnchangedPayroll&) = delete;
    UnchangedPayroll& operator=(const UnchangedPayroll&) = delete;

    // The result of `read`. While an object of this class exists, `read` is called only once for each key and company.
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
    struct Selected;  // the rows that a select returned, by employee
    using Values = std::unordered_map<QString, std::any>;

    static Values& KeptValuesOfCompany();
    static std::shared_ptr<Selected> Select(const QString& employee, const QString& select, bool hasLines);
    bool IsReadInBlock(const QString& key);
    std::shared_ptr<Selected> SelectBlock(const QString& select) const;

    static thread_local UnchangedPayroll* outermost_;
    static thread_local UnchangedPayroll* run_;  // the current object that has employees

    std::map<QString, Values> values_;    // kept results, by company
    UnchangedPayroll* before_ = nullptr;  // the run inside which this one was started
    const TXQuery* rows_ = nullptr;
    QStringList employees_;
    std::vector<QString> keys_;   // DatabaseKey of each employee
    size_t first_ = 0, end_ = 0;  // the employees who are read together
    QString last_;                // the employee whose rows are kept when there is no run
    std::unordered_map<QString, std::shared_ptr<Selected>> selected_;

    const bool readsTwice_ = qEnvironmentVariableIsSet("READ_ROWS_TWICE");  // see RowsOf
};

// The rows that a select returns for one employee:
//
//   for (const TXQuery& row : RowsOf(number, Sql(u"SELECT … FROM PUAN WHERE %1", month.Condition()))) …
//
// The select must name the employee as the conditions of an EmployeeMonth do, and have SICILNO among its columns. In a
// run it is sent with the numbers of many employees, so all that it joins, sums or orders must keep employees apart.
class RowsOf {
public:
    // Rows without payroll lines are also kept outside a run, for code that writes only lines between two calculations
    // of the same employee's month.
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
    std::vector<int> places_;  // the employee's rows among those of the select
};
