/*
 * Turns the text of a formula into steps in postfix order, where operands come before the call
 * that uses them: 1+2*3 becomes 1, 2, 3, *, +. The parser descends recursively from the operators
 * of lowest precedence to signs, operands and parentheses. Its methods share the unread rest of
 * the text, which they shorten from the front, and the list of steps, to which they append. A
 * failure is passed up as false and ends the attempt, and only the entry point throws.
 */
#include "platform/runtime/number_text.h"
#include "platform/workbook/formula_functions.h"
#include "platform/workbook/workbook.h"

namespace {

using Form = FormulaFunction::Form;
using Steps = std::vector<CellFormula::Step>;

constexpr qsizetype LongestFormula = 8192;
// Counts expressions inside the outermost one, so 64 nested parentheses are accepted and 65 are
// not.
constexpr int DeepestNesting = 64;

// Operators by precedence, lowest first. If one begins with another, as "<=" with "<", the longer one comes first.
const std::vector<std::vector<QStringView>> Operators = {
    {u"<=", u">=", u"<>", u"=", u"<", u">"}, {u"&"}, {u"+", u"-"}, {u"*", u"/"}, {u"^"},
};

bool IsDigit(QChar c) { return c >= u'0' && c <= u'9'; }
bool IsLatinLetter(QChar c) { return (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z'); }

// Each Read function returns whether the text continues with what the function reads.
class FormulaParser {
public:
    // The parser only views the text and refers to the workbook, so both must outlive it.
    FormulaParser(QStringView text, Notation notation, const Workbook& book)
        : rest_(text), notation_(notation), book_(book) {}

    std::optional<Steps> Parse() {
        Consume(u"=");
        if (!ReadExpression() || !rest_.trimmed().isEmpty()) return std::nullopt;
        steps_.shrink_to_fit();
        return std::move(steps_);
    }

private:
    // A corner without a row belongs to a reference to whole columns.
    struct Corner {
        CellPosition cell;
        CellReference::Anchors anchors;
        bool hasRow = false;
    };

    // At the end of the text this is the null character, which is no digit, quote or sign, so
    // callers needn't check for the end.
    QChar NextChar() const { return rest_.isEmpty() ? QChar() : rest_.front(); }

    template <class Belongs>
    QStringView ConsumeWhile(Belongs belongs) {
        const QStringView run = rest_.first(std::ranges::find_if_not(rest_, belongs) - rest_.begin());
        rest_ = rest_.sliced(run.size());
        return run;
    }

    void SkipBlanks() {
        ConsumeWhile([](QChar c) { return c.isSpace(); });
    }

    bool ConsumeChar(QChar sign) {
        if (!rest_.startsWith(sign)) return false;
        rest_ = rest_.sliced(1);
        return true;
    }

    bool Consume(QStringView signs) {
        SkipBlanks();
        if (!rest_.startsWith(signs)) return false;
        rest_ = rest_.sliced(signs.size());
        return true;
    }

    // A quote within the text is written twice.
    std::optional<QString> ConsumeQuoted(QChar quote) {
        QString text;
        // Each round reads one quoted run, and a run that follows directly stands for a quote
        // within the text. "a""b" is read as a, then as a quote and b. A missing closing quote is
        // a failure.
        for (bool isFirst = true; ConsumeChar(quote); isFirst = false) {
            if (!isFirst) text += quote;
            text += ConsumeWhile([=](QChar c) { return c != quote; });
            if (!ConsumeChar(quote)) return std::nullopt;
        }
        return text;
    }

    bool Add(const std::optional<CellValue>& value) {
        if (value) steps_.emplace_back(*value);
        return value.has_value();
    }

    // The arguments must already be in the steps. The call records how many of them it takes,
    // since some functions accept a varying number.
    bool AddCall(QStringView name, Form form, int arguments) {
        const FormulaFunction* const function = FindFormulaFunction(name, form);
        if (!function || arguments < function->leastArguments || arguments > function->mostArguments) return false;
        steps_.emplace_back(CellFormula::Call{function, arguments});
        return true;
    }

    bool ReadExpression() {
        // Parentheses and arguments recurse through here, so this limit keeps a deeply nested
        // formula from exhausting the call stack.
        if (nesting_ > DeepestNesting) return false;
        ++nesting_;
        const bool isThere = ReadOperation(0);
        --nesting_;
        return isThere;
    }

    // Reads the operands with the next higher level and adds each operator after its right
    // operand. The loop makes operators of one level group from the left, so 8-3-2 becomes 8, 3,
    // -, 2, - and gives 3.
    bool ReadOperation(size_t level) {
        if (level == Operators.size()) return ReadSignedOperand();
        if (!ReadOperation(level + 1)) return false;
        for (;;) {
            const auto sign =
                std::ranges::find_if(Operators[level], [this](QStringView each) { return Consume(each); });
            if (sign == Operators[level].end()) return true;
            if (!ReadOperation(level + 1) || !AddCall(*sign, Form::Infix, 2)) return false;
        }
    }

    bool ReadSignedOperand() {
        int minuses = 0;
        // Signs are counted in a loop, not by recursion, so a long row of them needs no nesting. A
        // plus adds no step.
        for (bool isMinus; (isMinus = Consume(u"-")) || Consume(u"+");) minuses += isMinus;
        if (!ReadOperand()) return false;
        // Signs belong to the operand and bind more tightly than any infix operator, so -2^2 is
        // the square of -2. The calls can't fail, because the function table holds both operators.
        for (; minuses > 0; --minuses) AddCall(u"-", Form::Prefix, 1);
        while (Consume(u"%")) AddCall(u"%", Form::Postfix, 1);
        return true;
    }

    bool ReadOperand() {
        // This also skips the blanks before the operand, which the checks of the next character
        // below rely on.
        if (Consume(u"(")) return ReadArguments(u"");
        if (IsDigit(NextChar())) return ReadNumber();
        if (NextChar() == u'"') return Add(ConsumeQuoted(u'"'));
        if (NextChar() == u'#') return ReadError();
        if (NextChar() != u'\'') return ReadWord();
        const std::optional<QString> sheet = ConsumeQuoted(u'\'');
        return sheet && ConsumeChar(u'!') && ReadReferenceInSheet(*sheet);
    }

    bool ReadNumber() {
        QString number = ConsumeWhile(IsDigit).toString();
        // The number is rebuilt with a point, whatever the notation's separator is, because it is
        // converted with invariant settings. A separator must be followed by a digit.
        if (ConsumeChar(DecimalSeparatorOf(notation_))) {
            if (!IsDigit(NextChar())) return false;
            number.append(u'.').append(ConsumeWhile(IsDigit));
        }
        if (ConsumeChar(u'E') || ConsumeChar(u'e')) {
            number += ConsumeChar(u'-') ? u"e-"_s : ConsumeChar(u'+') ? u"e+"_s : u"e"_s;
            number += ConsumeWhile(IsDigit);
        }
        return Add(ParseFloat(number, FormatSettings::Invariant()));
    }

    bool ReadError() {
        const QStringView name = rest_.first(rest_.indexOf(u'!') + 1);
        rest_ = rest_.sliced(name.size());
        return Add(CellValue::FromName(name));
    }

    // Reads the name of a function, a sheet or a Boolean, or a cell reference.
    bool ReadWord() {
        const QStringView start = rest_;
        const QStringView word = ConsumeWhile([](QChar c) { return c.isLetterOrNumber() || c == u'_'; });
        if (ConsumeChar(u'!')) return ReadReferenceInSheet(word);
        // A call is tried before a reference, so a name such as LOG10 followed by a parenthesis is
        // not taken for a cell.
        if (Consume(u"(")) return ReadArguments(word);
        const QStringView afterWord = std::exchange(rest_, start);
        // The reference is read again from the start of the word, because it can contain $ and a
        // colon, at which the word ends. A failed attempt adds no step, so it is enough to restore
        // the rest of the text.
        if (ReadReference(nullptr)) return true;
        rest_ = afterWord;
        return Add(CellValue::FromName(word));
    }

    bool ReadArguments(QStringView function) {
        const QChar separator = ListSeparatorOf(notation_);
        int count = 0;
        // At least one expression is needed, so a call with empty parentheses is invalid. Plain
        // parentheses come here with an empty name, and their entry in the function table allows
        // just one argument.
        do {
            if (!ReadExpression()) return false;
            ++count;
        } while (Consume({&separator, 1}));
        return Consume(u")") && AddCall(function, Form::Call, count);
    }

    bool ReadReferenceInSheet(QStringView sheetName) {
        const Worksheet* const sheet = book_.FindSheet(sheetName);
        return sheet && ReadReference(sheet);
    }

    // Reads A1, $A$1:B5, or whole columns such as A:B.
    bool ReadReference(const Worksheet* sheet) {
        std::optional<Corner> first = ConsumeCorner();
        const bool isRange = first && ConsumeChar(u':');
        std::optional<Corner> last = isRange ? ConsumeCorner() : first;
        // Both corners must have a row or both must lack one: A1:B and a single A are refused,
        // while A:B is accepted.
        if (!last || first->hasRow != last->hasRow || (!first->hasRow && !isRange)) return false;
        if (!last->hasRow) last->cell.row = LineLimit(Axis::Rows) - 1;
        // Each anchor has to stay with its own coordinate when the corners are put in order.
        // $A5:B$1 becomes the area A1:B5 with the first row anchored, as in $A$1:B5.
        if (first->cell.row > last->cell.row) std::swap(first->anchors.row, last->anchors.row);
        if (first->cell.column > last->cell.column) std::swap(first->anchors.column, last->anchors.column);
        steps_.emplace_back(
            CellReference{sheet, CellArea::Between(first->cell, last->cell), first->anchors, last->anchors});
        return true;
    }

    std::optional<Corner> ConsumeCorner() {
        constexpr int alphabet = 26;
        constexpr qsizetype mostLetters = 3;
        Corner corner;
        corner.anchors.column = ConsumeChar(u'$');
        const QStringView letters = ConsumeWhile(IsLatinLetter);
        if (letters.size() > mostLetters) return std::nullopt;
        corner.cell.column = -1;
        // Starting from -1 makes the letters a zero-based column: A gives 0, and AB gives (0 + 1)
        // * 26 + 1 = 27. Without letters the column stays -1, which is not on the sheet. The limit
        // of three letters keeps the number small.
        for (const QChar letter : letters)
            corner.cell.column = (corner.cell.column + 1) * alphabet + (letter.toUpper().unicode() - u'A');
        corner.anchors.row = ConsumeChar(u'$');
        corner.hasRow = corner.anchors.row || IsDigit(NextChar());
        // Row 0, a missing number after $ and a number too large for int all end up as -1 and are
        // refused below. Without a row the corner counts as anchored, because whole columns span
        // all rows.
        if (corner.hasRow)
            corner.cell.row = ConsumeWhile(IsDigit).toInt() - 1;
        else
            corner.anchors.row = true;
        return corner.cell.IsOnSheet() ? std::optional(corner) : std::nullopt;
    }

    QStringView rest_;
    Notation notation_;
    const Workbook& book_;
    Steps steps_;
    int nesting_ = 0;
};

}  // namespace

CellFormula CellFormula::Parse(QStringView text, Notation notation, const Workbook& book) {
    const Notation other = notation == Notation::Local ? Notation::Standard : Notation::Local;
    // The requested notation is tried first, so it decides when a text is valid in both. Each
    // attempt needs a new parser, because a failed one has already consumed text and collected
    // steps.
    if (text.size() <= LongestFormula)
        for (const Notation tried : {notation, other})
            if (auto steps = FormulaParser(text, tried, book).Parse()) return CellFormula(std::move(*steps));
    throw EInvalidFormula(u"Formül geçerli değil: %1"_s.arg(text));
}
