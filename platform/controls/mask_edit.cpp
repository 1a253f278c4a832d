/*
 * Maps an edit mask to the input mask of a QLineEdit and steers what is typed into it. SetEditMask
 * builds places_ with one entry for each position of the shown text, and the other methods read
 * the widget's text side by side with it, so index i must mean the same place in both. KeyPress
 * and HandleWidgetEvent share typingField_, which tells a field reached by typing from one reached
 * by mouse or arrow keys. On leaving the edit, single digits are aligned before required places
 * are checked.
 */
#include "platform/controls/mask_edit.h"

#include <QKeyEvent>
#include <QLineEdit>
#include <algorithm>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"

namespace {

const ClassRegistration<TMaskEdit> registration;

// The cast is unchecked, so the control's widget must be a QLineEdit.
QLineEdit& Line(const TControl& edit) { return static_cast<QLineEdit&>(*edit.Widget()); }

struct PlaceKind {
    char16_t mask;
    char16_t qtMask;  // the same sign in Qt's masks
    bool required;
};
// The signs 0 and 9 trade places: here 0 is the required digit, which Qt writes as 9. Signs not
// listed are fixed characters, apart from the case signs and the backslash that SetEditMask
// handles itself.
constexpr PlaceKind Kinds[] = {
    {u'0', u'9', true}, {u'9', u'0', false}, {u'#', u'#', false}, {u'L', u'A', true},  {u'l', u'a', false},
    {u'A', u'N', true}, {u'a', u'n', false}, {u'C', u'X', true},  {u'c', u'x', false},
};

}  // namespace

void TCustomMaskEdit::SetEditMask(const QString& mask) {
    if (mask == editMask_) return;
    // Read before anything changes, since Text and IsBlank depend on the old places_ and blank_.
    // An empty mask counts as no text, so its separators don't get into the new one.
    const QString text = IsBlank() ? QString() : Text();
    editMask_ = mask;
    places_.clear();
    alignsDigits_ = mask.startsWith(u'!');

    const QStringList parts = mask.split(u';');
    // A missing second part gives an empty string, which isn't "0", so the fixed characters are
    // kept by default.
    savesLiterals_ = parts.value(1) != u"0";
    blank_ = parts.value(2).isEmpty() ? QChar(u'_') : parts[2][0];
    QString qtMask;
    // The flag serves as the first index: 1 skips the leading exclamation mark, which takes up no
    // place.
    for (qsizetype i = alignsDigits_; i < parts[0].size(); ++i) {
        const QChar sign = parts[0][i];
        const auto* kind = std::find_if(std::begin(Kinds), std::end(Kinds), [=](auto& k) { return sign == k.mask; });
        if (kind != std::end(Kinds)) {
            places_.push_back({QChar(), kind->required});
            qtMask += QChar(kind->qtMask);
        } else if (parts[0].mid(i, 2) == u"<>") {
            // Both signs together end the case conversion, which Qt writes as an exclamation mark.
            // Case signs take no room in the shown text, so they add nothing to places_.
            qtMask += u'!';
            ++i;
        } else if (sign == u'<' || sign == u'>') {
            qtMask += sign;
        } else {
            const QChar letter = sign == u'/'                               ? ProcessFormat().dateSeparator
                                 : sign == u':'                             ? ProcessFormat().timeSeparator
                                 : sign == u'\\' && i + 1 < parts[0].size() ? parts[0][++i]
                                                                            : sign;
            places_.push_back({letter, false});
            // Escaped, so that Qt doesn't read a fixed letter such as A or 0 as a sign of its own.
            qtMask += u'\\';
            qtMask += letter;
        }
    }
    Line(*this).setInputMask(qtMask.isEmpty() ? QString() : qtMask + u';' + blank_);
    SetText(text);
    ReportSizeChange();
}

QString TCustomMaskEdit::EditText() const { return Line(*this).displayText(); }

// With "!90/90/0000;1;_", the shown "3_/5_/2024" gives "3 /5 /2024"; with 0 as the second part it
// gives "3 5 2024".
QString TCustomMaskEdit::Text() const {
    if (!IsMasked()) return TCustomEdit::Text();
    const QString shown = EditText();
    QString text;
    for (size_t i = 0; i < places_.size() && i < size_t(shown.size()); ++i) {
        const QChar letter = shown[qsizetype(i)];
        if (places_[i].letter.isNull())
            text += letter == blank_ ? QChar(u' ') : letter;
        else if (savesLiterals_)
            text += letter;
    }
    return text;
}

bool TCustomMaskEdit::IsBlank() const {
    if (!IsMasked()) return TCustomEdit::Text().trimmed().isEmpty();
    const QString shown = EditText();
    for (size_t i = 0; i < places_.size() && i < size_t(shown.size()); ++i)
        if (places_[i].letter.isNull() && shown[qsizetype(i)] != blank_) return false;
    return true;
}

