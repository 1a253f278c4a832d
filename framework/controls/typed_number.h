#pragma once

#include "platform/runtime/text.h"

class QEvent;
class TCustomEdit;

// A number has no separators of thousands while a key is at work in it: only its digits are typed, deleted and counted.
// Answers whether the event was such a key.
bool HandleNumberKey(TCustomEdit& edit, QEvent& event);
// Puts the separators where they belong. Caret and selection stay with their digits.
void GroupThousands(TCustomEdit& edit);

// A number in an edit when a key is pressed. What is selected counts as gone: the key takes its place.
class TypedNumber {
public:
    explicit TypedNumber(const TCustomEdit& edit);

    // Whether the key is a digit or sign that has no place there.
    static constexpr int AnyDecimals = -1;
    bool Refuses(QChar key, int decimals) const;

private:
    QString text_;
    qsizetype caret_;
    qsizetype pointAt_;
};

// "+" is short for three zeros.
void AppendThreeZeros(TCustomEdit& edit);
void MoveCaretToEnd(TCustomEdit& edit);
// An amount may be longer than any that is seen: its edit is no wider for that.
constexpr int VisibleDigits(bool isAmount, int maxLength) { return isAmount && maxLength > 20 ? 20 : maxLength; }

// How an edit writes its number: with the focus without zeros at the end, so that typing can go on.
struct NumberLook {
    int decimals = TypedNumber::AnyDecimals;
    bool hidesZeroDecimals = false;
    bool focused = false;

    QString Format(double value) const;
};
bool IsNumberText(const QString& text);  // grouped or not
// Without grouping; no text is 0. Raises for what is no number.
QString PlainNumber(const QString& text);

// Of a kind of number with many decimals the zeros at the end are left out: 150,00 and 1,125, not 150,00000000.
int DecimalsWorthShowing(double value, int decimals);
// Puts the number of the clipboard in the place of what is selected. Raises, and changes nothing, when either it or the
// result is no number.
void PasteNumber(TCustomEdit& edit);
