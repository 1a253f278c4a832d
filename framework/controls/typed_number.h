#pragma once

#include "platform/runtime/text.h"

class QEvent;
class TCustomEdit;

// Handles a key in a number edit. Meanwhile the number has no thousand separators, so only its digits are typed,
// deleted and counted. Returns false for an event that the edit must handle itself.
bool HandleNumberKey(TCustomEdit& edit, QEvent& event);
// Puts the thousand separators where they belong. Caret and selection stay with their digits.
void GroupThousands(TCustomEdit& edit);

// The number in an edit when a key is pressed. Selected text is left out, because the key replaces it.
class TypedNumber {
public:
    explicit TypedNumber(const TCustomEdit& edit);

    // Refuses() returns whether the key is a digit, minus or decimal separator that is not allowed at the caret.
    static constexpr int AnyDecimals = -1;
    bool Refuses(QChar key, int decimals) const;

private:
    QString text_;
    qsizetype caret_;
    qsizetype pointAt_;
};

// Appends three zeros. The "+" key does this.
void AppendThreeZeros(TCustomEdit& edit);
void MoveCaretToEnd(TCustomEdit& edit);
// Limits the width of an amount's edit to 20 digits, although longer amounts can be typed.
constexpr int VisibleDigits(bool isAmount, int maxLength) { return isAmount && maxLength > 20 ? 20 : maxLength; }

// How an edit formats its number. While it has the focus, zeros at the end are left out, so that typing can go on.
struct NumberLook {
    int decimals = TypedNumber::AnyDecimals;
    bool hidesZeroDecimals = false;
    bool focused = false;

    QString Format(double value) const;
};
bool IsNumberText(const QString& text);  // with or without thousand separators
// Returns the number without thousand separators, and 0 for an empty text. Raises an error if the text is no number.
QString PlainNumber(const QString& text);

// Returns how many decimals to show. If there are more than 4, zeros at the end are left out: 150,00 and 1,125, not
// 150,00000000.
int DecimalsWorthShowing(double value, int decimals);
// Replaces the selected text by the number in the clipboard. Raises an error and changes nothing if the pasted text or
// the result is no number.
void PasteNumber(TCustomEdit& edit);
