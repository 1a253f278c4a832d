// Gives the interpreter random texts that are made from the script cases. scripts/fuzz_interpreter.sh runs it. A text
// may fail in any way, but must not crash the interpreter, leak memory or exceed its time limit.

#include <QRegularExpression>
#include <cstring>
#include <random>

#include "platform/script/intrinsics.h"
#include "tests/script/script_case.h"

// libFuzzer's own change of single bytes. It returns the new size, which is at most room.
extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t room);

namespace {

// In milliseconds. Changed loops often don't end, and each of them costs this much of the run.
constexpr int Timeout = 30;

QStringList SplitIntoPieces(const QString& text) {
    // Strings and dates stay whole, and blanks are pieces too: x = "a b" gives five pieces, the
    // last of them "a b".
    static const QRegularExpression piece(u"\\w+|\"[^\"\n]*\"|#[^#\n]*#|\\s+|."_s);
    QStringList pieces;
    for (auto found = piece.globalMatch(text); found.hasNext();) pieces.append(found.next().captured());
    return pieces;
}

// Changes a text by whole words and lines. With single changed bytes, hardly any text would get past the parser.
class Mangler {
public:
    Mangler() {
        // The path is relative, so the fuzzer must start in the folder that contains tests;
        // elsewhere ReadScriptCases throws.
        for (const ScriptCase& each : ReadScriptCases({u"tests/script"_s})) {
            if (each.path.endsWith(u"limits.txt")) continue;  // the huge texts of these cases would take too long
            scripts_.append(each.script.join(u'\n'));
            lines_ += each.script;
            // Repeated pieces are kept, so common words are also chosen more often.
            pieces_ += SplitIntoPieces(scripts_.last());
        }
    }

    QString Mangle(const QString& text, unsigned seed) {
        // Seeding anew for each text makes a change repeatable from the text and the seed,
        // whatever was changed before.
        random_.seed(seed);
        // Replaces the tiny texts that a run starts with by a whole script. An empty text would
        // also have no pieces, and RandomBelow would then divide by zero.
        if (text.size() < 20) return RandomItem(scripts_);
        return RandomBelow(3) == 0 ? ChangeLines(text.split(u'\n')) : ChangePieces(SplitIntoPieces(text));
    }

private:
    QString ChangeLines(QStringList lines) {
        const qsizetype at = RandomBelow(lines.size());
        switch (RandomBelow(6)) {
            case 0: lines.removeAt(at); break;
            case 1: lines.insert(at, RandomItem(lines_)); break;
            case 2: lines.insert(at, RandomItem(lines)); break;
            // Lets the script go on after an error, so that the lines behind it are executed too.
            case 3: lines.prepend(u"On Error Resume Next"_s); break;
            case 4: lines.append(RandomItem(scripts_)); break;
            default: lines.insert(at, u"x = "_s + Expression(2));
        }
        return lines.join(u'\n');
    }

    QString ChangePieces(QStringList pieces) {
        const qsizetype at = RandomBelow(pieces.size());
        // 4 and 5 both reach the default, so a third of these changes put in a new expression.
        switch (RandomBelow(6)) {
            case 0: pieces.removeAt(at); break;
            case 1: pieces.insert(at, RandomItem(pieces_)); break;
            case 2: pieces.swapItemsAt(at, RandomBelow(pieces.size())); break;
            case 3: pieces[at] = RandomItem(pieces); break;
            default: pieces[at] = Expression(1);
        }
        // Nothing goes between the pieces, since the blanks are among them.
        return pieces.join(QString());
    }

    // Builds a random expression. The depth falls by one with each level and 0 gives a plain
    // value, so the recursion ends. Above 0, a quarter are values, a quarter operations and half
    // calls of intrinsic functions.
    QString Expression(int depth) {
        static const QStringList functions = IntrinsicNames();
        static const QStringList operators = u"+ - * / \\ ^ & = < Mod And Or Imp Is"_s.split(u' ');
        // Mostly values at the limits of their types, and names that scripts may use as variables.
        // The list ends with a separator, so one item is empty and leaves out an operand or
        // argument. No value may contain the separator itself.
        static const QStringList values =
            uR"~(0|1|-1|2|0.5|255|32767|-32768|2147483647|-2147483648|1e15|1e308|1e-308|CCur(9e14)|CSng(3e38)|CByte(255)|)~"
            uR"~(Null|Empty|Nothing|True|""|"1,5"|"İı"|"m"|"ww"|"31.12.9999"|#1/1/100#|#12/31/9999 23:59:59#|Array()|)~"
            uR"~(Array(1, Null)|Err|New RegExp|ChrW(&HD800)|a|d|i|o|s|x|)~"_s.split(u'|');
        if (depth == 0 || RandomBelow(4) == 0) return RandomItem(values);
        if (RandomBelow(3) == 0)
            return u"(%1 %2 %3)"_s.arg(Expression(depth - 1), RandomItem(operators), Expression(depth - 1));
        const Intrinsic& function = *FindIntrinsic(RandomItem(functions).toLower());
        // The count is one that the function accepts, at most four above its minimum: with 1 to 3
        // arguments, 1 + RandomBelow(3) gives 1, 2 or 3.
        QStringList arguments(function.minArguments +
                              RandomBelow(std::min(function.maxArguments - function.minArguments, 4) + 1));
        for (QString& argument : arguments) argument = Expression(depth - 1);
        return u"%1(%2)"_s.arg(function.name, arguments.join(u", "));
    }

    int RandomBelow(qsizetype count) { return int(random_() % quint64(count)); }
    QString RandomItem(const QStringList& list) { return list[RandomBelow(list.size())]; }

    std::minstd_rand random_;
    QStringList scripts_, lines_, pieces_;
};

QString TextOf(const uint8_t* data, size_t size) {
    return QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size));
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
    // Static, so the cases are read only once, at the first change.
    static Mangler mangler;
    // One seed in ten changes bytes instead, which also gives texts that are hardly scripts.
    if (seed % 10 == 0) return LLVMFuzzerMutate(data, size, room);
    // Cut after the conversion, since room counts bytes. A character split by the cut is no
    // problem, as TextOf replaces invalid UTF-8.
    const QByteArray mangled = mangler.Mangle(TextOf(data, size), seed).toUtf8().left(qsizetype(room));
    std::memcpy(data, mangled.constData(), size_t(mangled.size()));
    return size_t(mangled.size());
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    RunScript(TextOf(data, size), Timeout);
    return 0;
}