// For "3_/5_/2024" the pairs begin at 0 and 3, and "03" and "05" are written over them. The copy
// in `shown` stays usable during the loop, since each step changes only its own pair.
void TCustomMaskEdit::AlignDigits() {
    if (!alignsDigits_ || IsBlank()) return;
    const QString shown = EditText();
    const auto isField = [&](size_t i) { return i < places_.size() && places_[i].letter.isNull(); };
    for (size_t i = 0; i + 1 < places_.size(); ++i) {
        // Exactly two open places between fixed characters or the ends of the mask. The four
        // places of a year never match.
        const bool isPair = isField(i) && isField(i + 1) && !isField(i + 2) && (i == 0 || !isField(i - 1));
        const auto at = qsizetype(i);
        if (!isPair || (shown[at] == blank_) == (shown[at + 1] == blank_)) continue;
        // Inserts each digit by itself, since setting the whole text would lose the blanks before a digit.
        Line(*this).setCursorPosition(int(i));
        Line(*this).insert(u'0' + QString(shown[at + 1] == blank_ ? shown[at] : shown[at + 1]));
    }
}

void TCustomMaskEdit::ValidateEdit() {
    if (!IsMasked() || IsBlank()) return;
    const QString shown = EditText();
    for (size_t i = 0; i < places_.size(); ++i) {
        if (!places_[i].required || shown[qsizetype(i)] != blank_) continue;
        // The caret goes to the first missing place before the error is raised, so the user can go
        // on typing there.
        Line(*this).setCursorPosition(int(i));
        throw EConvertError(u"Eksik değer: %1"_s.arg(shown));
    }
}

void TCustomMaskEdit::CheckCursor() {
    if (!IsMasked()) return;
    // Behind the last open place the caret ends up at the end of the mask.
    auto place = size_t(Line(*this).cursorPosition());
    while (place < places_.size() && !places_[place].letter.isNull()) ++place;
    Line(*this).setCursorPosition(int(place));
}

// A click in an empty mask puts the caret at the beginning, wherever it was.
bool TCustomMaskEdit::HandleWidgetEvent(QEvent& event) {
    const bool isClick = event.type() == QEvent::MouseButtonRelease;
    const auto* const key = event.type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(&event) : nullptr;
    // Shift alone doesn't move the caret. Many keyboards need it for the slash.
    if (isClick || (key && key->text().isEmpty() && key->key() != Qt::Key_Shift)) typingField_ = -1;
    if (isClick && IsMasked() && IsBlank()) SetSelStart(0);
    return TCustomEdit::HandleWidgetEvent(event);
}

// The order matters: in "90" the second digit is the required one, so "3_" would fail the check
// until it has become "03". When the check raises an error, the base class's Exit doesn't run.
void TCustomMaskEdit::Exit() {
    AlignDigits();
    ValidateEdit();
    TCustomEdit::Exit();
}

// Any usual separator moves the caret to the next field of a date. If a field is selected, a separator selects the next
// one and replaces no digit. When typing has led to a field, the next digit replaces all of it, so 25 typed over 2024
// doesn't give 2524. Nothing can be typed behind the last place. A blank at the very beginning separates nothing.
void TCustomMaskEdit::KeyPress(QChar& key) {
    // The base class gets the key by reference and may clear it; a null key isn't printable and
    // ends the method at the next line.
    TCustomEdit::KeyPress(key);
    if (!IsMasked() || !key.isPrint()) return;
    const int place = SelStart();
    const bool isMarked = SelLength() > 0;
    const auto letterFrom = [this](int from) {
        while (from < int(places_.size()) && places_[size_t(from)].letter.isNull()) ++from;
        return from;
    };
    const auto markField = [&](int from) {
        SetSelStart(from);
        SetSelLength(letterFrom(from) - from);
    };
    // The end of the current field: the next fixed character at or after the caret, or the number
    // of places if none follows.
    const int letter = letterFrom(place);
    const bool isLast = letter == int(places_.size());
    const bool isBegun = !isMarked && place == typingField_;
    if (!isMarked && place >= int(places_.size())) key = QChar();
    if (key == u' ' && (IsBlank() || SelLength() == int(places_.size()))) {
        if (isMarked && !ReadOnly()) SetSelText({});
        SetSelStart(0);
        key = QChar();
    } else if (!QStringView(u"./-, :").contains(key)) {
        if (isBegun && alignsDigits_ && key.isDigit()) markField(place);
        // A character on the last place of a field leads to the place behind the separator. In
        // "90/90/0000", a digit typed at 1 finds the separator at 2 and sets 3; a digit typed at 0
        // sets -1.
        typingField_ = letter == place + 1 ? letter + 1 : -1;
    } else if (isMarked && key != u' ') {
        key = QChar();
        if (!isLast) markField(letter + 1);
    } else {
        // A dot typed in a date with slashes becomes the mask's own slash, which the widget
        // recognises as a jump to the next field.
        if (!isLast) key = places_[size_t(letter)].letter;
        // After "12" the caret is at 3 already. A slash typed there as well must not count as
        // leading on to 6, so the field keeps its mark.
        if (!isBegun) typingField_ = letter + 1;
    }
}

#include "moc_mask_edit.cpp"
