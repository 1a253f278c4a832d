#pragma once

#include <QSet>
#include <optional>
#include <vector>

#include "platform/runtime/variant.h"

class TcxGridColumn;

struct TcxCondition {
    // Layouts store the numbers.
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

// What a column asks of the records that are shown: all three things, as far as they are given.
struct TcxColumnFilter {
    QString Text;        // of the filter row: stands somewhere in the cell
    QStringList Values;  // ticked in the column's list: the cell reads as one of them
    std::vector<TcxCondition> Conditions;
    bool AnyCondition = false;  // one of them is enough

    bool IsEmpty() const { return Text.isEmpty() && Values.isEmpty() && Conditions.empty(); }
    QString Description() const;
    bool operator==(const TcxColumnFilter&) const = default;
};

// A column's filter, made ready to be asked of many records.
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
