#pragma once

#include <QSet>
#include <optional>
#include <vector>

#include "platform/runtime/variant.h"

class TcxGridColumn;

struct TcxCondition {
    // Stored layouts contain these numbers, so they must not change.
    enum TOperator {
        Equal,
        NotEqual,
        Less,
        LessEqual,
        Greater,
        GreaterEqual,
        Like,  // "_" is one letter, "%" any number of them
        NotLike,
        BeginsWith,
        NotBeginsWith,
        EndsWith,
        NotEndsWith,
        Contains,
        NotContains,
        Blank,
        NotBlank,
    };
    static constexpr int OperatorCount = NotBlank + 1;
    static QString NameOf(TOperator what);

    TOperator Operator = Equal;
    QString Text;  // as the user wrote it

    bool ComparesValues() const { return Operator <= GreaterEqual; }
    bool NeedsText() const { return Operator < Blank; }
    bool operator==(const TcxCondition&) const = default;
};

// The filter of a column. A shown record must fit all that is set here: Text, Values and Conditions.
struct TcxColumnFilter {
    QString Text;        // typed in the filter row; the cell must contain it
    QStringList Values;  // ticked in the list of values; the cell must have one of them
    std::vector<TcxCondition> Conditions;
    bool AnyCondition = false;  // whether it is enough that one condition is met

    bool IsEmpty() const { return Text.isEmpty() && Values.isEmpty() && Conditions.empty(); }
    QString Description() const;
    bool operator==(const TcxColumnFilter&) const = default;
};

// A column's filter, prepared for testing many records.
class CxColumnTest {
public:
    CxColumnTest(const TcxGridColumn& column, const TcxColumnFilter& filter);
    bool Passes(int record) const;

private:
    struct Condition : TcxCondition {
        std::optional<double> number;
        std::optional<TDateTime> date;
    };
    QString FoldCase(const QString& text) const { return ignoresCase_ ? LowerTurkish(text) : text; }
    bool HasText(const Variant& value, const QString& text) const;
    bool MeetsCondition(const Condition& condition, const Variant& value, const QString& text) const;
    std::optional<int> Compare(const Condition& condition, const Variant& value, const QString& text) const;

    const TcxGridColumn& column_;
    bool ignoresCase_;
    QString text_;
    QSet<QString> values_;
    std::vector<Condition> conditions_;
    bool anyCondition_;
};
