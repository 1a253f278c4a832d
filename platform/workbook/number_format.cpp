/*
 * Turns a format code into sections and writes numbers with them. The constructor walks through
 * the code once, starts a new section at a semicolon outside quotes and brackets, and lets the
 * current section collect a mask, a scale and perhaps a colour. Write picks a section by the
 * number's sign and hands its mask to FormatFloat or FormatDateTime. A section that has become
 * General stays so, and its mask is ignored.
 */
#include "platform/workbook/number_format.h"

#include <cmath>

#include "platform/runtime/date_time.h"

namespace {

constexpr TDateTime AfterLastDate = 2'958'466;  // the year 10000

bool IsDigitPlaceholder(QChar c) { return c == u'0' || c == u'#' || c == u'?'; }

// Whether no digit follows the comma. Such a comma divides the number by 1000.
bool EndsNumber(QStringView fromComma) {
    // In "#,##0," the first comma is followed by a digit and stays in the mask, while the last one
    // ends the number.
    const auto next = std::ranges::find_if(fromComma, [](QChar c) { return c != u','; });
    return next == fromComma.end() || !IsDigitPlaceholder(*next);
}

// Returns the text between the opening character at `place` and the next `closing`, and moves `place` to the latter.
QStringView ReadUpTo(QChar closing, QStringView code, qsizetype& place) {
    const qsizetype start = place + 1;
    place = code.indexOf(closing, start);
    // Without a closing character the rest of the code is taken, and the constructor's loop ends.
    if (place < 0) place = code.size();
    return code.sliced(start, place - start);
}

}  // namespace

NumberFormat::NumberFormat(const QString& code) : sections_(1) {
    if (code.isEmpty()) sections_[0].kind = Kind::General;
    const QStringView text = code;
    for (qsizetype i = 0; i < text.size(); ++i) {
        // Fetched anew for each character, since emplace_back may move the sections.
        Section& section = sections_.back();
        switch (text[i].unicode()) {
            case u';': sections_.emplace_back(); break;
            case u'"': section.AddLiteral(ReadUpTo(u'"', text, i)); break;
            case u'[': section.AddBracket(ReadUpTo(u']', text, i)); break;
            case u'\\': section.AddLiteral(text.mid(++i, 1)); break;
            case u'_': section.AddLiteral(u" "); [[fallthrough]];  // stands for a space as wide as the next character
            case u'*': ++i; break;
            default: section.AddCodeCharacter(text.sliced(i));
        }
    }
}

void NumberFormat::Section::AddLiteral(QStringView text) {
    for (const QChar c : text) {
        // Characters are quoted one by one, so that a double quote can be put in single quotes.
        const QChar quote = c == u'"' ? u'\'' : u'"';
        mask.append(quote).append(c).append(quote);
    }
}

// Reads a colour, or a currency such as [$₺-41F].
void NumberFormat::Section::AddBracket(QStringView text) {
    if (text.startsWith(u'$')) return AddLiteral(text.sliced(1).split(u'-').front());
    color = SameName(text, u"Green") ? clLime : TextToColor(u"cl"_s + text.toString());
    if (!color) kind = Kind::General;
}

void NumberFormat::Section::AddCodeCharacter(QStringView rest) {
    if (kind == Kind::General) return;
    const QChar c = rest.front();
    const bool isExponent = c.toUpper() == u'E' && (rest.mid(1, 1) == u"+" || rest.mid(1, 1) == u"-");
    if (c == u'@' || isExponent || rest.startsWith(u"?/") || rest.startsWith(u"General", Qt::CaseInsensitive)) {
        kind = Kind::General;
    } else if (QStringView(u"dmyhs").contains(c.toLower())) {
        kind = Kind::Date;
        mask += c;
    } else if (c == u',' && kind == Kind::Number && EndsNumber(rest)) {
        scale /= 1000;
    } else if (IsDigitPlaceholder(c) || QStringView(u".,/:").contains(c)) {
        mask += c == u'?' ? u'#' : c;
    } else {
        // The sign is printed too: "0%" writes 0.5 as 50%.
        if (c == u'%') scale *= 100;
        AddLiteral(rest.first(1));
    }
}

const NumberFormat::Section& NumberFormat::SectionFor(double number) const {
    // With "0;-0" there is no third section, so zero uses the first.
    const size_t own = number < 0 ? 1 : number == 0 ? 2 : 0;
    return sections_[own < sections_.size() ? own : 0];
}

QString NumberFormat::Write(double number) const {
    const Section& section = SectionFor(number);
    // Numbers outside the range of dates fall through to FloatToText.
    if (section.kind == Kind::Date && number >= 0 && number < AfterLastDate)
        return FormatDateTime(section.mask, number);
    if (section.kind != Kind::Number) return FloatToText(number);
    if (section.mask.isEmpty()) return {};
    // The section for negative numbers brings its own minus sign: "0;-0" must write -5 as -5, not
    // with two signs.
    const bool hasOwnSign = &section != &sections_.front();
    return FormatFloat(section.mask, (hasOwnSign ? std::fabs(number) : number) * section.scale);
}

bool NumberFormat::GrowsWithNumber() const {
    const Section& only = sections_.front();
    // Optional decimals break the rule: "0.##" writes 1.25 longer than 3.
    return sections_.size() == 1 && only.kind == Kind::Number && !only.mask.section(u'.', 1).contains(u'#');
}
